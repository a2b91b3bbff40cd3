#pragma once

#include "platform/engine/screen.h"

namespace heron {

// The measures of the display, as pictures and layouts ask for them.
class AppSettings {
  public:
    static constexpr float Density = 1.6f;
    static constexpr int DensityDpi = 240;  // set apart from the density, which would give 256
    static constexpr float ScaledDensity = 1.6f;  // of texts
    static constexpr float XDpi = 1.6f;
    static constexpr float YDpi = 1.6f;

    // Of the frame buffer, in pixels.
    static int WidthPixels() { return engine::Screen::Width(); }
    static int HeightPixels() { return engine::Screen::Height(); }
};

}  // namespace heron
