#pragma once

namespace heron {

// What the soft keys can say. The program knows some of them by their text: Back and Cancel take
// the back key, Menu the menu key.
struct SoftLabel {
    static constexpr const char* None = "";
    static constexpr const char* Quit = "Quit";
    static constexpr const char* Back = "Back";
    static constexpr const char* Save = "Save";
    static constexpr const char* Menu = "Menu";
    static constexpr const char* Select = "Select";
    static constexpr const char* Detail = "Detail";
    static constexpr const char* Name = "Name";
    static constexpr const char* Turn = "Turn";
    static constexpr const char* Change = "Change";
    static constexpr const char* More = "More";
    static constexpr const char* Dismiss = "Dismiss";
    static constexpr const char* Edit = "Edit";
    static constexpr const char* Mark = "Mark";
    static constexpr const char* Cancel = "Cancel";
    static constexpr const char* Rename = "Rename";
};

}  // namespace heron
