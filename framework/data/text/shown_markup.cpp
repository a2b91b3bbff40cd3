#include "framework/data/text/shown_markup.h"

#include <algorithm>
#include <array>
#include <vector>

#include "framework/core/boxed_value.h"
#include "framework/core/hex.h"
#include "framework/core/string_util.h"

namespace heron {

namespace {

constexpr std::array<std::string_view, 3> Openings = {"<co=", "<sz=", "<ed="};
constexpr std::array<std::string_view, 3> Closings = {"</co>", "</sz>", "</ed>"};
constexpr size_t ClosingLength = 5;
constexpr size_t HexColorLength = 6;

// The length of the opening tag at the front; 0 when there is none.
size_t OpeningTagLength(std::string_view text) {
    const bool isTag = std::any_of(Openings.begin(), Openings.end(),
                                   [&](std::string_view tag) { return text.starts_with(tag); });
    return isTag ? text.find('>') + 1 : 0;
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
    size_t done = 0;
    for (size_t i = text.find_first_of("{<"); i != std::string_view::npos;
         i = text.find_first_of("{<", done)) {
        result += text.substr(done, i - done);
        const std::string_view rest = text.substr(i);
        const size_t end = rest.find(rest[0] == '{' ? '}' : '>');
        done = end == std::string_view::npos ? i + 1 : i + end + 1;
        const std::string_view piece = text.substr(i, done - i);
        if (piece.starts_with('{')) {
            result += StringUtil::ToLower(piece);
        } else if (piece.starts_with(Openings[0]) && piece.ends_with('>')) {
            const std::string_view color = piece.substr(4, piece.size() - 5);
            result.append(Openings[0]).append(DecimalColor(color)).append(">");
        } else {
            result += piece;
        }
    }
    result += text.substr(done);
    return CloseTags(result);
}

}  // namespace heron
