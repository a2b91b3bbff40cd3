#pragma once

#include <cstdint>

namespace heron {

// Angles in degrees, and fixed-point numbers with 4096 steps to the unit.
class DegMath {
  public:
    static float SinDeg(float degrees);
    static float CosDeg(float degrees);
    static float TanDeg(float degrees);  // 0 for an infinite angle and for NaN

    // In degrees. AsinDeg throws std::invalid_argument outside -1 to 1.
    static float AsinDeg(float value);
    static float AcosDeg(float value);
    static float AtanDeg(float value);

    // The direction of (x, y), but turned by half a circle when y is negative: always 0 to 180.
    static float Atan2Deg(float x, float y);

    // The nearest whole number; halves go away from zero.
    static int32_t RoundAway(float value);
    // A wave of this height, in whole numbers.
    static int32_t SinScaled(int32_t degrees, int32_t amplitude);

    // ToFixed throws std::out_of_range when the result does not fit.
    static int32_t ToFixed(float value);
    static float FromFixed(int32_t value);
};

}  // namespace heron
