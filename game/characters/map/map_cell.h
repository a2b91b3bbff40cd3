#pragma once

#include <array>
#include <vector>

#include "game/characters/map/cell_pos.h"
#include "game/characters/map/link.h"

namespace heron {

class Facility;

// One cell of the map. It holds a floor or a wall of its own, or lies under a piece; it is then of
// the piece's type and frame, and its own floor waits among the attachments.
struct MapCell {
    static constexpr int32_t Closed = -1;
    static constexpr int32_t Edge = -2;  // the map ends here

    struct Attachment {
        int32_t type = 0;
        int32_t variant = 0;

        bool operator==(const Attachment&) const = default;
    };

    CellPos pos;
    int32_t type = 0;   // of its own, FurnitureType::Ground = bare
    int32_t frame = 0;  // which picture of it; walls have the shapes of LaneShape
    Link<Facility> facility;
    std::vector<Attachment> attachments;  // floors under what stands here

    // The floor that shows under pieces that do not cover it, -1 = none.
    int32_t overlayType = -1;
    int32_t overlayVariant = 0;

    bool belongsToShop = false;  // as room, wall or door
    int32_t light = 255;         // 0 dark to 255 full daylight

    // What it costs to leave the cell on each side, in tenths of a step; below 0 the side is
    // closed. Whoever finds no way with the first layer may try the second.
    std::array<std::array<int32_t, Direction::Count>, 2> stepCost{
        {{Edge, Edge, Edge, Edge}, {Edge, Edge, Edge, Edge}}};

    bool IsOpen(int side, int layer = 0) const {
        return stepCost[static_cast<size_t>(layer)][static_cast<size_t>(side)] >= 0;
    }
    bool HasOpenSide() const;
};

}  // namespace heron
