#pragma once

#include <vector>

#include "game/characters/map/plate.h"
#include "game/data/lane_shape.h"

namespace heron {

// One segment of a conveyor lane: what a lane piece has beyond any other Facility. Plates ride
// along it for LaneShape::Length ticks and then enter the next segment of its loop.
struct Counter {
    std::vector<Link<Plate>> plates;  // by position

    // Its chain and its place in it, see Lanes::Chains.
    int32_t chain = -1;
    int32_t place = -1;

    int32_t sinceStation = -1;  // segments since the last cook's station, -1 = there is none
};

}  // namespace heron
