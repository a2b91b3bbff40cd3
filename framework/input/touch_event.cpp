/*
 * Ranks touch areas, tells which events mean that the finger is on an area, and names events for
 * the log.
 */
#include "framework/input/touch_event.h"

namespace heron {

int TouchArea::Priority() const {
    using Options = TouchAreaOptions;
    // The first match counts: an area with both Highest and Lowest has 3, and a kept area with one
    // of these flags is ranked by the flag.
    return HasFlag(Options::Highest)  ? 3
           : HasFlag(Options::High)   ? 2
           : HasFlag(Options::Lowest) ? 0
           : isKept                   ? -10
                                      : 1;
}

bool TouchEvent::IsContact() const {
    switch (code) {
        case TouchCode::Press:
        case TouchCode::Enter:
        case TouchCode::Hover:
        case TouchCode::Drag:
        case TouchCode::Step:
        case TouchCode::Cell:
            return true;
        default:
            return false;
    }
}

std::string TouchEvent::ToText() const {
    // In the order of TouchCode, whose value is the index here; at() throws for a code that has no
    // name.
    static constexpr std::array Names{"press",  "release",     "enter", "leave",  "hover",
                                      "tap",    "unpress",     "drag",  "step",   "cell",
                                      "cancel", "pinch begin", "pinch", "active", "wheel"};
    std::string text = Names.at(static_cast<size_t>(code));
    if (area) {
        text += " " + std::to_string(area->id) + "/" + std::to_string(area->sub);
    }
    return text;
}

}  // namespace heron
