#pragma once

#include <memory>
#include <string>
#include <utility>

#include "platform/engine/desktop_place.h"
#include "platform/engine/finger_source.h"
#include "platform/engine/texture.h"

namespace engine {

// The desktop window around the game's picture. A person may give it any size, and F11 lets it fill
// the screen; the picture follows. Where it was last is kept for the next start.
class Window {
  public:
    // Opens at this place as far as the desktop has it. Throws std::runtime_error when there is no
    // display, or none that a person could see.
    Window(const std::string& title, const DesktopPlace& last);
    ~Window();

    struct News {
        bool close = false;  // the person wants to end the program
        bool minimized = false;
        bool isLost = false;  // the display or the window is gone, and this object is of no use
        bool isUncovered = false;  // the desktop has lost what it showed
    };

    // Hands on all waiting events.
    News Pump(FingerSource& fingers, EventRouter& router);
    // The size of a picture that fills the window. It has room for the game's screens: a window
    // that is smaller shows it smaller, and one beyond every measure shows it larger.
    std::pair<int, int> PictureSize() const;
    void Show(const Texture& picture);
    std::pair<int, int> Place() const;  // on the desktop
    bool IsFullScreen() const;
    void SetFullScreen(bool fills);
    void SetIcon(const Texture& picture);

    void StartTextInput(int x, int y, int width, int height);  // pixels of the picture
    void StopTextInput();
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

  private:
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace engine
