#pragma once

#include <cstdint>

#include "platform/engine/device.h"

namespace engine {

// The arithmetic of painting, a row of pixels at a time. Texels are coloured, hidden where a mask
// says so, and blended into the target. Channels run from 0 to 255, and every result is rounded to
// the nearest value in whole numbers, so that it is the same on every machine.
//
// A texel with alpha 0 changes nothing under any blend: so are texels left out. The rows that an
// operation reads and writes must not overlap.

struct Coloring {
    Color8 factor{255, 255, 255, 255};
    Color8 tint{0, 0, 0, 0};  // mixed in before the factor; its alpha is the amount
    Pixels pixels = Pixels::All;

    bool operator==(const Coloring&) const = default;
};

void ColorRow(const Coloring& coloring, const Color8* from, Color8* to, int count);

// Keeps what lies inside the mask, or outside of it.
void MaskRow(const uint8_t* mask, bool inside, const Color8* from, Color8* to, int count);

// Sets the mask wherever the row would paint.
void WriteMask(const Color8* row, uint8_t* mask, int count);

// Blends a row into a target. Without alpha the target keeps its 255.
using BlendRow = void (*)(const Color8* row, Color8* target, int count);
BlendRow FindBlendRow(Blend blend, bool targetHasAlpha);

}  // namespace engine
