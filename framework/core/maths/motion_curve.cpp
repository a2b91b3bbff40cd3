/*
 * Computes values between a start and an end: quadratic curves pulled toward a bend point, steps
 * that shrink, and timed easing. Nothing is kept between calls. The three public Ease functions
 * share one template, and whole-number results lose their fraction.
 */
#include "framework/core/maths/motion_curve.h"

#include <algorithm>
#include <type_traits>

#include "framework/core/maths/deg_math.h"

namespace heron {

namespace {

// The early returns give the exact ends and keep a duration of 0 or less away from the division.
template <class T>
T Ease(T start, T end, T duration, T elapsed, float amplitude) {
    if (elapsed < 0) {
        return start;
    }
    if (elapsed >= duration) {
        return end;
    }
    const float part = static_cast<float>(elapsed) / static_cast<float>(duration);
    // Amplitude 0 runs evenly; above 0 the value hurries ahead. With 100, halfway from 0 to 100
    // the part 0.5 gains about 0.318, so a whole number becomes 81.
    const float bulge = amplitude / 314.15927f * DegMath::SinDeg(part * 180);
    const float value = static_cast<float>(start) +
                        (static_cast<float>(end) - static_cast<float>(start)) * (part + bulge);
    // Ordered here because a curve may fall; the clamp stops a large amplitude from overshooting.
    const auto [low, high] = std::minmax(start, end);
    if constexpr (std::is_integral_v<T>) {
        return std::clamp(Truncate<T>(value), low, high);
    } else {
        return std::clamp(value, low, high);
    }
}

}  // namespace

// For t from 0 to 4096 the weights add up to 1 << 24. With 0, 100, 0 and t 2048 the result is 50.
IntPoint MotionCurve::QuadraticInt(const IntPoint& start, const IntPoint& bend, const IntPoint& end,
                                   int t) {
    const int64_t u = 4096 - t;
    const auto mix = [t = int64_t{t}, u](int64_t a, int64_t b, int64_t c) {
        return static_cast<int32_t>((u * u * a + 2 * t * u * b + t * t * c) / (1 << 24));
    };
    return {mix(start.x, bend.x, end.x), mix(start.y, bend.y, end.y)};
}

FloatPoint MotionCurve::QuadraticFloat(const FloatPoint& start, const FloatPoint& bend,
                                       const FloatPoint& end, float t) {
    const float u = 4096 - t;
    const auto mix = [t, u](float a, float b, float c) {
        return (u * u * a + 2 * t * u * b + t * t * c) * (1.0f / (1 << 24));
    };
    return {mix(start.x, bend.x, end.x), mix(start.y, bend.y, end.y)};
}

// From 0 to 100 in 4 steps there are 4 + 3 + 2 + 1 shares of 10, so indexes 1, 2 and 3 give 40, 70
// and 90. Higher indexes stay at 90.
int MotionCurve::StepShare(int start, int end, int steps, int index) {
    constexpr int64_t One = 100'000'000;
    const int64_t n = steps;
    const int64_t i = std::min(index, steps - 1);
    if (i <= 0) {
        return start;
    }
    const int64_t share = SafeDiv((int64_t{end} - start) * One, n * (n + 1) / 2);
    const int64_t shares = (i - 1) * (n - 1) + n - (i - 1) * (i - 2) / 2;  // n + (n - 1) + ...
    return static_cast<int>((start * One + share * shares) / One);
}

int32_t MotionCurve::EaseInt(int32_t start, int32_t end, int32_t duration, int32_t elapsed,
                             float amplitude) {
    return Ease(start, end, duration, elapsed, amplitude);
}

int64_t MotionCurve::EaseLong(int64_t start, int64_t end, int64_t duration, int64_t elapsed,
                              float amplitude) {
    return Ease(start, end, duration, elapsed, amplitude);
}

float MotionCurve::EaseFloat(float start, float end, float duration, float elapsed,
                             float amplitude) {
    return Ease(start, end, duration, elapsed, amplitude);
}

}  // namespace heron
