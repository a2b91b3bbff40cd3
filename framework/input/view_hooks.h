#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace heron {

class ButtonState;
class Graphics;

// A window, as the touch layers and the keys see it.
class TouchOwner {
  public:
    virtual ~TouchOwner() = default;
    virtual bool IsClosing() const = 0;
};

// What the view must know of the windows and of the running program above it. The owners fill it at
// start; until then the answers here hold.
struct ViewHooks {
    std::function<std::shared_ptr<const TouchOwner>()> topWindow = [] { return nullptr; };
    std::function<void(bool escape)> handleBack = [](bool) {};  // nobody's soft key means back
    std::function<bool()> isFinished = [] { return false; };    // the program is ending

    // Elements of the top window that want the keys too.
    std::function<void(std::vector<ButtonState*>&)> addKeyStates = [](std::vector<ButtonState*>&) {
    };

    // Paints what stands on the screen in place of a web page, over all layers.
    std::function<void(Graphics& g)> paintPages = [](Graphics&) {};

    // Paints the edge of a phone that the screen of a desktop has not.
    std::function<void(Graphics& g)> paintDevice = [](Graphics&) {};

    uint64_t currentNode = 0;  // the element that is painted or updated now; 0: none

    static ViewHooks& Get();
};

}  // namespace heron
