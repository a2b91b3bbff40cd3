#pragma once

#include "platform/uikit/view.h"

namespace uikit {

// Tells a finger that drags something up and down from one that taps it.
class Drag {
  public:
    // For each Down and Move: the points that the finger has gone down since the last one. While it
    // only trembles they are 0.
    float Follow(const Touch& touch);
    bool IsTap() const { return !isDragged; }

  private:
    float last = 0;
    bool isDragged = false;
};

}  // namespace uikit
