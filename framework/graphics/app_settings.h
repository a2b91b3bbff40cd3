#pragma once

#include "platform/engine/screen.h"

namespace heron {

// The measures of the display, as pictures and layouts ask for them. Whoever knows the display
// better says so before the program starts.
class AppSettings {
  public:
    inline static float density = 1.6f;        // by which the loader chooses pictures
    inline static int densityDpi = 240;        // set apart from the density, which would give 256
    inline static float scaledDensity = 1.6f;  // of texts
    inline static float xDpi = 1.6f;
    inline static float yDpi = 1.6f;

    // Of the frame buffer, in pixels; engine::Screen sets them.
    static int WidthPixels() { return engine::Screen::Width(); }
    static int HeightPixels() { return engine::Screen::Height(); }
};

}  // namespace heron
