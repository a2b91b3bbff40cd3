#include "framework/graphics/text_layout.h"

#include <algorithm>
#include <functional>

#include "framework/core/text/phrases.h"
#include "framework/graphics/text_markup.h"

namespace heron {

namespace {

// A long word may break between any two East Asian letters; only these stay with the one before or
// behind them.
constexpr std::u32string_view BeginsNoLine =
    U"、。，．・：；？！）」』】〉》ーぁぃぅぇぉっゃゅょァィゥェォッャュョ";
constexpr std::u32string_view EndsNoLine = U"（「『【〈《";
constexpr char32_t FirstEastAsian = 0x2E80;

bool IsIn(std::u32string_view marks, char32_t letter) {
    return marks.find(letter) != std::u32string_view::npos;
}

class LayoutMaker {
  public:
    LayoutMaker(std::string_view text, const TextLayoutOptions& layoutOptions)
        : options(layoutOptions),
          marked(ReadMarkup(text, layoutOptions.markup)),
          letters(marked.letters) {
        for (const DrawCommand& style : marked.styles) {
            Font font = options.font;
            if (style.size) {
                font.SetSize(*style.size);
            }
            sizes.push_back(font.GetPixelSize());
        }
        for (const MarkedLetter& letter : letters) {
            plain += letter.character;
            const float advance =
                FontFamily::Current().Find(letter.character, FontStyleOf()).advance;
            advances.push_back(advance * static_cast<float>(sizes[letter.style]));
        }
        isJapanese = std::ranges::any_of(plain, IsKana);
    }

    TextLayout Make() {
        layout.fontStyle = FontStyleOf();
        for (size_t start = 0; start < letters.size();) {
            const size_t end = LineEnd(start);
            AddLine(start, end);
            start = end;
            if (start < letters.size() && letters[start].character == U'\n') {
                ++start;
            }
        }
        layout.height -= letters.empty() ? 0 : options.gap;
        return std::move(layout);
    }

  private:
    using Rule = bool (LayoutMaker::*)(size_t) const;

    FontStyle FontStyleOf() const { return options.font.GetStyle(); }

    // Where the line that begins at `start` ends: at a line feed, where the next word or phrase
    // would not fit, or at the end of the text.
    size_t LineEnd(size_t start) const {
        float width = 0;
        for (size_t i = start; i < plain.size(); ++i) {
            if (plain[i] == U'\n') {
                return i;
            }
            width += advances[i];
            if (options.width > 0 && plain[i] != U' ' && width > options.width + 0.01f &&
                i > start) {
                return FindBreak(start, i);
            }
        }
        return plain.size();
    }

    // The last place up to `end` that suits a line, or that will do when a word is too long for it.
    size_t FindBreak(size_t start, size_t end) const {
        for (const Rule mayBreakBefore : {&LayoutMaker::BeginsWord, &LayoutMaker::MayTearBefore}) {
            for (size_t i = end; i > start; --i) {
                if ((this->*mayBreakBefore)(i)) {
                    return WithCompany(start, i, mayBreakBefore);
                }
            }
        }
        return end;
    }

    bool BeginsWord(size_t i) const {
        const char32_t last = plain[i - 1];
        if (last == U' ' || last == U'-') {
            return true;
        }
        if (!isJapanese) {
            return MayTearBefore(i);
        }
        const bool isEastAsian = last >= FirstEastAsian || plain[i] >= FirstEastAsian;
        return isEastAsian && !IsIn(BeginsNoLine, plain[i]) && BeginsPhrase(plain, i);
    }

    bool MayTearBefore(size_t i) const {
        return plain[i] >= FirstEastAsian && !IsIn(BeginsNoLine, plain[i]) &&
               !IsIn(EndsNoLine, plain[i - 1]);
    }

    // One Japanese letter and its full stop look lost on a last line: what stands before them joins
    // them there, unless that would leave as little behind.
    size_t WithCompany(size_t start, size_t lineBreak, Rule mayBreakBefore) const {
        constexpr size_t Few = 2;
        const size_t end = std::min(plain.find(U'\n', lineBreak), plain.size());
        if (end - lineBreak > Few || plain[lineBreak] < FirstEastAsian) {
            return lineBreak;
        }
        for (size_t i = lineBreak - 1; i - start > end - i; --i) {
            if ((this->*mayBreakBefore)(i)) {
                return i;
            }
        }
        return lineBreak;
    }

    void AddLine(size_t start, size_t end) {
        const bool isWrapped = end < letters.size() && letters[end].character != U'\n';
        const int number = layout.LineCount();
        const int firstLetter = layout.letterCount;
        layout.letterCount += static_cast<int>(end - start);
        while (isWrapped && end > start && letters[end - 1].character == U' ') {
            --end;
        }

        const size_t firstRun = layout.runs.size();
        float x = 0;
        int height = 0;
        for (size_t i = start; i < end; ++i) {
            if (i == start || letters[i].style != letters[i - 1].style) {
                TextLayout::Run& run = layout.runs.emplace_back();
                run.style = marked.styles[letters[i].style];
                run.pixelSize = sizes[letters[i].style];
                run.x = x;
                run.line = number;
                run.firstLetter = firstLetter + static_cast<int>(i - start);
                height = std::max(height, run.pixelSize);
            }
            layout.runs.back().style.text += letters[i].bytes;
            layout.runs.back().width += advances[i];
            x += advances[i];
        }
        height = start == end ? options.font.GetPixelSize() : height;

        // All letters of a line stand on one baseline.
        for (size_t i = firstRun; i < layout.runs.size(); ++i) {
            TextLayout::Run& run = layout.runs[i];
            run.y = static_cast<float>(layout.height) +
                    Font::Baseline * static_cast<float>(height - run.pixelSize);
        }
        layout.lineWidths.push_back(x);
        layout.width = std::max(layout.width, x);
        layout.height += height + options.gap;
    }

    const TextLayoutOptions& options;
    const MarkedText marked;
    const std::vector<MarkedLetter>& letters;
    std::u32string plain;
    bool isJapanese = false;
    std::vector<int> sizes;  // of each style, in pixels
    std::vector<float> advances;
    TextLayout layout;
};

}  // namespace

TextLayout MakeTextLayout(std::string_view text, const TextLayoutOptions& options) {
    return LayoutMaker(text, options).Make();
}

std::shared_ptr<const TextLayout> TextLayoutCache::Get(std::string_view text,
                                                       const TextLayoutOptions& options) {
    constexpr size_t Capacity = 64;
    const size_t hash = std::hash<std::string_view>()(text);
    const FontFamily* family = &FontFamily::Current();
    for (Entry& entry : entries) {
        if (entry.hash == hash && entry.options == options && entry.family == family &&
            entry.text == text) {
            entry.lastUse = ++uses;
            return entry.layout;
        }
    }
    if (entries.size() == Capacity) {
        entries.erase(
            std::min_element(entries.begin(), entries.end(),
                             [](const Entry& a, const Entry& b) { return a.lastUse < b.lastUse; }));
    }
    entries.push_back({hash, std::string(text), options, family,
                       std::make_shared<const TextLayout>(MakeTextLayout(text, options)), ++uses});
    return entries.back().layout;
}

}  // namespace heron
