#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "platform/engine/event_router.h"

namespace engine {

// Numbers the fingers of the mouse and the touch screen. The mouse is finger 0; with Ctrl it is two
// fingers, the second mirrored about the centre of the picture. A finger on the glass gets the
// lowest free number. Positions are buffer pixels from the top left.
class FingerSource {
  public:
    explicit FingerSource(EventRouter& target) : router(target) {}

    void MouseDown(float x, float y, bool control);
    void MouseMove(float x, float y);
    void MouseUp(float x, float y);
    void GlassDown(int64_t hostFinger, float x, float y);
    void GlassMove(int64_t hostFinger, float x, float y);
    void GlassUp(int64_t hostFinger, float x, float y);

    // Once a frame: the two fingers of the mouse always count as moving, even when they rest, for a
    // pinch is made of moves.
    void NextFrame();

  private:
    void Send(PointerAction action, int finger, float x, float y);
    void SendMouse(PointerAction action);

    EventRouter& router;
    std::map<int64_t, int> glass;  // host finger -> number
    int mouseFingers = 0;          // 0 when no button is down
    float mouseX = 0, mouseY = 0;
};

}  // namespace engine
