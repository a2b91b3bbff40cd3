#pragma once

#include <vector>

#include "game/data/furniture_type.h"

namespace heron {

// The places that people take at the things of the first tables, one list for each frame. A type
// that is not among them has none: whoever comes stands in the middle of its cell.
std::vector<std::vector<Place>> PlacesOfType(int32_t type);

// A place as it lies when its thing is turned by quarter turns.
Place TurnPlace(Place place, int quarterTurns);

}  // namespace heron
