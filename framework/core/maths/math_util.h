#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <numbers>
#include <type_traits>

namespace heron {

// Whole-number arithmetic with one answer for every input. The rules and the saved games count on
// it: sums and products wrap, quotients go toward zero, and nothing ends the program.

// Floats are added, subtracted and multiplied as ever.
template <class T>
constexpr T WrapAdd(T a, std::type_identity_t<T> b) {
    if constexpr (std::floating_point<T>) {
        return a + b;
    } else {
        using Bits = std::make_unsigned_t<T>;
        return static_cast<T>(static_cast<Bits>(a) + static_cast<Bits>(b));
    }
}

template <class T>
constexpr T WrapSubtract(T a, std::type_identity_t<T> b) {
    if constexpr (std::floating_point<T>) {
        return a - b;
    } else {
        using Bits = std::make_unsigned_t<T>;
        return static_cast<T>(static_cast<Bits>(a) - static_cast<Bits>(b));
    }
}

template <class T>
constexpr T WrapMultiply(T a, std::type_identity_t<T> b) {
    if constexpr (std::floating_point<T>) {
        return a * b;
    } else {
        using Bits = std::make_unsigned_t<T>;
        return static_cast<T>(static_cast<Bits>(a) * static_cast<Bits>(b));
    }
}

// a / b; 0 when b is 0.
template <std::signed_integral A, std::signed_integral B>
constexpr std::common_type_t<A, B> SafeDiv(A a, B b) {
    using T = std::common_type_t<A, B>;
    if (b == 0) {
        return 0;
    }
    return b == -1 ? WrapSubtract(T{0}, a) : static_cast<T>(a) / static_cast<T>(b);
}

// The remainder of a / b, with the sign of a; 0 when b is 0.
template <std::signed_integral A, std::signed_integral B>
constexpr std::common_type_t<A, B> SafeMod(A a, B b) {
    using T = std::common_type_t<A, B>;
    return b == 0 || b == -1 ? 0 : static_cast<T>(a) % static_cast<T>(b);
}

// The number without its fraction. NaN gives 0; what is too large gives the nearest whole number.
template <std::signed_integral T = int32_t>
constexpr T Truncate(double value) {
    using Limits = std::numeric_limits<T>;
    constexpr double Lowest = static_cast<double>(Limits::min());
    if (value != value) {
        return 0;
    }
    if (value >= -Lowest) {
        return Limits::max();
    }
    return value <= Lowest ? Limits::min() : static_cast<T>(value);
}

class MathUtil {
  public:
    // The lowest whole number has no opposite and stays as it is.
    template <class T>
    static constexpr T Abs(T value) {
        return value >= 0 ? value : WrapSubtract(T{0}, value);
    }

    // When one of the two is NaN, the answer is b.
    template <class T>
    static constexpr T Max(T a, T b) {
        return a >= b ? a : b;
    }
    template <class T>
    static constexpr T Min(T a, T b) {
        return a <= b ? a : b;
    }

    // a to the power of n, wrapping; 1 when n is 0 or less.
    static constexpr int32_t IntPow(int32_t a, int32_t n) {
        int32_t result = 1;
        for (; n > 0; n /= 2) {
            if (n % 2 == 1) {
                result = WrapMultiply(result, a);
            }
            a = WrapMultiply(a, a);
        }
        return result;
    }

    // About the square root: ten steps from above in whole numbers, which may end one too high.
    // 0 when n is 0 or less.
    static constexpr int32_t IntSqrt(int32_t n) {
        if (n <= 0) {
            return 0;
        }
        int64_t root = 1;
        while (root * root < n) {
            ++root;
        }
        for (int step = 0; step < 10; ++step) {
            root = (root + n / root) / 2;
        }
        return static_cast<int32_t>(root);
    }

    static constexpr double ToDegrees(double radians) { return radians * 180 / std::numbers::pi; }
    static constexpr double ToRadians(double degrees) { return degrees * std::numbers::pi / 180; }
};

}  // namespace heron
