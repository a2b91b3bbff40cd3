#include "platform/engine/finger_source.h"

#include <algorithm>

#include "platform/engine/screen.h"

namespace engine {

void FingerSource::Send(PointerAction action, int finger, float x, float y) {
    router.Pointer({action, finger, x, y, 0});
}

void FingerSource::SendMouse(PointerAction action) {
    Send(action, 0, mouseX, mouseY);
    if (mouseFingers == 2) {
        Send(action, 1, static_cast<float>(Screen::Width()) - mouseX,
             static_cast<float>(Screen::Height()) - mouseY);
    }
}

void FingerSource::MouseDown(float x, float y, bool control) {
    if (mouseFingers || !glass.empty()) {
        return;  // one way of pointing at a time
    }
    mouseX = x;
    mouseY = y;
    mouseFingers = control ? 2 : 1;
    SendMouse(PointerAction::Down);
}

void FingerSource::MouseMove(float x, float y) {
    mouseX = x;
    mouseY = y;
    SendMouse(mouseFingers ? PointerAction::Move : PointerAction::Hover);
}

void FingerSource::MouseUp(float x, float y) {
    if (!mouseFingers) {
        return;
    }
    mouseX = x;
    mouseY = y;
    SendMouse(PointerAction::Up);
    mouseFingers = 0;
}

void FingerSource::GlassDown(int64_t hostFinger, float x, float y) {
    if (glass.contains(hostFinger)) {
        return;
    }
    int number = mouseFingers;
    while (std::any_of(glass.begin(), glass.end(),
                       [&](const auto& entry) { return entry.second == number; })) {
        ++number;
    }
    glass[hostFinger] = number;
    Send(PointerAction::Down, number, x, y);
}

void FingerSource::GlassMove(int64_t hostFinger, float x, float y) {
    const auto found = glass.find(hostFinger);
    if (found != glass.end()) {
        Send(PointerAction::Move, found->second, x, y);
    }
}

void FingerSource::GlassUp(int64_t hostFinger, float x, float y) {
    const auto found = glass.find(hostFinger);
    if (found != glass.end()) {
        const int number = found->second;
        glass.erase(found);
        Send(PointerAction::Up, number, x, y);
    }
}

void FingerSource::NextFrame() {
    if (mouseFingers == 2) {
        SendMouse(PointerAction::Move);
    }
}

}  // namespace engine
