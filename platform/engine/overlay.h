#pragma once

#include <memory>
#include <string>

#include "platform/engine/key_code.h"
#include "platform/engine/texture.h"

namespace engine {

enum class PointerAction { Down, Move, Up, Hover, Wheel };

struct PointerEvent {
    PointerAction action = PointerAction::Hover;
    int finger = 0;
    float x = 0, y = 0;  // buffer pixels from the top left
    float wheel = 0;     // notches, positive away from the person
};

struct KeyPress {
    KeyCode key = KeyCode::None;
    bool down = false;
    bool repeat = false;   // sent by the host while the key is held
    bool control = false;  // Ctrl is held as well
    bool shift = false;    // and Shift
};

// What the keyboard writes, as UTF-8. An input method composes it first: each text takes the place
// of the unfinished one before.
struct TypedText {
    std::string text;
    bool isFinished = true;
    // The part that is being composed, or only the cursor; in characters, and npos is the end.
    size_t markStart = std::string::npos, markLength = 0;
};

// What lies over the game's picture: the device's own views. The engine has one slot for it. An
// operation that answers true has taken the event, and the game never sees it. A touch or a held
// key belongs to the side that took its beginning until it ends, so Move and Up come only to the
// taker.
class Overlay {
  public:
    virtual ~Overlay() = default;

    virtual bool Pointer(const PointerEvent& event) = 0;
    virtual bool Key(const KeyPress& press) = 0;
    virtual bool Text(const TypedText& typed) = 0;

    virtual void Step() = 0;                  // once a frame, before the game's update
    virtual bool IsVisible() const = 0;       // false: Draw is left out
    virtual void Draw(Texture& picture) = 0;  // a copy of the finished game picture
    virtual void Orientation(int orientation) = 0;

    static void Install(std::shared_ptr<Overlay> overlay);  // null empties the slot
    static std::shared_ptr<Overlay> Installed();
};

}  // namespace engine
