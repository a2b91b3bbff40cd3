#pragma once

#include <vector>

#include "game/characters/map/cell_table.h"

namespace heron {

// Some pieces can be walked on in part only: each of their cells has three by three places. Leads a
// way from cell to cell round the closed ones.
void InsertDetours(const CellTable& cells, IntPoint from, std::vector<IntPoint>& points);

}  // namespace heron
