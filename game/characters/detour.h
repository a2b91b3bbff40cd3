#pragma once

#include <vector>

#include "game/characters/cell_grid.h"

namespace heron {

// Some pieces can be walked on in part only: each of their cells has three by three places. Leads a
// way from cell to cell round the closed ones.
void InsertDetours(const CellGrid& cells, IntPoint from, std::vector<IntPoint>& points);

}  // namespace heron
