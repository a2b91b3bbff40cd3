#pragma once

#include "game/characters/map/lane_planner.h"

namespace heron {

// A thing that stands where a planned lane would run, and that would be lost with what was paid for
// it. Such a plan is not for building: the player has to move the thing or take it away himself.
// What comes in pieces makes way, for it goes back in store. Null: there is none.
const Facility* FindObstacle(const MapGrid& map, const LanePlanner& plan);

}  // namespace heron
