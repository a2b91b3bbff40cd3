#include "platform/uikit/drag.h"

#include <cmath>
#include <utility>

namespace uikit {

float Drag::Follow(const Touch& touch) {
    constexpr float Trembling = 6;  // points
    if (touch.action == engine::PointerAction::Down) {
        last = touch.at.y;
        isDragged = false;
    }
    isDragged = isDragged || std::abs(touch.at.y - last) > Trembling;
    return isDragged ? touch.at.y - std::exchange(last, touch.at.y) : 0;
}

}  // namespace uikit
