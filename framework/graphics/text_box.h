#pragma once

#include <string_view>

#include "framework/graphics/anchor.h"
#include "framework/graphics/color.h"

namespace heron {

class Graphics;

// A text wrapped into a rectangle.
class TextBox {
  public:
    // Looks the text up, wraps it at w in g's font and places it by the anchor: without a
    // horizontal bit at the left, without a vertical one in the middle. A block higher than h
    // starts at y; nothing is cut off. `gap` lies between the lines.
    static void Draw(Graphics& g, float x, float y, float w, float h, std::string_view text,
                     Argb color, int gap = 4, Anchor anchor = Anchor());
};

}  // namespace heron
