#pragma once

#include <string_view>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/color.h"
#include "framework/graphics/text_layout.h"

namespace heron {

// How one line of text is painted. All sizes are in pixels of the target.
struct TextLook {
    FontStyle style = FontStyle::Plain;
    float size = 0;  // of the letters
    Argb color = Black;
    TextEdge edge;
    float edgeWidth = 1;  // how far the edge reaches; at least one pixel
    int edgeRings = 1;    // of an outline; more than one fill wide outlines
};

// Both paint into the device's target, under its clip and mask; `place` is the left top corner of
// the line. Letters are moved and scaled, never turned, and stand exactly as far apart as the font
// says, so that a drawn text is as wide as a measured one at every size.
void PaintLetters(std::string_view text, const TextLook& look, FloatPoint place);
void PaintEdge(std::string_view text, const TextLook& look, FloatPoint place);

}  // namespace heron
