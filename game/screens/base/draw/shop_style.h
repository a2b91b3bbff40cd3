#pragma once

#include <array>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/color.h"

namespace heron {

// The colours of windows and lists, beside Black and White.
struct ShopColor {
    static constexpr Argb Green = GetColorOfRGB(128, 212, 86);
    static constexpr Argb Sky = GetColorOfRGB(116, 182, 238);
    static constexpr Argb Text = GetColorOfRGB(30, 30, 30);
    static constexpr Argb Heading = GetColorOfRGB(60, 100, 200);
    static constexpr Argb Grey = GetColorOfRGB(128, 128, 128);
    static constexpr Argb Line = GetColorOfRGB(247, 221, 177);
    static constexpr Argb RowFill = GetColorOfRGB(220, 240, 255);
    static constexpr Argb Good = GetColorOfRGB(0, 0, 255);  // better than before
    static constexpr Argb Bad = GetColorOfRGB(255, 0, 0);   // worse, or too dear
    static constexpr Argb WarnFill = GetColorOfRGB(255, 220, 200);
};

// How far up a person is drawn from the place that is meant for him, by CharacterRecord::build.
constexpr std::array<IntPoint, 3> FigureOffsets{{{0, 6}, {0, 2}, {0, -2}}};

}  // namespace heron
