#pragma once

#include "framework/core/maths/geometry_values.h"

namespace heron {

// The twelve ways in which a lane, or a wall, runs through its cell. Loops run clockwise on the
// screen; a shape is named by where it lies in the loop. Inner shapes bend the loop inwards.
class LaneShape {
  public:
    enum : int {
        Bottom,
        Right,
        Left,
        Top,
        TopRight,
        BottomLeft,
        BottomRight,
        TopLeft,
        InnerLeftUp,
        InnerRightDown,
        InnerBottomRight,
        InnerTopLeft,
        Count
    };

    static constexpr int Length = 15;  // steps of a plate from one cell to the next

    // Columns and rows to the cell before and behind it in the loop.
    static IntPoint Previous(int shape);
    static IntPoint Next(int shape);

    // The shape that has these two neighbours, -1 when none has.
    static int Find(IntPoint previous, IntPoint next);

    // The guest outside a straight piece: where he looks, -1 at every other shape, and where he
    // sits, in pixels from the left top of the cell.
    static int FacingRemap(int shape);
    static IntPoint PlacementOffset(int shape);

    // Where a plate stands after 0 to 15 steps, in pixels from the left top of the cell.
    static IntPoint PlatePoint(int shape, int position);
};

}  // namespace heron
