#pragma once

#include "framework/graphics/color.h"

namespace heron {

// The frame around all drawing into the window.
class Frame {
  public:
    // Wipes the window's buffer in a colour, which Graphics::ClearRect uses too.
    static void Begin(Argb background);

    // Forgets what the caches have not needed for long.
    static void End();

    // Counts the finished frames.
    static int Number() { return number; }

  private:
    inline static int number = 0;
};

}  // namespace heron
