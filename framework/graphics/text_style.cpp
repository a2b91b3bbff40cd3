/*
 * Reads a text style from words parted by spaces: the first letter of a word chooses the field,
 * the rest is its value. Parse cuts the words and ReadWord fills the fields, while Offset::Apply
 * later uses what was read for x and y on a coordinate. A word that cannot be read is logged,
 * changes nothing and does not stop the rest.
 */
#include "framework/graphics/text_style.h"

#include <charconv>
#include <cmath>
#include <optional>
#include <string>

#include "framework/core/maths/math_util.h"
#include "framework/core/program/debug_log.h"

namespace heron {

namespace {

constexpr std::string_view OffsetSigns = "=+-*/";  // in the order of Offset::Kind

// The whole text must be a number, so "12px" and an empty text give nothing. Being unsigned it
// takes no minus sign either.
std::optional<uint32_t> ReadNumber(std::string_view text, int base = 10) {
    uint32_t number = 0;
    const char* end = text.data() + text.size();
    const auto [last, error] = std::from_chars(text.data(), end, number, base);
    const bool whole = error == std::errc() && last == end && number <= 0xFFFFFF;
    return whole ? std::optional(number) : std::nullopt;
}

// "+1.5" is Add and 15.
bool ReadOffset(std::string_view text, TextStyle::Offset& offset) {
    const size_t kind = text.empty() ? std::string_view::npos : OffsetSigns.find(text[0]);
    if (kind == std::string_view::npos) {
        return false;
    }
    text.remove_prefix(1);
    const size_t point = text.find('.');
    const auto whole = ReadNumber(text.substr(0, point));
    const auto tenth = point == std::string_view::npos ? 0u : ReadNumber(text.substr(point + 1));
    // With these limits the tenths stay below a million and fit an int. "1.25" is refused, since
    // 25 is more than 9, and so is "1." with nothing behind the point.
    if (!whole || *whole > 99999 || !tenth || *tenth > 9) {
        return false;
    }
    offset = {static_cast<TextStyle::Offset::Kind>(kind), static_cast<int>(*whole * 10 + *tenth)};
    return true;
}

// Needs a word of at least one character, which Parse makes sure of.
bool ReadWord(std::string_view word, TextStyle& style) {
    const std::string_view value = word.substr(1);
    if (word[0] == 'x' || word[0] == 'y') {
        return ReadOffset(value, word[0] == 'x' ? style.x : style.y);
    }
    // "oFF8000" gives 0xFFFF8000. With any other length the word goes on to the fields below,
    // finds none and is refused.
    if (word[0] == 'o' && value.size() == 6) {
        const auto color = ReadNumber(value, 16);
        style.outlineColor = color ? 0xFF000000 | *color : style.outlineColor;
        return color.has_value();
    }
    int* field = word[0] == 's' ? &style.size : word[0] == 'a' ? &style.anchor : nullptr;
    const auto number = ReadNumber(value);
    if (!field || !number || *number > 1000) {
        return false;
    }
    *field = static_cast<int>(*number);
    return true;
}

}  // namespace

float TextStyle::Offset::Apply(float coordinate) const {
    // Tenths of 15 are 1.5 here, so a coordinate of 100 becomes 1.5, 101.5, 98.5 or 150 for the
    // first four kinds.
    const float value = static_cast<float>(tenths) / 10;
    switch (kind) {
        case Kind::Set:
            return value;
        case Kind::Add:
            return coordinate + value;
        case Kind::Subtract:
            return coordinate - value;
        case Kind::Multiply:
            return coordinate * value;
        case Kind::Divide:
            // "/0" passes the reading, so the division by zero is kept out here and the coordinate
            // stays.
            return value == 0 ? coordinate : coordinate / value;
    }
    return coordinate;
}

// When a field is named twice, the later word wins.
TextStyle TextStyle::Parse(std::string_view text) {
    TextStyle style;
    while (!text.empty()) {
        const std::string_view word = text.substr(0, text.find(' '));
        // The last word has no space behind it, hence the limit. Two spaces in a row give an empty
        // word, which is passed over without a log entry.
        text.remove_prefix(std::min(text.size(), word.size() + 1));
        if (!word.empty() && !ReadWord(word, style)) {
            DebugLog::Log("Unknown text style: " + std::string(word));
        }
    }
    return style;
}

}  // namespace heron
