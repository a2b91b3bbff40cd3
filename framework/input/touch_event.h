#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "framework/core/bytes/bit_util.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/input/touch_area_options.h"

namespace heron {

class TouchInput;

// A rectangle that reacts to the finger, in canvas units of its layer. Screens register theirs
// anew each time they are drawn.
struct TouchArea {
    TouchInput* owner = nullptr;  // the layer, which outlives its areas
    int id = -1;                  // what it is; the layer knows the kinds
    int sub = 0;                  // which one of them
    IntRect rect;
    std::shared_ptr<TouchAreaOptions> options;  // may be null
    IntPoint anchor = IntPoint::Null();         // where its picture stands
    int anchorMode = 0;                         // and how; the layer knows the ways
    uint64_t ownerNode = 0;                     // the element that was painted meanwhile
    bool isKept = false;                        // outlives the next paintings, below all others

    bool Contains(IntPoint point) const {
        return point.x >= rect.x && point.x < rect.Right() && point.y >= rect.y &&
               point.y < rect.Bottom();
    }
    static int64_t Key(int id, int sub) { return BitUtil::PackInts(id, sub); }
    int64_t GetKey() const { return Key(id, sub); }
    bool HasFlag(uint32_t bits) const { return options && options->HasFlag(bits); }
    int Priority() const;  // the highest is offered the touch first
    void Reset() { *this = TouchArea(); }
};

enum class TouchCode {
    Press,       // the finger went down here
    Release,     // it was lifted here
    Enter,       // it came here
    Leave,       // and went away
    Hover,       // it moves here, having gone down elsewhere
    Tap,         // lifted near the place where it went down
    Unpress,     // the press has ended
    Drag,        // dx, dy: units from the press
    Step,        // dx, dy: whole cells since the last step
    Cell,        // dx, dy: column and row under the finger
    Cancel,      // the area has gone, and the press with it
    PinchBegin,  // two fingers are down here
    Pinch,       // pinchDistance: units by which they went apart
    Active,      // each frame while the finger is here
    Wheel,       // dy: notches that the mouse's wheel was turned here, positive for down
};

struct TouchEvent {
    TouchCode code = TouchCode::Press;
    std::shared_ptr<TouchArea> area;
    int touchX = 0, touchY = 0;  // the finger, in canvas units
    int dx = 0, dy = 0;
    float velocityX = 0, velocityY = 0;  // pixels of the screen a second; up is positive
    int pinchDistance = 0;
    std::array<IntPoint, 2> pinchFrom{}, pinchTo{};  // both fingers, in pixels

    // The finger touches the area in this frame.
    bool IsContact() const;
    bool IsPinch() const { return code == TouchCode::PinchBegin || code == TouchCode::Pinch; }
    std::string ToText() const;  // for the log
};

}  // namespace heron
