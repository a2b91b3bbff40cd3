/*
 * Puts one line of text into the device's target, glyph by glyph. PaintLetters does so once in the
 * colour of the look, PaintEdge once or several times at shifted places in the colour of the edge,
 * and both go through PaintAt. PaintEdge leaves out the letters themselves, so for an edge behind
 * them it has to be called first.
 */
#include "framework/graphics/text_painter.h"

#include <algorithm>
#include <cmath>

#include "framework/core/text/utf8.h"
#include "platform/engine/device.h"

namespace heron {

namespace {

// Halves go up below zero too: 2.5 becomes 3 and -1.5 becomes -1. A text moved by whole pixels
// thus keeps its spacing.
int RoundToPixel(float value) {
    return static_cast<int>(std::floor(value + 0.5f));
}

void PaintAt(std::string_view text, const TextLook& look, FloatPoint place, engine::Color8 color) {
    engine::Device& device = engine::Device::Get();
    FontFamily& family = FontFamily::Current();
    // The small addition keeps a size like 19.9999 from being cut to 19.
    const int pixels = std::max(1, static_cast<int>(look.size + 0.001f));
    const int baseline = RoundToPixel(place.y + Font::Baseline * look.size);
    float width = 0;
    while (!text.empty()) {
        const FontFamily::Letter& letter = family.Find(Utf8::Take(text), look.style);
        if (letter.face) {
            // The width is summed unrounded and only the place is rounded, so errors do not add
            // up: with advances of 0.52 at size 20, letters start at 0, 10 and 21.
            const int x = RoundToPixel(place.x + width * look.size);
            const engine::GlyphBitmap& glyph = letter.face->Glyph(letter.character, pixels);
            device.Glyph(glyph, x, baseline, color);
            // A second copy a little to the right thickens the letter, by 3 pixels at size 48. The
            // advance stays the same.
            if (letter.isDouble) {
                device.Glyph(glyph, x + std::max(1, pixels / 16), baseline, color);
            }
        }
        // A letter without a face paints nothing but still takes its room.
        width += letter.advance;
    }
}

}  // namespace

void PaintLetters(std::string_view text, const TextLook& look, FloatPoint place) {
    PaintAt(text, look, place, ToColor8(look.color));
}

void PaintEdge(std::string_view text, const TextLook& look, FloatPoint place) {
    const engine::Color8 color = ToColor8(look.edge.color);
    // How far a ring lies from the letters, in whole pixels and at least one. Width 3 in two rings
    // gives 2 and 3. The small subtraction keeps 3.0001 from becoming 4.
    const auto reach = [&](int ring) {
        const float part = static_cast<float>(ring) / static_cast<float>(look.edgeRings);
        return std::max(1.0f, std::ceil(look.edgeWidth * part - 0.001f));
    };
    if (look.edge.kind == TextEdge::Kind::Shadow) {
        const float d = reach(look.edgeRings);
        PaintAt(text, look, {place.x + d, place.y + d}, color);
    } else if (look.edge.kind == TextEdge::Kind::Outline) {
        float last = 0;
        for (int ring = 1; ring <= look.edgeRings; ++ring) {
            const float d = reach(ring);
            // Narrow outlines can have several rings at one distance, as three rings at width 1
            // do. Painting them again would make a translucent edge denser.
            if (d == last) {
                continue;
            }
            last = d;
            for (const auto& [dx, dy] : {std::pair{-d, -d},
                                         {0.0f, -d},
                                         {d, -d},
                                         {-d, 0.0f},
                                         {d, 0.0f},
                                         {-d, d},
                                         {0.0f, d},
                                         {d, d}}) {
                PaintAt(text, look, {place.x + dx, place.y + dy}, color);
            }
        }
    }
}

}  // namespace heron
