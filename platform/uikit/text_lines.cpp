#include "platform/uikit/text_lines.h"

#include "framework/core/text/utf8.h"

namespace uikit {

namespace {

constexpr std::u32string_view ClosingMarks =
    U",.!?:;)]}、。，．・：；？！）］｝」』】〉》ーぁぃぅぇぉっゃゅょァィゥェォッャュョ";

// Belongs to a script that is written without blanks.
bool StandsAlone(char32_t character) {
    return character >= 0x2e80 && character < 0xff00;
}

bool MayBreak(char32_t before, char32_t after) {
    return after != U' ' && ClosingMarks.find(after) == ClosingMarks.npos &&
           (before == U' ' || StandsAlone(before) || StandsAlone(after));
}

// Where the first line of the text ends.
size_t FindLineEnd(std::string_view text, const Font& font, float width) {
    float used = 0;
    size_t lastBreak = 0;
    char32_t before = 0;
    for (std::string_view rest = text; !rest.empty();) {
        const size_t at = text.size() - rest.size();
        const char32_t character = heron::Utf8::Take(rest);
        if (at > 0 && MayBreak(before, character)) {
            lastBreak = at;
        }
        used += font.Find(character).advance * font.size;
        if (used > width && at > 0 && character != U' ') {
            return lastBreak > 0 ? lastBreak : at;
        }
        before = character;
    }
    return text.size();
}

}  // namespace

std::vector<std::string_view> BreakLines(std::string_view text, const Font& font, float width) {
    std::vector<std::string_view> lines;
    while (true) {
        const size_t paragraphEnd = text.find('\n');
        std::string_view paragraph = text.substr(0, paragraphEnd);
        do {
            std::string_view line = paragraph.substr(0, FindLineEnd(paragraph, font, width));
            paragraph.remove_prefix(line.size());
            while (line.ends_with(' ')) {
                line.remove_suffix(1);
            }
            lines.push_back(line);
        } while (!paragraph.empty());
        if (paragraphEnd == text.npos) {
            return lines;
        }
        text.remove_prefix(paragraphEnd + 1);
    }
}

}  // namespace uikit
