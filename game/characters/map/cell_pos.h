#pragma once

#include <cstddef>

#include "framework/core/values/direction.h"

namespace heron {

// The place of a cell on the map. Columns count towards the lower right of the screen, rows towards
// the lower left.
struct CellPos {
    int32_t column = -1;
    int32_t row = -1;

    constexpr bool IsSet() const { return column >= 0 && row >= 0; }
    constexpr bool operator==(const CellPos&) const = default;

    // Columns and rows away.
    constexpr CellPos Moved(IntPoint steps) const { return {column + steps.x, row + steps.y}; }
    constexpr CellPos Neighbour(int direction) const {
        return Moved(Direction::GridOffsets[static_cast<size_t>(direction)]);
    }
    constexpr IntPoint StepsTo(CellPos other) const {
        return {other.column - column, other.row - row};
    }
    constexpr int32_t Distance(CellPos other) const {
        return MathUtil::Abs(other.column - column) + MathUtil::Abs(other.row - row);
    }
};

// On the screen the map lies slanted: a cell is a diamond in a box 60 pixels wide and 30 high.
// Pixels of the map count from the left top of the box of cell 0, 0.

constexpr IntPoint CellToPixel(CellPos cell) {  // left top of its box
    return {(cell.column - cell.row) * 30, (cell.column + cell.row) * 15};
}

// The middle of a cell, or a point that lies so many steps along the columns and rows from it. A
// step is 2 pixels across and 1 up or down.
constexpr IntPoint CellCenter(CellPos cell, int alongColumns = 0, int alongRows = 0) {
    const IntPoint corner = CellToPixel(cell);
    return {corner.x + (alongColumns - alongRows) * 2 + 30,
            corner.y + alongColumns + alongRows + 15};
}

// A point or a way measured along the slanted axes: in pixels across towards the lower right, in
// pixels down towards the lower left. FromSkewed leads back.
template <class T>
constexpr PointOf<T> ToSkewed(const PointOf<T>& point) {
    return {point.x + 2 * point.y, point.y - point.x / 2};
}
template <class T>
constexpr PointOf<T> FromSkewed(const PointOf<T>& skewed) {
    const T half = skewed.x / 2;
    return {half - skewed.y, (half + skewed.y) / 2};
}

// Where somebody looks who goes this way. Halfway between two directions he looks as before.
template <class T>
constexpr int FacingOf(const PointOf<T>& way, int before) {
    const PointOf<T> skewed = ToSkewed(way);
    const T across = MathUtil::Abs(skewed.x);
    const T down = MathUtil::Abs(skewed.y);
    if (across > down) {
        return skewed.x >= 0 ? Direction::Right : Direction::Left;
    }
    if (across < down) {
        return skewed.y >= 0 ? Direction::Down : Direction::Up;
    }
    return before;
}
constexpr int FacingBetween(IntPoint from, IntPoint to) {
    return FacingOf(IntPoint{to.x - from.x, to.y - from.y}, Direction::Up);
}

// The cell under a point. It may lie outside the map.
CellPos PixelToCell(IntPoint point);
inline CellPos PixelToCell(float x, float y) {
    return PixelToCell({Truncate(x), Truncate(y)});
}

// The opposite direction.
constexpr int Opposite(int direction) {
    return (direction + 2) % Direction::Count;
}

// The direction in which these steps lead, -1 when they lead nowhere or round a corner.
constexpr int DirectionOf(IntPoint steps) {
    if ((steps.x == 0) == (steps.y == 0)) {
        return -1;
    }
    if (steps.x == 0) {
        return steps.y < 0 ? Direction::Up : Direction::Down;
    }
    return steps.x > 0 ? Direction::Right : Direction::Left;
}

}  // namespace heron
