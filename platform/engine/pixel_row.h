#pragma once

#include <cstddef>
#include <cstdint>

#include "platform/engine/device.h"

namespace engine {

// The arithmetic of painting, a row of pixels at a time. Texels are coloured, hidden where a mask
// says so, and blended into the target. Channels run from 0 to 255, and every result is rounded to
// the nearest value in whole numbers, so that it is the same on every machine.
//
// A texel with alpha 0 changes nothing under any blend: so are texels left out. What an operation
// reads and what it writes must not overlap.

struct Coloring {
    Color8 factor{255, 255, 255, 255};
    Color8 tint{0, 0, 0, 0};  // mixed in before the factor; its alpha is the amount
    Pixels pixels = Pixels::All;

    bool operator==(const Coloring&) const = default;
};

void ColorRow(const Coloring& coloring, const Color8* from, Color8* to, int count);

// One colour, as opaque as the coverage says.
void ColorCoverage(Color8 color, const uint8_t* coverage, Color8* to, int count);

// Keeps what lies inside the mask, or outside of it.
void MaskRow(const uint8_t* mask, bool inside, const Color8* from, Color8* to, int count);

// Sets the mask wherever the row would paint.
void WriteMask(const Color8* row, uint8_t* mask, int count);

enum class Opacity { None, Mixed, Full };
Opacity FindOpacity(const Color8* row, int count);

// A rectangle of pixels on its way into a target. The steps lead from row to row; with `fromStep` 0
// every row of the target gets the same pixels.
struct Block {
    const Color8* from;
    ptrdiff_t fromStep;
    Color8* to;
    ptrdiff_t toStep;
    int width;
    int height;
};

// Blends a block into its target. Without alpha the target keeps its 255.
using BlendBlock = void (*)(const Block& block);
BlendBlock FindBlend(Blend blend, bool targetHasAlpha);

void CopyBlock(const Block& block);
void CopySolid(const Block& block);  // leaves out those that are not
void FillBlock(const Block& block);  // with the first pixel

}  // namespace engine
