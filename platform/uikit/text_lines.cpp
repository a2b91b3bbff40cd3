#include "platform/uikit/text_lines.h"

#include <string>

#include "framework/core/text/phrases.h"
#include "framework/core/text/utf8.h"

namespace uikit {

std::vector<std::string_view> BreakLines(std::string_view text, const Font& font, float width) {
    std::u32string letters;
    std::vector<float> widths;
    std::vector<size_t> bytes = {0};  // before each letter, and of all
    for (std::string_view rest = text; !rest.empty();) {
        letters += heron::Utf8::Take(rest);
        widths.push_back(font.Find(letters.back()).advance * font.size);
        bytes.push_back(text.size() - rest.size());
    }
    std::vector<std::string_view> lines;
    for (size_t start = 0;;) {
        const size_t end = heron::FindLineEnd(letters, widths, start, width);
        std::string_view& line =
            lines.emplace_back(text.substr(bytes[start], bytes[end] - bytes[start]));
        while (line.ends_with(' ')) {
            line.remove_suffix(1);
        }
        if (end == letters.size()) {
            return lines;
        }
        start = letters[end] == U'\n' ? end + 1 : end;
    }
}

}  // namespace uikit
