/*
 * Works out, for each entrance of the map, which exits a guest may take and how likely each is.
 * Directions alone decide which exits count as ahead; distance then sets the weights.
 */
#include "game/characters/map/area_node.h"

#include <numeric>

namespace heron {

namespace {

// Nobody turns back into the direction from which he came, nor round the near corner of the map.
bool LiesAhead(const StreetEnd& entrance, const StreetEnd& exit) {
    return exit.direction != Opposite(entrance.direction) &&
           !(entrance.direction == Direction::Up && exit.direction == Direction::Right) &&
           !(entrance.direction == Direction::Left && exit.direction == Direction::Down);
}

int32_t WayTo(const StreetEnd& entrance, const StreetEnd& exit) {
    const int32_t distance = entrance.cell.Distance(exit.cell);
    // An exit in the same column or row counts as half as far, so 20 cells become 10.
    const bool isStraight =
        entrance.cell.column == exit.cell.column || entrance.cell.row == exit.cell.row;
    return std::max(1, isStraight ? distance / 2 : distance);
}

}  // namespace

std::vector<AreaNode> BuildAreaNodes(const std::vector<StreetEnd>& entrances,
                                     const std::vector<StreetEnd>& exits) {
    std::vector<AreaNode> nodes;
    for (const StreetEnd& entrance : entrances) {
        AreaNode node;
        node.area = entrance;
        for (const StreetEnd& exit : exits) {
            if (LiesAhead(entrance, exit)) {
                node.exits.push_back(exit);
                node.weights.push_back(WayTo(entrance, exit));
            }
        }
        const int32_t sum = std::accumulate(node.weights.begin(), node.weights.end(), 0);
        // An entrance with no exit ahead keeps its node with empty lists, hence SafeDiv for the
        // count of 0.
        const int32_t mean = SafeDiv(sum, static_cast<int32_t>(node.weights.size()));
        for (int32_t& weight : node.weights) {
            // Until here the weights hold distances. Ways of 5 and 35 have a mean of 20 and become
            // 100 - 50 = 50 and, from below zero, 1.
            weight = std::max(1, mean / 2 * 10 - weight * 10);
        }
        nodes.push_back(node);
    }
    return nodes;
}

}  // namespace heron
