#include "game/data/shop_text.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"

namespace heron {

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
        if (translate) {
            part = translate(part);
        } else {
            std::erase(part, NameMark);
        }
    }
    const std::string text = std::move(parts[0]);
    parts.erase(parts.begin());
    return TextUtil::FormatArgs(text, parts);
}

std::string CleanName(std::string_view name) {
    constexpr int Longest = 30;
    std::string clean(name);
    std::erase_if(clean, [](char c) { return static_cast<uint8_t>(c) < ' ' || c == '\x7F'; });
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
