#pragma once

#include <memory>
#include <string>
#include <utility>

#include "platform/engine/finger_source.h"
#include "platform/engine/texture.h"

namespace engine {

// The desktop window around the game's picture. It is never resized by hand; on a small desktop it
// opens smaller than the picture.
class Window {
  public:
    // Throws std::runtime_error when there is no display, or none that a person could see.
    Window(const std::string& title, int width, int height);
    ~Window();

    struct News {
        bool close = false;  // the person wants to end the program
        bool minimized = false;
        bool isLost = false;  // the display or the window is gone, and this object is of no use
    };

    // Hands on all waiting events.
    News Pump(FingerSource& fingers, EventRouter& router);
    void Show(const Texture& picture);
    std::pair<int, int> Place() const;  // on the desktop

    void StartTextInput(int x, int y, int width, int height);  // pixels of the picture
    void StopTextInput();
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

  private:
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace engine
