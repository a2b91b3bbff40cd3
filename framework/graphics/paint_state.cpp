/*
 * Changes the current font, blend, tint and draw order and keeps a separate stack of saved values
 * for each. A push saves the present value before the new one is set; a pop on an empty stack
 * changes nothing. Changes of blend, tint and draw order raise lookVersion, changes of the font do
 * not.
 */
#include "framework/graphics/paint_state.h"

#include <stdexcept>

namespace heron {

void PaintState::SetFont(const Font& newFont) {
    // Read before the font is overwritten: the native text setting survives a change of font.
    const bool isNative = font.IsNativeText();
    font = newFont;
    font.SetNativeText(isNative);
    font.RefreshPercent();
}

void PaintState::PushFont(const Font& newFont) {
    PushFont();
    SetFont(newFont);
}

void PaintState::PushFontSize(int sizeOrIndex) {
    PushFont();
    font.SetSize(sizeOrIndex);
}

void PaintState::PopFont() {
    if (const auto saved = savedFonts.Pop()) {
        // Takes the saved font whole, so the native text setting also returns to that of the push.
        font = *saved;
    }
}

void PaintState::SetBlendMode(int mode, int source, int destination) {
    blend = BlendSettings::Make(mode, source, destination);
    ++lookVersion;
}

void PaintState::PushBlendMode(int mode, int source, int destination) {
    PushBlend();
    SetBlendMode(mode, source, destination);
}

void PaintState::PopBlend() {
    if (const auto saved = savedBlends.Pop()) {
        blend = *saved;
        ++lookVersion;
    }
}

void PaintState::SetTintMode(int mode, Argb tintColor) {
    if (mode < 0 || mode > 3) {
        throw std::invalid_argument("there is no such tint mode");
    }
    tint = {mode, tintColor};
    ++lookVersion;
}

void PaintState::PushTintMode(int mode, Argb tintColor) {
    PushTint();
    SetTintMode(mode, tintColor);
}

void PaintState::PopTint() {
    if (const auto saved = savedTints.Pop()) {
        tint = *saved;
        ++lookVersion;
    }
}

void PaintState::PushDrawOrder(int order) {
    savedDrawOrders.Push(drawOrder);
    drawOrder = order;
    ++lookVersion;
}

void PaintState::PopDrawOrder() {
    if (const auto saved = savedDrawOrders.Pop()) {
        drawOrder = *saved;
        ++lookVersion;
    }
}

void PaintState::ResetPaint() {
    // Comes first, since pops would overwrite the values set below. The font is not reset further:
    // it ends as it was before the oldest push still open.
    PopPaintTo({0, 0, 0, 0});
    color = Black;
    drawOrder = 0;
    ResetBlend();
    SetTintMode(0, 0);
}

PaintState::PaintDepths PaintState::GetPaintDepths() const {
    return {savedFonts.Depth(), savedBlends.Depth(), savedTints.Depth(), savedDrawOrders.Depth()};
}

// Undoes pushes made since GetPaintDepths: with 2 noted and 5 now, three are popped. A stack that
// is already shallower stays as it is.
void PaintState::PopPaintTo(const PaintDepths& depths) {
    while (savedFonts.Depth() > depths.fonts) {
        PopFont();
    }
    while (savedBlends.Depth() > depths.blends) {
        PopBlend();
    }
    while (savedTints.Depth() > depths.tints) {
        PopTint();
    }
    while (savedDrawOrders.Depth() > depths.drawOrders) {
        PopDrawOrder();
    }
}

}  // namespace heron
