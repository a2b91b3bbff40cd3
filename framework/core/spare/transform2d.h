#pragma once

#include <array>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// A place in the plane with turn and scale about a pivot, as a fixed-point matrix.
struct Transform2D {
    FloatPoint position{};
    float scaleX = 1;
    float scaleY = 1;
    float angle = 0;  // degrees

    // Both move what is drawn before it is turned. The second pair of scales stretches only what is
    // drawn, not the ways to the pivots.
    FloatPoint pivot1{};
    FloatPoint pivot2{};
    float scale2X = 1;
    float scale2Y = 1;

    // Two rows of three; 4096 is 1.
    std::array<int32_t, 6> ToMatrix() const;

    // Where the pivots lead to, in whole units.
    IntPoint TransformOrigin() const;
};

}  // namespace heron
