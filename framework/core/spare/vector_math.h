#pragma once

#include <cmath>
#include <stdexcept>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// Arithmetic on IntVector and FloatVector, number by number, with a vector or a single number on
// the right. Whole numbers wrap; dividing them by 0 throws std::invalid_argument. What measures
// lengths and angles looks at x and y alone.

template <class T>
constexpr VectorOf<T> operator+(const VectorOf<T>& a, const VectorOf<T>& b) {
    return {WrapAdd(a.x, b.x), WrapAdd(a.y, b.y), WrapAdd(a.z, b.z)};
}

template <class T>
constexpr VectorOf<T> operator-(const VectorOf<T>& a, const VectorOf<T>& b) {
    return {WrapSubtract(a.x, b.x), WrapSubtract(a.y, b.y), WrapSubtract(a.z, b.z)};
}

template <class T>
constexpr VectorOf<T> operator*(const VectorOf<T>& a, const VectorOf<T>& b) {
    return {WrapMultiply(a.x, b.x), WrapMultiply(a.y, b.y), WrapMultiply(a.z, b.z)};
}

template <class T>
constexpr VectorOf<T> operator/(const VectorOf<T>& a, const VectorOf<T>& b) {
    if constexpr (std::floating_point<T>) {
        return {a.x / b.x, a.y / b.y, a.z / b.z};
    } else {
        if (b.x == 0 || b.y == 0 || b.z == 0) {
            throw std::invalid_argument("a vector was divided by 0");
        }
        return {SafeDiv(a.x, b.x), SafeDiv(a.y, b.y), SafeDiv(a.z, b.z)};
    }
}

template <class T>
constexpr VectorOf<T> operator+(const VectorOf<T>& a, std::type_identity_t<T> b) {
    return a + VectorOf<T>{b, b, b};
}
template <class T>
constexpr VectorOf<T> operator-(const VectorOf<T>& a, std::type_identity_t<T> b) {
    return a - VectorOf<T>{b, b, b};
}
template <class T>
constexpr VectorOf<T> operator*(const VectorOf<T>& a, std::type_identity_t<T> b) {
    return a * VectorOf<T>{b, b, b};
}
template <class T>
constexpr VectorOf<T> operator/(const VectorOf<T>& a, std::type_identity_t<T> b) {
    return a / VectorOf<T>{b, b, b};
}
template <class T>
constexpr VectorOf<T> operator-(const VectorOf<T>& a) {
    return a * T{-1};
}
template <class T>
constexpr VectorOf<T>& operator++(VectorOf<T>& a) {
    return a = a + T{1};
}
template <class T>
constexpr VectorOf<T>& operator--(VectorOf<T>& a) {
    return a = a - T{1};
}

template <class T>
constexpr T Dot(const VectorOf<T>& a, const VectorOf<T>& b) {
    return WrapAdd(WrapMultiply(a.x, b.x), WrapMultiply(a.y, b.y));
}

template <class T>
constexpr T Cross(const VectorOf<T>& a, const VectorOf<T>& b) {
    return WrapSubtract(WrapMultiply(a.x, b.y), WrapMultiply(a.y, b.x));
}

template <class T>
float SquaredMagnitude(const VectorOf<T>& a) {
    const auto x = static_cast<float>(a.x);
    const auto y = static_cast<float>(a.y);
    return x * x + y * y;
}

template <class T>
float Magnitude(const VectorOf<T>& a) {
    return std::sqrt(SquaredMagnitude(a));
}

// The same direction with a length of 1; z stays. A vector without length stays as it is.
template <class T>
FloatVector Normalized(const VectorOf<T>& a) {
    const float length = Magnitude(a);
    const float divisor = length > 0 ? length : 1;
    return {static_cast<float>(a.x) / divisor, static_cast<float>(a.y) / divisor,
            static_cast<float>(a.z)};
}

}  // namespace heron
