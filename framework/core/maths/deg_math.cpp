#include "framework/core/maths/deg_math.h"

#include <cmath>
#include <stdexcept>
#include <string>

#include "framework/core/maths/math_util.h"

namespace heron {

float DegMath::SinDeg(float degrees) {
    return static_cast<float>(std::sin(MathUtil::ToRadians(degrees)));
}

float DegMath::CosDeg(float degrees) {
    return static_cast<float>(std::cos(MathUtil::ToRadians(degrees)));
}

float DegMath::TanDeg(float degrees) {
    return std::isfinite(degrees) ? static_cast<float>(std::tan(MathUtil::ToRadians(degrees))) : 0;
}

float DegMath::AsinDeg(float value) {
    if (!(value >= -1 && value <= 1)) {
        throw std::invalid_argument("no angle has the sine " + std::to_string(value));
    }
    return static_cast<float>(MathUtil::ToDegrees(std::asin(static_cast<double>(value))));
}

float DegMath::AcosDeg(float value) {
    return static_cast<float>(MathUtil::ToDegrees(std::acos(static_cast<double>(value))));
}

float DegMath::AtanDeg(float value) {
    return static_cast<float>(MathUtil::ToDegrees(std::atan(static_cast<double>(value))));
}

float DegMath::Atan2Deg(float x, float y) {
    const auto degrees = static_cast<float>(
        MathUtil::ToDegrees(std::atan2(static_cast<double>(y), static_cast<double>(x))));
    return y < 0 ? degrees + 180 : degrees;
}

int32_t DegMath::RoundAway(float value) {
    return Truncate(value + std::copysign(0.5f, value));
}

int32_t DegMath::SinScaled(int32_t degrees, int32_t amplitude) {
    return RoundAway(static_cast<float>(amplitude) * SinDeg(static_cast<float>(degrees)));
}

int32_t DegMath::ToFixed(float value) {
    constexpr float Limit = 2147483648.0f;
    const float steps = value * 4096;
    if (!(steps >= -Limit && steps <= Limit)) {
        throw std::out_of_range("too large for a fixed-point number: " + std::to_string(value));
    }
    // The upper limit itself has always turned over to the lowest number.
    return steps == Limit ? INT32_MIN : static_cast<int32_t>(steps);
}

float DegMath::FromFixed(int32_t value) {
    return static_cast<float>(value) * (1.0f / 4096);
}

}  // namespace heron
