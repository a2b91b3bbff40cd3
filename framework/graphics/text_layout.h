#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/graphics/color.h"
#include "framework/graphics/font.h"

namespace heron {

// What is drawn behind the letters.
struct TextEdge {
    enum class Kind { None, Outline, Shadow };  // around them; once, a pixel right and down
    Kind kind = Kind::None;
    Argb color = 0;

    static TextEdge Make(Kind kind);  // in its usual colour: black, or black at a quarter

    bool operator==(const TextEdge&) const = default;
};

// A piece of text of one look. What is not given is as the context has it.
struct DrawCommand {
    std::string text;
    std::optional<int> size;  // a font size
    std::optional<Argb> color;
    std::optional<TextEdge> edge;
};

// A text cut into lines. Positions are canvas units from the left top corner of the block, with
// every line at its left.
//
// Markup: <co=RRGGBB> or <co=R,G,B> gives a colour, <sz=N> a font size, <ed=M> or <ed=M,RRGGBB> an
// edge (1 outline, 2 shadow), each up to its </co>, </sz>, </ed>. Tags nest; an open one ends with
// the text. Every other "<" is a character. A line feed ends a line; one at the end begins no new
// one.
struct TextLayout {
    struct Run {
        DrawCommand style;
        int pixelSize = 0;
        float x = 0, y = 0, width = 0;
        int line = 0;
        int firstLetter = 0;
    };

    std::vector<Run> runs;
    std::vector<float> lineWidths;
    float width = 0;      // of the longest line
    int height = 0;       // 0 for an empty text
    int letterCount = 0;  // characters without tags and line feeds
    FontStyle fontStyle = FontStyle::Plain;

    int LineCount() const { return static_cast<int>(lineWidths.size()); }
};

// How to lay out: font as it is shown; width 0 keeps the lines as they are; gap lies between lines.
struct TextLayoutOptions {
    Font font;
    float width = 0;
    int gap = 0;
    bool markup = true;

    bool operator==(const TextLayoutOptions& other) const {
        return font == other.font && font.GetPixelSize() == other.font.GetPixelSize() &&
               width == other.width && gap == other.gap && markup == other.markup;
    }
};

TextLayout MakeTextLayout(std::string_view text, const TextLayoutOptions& options);

// The text without its tags.
std::string WithoutMarkup(std::string_view text);

// Keeps the layouts that were used last.
class TextLayoutCache {
  public:
    std::shared_ptr<const TextLayout> Get(std::string_view text, const TextLayoutOptions& options);
    void Clear() { entries.clear(); }

  private:
    struct Entry {
        size_t hash;
        std::string text;
        TextLayoutOptions options;
        const FontFamily* family;
        std::shared_ptr<const TextLayout> layout;
        uint64_t lastUse;
    };

    std::vector<Entry> entries;
    uint64_t uses = 0;
};

}  // namespace heron
