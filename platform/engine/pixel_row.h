#pragma once

#include <cstdint>

#include "platform/engine/device.h"

namespace engine {

// The arithmetic of painting, a row of pixels at a time. First a row of texels is prepared in
// place: texels that a pass leaves out, or that a mask hides, get alpha 0, which changes no pixel
// under any blend. Then the row is blended into the target. Channels run from 0 to 255, and every
// result is rounded to the nearest value, in whole numbers, so that it is the same on every
// machine.

void KeepTexels(Pixels which, Color8* row, int count);
void TintRow(Color8 tint, Color8* row, int count);  // tint.a is the amount
void MultiplyRow(Color8 color, Color8* row, int count);
void HideMasked(const uint8_t* mask, bool hideInside, Color8* row, int count);
void WriteMask(const Color8* row, uint8_t* mask, int count);  // sets what the row would paint

// A target without alpha keeps its 255.
void BlendRow(Blend blend, bool targetHasAlpha, const Color8* row, Color8* target, int count);

}  // namespace engine
