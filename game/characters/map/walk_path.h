#pragma once

#include <vector>

#include "game/characters/map/map_grid.h"

namespace heron {

// People walk along the columns and rows of the map, which lie slanted on the screen, and turn as
// seldom as they can. All points are pixels of the map.

// The points where somebody turns who goes from one point to another, round whatever stands in his
// way. Where there is no way the last stretch leads straight to the target.
std::vector<IntPoint> FindTurns(MapGrid& map, IntPoint from, IntPoint target, int facing);

// The corner on the way to a point that is reached along the columns first, or the rows first.
IntPoint CornerPoint(IntPoint from, IntPoint target, bool columnsFirst);

// One stretch leads there along a column or a row, or nearly so.
bool IsStraight(IntPoint from, IntPoint target);

// The last part of FindTurns: leaves out points that are no turns. `points` begins where he stands.
void SmoothPath(const CellTable& cells, IntPoint from, std::vector<IntPoint>& points);

}  // namespace heron
