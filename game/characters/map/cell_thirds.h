#pragma once

#include <algorithm>

#include "game/characters/map/cell_pos.h"

namespace heron {

// Where furniture leaves room to walk, a cell has nine places. This tells the one of a point: 0 to
// 2 along the columns and along the rows.
inline IntPoint ThirdsOf(IntPoint point) {
    const IntPoint corner = CellToPixel(PixelToCell(point));
    const IntPoint inCell = ToSkewed(IntPoint{point.x - corner.x, point.y - corner.y});
    return {std::clamp((inCell.x * 3 - 90) / 60, 0, 2), std::clamp((inCell.y * 3 + 45) / 30, 0, 2)};
}

}  // namespace heron
