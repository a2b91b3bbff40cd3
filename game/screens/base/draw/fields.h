#pragma once

#include <string_view>

#include "framework/graphics/graphics.h"

namespace heron {

// A text for which there is only so much room, in the current colour. One that is wider is drawn in
// smaller letters on the same line, and if they don't help, without its end.
void DrawField(Graphics& g, std::string_view text, int width, Anchor anchor, float x, float y);
// The same with an edge around the letters.
void DrawFieldOutlined(Graphics& g, std::string_view text, int width, Anchor anchor, Argb outline,
                       float x, float y);

}  // namespace heron
