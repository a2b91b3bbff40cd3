/*
 * Hands out option records from a pool, sets them back to their defaults and finds the grid cell
 * under a point.
 */
#include "framework/input/touch_area_options.h"

#include <algorithm>

#include "framework/core/maths/math_util.h"
#include "framework/input/record_pool.h"

namespace heron {

std::shared_ptr<TouchAreaOptions> TouchAreaOptions::Obtain(uint32_t withFlags) {
    static RecordPool<TouchAreaOptions> pool;
    std::shared_ptr<TouchAreaOptions> options = pool.Obtain();
    options->flags = withFlags;
    return options;
}

// Has to name every field, since one that is left out would keep its old value.
void TouchAreaOptions::Reset() {
    flags = mask = exclusiveKinds = 0;
    cellWidth = cellHeight = 0;
    grid = Grid();
    bounds = IntRect::Null();
    margins.reset();
    list.reset();
    keys.clear();
    extraIds.clear();
    handler = nullptr;
}

namespace {

int CellOnSide(int offset, int length, int count, const TouchAreaOptions::Grid& grid) {
    int cell = 0;
    if (count >= 2) {
        cell = Truncate(static_cast<float>(offset) /
                        (static_cast<float>(length) / static_cast<float>(count)));
    }
    // The cells of the span become its first one, and those behind it move up. With a span of 3
    // from cell 1, cell 3 becomes 1 and cell 4 becomes 2.
    if (grid.spanLength > 0) {
        const int end = grid.spanStart + grid.spanLength;
        if (cell >= end) {
            cell -= grid.spanLength - 1;
        } else if (cell > grid.spanStart) {
            cell = grid.spanStart;
        }
    }
    // The lower bound is applied last, so that a count of 0 still gives cell 0.
    return std::max(std::min(cell, count - 1), 0);
}

}  // namespace

IntPoint TouchAreaOptions::Grid::CellAt(IntPoint point) const {
    return {CellOnSide(point.x - area.x, area.width, columns, *this),
            CellOnSide(point.y - area.y, area.height, rows, *this)};
}

}  // namespace heron
