/*
 * Tells whether a cell can be left at all by the first layer of costs; 0 counts as open.
 */
#include "game/characters/map/map_cell.h"

#include <algorithm>

namespace heron {

bool MapCell::HasOpenSide() const {
    return std::ranges::any_of(stepCost[0], [](int32_t cost) { return cost >= 0; });
}

}  // namespace heron
