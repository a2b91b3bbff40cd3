#include "framework/core/values/boxed_value.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <locale>
#include <sstream>
#include <stdexcept>
#include <type_traits>

#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"

namespace heron {

namespace {

template <class T, class... Format>
T ReadNumber(std::string_view text, Format... format) {
    T number{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number, format...);
    if (error == std::errc::result_out_of_range) {
        if constexpr (std::floating_point<T>) {
            // What is too small to tell from 0 is 0. from_chars calls it an error, streams don't.
            std::istringstream in{std::string(text)};
            in.imbue(std::locale::classic());
            if (in >> number) {
                return number;
            }
        }
        throw std::out_of_range("number too large: " + std::string(text));
    }
    if (error != std::errc() || stop != end) {
        throw std::invalid_argument("no number: \"" + std::string(text) + "\"");
    }
    return number;
}

// from_chars knows no plus sign; one before a minus must not slip through.
std::string_view WithoutPlus(std::string_view text) {
    const bool plus = text.size() > 1 && text[0] == '+' && text[1] != '-';
    return plus ? text.substr(1) : text;
}

// The zeros of all scripts; the other nine digits follow each.
constexpr std::array<char32_t, 37> Zeros{
    0x0030, 0x0660, 0x06F0, 0x07C0, 0x0966, 0x09E6, 0x0A66, 0x0AE6, 0x0B66, 0x0BE6,
    0x0C66, 0x0CE6, 0x0D66, 0x0DE6, 0x0E50, 0x0ED0, 0x0F20, 0x1040, 0x1090, 0x17E0,
    0x1810, 0x1946, 0x19D0, 0x1A80, 0x1A90, 0x1B50, 0x1BB0, 0x1C40, 0x1C50, 0xA620,
    0xA8D0, 0xA900, 0xA9D0, 0xA9F0, 0xAA50, 0xABF0, 0xFF10};

// What the C library says of a letter in a locale that knows all scripts.
bool IsOfClass(char32_t letter, int (*isOfClass)(wint_t, locale_t)) {
    static const locale_t known = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    static const locale_t locale = known ? known : newlocale(LC_CTYPE_MASK, "C", nullptr);
    return isOfClass(letter, locale) != 0;
}

template <class T>
std::string Digits(T value, int base) {
    char buffer[65];
    const auto result =
        std::to_chars(buffer, buffer + sizeof buffer, std::make_unsigned_t<T>(value), base);
    return {buffer, result.ptr};
}

template <class T>
std::string GeneralText(T value, int digits) {
    char buffer[64];
    const auto result =
        std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits);
    return {buffer, result.ptr};
}

}  // namespace

template <class T>
std::string BoxedValue<T>::ToString(T value) {
    if constexpr (std::same_as<T, bool>) {
        return value ? "True" : "False";
    } else if constexpr (std::same_as<T, char32_t>) {
        std::string text;
        Utf8::Append(text, value);
        return text;
    } else if constexpr (std::floating_point<T>) {
        return GeneralText(value, std::same_as<T, float> ? 7 : 15);
    } else {
        return std::to_string(value);
    }
}

template <class T>
T BoxedValue<T>::Parse(std::string_view text, int radix) requires BoxedWhole<T> {
    const std::string digits = TextUtil::Trim(text);
    if (radix == 16) {
        return static_cast<T>(ReadNumber<std::make_unsigned_t<T>>(digits, 16));
    }
    const int64_t number = ReadNumber<int64_t>(WithoutPlus(digits));
    if (number != static_cast<T>(number)) {
        throw std::out_of_range("number too large: " + digits);
    }
    return static_cast<T>(number);
}

template <class T>
T BoxedValue<T>::Parse(std::string_view text) requires std::floating_point<T> {
    const std::string digits = TextUtil::Trim(text);
    const T number = ReadNumber<T>(WithoutPlus(digits));
    if (!std::isfinite(number)) {
        throw std::invalid_argument("no number: \"" + digits + "\"");
    }
    return number;
}

template <class T>
T BoxedValue<T>::ParseOr(std::string_view text, T otherwise) requires BoxedWhole<T> {
    try {
        return Parse(text);
    } catch (const std::logic_error&) {
        return otherwise;
    }
}

template <class T>
std::string BoxedValue<T>::ToFormattedString(T value) requires BoxedWhole<T> {
    std::string text = std::to_string(value);
    const int first = value < 0 ? 1 : 0;
    for (int i = static_cast<int>(text.size()) - 3; i > first; i -= 3) {
        text.insert(static_cast<size_t>(i), 1, ',');
    }
    return text;
}

template <class T>
std::string BoxedValue<T>::ToBinaryString(T value) requires BoxedWhole<T> {
    return Digits(value, 2);
}

template <class T>
std::string BoxedValue<T>::ToOctalString(T value) requires BoxedWhole<T> {
    return Digits(value, 8);
}

template <class T>
std::string BoxedValue<T>::ToHexString(T value) requires BoxedWhole<T> {
    return Digits(value, 16);
}

template <class T>
bool BoxedValue<T>::IsDigit(T c) requires std::same_as<T, char32_t> {
    return std::ranges::any_of(Zeros, [c](T zero) { return c >= zero && c <= zero + 9; });
}

template <class T>
bool BoxedValue<T>::IsLowerCase(T c) requires std::same_as<T, char32_t> {
    return IsOfClass(c, iswlower_l);
}

template <class T>
bool BoxedValue<T>::IsUpperCase(T c) requires std::same_as<T, char32_t> {
    return IsOfClass(c, iswupper_l);
}

template class BoxedValue<bool>;
template class BoxedValue<uint8_t>;
template class BoxedValue<char32_t>;
template class BoxedValue<int16_t>;
template class BoxedValue<int32_t>;
template class BoxedValue<int64_t>;
template class BoxedValue<float>;
template class BoxedValue<double>;

}  // namespace heron
