#include "framework/data/text/shown_markup.h"

#include <algorithm>
#include <array>
#include <vector>

#include "framework/core/bytes/hex.h"
#include "framework/core/text/string_util.h"
#include "framework/core/values/boxed_value.h"

namespace heron {

namespace {

constexpr std::array<std::string_view, 3> Openings = {"<co=", "<sz=", "<ed="};
constexpr std::array<std::string_view, 3> Closings = {"</co>", "</sz>", "</ed>"};
constexpr size_t ClosingLength = 5;
constexpr size_t HexColorLength = 6;
constexpr size_t LongestMark = 32;  // more than any tag or placeholder needs

// The length of the opening tag at the front; 0 when there is none.
size_t OpeningTagLength(std::string_view text) {
    const bool isTag = std::any_of(Openings.begin(), Openings.end(),
                                   [&](std::string_view tag) { return text.starts_with(tag); });
    const size_t end =
        isTag ? text.substr(0, LongestMark).find_first_of("<>", 1) : std::string_view::npos;
    return end != std::string_view::npos && text[end] == '>' ? end + 1 : 0;
}

// "FF8000" as "255,128,0"; anything else as it is.
std::string DecimalColor(std::string_view color) {
    const bool isHex = color.size() == HexColorLength &&
                       color.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
    if (!isHex) {
        return std::string(color);
    }
    const Bytes channels = Hex::Decode(color);
    return IntValue::ToString(channels[0]) + "," + IntValue::ToString(channels[1]) + "," +
           IntValue::ToString(channels[2]);
}

}  // namespace

size_t OpeningTagsLength(std::string_view text) {
    size_t length = 0;
    while (const size_t tag = OpeningTagLength(text.substr(length))) {
        length += tag;
    }
    return length;
}

size_t ClosingTagsLength(std::string_view text) {
    size_t length = 0;
    const auto isClosed = [&](std::string_view tag) {
        return text.substr(0, text.size() - length).ends_with(tag);
    };
    while (std::any_of(Closings.begin(), Closings.end(), isClosed)) {
        length += ClosingLength;
    }
    return length;
}

std::string CloseTags(std::string_view text) {
    std::vector<std::string_view> open;
    for (size_t i = text.find('<'); i != std::string_view::npos; i = text.find('<', i + 1)) {
        const std::string_view tag = text.substr(i);
        if (OpeningTagLength(tag) > 0) {
            open.push_back(*std::find_if(Closings.begin(), Closings.end(), [&](auto closing) {
                return closing.substr(2, 2) == tag.substr(1, 2);
            }));
            continue;
        }
        const auto closed = std::find(open.rbegin(), open.rend(), tag.substr(0, ClosingLength));
        if (closed != open.rend()) {
            open.erase(std::next(closed).base());
        }
    }
    std::string result(text);
    for (const std::string_view closing : open) {
        result += closing;
    }
    return result;
}

std::string NormalForm(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        size_t length = 1;
        if (text[0] == '{') {
            length = std::max<size_t>(text.substr(0, LongestMark).find('}') + 1, 1);
            result += StringUtil::ToLower(text.substr(0, length));
        } else if (text.starts_with(Openings[0]) && OpeningTagLength(text) > 0) {
            length = OpeningTagLength(text);
            const size_t start = Openings[0].size();
            result += Openings[0];
            result += DecimalColor(text.substr(start, length - start - 1));
            result += '>';
        } else {
            result += text[0];
        }
        text.remove_prefix(length);
    }
    return CloseTags(result);
}

}  // namespace heron
