/*
 * Turns a text with tags into lines of runs and keeps the finished layouts for reuse. LayoutMaker
 * first reads the tags and measures the letters, then cuts one line after another and splits each
 * into runs of one style, while width, height and letter count gather in the layout.
 * TextLayoutCache goes through this only when it has no layout for the same text, options and font
 * family.
 */
#include "framework/graphics/text_layout.h"

#include <algorithm>
#include <functional>

#include "framework/core/text/phrases.h"
#include "framework/graphics/text_markup.h"

namespace heron {

namespace {

class LayoutMaker {
  public:
    // The sizes of the styles must be known before the letters are measured, since each letter
    // takes its size from its style. Afterwards plain, advances and letters have one entry per
    // character, so one index serves all three.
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
            // An advance is a share of the letter size: 0.5 at 20 pixels moves on by 10.
            advances.push_back(advance * static_cast<float>(sizes[letter.style]));
        }
    }

    // Moves the layout out at the end, so a maker is good for one call.
    TextLayout Make() {
        layout.fontStyle = FontStyleOf();
        for (size_t start = 0; start < letters.size();) {
            const size_t end = FindLineEnd(plain, advances, start, options.width);
            AddLine(start, end);
            start = end;
            // Steps over the line feed that ended the line, so it gets into no run and is not
            // counted. A line cut for its width goes on with the very next letter.
            if (start < letters.size() && letters[start].character == U'\n') {
                ++start;
            }
        }
        // AddLine puts a gap under every line, and the one under the last is taken off here. Two
        // lines of 20 with a gap of 4 gather 48 and end at 44. An empty text has no line and stays
        // at 0.
        layout.height -= letters.empty() ? 0 : options.gap;
        return std::move(layout);
    }

  private:
    FontStyle FontStyleOf() const { return options.font.GetStyle(); }

    void AddLine(size_t start, size_t end) {
        // Only a line cut for its width loses the spaces at its end. Before a line feed or at the
        // end of the text they keep their width.
        const bool isWrapped = end < letters.size() && letters[end].character != U'\n';
        const int number = layout.LineCount();
        const int firstLetter = layout.letterCount;
        // Counted before the spaces are dropped, so that firstLetter in later lines still counts
        // them.
        layout.letterCount += static_cast<int>(end - start);
        while (isWrapped && end > start && letters[end - 1].character == U' ') {
            --end;
        }

        const size_t firstRun = layout.runs.size();
        float x = 0;
        int height = 0;
        for (size_t i = start; i < end; ++i) {
            // Runs are parted by the number of the style, not by its look, so two equal looks side
            // by side still make two runs.
            if (i == start || letters[i].style != letters[i - 1].style) {
                TextLayout::Run& run = layout.runs.emplace_back();
                run.style = marked.styles[letters[i].style];
                run.pixelSize = sizes[letters[i].style];
                run.x = x;
                run.line = number;
                run.firstLetter = firstLetter + static_cast<int>(i - start);
                height = std::max(height, run.pixelSize);
            }
            // The letters point into the caller's text. Copying their bytes here lets the layout
            // outlive it.
            layout.runs.back().style.text += letters[i].bytes;
            layout.runs.back().width += advances[i];
            x += advances[i];
        }
        // A line without letters has no run to give it a height, so it gets that of the font in
        // the options.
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

    // Only referred to, so the options must live until Make has returned.
    const TextLayoutOptions& options;
    const MarkedText marked;
    // Refers into `marked`, which has to be declared before it, since members are set up in that
    // order.
    const std::vector<MarkedLetter>& letters;
    std::u32string plain;
    std::vector<int> sizes;  // of each style, in pixels
    std::vector<float> advances;
    TextLayout layout;
};

}  // namespace

TextLayout MakeTextLayout(std::string_view text, const TextLayoutOptions& options) {
    return LayoutMaker(text, options).Make();
}

// The hash is compared first and the whole text last, so that most other entries drop out cheaply.
// The family belongs to the key because the advances come from it.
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
    // Makes room by dropping the entry with the oldest use. Whoever still holds its layout keeps
    // it through the shared pointer.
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
