#pragma once

#include <array>
#include <optional>
#include <vector>

#include "framework/core/maths/geometry_values.h"

namespace heron {

class Graphics;
class TouchInput;

// For developers, without the device: with Shift held the mouse draws rectangles over the game, to
// read off where something is to lie. A click begins one, a click near a corner takes that, and the
// second button removes the last one. They count in the units of a layer.
class RectEditor {
  public:
    void Update(const TouchInput& layer);  // once a frame
    void Paint(Graphics& g, const TouchInput& layer) const;

    // Two opposite corners each.
    using Rect = std::array<FloatPoint, 2>;
    const std::vector<Rect>& GetRects() const { return rects; }
    static IntRect Bounds(const Rect& rect);

  private:
    struct Corner {
        size_t rect;
        size_t number;  // clockwise from the left top
        bool operator==(const Corner&) const = default;
    };
    static std::array<IntPoint, 4> Corners(const IntRect& bounds);
    std::optional<Corner> FindCorner(FloatPoint at) const;
    void Take(FloatPoint at);
    static void PaintLabels(Graphics& g, const IntRect& bounds, int canvasHeight);

    std::vector<Rect> rects;
    std::optional<size_t> selected;  // the one that the mouse draws now
    size_t moving = 0;               // which of its corners
};

}  // namespace heron
