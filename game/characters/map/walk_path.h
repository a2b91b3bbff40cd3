#pragma once

#include <optional>
#include <vector>

#include "game/characters/map/map_grid.h"

namespace heron {

// People walk along the columns and rows of the map, which lie slanted on the screen, and turn as
// seldom as they can. All points are pixels of the map.

// What somebody may want besides getting there.
struct WalkWishes {
    // For a target that cannot be stepped on: pixels down by which it moves for each cell that it
    // lies behind the last one of the way. With -15 he stays in that one.
    int32_t snap = 0;
    std::optional<IntPoint> next{};    // he goes on to it, unless it lies ahead
    const PathNodes* nodes = nullptr;  // of a search from his cell, when there has been one
};

// The points where somebody turns who goes from one point to another, round whatever stands in his
// way. Where there is no way the last stretch leads straight to the target.
std::vector<IntPoint> FindTurns(MapGrid& map, IntPoint from, IntPoint target, int facing,
                                const WalkWishes& wishes = {});

// The corner on the way to a point that is reached along the columns first, or the rows first.
IntPoint CornerPoint(IntPoint from, IntPoint target, bool columnsFirst);

// One stretch leads there along a column or a row, or nearly so.
bool IsStraight(IntPoint from, IntPoint target);

// The last part of FindTurns: leaves out points that are no turns. `points` begins where he stands.
void SmoothPath(const CellTable& cells, IntPoint from, std::vector<IntPoint>& points);

}  // namespace heron
