#include "framework/core/values/button_state.h"

#include <algorithm>
#include <utility>

namespace heron {

namespace {

constexpr uint32_t SoftKeys = 0x00600000;  // never stay down for longer than a frame

}  // namespace

void ButtonState::EndFrame() {
    const uint32_t now = incoming | flags;
    pressed = now & ~held & ~released;
    held = now;
    released = 0;
    incoming = 0;
    flags &= ~SoftKeys;
    specialSeen = std::exchange(specialIncoming, false);
    history[historyIndex] = now;
    historyIndex = (historyIndex + 1) % history.size();
}

bool ButtonState::IsPressed(uint32_t mask) {
    return mask == Back ? std::exchange(specialSeen, false) : (pressed & mask) != 0;
}

bool ButtonState::TakePressed(uint32_t mask) {
    const bool isPressed = IsPressed(mask);
    if (mask != Back) {
        pressed &= ~mask;
    }
    return isPressed;
}

uint32_t ButtonState::FramesBack(int frames) const {
    const size_t length = history.size();
    return history[(historyIndex + length - static_cast<size_t>(frames) % length) % length];
}

bool ButtonState::WasHeldBefore(uint32_t mask, int frames) const {
    if ((FramesBack(1) & mask) == 0) {
        return false;
    }
    if ((FramesBack(2) & mask) == 0 || frames < 2) {
        return true;
    }
    for (int i = 3; i <= frames + 1; ++i) {
        if ((FramesBack(i) & mask) == 0 || (FramesBack(i) & ~mask) != 0) {
            return false;
        }
    }
    return true;
}

bool ButtonState::WasPressedAgain(uint32_t mask, int frames) const {
    if ((FramesBack(1) & mask) == 0 || (FramesBack(2) & mask) != 0) {
        return false;
    }
    const int oldest = std::min(frames, static_cast<int>(history.size()) - 2) + 2;
    for (int i = 3; i <= oldest; ++i) {
        if ((FramesBack(i) & ~mask) != 0) {
            return false;
        }
        if ((FramesBack(i) & mask) != 0) {
            return true;
        }
    }
    return false;
}

}  // namespace heron
