#pragma once

#include <vector>

#include "game/characters/map/cell_pos.h"

namespace heron {

// Where guests enter or leave the map. They walk in `direction`.
struct StreetEnd {
    CellPos cell;
    int32_t direction = 0;

    bool operator==(const StreetEnd&) const = default;
};

// A place on the edge of the drawn map where guests come in, and where they may go from there.
struct AreaNode {
    StreetEnd area;
    std::vector<StreetEnd> exits;
    std::vector<int32_t> weights;  // of the exits: how likely each is

    int32_t patience = 0;  // ticks until the next guest can come in here
    int32_t order = 0;     // columns and rows to the nearest door
};

// Entrances with the exits that lie ahead of them. Near exits are likelier.
std::vector<AreaNode> BuildAreaNodes(const std::vector<StreetEnd>& entrances,
                                     const std::vector<StreetEnd>& exits);

}  // namespace heron
