#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/graphics/anchor.h"
#include "framework/graphics/text_layout.h"

namespace heron {

class Graphics;

// The settings that hold for every drawn text.
struct TextSettings {
    bool richText = true;      // "<" may begin a tag
    bool useTagColors = true;  // off while shadows and outlines are drawn: they have one colour
    int lineSpacing = 4;       // between the lines of a text with line feeds, in canvas units
    float outlineWidth = 1;    // in canvas units
    int outlinePasses = 0;     // further rings inside the outermost
};

// Texts of several lines or several looks. None of these operations looks a text up: that is done
// once, by whoever takes the text from the game.
class DrawSystem {
  public:
    static TextSettings& Settings();

    // Whether "<" may begin a tag: what the thread has pushed last, else the setting. A pop answers
    // what held until then.
    static bool IsRichText();
    static void PushRichText(bool on);
    static bool PopRichText();

    // With a width lines are wrapped; the gap lies between them. Layouts are cached.
    static std::shared_ptr<const TextLayout> Layout(std::string_view text, const Font& font,
                                                    float width, int gap);

    // The width of a text: of its longest line, without its tags.
    static float Width(std::string_view text, const Font& font);

    // Draws a text in g's font. With a width its lines are wrapped and stand in x to x + width;
    // without one they stand about x. No vertical bit means top.
    static void DrawLayout(Graphics& g, std::string_view text, Argb color, Anchor anchor, float x,
                           float y, float width, int gap);

    static std::string PlainText(std::string_view text) { return WithoutMarkup(text); }

    // To be called when a language or its translation changes.
    static void ClearCache();
};

}  // namespace heron
