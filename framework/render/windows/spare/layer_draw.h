#pragma once

#include <string_view>

#include "framework/animation/animation_tiles.h"
#include "framework/graphics/graphics.h"

namespace heron {

// What the windows of the framework are put together from. (x, y) is a left top corner.
class LayerDraw {
  public:
    // A panel with a border of 8 units inside its size.
    static void DrawFramedBox(Graphics& g, int w, int h, float x, float y);

    // A bar as wide as asked for and as high as its style.
    enum Style { Row = 1, ChosenRow = 2, MarkedRow = 3, TitleBar = 9 };
    static void DrawBar(Graphics& g, int w, int style, float x, float y);

    // Fills a rectangle with a whole picture: stretched, or again and again with the last ones cut.
    static void DrawIntoRect(Graphics& g, Image* image, Fit fit, float x, float y, float w,
                             float h);
};

}  // namespace heron
