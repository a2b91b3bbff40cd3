/*
 * Packs texts with their values, fills them in for display, and makes names and numbers fit to be
 * shown. PackText and JoinValues put ValueSeparator between the pieces and FillText splits at it
 * again, so both sides depend on the same mark. CleanName and IsBlankName share the ranges of
 * invisible letters; the blanks matter only to the second.
 */
#include "game/data/shop_text.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>
#include <vector>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"

namespace heron {

namespace {

using LetterRange = std::pair<char32_t, char32_t>;

// Both ends of a range belong to it, so a single letter is written as a pair of equals.
bool IsIn(std::span<const LetterRange> ranges, char32_t letter) {
    return std::ranges::any_of(ranges, [letter](const LetterRange& range) {
        return letter >= range.first && letter <= range.second;
    });
}

// Controls, and marks that only tell how the letters around them are set.
bool IsInvisible(char32_t letter) {
    constexpr std::array<LetterRange, 7> Ranges{{{0, 0x1F},
                                                 {0x7F, 0x9F},
                                                 {0xAD, 0xAD},
                                                 {0x200B, 0x200F},
                                                 {0x2028, 0x202E},
                                                 {0x2060, 0x206F},
                                                 {0xFEFF, 0xFEFF}}};
    return IsIn(Ranges, letter);
}

// Blanks of every width, and what only changes the letter before it.
bool IsBlank(char32_t letter) {
    // CleanName leaves these in, as they have a use between visible letters. A name made of
    // nothing else still counts as blank.
    constexpr std::array<LetterRange, 13> Ranges{{{' ', ' '},
                                                  {0xA0, 0xA0},
                                                  {0x34F, 0x34F},
                                                  {0x115F, 0x1160},
                                                  {0x2000, 0x200A},
                                                  {0x202F, 0x202F},
                                                  {0x205F, 0x205F},
                                                  {0x2800, 0x2800},
                                                  {0x3000, 0x3000},
                                                  {0x3164, 0x3164},
                                                  {0xFE00, 0xFE0F},
                                                  {0xFFA0, 0xFFA0},
                                                  {0xE0000, 0xE0FFF}}};
    return IsIn(Ranges, letter);
}

// The tags of a text begin with a bracket and a letter or a slash. This bracket begins none.
std::string WithoutTags(std::string_view name) {
    std::string shown;
    for (size_t i = 0; i < name.size(); i++) {
        // Going byte by byte is enough, since no byte of a longer UTF-8 letter equals a bracket, a
        // slash or a plain letter. A bracket at the very end is taken as followed by a blank and
        // stays.
        const char next = i + 1 < name.size() ? name[i + 1] : ' ';
        const bool isTag = name[i] == '<' && (next == '/' || (next >= 'a' && next <= 'z'));
        shown += isTag ? std::string("\u2039") : std::string(1, name[i]);
    }
    return shown;
}

}  // namespace

std::string JoinValues(std::initializer_list<std::string_view> values) {
    return TextUtil::Join({values.begin(), values.end()}, ValueSeparator);
}

// A value made by JoinValues counts as several: with "a" and "b" joined in it, FillText puts "a"
// for {0} and "b" for {1}.
std::string PackText(std::string_view text, std::initializer_list<std::string_view> values) {
    std::string packed(text);
    for (const std::string_view value : values) {
        packed += ValueSeparator;
        packed += value;
    }
    return packed;
}

std::string FillText(std::string_view packed, const Translate& translate) {
    std::vector<std::string> parts = TextUtil::SplitPlain(packed, ValueSeparator);
    if (parts.empty()) {
        return {};
    }
    for (std::string& part : parts) {
        // Each part is translated before anything is filled in, so `translate` sees the text with
        // its placeholders and can look it up whatever the values are.
        part = translate ? translate(part) : WithoutMark(part);
    }
    const std::string text = std::move(parts[0]);
    // With the text itself gone, the first value has index 0 and matches {0}.
    parts.erase(parts.begin());
    return TextUtil::FormatArgs(text, parts);
}

std::string CleanName(std::string_view name) {
    constexpr int Longest = 30;
    std::string clean;
    for (std::string_view rest = name; !rest.empty();) {
        const std::string_view before = rest;
        // Take shortens `rest` by one letter, so the difference in size to `before` is the number
        // of bytes to copy.
        if (!IsInvisible(Utf8::Take(rest))) {
            clean += before.substr(0, before.size() - rest.size());
        }
    }
    // This comes after the invisible letters are gone; otherwise one between the backslash and the
    // n would hide the pair.
    clean = TextUtil::Replace(clean, "\\n", " ");  // which would be shown as a new line
    clean = WithoutTags(clean);
    // The cut is made last, so the 30 letters are counted in what will be shown.
    clean.resize(StringUtil::First(clean, Longest).size());
    // The name as it came is asked, because the cut may have taken its end away.
    return name.ends_with(NameMark) ? clean + NameMark : clean;
}

// An empty name is blank too.
bool IsBlankName(std::string_view name) {
    while (!name.empty()) {
        const char32_t letter = Utf8::Take(name);
        if (!IsInvisible(letter) && !IsBlank(letter)) {
            return false;
        }
    }
    return true;
}

std::string GroupedNumber(int64_t value) {
    std::string digits = std::to_string(value);
    const size_t first = value < 0 ? 1 : 0;
    // Going from the end keeps the places still to come unmoved: 1234567 gets commas at 4 and then
    // at 1. Counting the sign in `first` keeps -123456 from becoming -,123,456.
    for (size_t i = digits.size(); i > first + 3;) {
        i -= 3;
        digits.insert(i, ",");
    }
    return digits;
}

}  // namespace heron
