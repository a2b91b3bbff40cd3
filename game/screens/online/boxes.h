#pragma once

#include <initializer_list>

#include "framework/graphics/graphics.h"

namespace heron {

// The boxes of which the online pages are made.

// `frames` from the outside in, each one unit thick.
void DrawFramedBox(Graphics& g, const IntRect& box, std::initializer_list<Argb> frames,
                   Argb filling);
// From top to bottom, in bands of four units. A box of a picture that moves up begins later: the
// colours by phase / 4 bands, and the first band is only phase % 4 high.
void DrawGradientBox(Graphics& g, const IntRect& box, Argb from, Argb to, int phase = 0);
// With a shadow inside, below and to the right.
void DrawShadedBox(Graphics& g, const IntRect& box, Argb frame, Argb shadow, Argb filling);
// A strip between two lines, or between two thick edges; a low one is all edge.
void DrawLinedBar(Graphics& g, const IntRect& bar, Argb line, Argb filling);
void DrawEdgedBar(Graphics& g, const IntRect& bar, Argb edge, Argb seam, Argb filling);
void DrawDottedLine(Graphics& g, int left, int right, int y, Argb color);

}  // namespace heron
