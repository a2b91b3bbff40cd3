#pragma once

#include <initializer_list>

#include "framework/graphics/graphics.h"

namespace heron {

// The boxes of which the online pages are made.

// `frames` from the outside in, each one unit thick.
void DrawFramedBox(Graphics& g, const IntRect& box, std::initializer_list<Argb> frames,
                   Argb filling);
// From top to bottom, in bands of four units.
void DrawGradientBox(Graphics& g, const IntRect& box, Argb from, Argb to);
// A broad strip between two thick edges.
void DrawEdgedBar(Graphics& g, const IntRect& bar, Argb edge, Argb seam, Argb filling);
void DrawDottedLine(Graphics& g, int left, int right, int y, Argb color);

}  // namespace heron
