#pragma once

#include <array>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// The four directions of the tile map, in the order in which the tables list them.
class Direction {
  public:
    static constexpr int Up = 0;
    static constexpr int Right = 1;
    static constexpr int Down = 2;
    static constexpr int Left = 3;
    static constexpr int Count = 4;

    // One step: in columns and rows, and on the slanted screen in halves of a cell.
    static constexpr std::array<IntPoint, Count> GridOffsets{{{0, -1}, {1, 0}, {0, 1}, {-1, 0}}};
    static constexpr std::array<IntPoint, Count> ScreenSteps{{{1, -1}, {1, 1}, {-1, 1}, {-1, -1}}};

    // An offset within a thing, once the thing has turned from Up to this direction.
    template <class T>
    static constexpr PointOf<T> RotateOffset(const PointOf<T>& offset, int direction) {
        switch (direction) {
            case Right:
                return {-offset.y, offset.x};
            case Down:
                return {-offset.x, -offset.y};
            case Left:
                return {offset.y, -offset.x};
            default:
                return offset;
        }
    }
};

}  // namespace heron
