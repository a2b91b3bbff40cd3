#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace heron {

template <class T>
concept BoxedWhole = std::same_as<T, uint8_t> || std::same_as<T, int16_t> ||
    std::same_as<T, int32_t> || std::same_as<T, int64_t>;

// One value that never changes, and what plain values of its kind can do: IntValue::Parse("42"),
// LongValue::ToFormattedString(money). Nothing here depends on the system's language.
template <class T>
class BoxedValue {
  public:
    explicit constexpr BoxedValue(T initial) : value(initial) {}
    constexpr T GetValue() const { return value; }
    std::string ToString() const { return ToString(value); }
    constexpr bool operator==(const BoxedValue&) const = default;

    // True or False, a character, or a number in decimal: a float with up to 7 digits, a double
    // with up to 15.
    static std::string ToString(T value);

    // Blanks may stand around the number and a sign before it. Radix 16 takes hexadecimal digits
    // without sign, which fill the bits (FFFFFFFF is -1 as an int); every other radix is decimal.
    // std::invalid_argument for what is no number, std::out_of_range for one that does not fit.
    static T Parse(std::string_view text, int radix = 10) requires BoxedWhole<T>;
    static T Parse(std::string_view text) requires std::floating_point<T>;

    // Another number for a text that is none.
    static T ParseOr(std::string_view text, T otherwise) requires BoxedWhole<T>;

    static bool IsNaN(T value) requires std::floating_point<T> { return std::isnan(value); }
    static bool IsInfinite(T value) requires std::floating_point<T> { return std::isinf(value); }

    // With a comma before every three digits: -1,234,567.
    static std::string ToFormattedString(T value) requires BoxedWhole<T>;

    // The bits of the value; negative ones have all their digits.
    static std::string ToBinaryString(T value) requires BoxedWhole<T>;
    static std::string ToOctalString(T value) requires BoxedWhole<T>;
    static std::string ToHexString(T value) requires BoxedWhole<T>;

    // ASCII only, for names of files and keys; every other character stays as it is.
    static constexpr T ToLowerCase(T c) requires std::same_as<T, char32_t> {
        return c >= 'A' && c <= 'Z' ? c + 'a' - 'A' : c;
    }
    static constexpr T ToUpperCase(T c) requires std::same_as<T, char32_t> {
        return c >= 'a' && c <= 'z' ? c + 'A' - 'a' : c;
    }

    // Of any script.
    static bool IsDigit(T c) requires std::same_as<T, char32_t>;
    static bool IsLowerCase(T c) requires std::same_as<T, char32_t>;
    static bool IsUpperCase(T c) requires std::same_as<T, char32_t>;

  private:
    T value;
};

using BoolValue = BoxedValue<bool>;
using ByteValue = BoxedValue<uint8_t>;
using CharValue = BoxedValue<char32_t>;
using ShortValue = BoxedValue<int16_t>;
using IntValue = BoxedValue<int32_t>;
using LongValue = BoxedValue<int64_t>;
using FloatValue = BoxedValue<float>;
using DoubleValue = BoxedValue<double>;

}  // namespace heron
