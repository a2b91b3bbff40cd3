#pragma once

#include <string_view>

// The literals of the way from the game to the device.
namespace heron::fixed_texts {

inline constexpr std::string_view LanguageSeparator = ",";
inline constexpr std::string_view AddressEntered = "-1";  // what the language dialogs ended with
inline constexpr std::string_view PackWanted = "-2";
inline constexpr std::string_view HelpWanted = "-3";

inline constexpr std::string_view TimeMarker =
    "_";  // a file name without it gets the time in front
inline constexpr std::string_view TimePlaceholder = "{time}";
inline constexpr std::string_view PhotoFolder = "/photos";
inline constexpr std::string_view CaptureFolder = "/capture";
inline constexpr std::string_view PathSeparator = "/";

inline constexpr std::string_view StoredTextSeparator = "\n";
inline constexpr std::string_view NoVersion = "0";
inline constexpr std::string_view EditorMode = "editor";
inline constexpr std::string_view DeviceMode = "device";

inline constexpr std::string_view WrongPlatformTitle = "Not supported";
inline constexpr std::string_view WrongPlatformText = "This platform is not supported.";

// The editor tool's commands, and its word for a missing text.
inline constexpr std::string_view PanelCommand = "panel";
inline constexpr std::string_view DialogCommand = "dialog";
inline constexpr std::string_view WebCommand = "web";
inline constexpr std::string_view Null = "null";

}  // namespace heron::fixed_texts
