#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace uikit {

// Where the device keeps the player's files, and how they are named.
class DeviceFiles {
  public:
    static std::filesystem::path Data();   // what is worth keeping
    static std::filesystem::path Cache();  // what may be deleted at any time

    // Letters, digits and `._-`, no dot in front, at most 120 of them: such a name stays in its
    // folder.
    static bool IsPlainName(std::string_view name);

    static std::string TimeStamp();  // the present as YYYYMMDDhhmmss on the player's clock
};

}  // namespace uikit
