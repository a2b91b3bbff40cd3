/*
 * Finds the first placed piece that a lane plan would clear away although it is neither a lane nor
 * flagged as Counted; null when there is none.
 */
#include "game/characters/map/lane_obstacle.h"

#include <algorithm>

#include "game/data/furniture_type.h"

namespace heron {

const Facility* FindObstacle(const MapGrid& map, const LanePlanner& plan) {
    const auto isLost = [&](const std::shared_ptr<Facility>& piece) {
        // Only the anchor cell is checked against the plan.
        return !piece->IsLane() && !piece->Record().HasFlag(FurnitureType::Counted) &&
               plan.At(piece->anchor).isCleared;
    };
    const auto found = std::ranges::find_if(map.PlacedObjects(), isLost);
    return found == map.PlacedObjects().end() ? nullptr : found->get();
}

}  // namespace heron
