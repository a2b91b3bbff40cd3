#include "game/data/shop_text.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"

namespace heron {

namespace {

// Controls, and marks that only tell how the letters around them are set.
bool IsInvisible(char32_t letter) {
    constexpr std::array<std::pair<char32_t, char32_t>, 7> Ranges{{{0, 0x1F},
                                                                   {0x7F, 0x9F},
                                                                   {0xAD, 0xAD},
                                                                   {0x200B, 0x200F},
                                                                   {0x2028, 0x202E},
                                                                   {0x2060, 0x206F},
                                                                   {0xFEFF, 0xFEFF}}};
    return std::ranges::any_of(Ranges, [letter](const auto& range) {
        return letter >= range.first && letter <= range.second;
    });
}

}  // namespace

std::string JoinValues(std::initializer_list<std::string_view> values) {
    return TextUtil::Join({values.begin(), values.end()}, ValueSeparator);
}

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
        part = translate ? translate(part) : WithoutMark(part);
    }
    const std::string text = std::move(parts[0]);
    parts.erase(parts.begin());
    return TextUtil::FormatArgs(text, parts);
}

std::string CleanName(std::string_view name) {
    constexpr int Longest = 30;
    std::string clean;
    for (std::string_view rest = name; !rest.empty();) {
        const std::string_view before = rest;
        if (!IsInvisible(Utf8::Take(rest))) {
            clean += before.substr(0, before.size() - rest.size());
        }
    }
    clean = TextUtil::Replace(clean, "\\n", " ");  // which would be shown as a new line
    clean.resize(StringUtil::First(clean, Longest).size());
    return name.ends_with(NameMark) ? clean + NameMark : clean;
}

std::string GroupedNumber(int64_t value) {
    std::string digits = std::to_string(value);
    const size_t first = value < 0 ? 1 : 0;
    for (size_t i = digits.size(); i > first + 3;) {
        i -= 3;
        digits.insert(i, ",");
    }
    return digits;
}

}  // namespace heron
