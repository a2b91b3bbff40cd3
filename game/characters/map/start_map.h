#pragma once

#include <string>
#include <vector>

#include "game/characters/map/area_node.h"
#include "game/data/record_tables.h"

namespace heron {

// The map with which a new game begins, as the orders of its table: one a line, carried out from
// top to bottom.
struct StartMap {
    enum What { Floor, Ring, Piece };

    // Something to put on the map. A ring runs round its area, in the shapes of LaneShape; a piece
    // has its lowest cell as area.
    struct Order {
        What what = Floor;
        int32_t type = 0;
        int32_t frame = 0;
        IntRect area;
    };

    int32_t columns = 0;
    int32_t rows = 0;
    IntRect stored;  // all cells on which anything can ever be built, and so all that a save holds
    std::vector<StreetEnd> entrances;
    std::vector<StreetEnd> exits;
    std::vector<Order> orders;

    // DataFormatException names the line that is wrong.
    static StartMap Parse(const std::vector<std::string>& lines, const RecordTables& tables);
};

}  // namespace heron
