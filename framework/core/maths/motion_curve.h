#pragma once

#include "framework/core/maths/geometry_values.h"

namespace heron {

// The ways from one value to another, for everything that moves, grows or counts up.
class MotionCurve {
  public:
    // A point of the curve that leaves `start` towards `bend` and comes to `end` from there; t runs
    // from 0 to 4096.
    static IntPoint QuadraticInt(const IntPoint& start, const IntPoint& bend, const IntPoint& end,
                                 int t);
    static FloatPoint QuadraticFloat(const FloatPoint& start, const FloatPoint& bend,
                                     const FloatPoint& end, float t);

    // The value after `index` of `steps` steps, each a little shorter than the one before. The last
    // step is never taken: the value stops one share short of `end`.
    static int StepShare(int start, int end, int steps, int index);

    // Moves evenly, with a bulge in the middle: `amplitude` 0 has none, 100 runs a third ahead. The
    // result never leaves the range between start and end.
    static int32_t EaseInt(int32_t start, int32_t end, int32_t duration, int32_t elapsed,
                           float amplitude);
    static int64_t EaseLong(int64_t start, int64_t end, int64_t duration, int64_t elapsed,
                            float amplitude);
    static float EaseFloat(float start, float end, float duration, float elapsed, float amplitude);
};

}  // namespace heron
