#pragma once

#include <optional>

namespace engine {

// Where the window lay on the desktop when the program ended, for its next start. It is kept in a
// file of its own beside the settings.
struct DesktopPlace {
    // While it fills neither the desktop nor the screen. What lies on no display means its middle.
    int x = Nowhere, y = Nowhere, width = 0, height = 0;
    static constexpr int Nowhere = -100000;
    static constexpr int LeastSide = 240;  // of the window, and of the picture in it

    enum Extent { Window = 0, Desktop = 1, Screen = 2 };
    Extent extent = Window;  // what it filled

    static std::optional<DesktopPlace> Load();  // none when there is none that makes sense
    // Without a folder for it nothing is kept. A failure is only logged: nothing is lost.
    void Save() const;
};

}  // namespace engine
