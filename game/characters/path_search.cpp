/*
 * Finds ways over the cells of the map. FindPath spreads evenly up to a limit; Search, behind
 * FindRoute and FloodFrom, weighs step costs, turns and distance. Both write into the same result
 * and queue, which Reset clears first, so the nodes of one search last only until the next.
 * ApproachNode, NearestRingCell and NearestOfKind start no search: they read the nodes of an
 * earlier one to tell from where a cell or piece is best approached.
 */
#include "game/characters/path_search.h"

#include <algorithm>

#include "game/data/game_tables.h"

namespace heron {

// Follows previous back to the start, which has none, and turns the list round. An unset pos gives
// an empty way, and a cell that was not reached gives only itself.
std::vector<CellPos> PathNodes::WayTo(CellPos pos) const {
    std::vector<CellPos> way;
    for (CellPos next = pos; next.IsSet(); next = At(next).previous) {
        way.push_back(next);
    }
    std::ranges::reverse(way);
    return way;
}

void PathSearch::Reset() {
    result.columns = cells.Columns();
    result.nodes.resize(cells.All().size());
    size_t i = 0;
    for (CellPos pos{0, 0}; pos.row < cells.Rows(); pos.row++) {
        for (pos.column = 0; pos.column < result.columns; pos.column++) {
            result.nodes[i++] = {.pos = pos, .previous = {}};
        }
    }
    queue.clear();
    head = 0;
}

namespace {

// Somebody around whom something was built may step out of it, on every side where the next cell
// leads on.
bool IsBuiltIn(const CellGrid& cells, CellPos start) {
    return !cells.At(start).HasOpenSide();
}
bool CanStepOut(const CellGrid& cells, CellPos neighbour) {
    return cells.IsCellInMap(neighbour) && cells.At(neighbour).HasOpenSide();
}

}  // namespace

// Breadth first: each step costs 10, so the first way to reach a cell is also the shortest. The
// limit counts cells, the start included: with 3, the search goes on from the start and from cells
// of cost 10, while those of cost 20 are reached but lead no further.
const PathNodes& PathSearch::FindPath(CellPos start, int limit) {
    Reset();
    if (!cells.IsCellInMap(start)) {
        return result;
    }
    const bool isBuiltIn = IsBuiltIn(cells, start);
    PathNode& first = result.At(start);
    first.cost = 0;
    queue.push_back(&first);
    // Entries stay in the queue and head moves past them. The pointers hold because result.nodes
    // is not resized before the next Reset.
    while (head < queue.size()) {
        PathNode& node = *queue[head++];
        node.isVisited = true;
        if (node.cost / 10 + 1 >= limit) {
            continue;
        }
        const MapCell& cell = cells.At(node.pos);
        for (int side = 0; side < Direction::Count; side++) {
            const CellPos next = node.pos.Neighbour(side);
            const bool stepsOut = isBuiltIn && node.pos == start && CanStepOut(cells, next);
            if (!cell.IsOpen(side) && !stepsOut) {
                continue;
            }
            PathNode& neighbour = result.At(next);
            if (!neighbour.IsReached()) {
                neighbour.previous = node.pos;
                neighbour.cost = node.cost + 10;
                queue.push_back(&neighbour);
            }
        }
    }
    return result;
}

// The cells at which a search may end. Some can only be entered in the second layer: what that
// costs beyond the cheapest of them counts.
struct PathSearch::Goals {
    IntRect area;
    int32_t bias = 0;

    static bool Holds(const IntRect& area, CellPos pos) {
        return pos.column >= area.x && pos.column < area.Right() && pos.row >= area.y &&
               pos.row < area.Bottom();
    }
    // What it costs to step from this goal cell into the target, if that counts.
    int32_t EntryCost(const CellGrid& cells, CellPos pos) const {
        // A cell beside a rectangle has just one side that leads into it, so the first one found
        // decides. Cells inside, or touching only a corner, cost nothing.
        for (int side = 0; side < Direction::Count; side++) {
            if (Holds(area, pos.Neighbour(side)) && !Holds(area, pos)) {
                const MapCell& cell = cells.At(pos);
                return cell.IsOpen(side, 0) ? 0 : cell.stepCost[1][static_cast<size_t>(side)];
            }
        }
        return 0;
    }
};

// Marks the footprint, and the cells around it from which an open side of this layer leads in. For
// columns 5 and 6 of row 5 it looks at columns 4 to 7 and rows 4 to 6. Reset has to come before,
// as it would wipe the marks.
PathSearch::Goals PathSearch::MarkGoals(CellPos target, int layer) {
    Goals goals{cells.FootprintAt(target)};
    const IntRect& area = goals.area;
    bool isFirst = true;
    for (int row = area.y - 1; row <= area.Bottom(); row++) {
        for (int column = area.x - 1; column <= area.Right(); column++) {
            const CellPos pos{column, row};
            if (!cells.IsCellInMap(pos)) {
                continue;
            }
            if (Goals::Holds(area, pos)) {
                result.At(pos).isGoal = true;
                continue;
            }
            for (int side = 0; side < Direction::Count; side++) {
                if (!Goals::Holds(area, pos.Neighbour(side)) ||
                    !cells.At(pos).IsOpen(side, layer)) {
                    continue;
                }
                result.At(pos).isGoal = true;
                const int32_t cost = goals.EntryCost(cells, pos);
                if (cost > 0) {
                    // The bias starts at 0, which min would keep for good, so the first cost
                    // replaces it.
                    goals.bias = isFirst ? cost : std::min(goals.bias, cost);
                    isFirst = false;
                }
            }
        }
    }
    return goals;
}

// Puts a node into its place in the queue: behind others of its score when it is new, before them
// when it was there already.
void PathSearch::Enqueue(PathNode& node) {
    const auto begin = queue.begin() + static_cast<std::ptrdiff_t>(head);
    const auto score = [](const PathNode* other) { return other->score; };
    if (node.isOpen) {
        // Looked for from head on, since a node that was taken up before has a spent entry further
        // ahead. It can only move forward, so its score must not have risen.
        const auto old = std::find(begin, queue.end(), &node);
        const auto place = std::ranges::find_if(
            begin, old, [&](const PathNode* other) { return other->score >= node.score; });
        std::rotate(place, old, old + 1);
        return;
    }
    node.isOpen = true;
    queue.insert(std::ranges::upper_bound(begin, queue.end(), node.score, {}, score), &node);
}

// Takes up the cell of lowest score first: its cost plus 30 times its distance from the target,
// which draws the search that way. Layer 0 keeps to open sides; layer 1 takes each side whose cost
// is not negative. Returns the goal cell with the lowest total found, or an unset one.
CellPos PathSearch::Search(CellPos start, CellPos target, int facing, int layer) {
    Reset();
    const bool hasTarget = cells.IsCellInMap(target);
    if (!cells.IsCellInMap(start)) {
        return {};
    }
    const Goals goals = hasTarget ? MarkGoals(target, layer) : Goals{};
    const bool isBuiltIn = IsBuiltIn(cells, start);
    PathNode& first = result.At(start);
    first.cost = 0;
    first.score = 0;
    Enqueue(first);
    if (first.isGoal) {
        return start;
    }

    CellPos best;
    int32_t bestTotal = PathNode::NotReached;
    while (head < queue.size()) {
        PathNode& node = *queue[head++];
        node.isOpen = false;
        node.isVisited = true;
        // Finding a goal does not end the search at once, since another may still turn out
        // cheaper. It ends at the first cell taken up that costs no less.
        if (best.IsSet() && node.cost >= bestTotal) {
            break;
        }
        const int cameFrom =
            node.previous.IsSet() ? DirectionOf(node.previous.StepsTo(node.pos)) : facing;
        const MapCell& cell = cells.At(node.pos);
        for (const IntPoint step : GameTables::RouteOrder) {
            const int side = DirectionOf(step);
            const CellPos next = node.pos.Moved(step);
            int32_t cost = cell.stepCost[1][static_cast<size_t>(side)];
            if (isBuiltIn && node.pos == start && CanStepOut(cells, next)) {
                cost = 10;
            } else if (cost < 0 || (layer == 0 && !cell.IsOpen(side))) {
                continue;
            }
            // A turn costs 1 more, also the first one away from `facing`. With -1 he faces nowhere
            // and the first step is no turn.
            cost += node.cost + (cameFrom != -1 && cameFrom != side ? 1 : 0);
            const int32_t score = cost + (hasTarget ? 30 * next.Distance(target) : 0);
            PathNode& neighbour = result.At(next);
            // With an equal score the newer way wins only while the cell still waits. A cell
            // already taken up comes back only for a lower score.
            if (score > neighbour.score || (score == neighbour.score && !neighbour.isOpen)) {
                continue;
            }
            neighbour.previous = node.pos;
            neighbour.cost = cost;
            neighbour.score = score;
            if (neighbour.isGoal) {
                const int32_t entry = goals.EntryCost(cells, next);
                // With entry costs of 30 and 50 the bias is 30, so the first goal counts its way
                // alone and the second 20 more.
                const int32_t total = cost + (entry > 0 ? entry - goals.bias : 0);
                if (total < bestTotal) {
                    bestTotal = total;
                    best = next;
                }
            }
            Enqueue(neighbour);
        }
    }
    return best;
}

PathSearch::Route PathSearch::FindRoute(CellPos start, CellPos target, int facing, bool retry) {
    CellPos goal = Search(start, target, facing, 0);
    // The second search overwrites the nodes of the first, which led to no goal. Without a target
    // in the map nothing is marked as a goal, so trying again would be useless.
    if (retry && !goal.IsSet() && cells.IsCellInMap(target)) {
        goal = Search(start, target, facing, 1);
    }
    return {result, goal};
}

const PathNodes& PathSearch::FloodFrom(CellPos start, int facing) {
    // The unset target lies outside the map: there are no goals to stop at, and the score is the
    // cost alone, so the search runs on over all cells in reach.
    Search(start, {}, facing, 0);
    return result;
}

// Asks the sides of the cell itself, not those of its neighbours; layer -1 accepts a side that is
// open in either layer. Null when no open side leads to a reached cell.
const PathNode* PathSearch::ApproachNode(const PathNodes& nodes, CellPos pos, int layer) const {
    const PathNode* best = nullptr;
    if (!cells.IsCellInMap(pos)) {
        return best;
    }
    const MapCell& cell = cells.At(pos);
    for (int side = 0; side < Direction::Count; side++) {
        const bool isOpen =
            layer == -1 ? cell.IsOpen(side, 0) || cell.IsOpen(side, 1) : cell.IsOpen(side, layer);
        if (!isOpen) {
            continue;
        }
        const PathNode& node = nodes.At(pos.Neighbour(side));
        if (node.IsReached() && (best == nullptr || node.cost < best->cost)) {
            best = &node;
        }
    }
    return best;
}

// Layer 1 is tried only when layer 0 gives nothing, so a distant cell of layer 0 goes before a
// near one of layer 1. Neighbours within the footprint do not count as a place to come from.
const PathNode* PathSearch::NearestRingCell(const PathNodes& nodes, CellPos cell) const {
    const IntRect area = cells.FootprintAt(cell);
    for (int layer = 0; layer < 2; layer++) {
        const PathNode* best = nullptr;
        for (int row = area.y; row < area.Bottom(); row++) {
            for (int column = area.x; column < area.Right(); column++) {
                const PathNode* node = ApproachNode(nodes, {column, row}, layer);
                if (node != nullptr && !Goals::Holds(area, node->pos) &&
                    (best == nullptr || node->cost < best->cost)) {
                    best = node;
                }
            }
        }
        if (best != nullptr) {
            return best;
        }
    }
    return nullptr;
}

// Gives the cells of the pieces, not those beside them, so a large piece can appear several times.
// Unfinished pieces are left out unless `all` is set.
std::vector<CellPos> PathSearch::NearestOfKind(std::span<Facility* const> pieces,
                                               const PathNodes& nodes, bool all) const {
    struct Reached {
        CellPos pos;
        int32_t cost;
    };
    std::vector<Reached> found;
    for (const Facility* piece : pieces) {
        const IntRect area = piece->Footprint();
        if (!all && !piece->IsFinished()) {
            continue;
        }
        for (int row = area.Bottom() - 1; row >= area.y; row--) {
            for (int column = area.Right() - 1; column >= area.x; column--) {
                const PathNode* node = ApproachNode(nodes, {column, row}, 0);
                if (node != nullptr) {
                    found.push_back({{column, row}, node->cost});
                }
            }
        }
    }
    // Stable, so among equal costs the order of `pieces` holds, and within a piece the last row
    // and column go first.
    std::ranges::stable_sort(found, {}, &Reached::cost);
    std::vector<CellPos> nearest;
    for (const Reached& cell : found) {
        nearest.push_back(cell.pos);
    }
    return nearest;
}

}  // namespace heron
