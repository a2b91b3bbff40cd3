#pragma once

#include <string>

#include "tools/packer/sketch/bitmap.h"

namespace heron {

// What stands for a picture that nobody has drawn yet: a magenta box with the set's letter and the
// number, where they fit, and a dot for each frame before this one.
Bitmap MakePlaceholder(int width, int height, const std::string& set, int number, int frame);

// A text in capital letters, digits and blanks, 3 x 5 pixels each, one apart.
void DrawTinyText(Bitmap& target, int x, int y, const std::string& text, Color8 color);

}  // namespace heron
