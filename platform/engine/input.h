#pragma once

#include <span>

#include "platform/engine/key_code.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// One finger in one frame. Positions are buffer pixels from the bottom left.
struct Touch {
    int fingerId = 0;
    float x = 0, y = 0;
    float deltaX = 0, deltaY = 0;
    float deltaTime = 0;  // seconds since this finger last changed; 0 when it began
    TouchPhase phase = TouchPhase::Began;
};

struct KeyEvent {
    KeyCode key = KeyCode::None;
    bool down = false;
};

struct PointerPosition {
    float x = 0, y = 0;  // buffer pixels from the bottom left
};

// Fingers and keys as the game sees them: still for the length of a frame. What arrives between two
// frames is spread over the next ones, so that a short press is never lost: a finger has one phase
// a frame, a key at most one event a frame. Main thread only.
class Input {
  public:
    static constexpr bool multiTouchEnabled = true;

    static int TouchCount();
    static Touch GetTouch(int index);  // throws std::out_of_range
    static std::span<const KeyEvent> KeyEvents();
    static bool GetKey(KeyCode key);  // held in this frame

    // The mouse is finger 0. Its second button, number 1, is for developers; the others do nothing.
    static bool GetMouseButton(int button);
    static bool GetMouseButtonDown(int button);  // pressed in this frame
    static PointerPosition MousePosition();
    static bool IsMouse();  // finger 0 is the mouse: it was seen there before it came down
    static int Wheel();     // notches that it was turned, positive away from the person

    // Next frame every finger that is down is Canceled, and then silent until it is lifted; every
    // held key goes up.
    static void CancelInput();

    // The feeding side: the window, scripts, tests. Positions are buffer pixels from the top left.
    static void FingerDown(int finger, float x, float y);
    static void FingerMove(int finger, float x, float y);
    static void FingerUp(int finger);
    static void Hover(float x, float y);
    static void TurnWheel(float notches);  // parts of one wait for the rest
    static void SecondButton(bool isDown);
    static void KeyDown(KeyCode key);
    static void KeyUp(KeyCode key);

    static void NextFrame();  // makes what has arrived current; the loop calls it
    static void Reset();      // forgets everything, as before the first frame
};

}  // namespace engine
