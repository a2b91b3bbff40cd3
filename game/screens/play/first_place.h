#pragma once

#include <vector>

#include "game/characters/map/map_grid.h"

namespace heron {

// What has only one look may have nothing but walls and things on the sides where guests use it.
bool IsFrontBlocked(const CellTable& cells, const FurnitureType& type, CellPos anchor);

// Where to begin with something new: all cells of the map, the best ones first, and of equally good
// ones the nearest to where the player looks.

std::vector<CellPos> PlacesNear(const MapGrid& map, CellPos wish);

// On free floor, where it takes nobody's seat or way. What people from the street pay for comes
// about as near to a door as the nearest of its kind, since they look no further.
std::vector<CellPos> PlacesForThing(const MapGrid& map, const FurnitureType& type, CellPos wish);

// With room for a line where no one walks or waits yet, to which guests have a short way from the
// door. Behind another reception hardly anybody would come to it.
std::vector<CellPos> PlacesForReception(MapGrid& map, CellPos wish);
// On which side of a reception the line would have most room.
int SideForLine(const MapGrid& map, CellPos reception);

// Corners from which a long lane has room, with a free way round it.
std::vector<CellPos> PlacesForLane(const MapGrid& map, CellPos wish);

}  // namespace heron
