#pragma once

#include <functional>

#include "framework/graphics/graphics.h"

namespace heron {

// A ring of one colour around a drawing, to make a person or thing stand out. `draw` paints it
// about (0, 0), inside the area; it is not shown itself, but what was drawn below it stays.
void DrawOutline(Graphics& g, Argb color, int thickness, const IntRect& area,
                 const std::function<void(Graphics&)>& draw, float x, float y);

}  // namespace heron
