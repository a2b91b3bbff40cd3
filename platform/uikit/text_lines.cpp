#include "platform/uikit/text_lines.h"

#include <algorithm>
#include <string>

#include "framework/core/text/phrases.h"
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

// One whose letters are known by their places.
struct Paragraph {
    explicit Paragraph(std::string_view text) {
        for (std::string_view rest = text; !rest.empty();) {
            letters += heron::Utf8::Take(rest);
            bytes.push_back(text.size() - rest.size());
        }
        isJapanese = std::ranges::any_of(letters, heron::IsKana);
    }

    // Where the line that begins at `start` ends.
    size_t FindLineEnd(size_t start, const Font& font, float width) const {
        float used = 0;
        size_t lastPhrase = start;
        size_t lastBreak = start;
        for (size_t i = start; i < letters.size(); ++i) {
            if (i > start && MayBreak(letters[i - 1], letters[i])) {
                lastBreak = i;
                if (!isJapanese || heron::BeginsPhrase(letters, i)) {
                    lastPhrase = i;
                }
            }
            used += font.Find(letters[i]).advance * font.size;
            if (used > width && i > start && letters[i] != U' ') {
                return lastPhrase > start ? lastPhrase : lastBreak > start ? lastBreak : i;
            }
        }
        return letters.size();
    }

    std::u32string letters;
    std::vector<size_t> bytes = {0};  // before each letter, and of all
    bool isJapanese = false;
};

}  // namespace

std::vector<std::string_view> BreakLines(std::string_view text, const Font& font, float width) {
    std::vector<std::string_view> lines;
    while (true) {
        const size_t paragraphEnd = text.find('\n');
        const Paragraph paragraph(text.substr(0, paragraphEnd));
        size_t start = 0;
        do {
            const size_t end = paragraph.FindLineEnd(start, font, width);
            const size_t first = paragraph.bytes[start];
            std::string_view line = text.substr(first, paragraph.bytes[end] - first);
            while (line.ends_with(' ')) {
                line.remove_suffix(1);
            }
            lines.push_back(line);
            start = end;
        } while (start < paragraph.letters.size());
        if (paragraphEnd == text.npos) {
            return lines;
        }
        text.remove_prefix(paragraphEnd + 1);
    }
}

}  // namespace uikit
