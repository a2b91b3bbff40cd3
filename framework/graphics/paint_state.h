#pragma once

#include <cstdint>

#include "framework/graphics/color.h"
#include "framework/graphics/draw_pass.h"
#include "framework/graphics/font.h"
#include "framework/graphics/saved_values.h"

namespace heron {

// With what a context draws: colour, font, blending and tint. See BlendSettings and TintSettings
// for what their numbers do.
class PaintState {
  public:
    void SetColor(Argb newColor) { color = newColor; }
    void SetColorRGB(int r, int g, int b) { color = GetColorOfRGB(r, g, b); }
    void SetColorARGB(int r, int g, int b, int a) { color = GetColorOfARGB(r, g, b, a); }
    Argb GetColor() const { return color; }

    void SetFont(const Font& newFont);
    void SetNativeText(bool on) { font.SetNativeText(on); }  // stays with the next SetFont
    void SetFontSize(int sizeOrIndex) { font.SetSize(sizeOrIndex); }
    const Font& GetFont() const { return font; }
    void PushFont() { savedFonts.Push(font); }
    void PushFont(const Font& newFont);
    void PushFontSize(int sizeOrIndex);
    void PopFont();

    void SetBlendMode(int mode, int source, int destination);
    // With the destination that goes with it: mode 1 is translucent, mode 2 darkens.
    void SetBlendAlpha(int mode, int alpha) {
        SetBlendMode(mode, alpha, mode == 1 ? 255 - alpha : 255);
    }
    // What is drawn until PopBlend lets the ground through: 0 is unseen, 255 solid.
    void PushOpacity(int opacity) { PushBlendMode(1, opacity, 255 - opacity); }
    void ResetBlend() { SetBlendMode(0, 255, 0); }
    int GetBlendMode() const { return blend.mode; }
    int GetBlendAlpha() const { return blend.source; }
    void PushBlend() { savedBlends.Push(blend); }
    void PushBlendMode(int mode, int source, int destination);
    void PopBlend();

    // Throws std::invalid_argument for a mode outside 0..3.
    void SetTintMode(int mode, Argb tintColor);
    int GetTintMode() const { return tint.mode; }
    Argb GetTintColor() const { return tint.color; }
    void PushTint() { savedTints.Push(tint); }
    void PushTintMode(int mode, Argb tintColor);
    void PopTint();

    // What is painted later with equal distance lies over what has a lower order. Only off-screen
    // layers sort.
    void PushDrawOrder(int order);
    void PopDrawOrder();
    int GetDrawOrder() const { return drawOrder; }

  protected:
    struct PaintDepths {
        size_t fonts, blends, tints, drawOrders;
    };

    void ResetPaint();
    PaintDepths GetPaintDepths() const;
    void PopPaintTo(const PaintDepths& depths);

    const BlendSettings& GetBlend() const { return blend; }
    const TintSettings& GetTint() const { return tint; }

    // Changes whenever a later draw may need other passes or materials.
    uint32_t lookVersion = 0;

  private:
    Argb color = Black;
    Font font;
    BlendSettings blend;
    TintSettings tint;
    int drawOrder = 0;
    SavedValues<Font> savedFonts;
    SavedValues<BlendSettings> savedBlends;
    SavedValues<TintSettings> savedTints;
    SavedValues<int> savedDrawOrders;
};

}  // namespace heron
