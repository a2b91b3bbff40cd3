#pragma once

#include <string_view>

#include "framework/graphics/font_family.h"

namespace heron {

class Graphics;
struct TextStyle;

// The size and style in which a text is measured and drawn. A font is a small value; the font files
// behind it follow the language.
class Font {
  public:
    static constexpr float Baseline = 0.86f;  // below the top of a line, in pixel sizes

    // The size may be an index: 0, 1 and 2 are 12, 14 and 17 pixels. From 3 on it is in pixels.
    explicit Font(int sizeOrIndex = 0);

    // With isIndex false the size is always in pixels. Throws std::out_of_range for a negative
    // index.
    void SetSize(int newSize, bool isIndex = true);
    int GetSize() const { return size; }
    int GetPixelSize() const { return pixelSize; }  // also the height of a line
    float GetHalfPixelSize() const { return static_cast<float>(pixelSize) * 0.5f; }

    void SetStyle(FontStyle newStyle) { style = newStyle; }
    FontStyle GetStyle() const { return style; }

    // Texts come as pictures from the device; see TextImageCache. It is asked for letters of
    // NativeSize when they are to be so many pixels high.
    void SetNativeText(bool on) { isNative = on; }
    bool IsNativeText() const { return isNative; }
    static int NativeSize(float pixels);

    // The width of a text as it is drawn, in canvas units: looked up, shrunk and without its
    // markup. A text of several lines is as wide as its longest. StringWidth cuts off the fraction.
    int StringWidth(std::string_view text) const;
    int StringWidth(const TextStyle& textStyle, std::string_view text) const;
    float MeasureWidth(std::string_view text) const;
    float MeasureWidth(const TextStyle& textStyle, std::string_view text) const;
    // Of one line just as it stands, in this very size.
    float LineWidth(std::string_view text) const;

    // Draws in this font, whatever font the context has.
    void DrawString(Graphics& g, std::string_view text, float x, float y) const;

    // In a translated text letters are drawn at 83 percent of their size unless the text brings a
    // size of its own. Callers that fit texts themselves switch that off for a while.
    static void PushAutoShrink(bool on);
    static void PopAutoShrink();
    static void ResetAutoShrink();
    bool ShouldShrink() const;
    int GetShrunkSize() const;

    // The font in which a text without a style, or with this one, is really drawn. It does not
    // shrink again, and neither does one with an exact size.
    Font Shown() const;
    Font Shown(const TextStyle& textStyle) const;
    Font WithExactSize(int newSize) const;

    // A language may ask for smaller or larger letters everywhere. Fonts made later have the new
    // size, contexts take it with their next SetFont.
    static void SetDefaultPercent(int newPercent);
    void RefreshPercent();

    // Moves lines that are placed by their top, in canvas units at 100 percent.
    static void SetLineOffset(float offset);
    float GetLineOffset() const;

    bool operator==(const Font& other) const { return size == other.size && style == other.style; }

  private:
    int size = 0;
    int pixelSize = 0;
    int percent;
    bool sizeIsIndex = true;
    bool isNative = false;
    bool shrinks = true;
    FontStyle style = FontStyle::Plain;
};

}  // namespace heron
