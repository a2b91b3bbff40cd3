/*
 * Finds ways over the cells of the map. FindPath spreads evenly with equal steps, while Search
 * follows scores towards a target and also counts turns; FindRoute and FloodFrom build on Search.
 * They share result and queue, which Reset clears at the start of a search, so the nodes returned
 * by reference change with the next one. The methods at the end read finished nodes and pick
 * places beside cells or pieces.
 */
#include "game/characters/map/path_search.h"

#include <algorithm>

#include "game/data/game_tables.h"

namespace heron {

// Follows the previous links back to the start, then turns the list round. A cell that was not
// reached gives a way of just itself, an unset one an empty way.
std::vector<CellPos> PathNodes::WayTo(CellPos pos) const {
    std::vector<CellPos> way;
    for (CellPos next = pos; next.IsSet(); next = At(next).previous) {
        way.push_back(next);
    }
    std::ranges::reverse(way);
    return way;
}

// Writes two bytes a node: the direction back to the previous cell, or 255 without one, and the
// cost in tens, at most 127, or 128 when not reached. A cost of 34 is stored as 3, so the extra
// cost of turns is lost.
Bytes PathNodes::EncodeNodes() const {
    Bytes bytes;
    for (const PathNode& node : nodes) {
        const int back = node.previous.IsSet() ? DirectionOf(node.pos.StepsTo(node.previous)) : -1;
        bytes.push_back(static_cast<uint8_t>(back));
        bytes.push_back(node.IsReached() ? static_cast<uint8_t>(std::min(node.cost / 10, 127))
                                         : uint8_t{128});
    }
    return bytes;
}

// The bytes hold no positions, so the nodes must already be laid out for the same map; the
// previous cell is worked out from node.pos.
void PathNodes::DecodeNodes(ByteView bytes) {
    if (bytes.size() != 2 * nodes.size()) {
        throw std::invalid_argument("the nodes are of another map");
    }
    for (size_t i = 0; i < nodes.size(); i++) {
        PathNode& node = nodes[i];
        const uint8_t back = bytes[2 * i];
        node.previous = back < Direction::Count ? node.pos.Neighbour(back) : CellPos{};
        node.cost = bytes[2 * i + 1] * 10;
    }
}

// Lays the nodes out row by row and wipes what the last search left. The queue holds pointers into
// nodes, so its old entries must not outlive this.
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
bool IsBuiltIn(const CellTable& cells, CellPos start) {
    return !cells.At(start).HasOpenSide();
}
bool CanStepOut(const CellTable& cells, CellPos neighbour) {
    return cells.IsCellInMap(neighbour) && cells.At(neighbour).HasOpenSide();
}

}  // namespace

// Steps cost the same, so the first way to a cell is a shortest one and no node is queued twice.
// With a limit of 3, nodes of cost 0 and 10 lead on and those of 20 do not, so cells up to 2 steps
// away are reached. Cells in closed are not entered; a start outside the map leaves every node
// unreached.
const PathNodes& PathSearch::FindPath(CellPos start, int limit, const IntRect& closed) {
    Reset();
    if (!cells.IsCellInMap(start)) {
        return result;
    }
    const bool isBuiltIn = IsBuiltIn(cells, start);
    PathNode& first = result.At(start);
    first.cost = 0;
    queue.push_back(&first);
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
            if ((!cell.IsOpen(side) && !stepsOut) || Holds(closed, next)) {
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

// The cells at which a search may end: those of the target, and those beside it that are open
// towards it. Some of these open only in the second layer; what that costs beyond the cheapest of
// them counts.
struct PathSearch::Goals {
    IntRect area;
    int32_t lowestEntry = PathNode::NotReached;

    static int32_t EntryCost(const MapCell& cell, int side) {
        return cell.IsOpen(side, 0) ? 0 : cell.stepCost[1][static_cast<size_t>(side)];
    }
    // A cell inside the target or open to it in the first layer costs nothing more. With
    // second-layer entries of 30 and 50, the first adds 0 and the second 20.
    int32_t ExtraCost(const MapCell& cell) const {
        for (int side = 0; side < Direction::Count && !Holds(area, cell.pos); side++) {
            if (Holds(area, cell.pos.Neighbour(side))) {
                const int32_t entry = EntryCost(cell, side);
                return entry > 0 ? entry - lowestEntry : 0;
            }
        }
        return 0;
    }
};

// Marks the whole footprint, not just the target cell, and the cells beside it that open towards
// it in this layer. Entries of 0 are kept out of lowestEntry, or the second layer would be
// measured against them.
PathSearch::Goals PathSearch::MarkGoals(CellPos target, int layer) {
    Goals goals{cells.FootprintAt(target)};
    for (const CellPos part : CellsOf(goals.area)) {
        result.At(part).isGoal = true;
        for (int side = 0; side < Direction::Count; side++) {
            const CellPos beside = part.Neighbour(side);
            if (Holds(goals.area, beside) || !cells.IsCellInMap(beside) ||
                !cells.At(beside).IsOpen(Opposite(side), layer)) {
                continue;
            }
            result.At(beside).isGoal = true;
            const int32_t entry = Goals::EntryCost(cells.At(beside), Opposite(side));
            goals.lowestEntry = entry > 0 ? std::min(goals.lowestEntry, entry) : goals.lowestEntry;
        }
    }
    return goals;
}

// Puts a node into its place in the queue: behind others of its score when it is new, before them
// when it was there already.
void PathSearch::Enqueue(PathNode& node) {
    const auto begin = queue.begin() + static_cast<std::ptrdiff_t>(head);
    const auto score = [](const PathNode* other) { return other->score; };
    // A waiting node can only move forward, because Search passes it on with a score no higher
    // than before. With 20, 30, 40 waiting and the last lowered to 25, the rotation gives 20, 25,
    // 30.
    if (node.isOpen) {
        const auto old = std::find(begin, queue.end(), &node);
        const auto place = std::ranges::find_if(
            begin, old, [&](const PathNode* other) { return other->score >= node.score; });
        std::rotate(place, old, old + 1);
        return;
    }
    node.isOpen = true;
    queue.insert(std::ranges::upper_bound(begin, queue.end(), node.score, {}, score), &node);
}

// Returns the cell where the way ends, or an unset one if there is none. Without a target in the
// map no goal is marked and the score is the bare cost, so the search runs until the queue is
// empty. A start that is itself a goal ends it at once, with no other node reached.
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
        // The score weighs distance heavily, so the first goal met need not be the cheapest; the
        // search goes on until it takes out a node that costs as much as the best total.
        if (best.IsSet() && node.cost >= bestTotal) {
            break;
        }
        // The start has no previous cell, so facing stands in for the last step; with -1 the first
        // step is not counted as a turn.
        const int cameFrom =
            node.previous.IsSet() ? DirectionOf(node.previous.StepsTo(node.pos)) : facing;
        const MapCell& cell = cells.At(node.pos);
        for (const IntPoint step : GameTables::RouteOrder) {
            const int side = DirectionOf(step);
            const CellPos next = node.pos.Moved(step);
            // The cost comes from the second layer in both cases, and a negative one bars the way.
            // A search in layer 0 also needs the side open in the first.
            int32_t cost = cell.stepCost[1][static_cast<size_t>(side)];
            if (isBuiltIn && node.pos == start && CanStepOut(cells, next)) {
                cost = 10;
            } else if (cost < 0 || (layer == 0 && !cell.IsOpen(side))) {
                continue;
            }
            // A turn adds 1, so among ways of equal steps the straighter one wins: three steps of
            // 10 with one turn cost 31.
            cost += node.cost + (cameFrom != -1 && cameFrom != side ? 1 : 0);
            const int32_t score = cost + (hasTarget ? 30 * next.Distance(target) : 0);
            PathNode& neighbour = result.At(next);
            // The distance is the same however a cell is reached, so comparing scores compares
            // costs. On a tie the later way replaces the earlier one while the cell still waits; a
            // visited cell is queued again for a lower score alone.
            if (score > neighbour.score || (score == neighbour.score && !neighbour.isOpen)) {
                continue;
            }
            neighbour.previous = node.pos;
            neighbour.cost = cost;
            neighbour.score = score;
            if (neighbour.isGoal) {
                const int32_t total = cost + goals.ExtraCost(cells.At(next));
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

// The second try also takes ways that are open in the second layer alone. It starts afresh, so
// result then shows that search and not the first.
PathSearch::Route PathSearch::FindRoute(CellPos start, CellPos target, int facing, bool retry) {
    CellPos goal = Search(start, target, facing, 0);
    if (retry && !goal.IsSet() && cells.IsCellInMap(target)) {
        goal = Search(start, target, facing, 1);
    }
    return {result, goal};
}

const PathNodes& PathSearch::FloodFrom(CellPos start, int facing) {
    Search(start, {}, facing, 0);
    return result;
}

// Looks through the open sides of pos itself and returns the cheapest reached neighbour, or null.
// Layer -1 accepts a side open in either layer; on a tie the first side wins.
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

// Tries the second layer only when the first gives nothing, so a costlier cell in the first layer
// is preferred. Nodes within the footprint do not count.
const PathNode* PathSearch::NearestRingCell(const PathNodes& nodes, CellPos cell) const {
    const IntRect area = cells.FootprintAt(cell);
    const PathNode* best = nullptr;
    for (int layer = 0; layer < 2 && best == nullptr; layer++) {
        for (const CellPos part : CellsOf(area)) {
            const PathNode* node = ApproachNode(nodes, part, layer);
            if (node != nullptr && !Holds(area, node->pos) &&
                (best == nullptr || node->cost < best->cost)) {
                best = node;
            }
        }
    }
    return best;
}

// Returns cells of the pieces, not the cells beside them, and a piece may appear more than once.
// The stable sort keeps the order of pieces at equal cost; within a piece the reversal puts its
// last cell first.
std::vector<CellPos> PathSearch::NearestOfKind(std::span<Facility* const> pieces,
                                               const PathNodes& nodes, bool all) const {
    struct Reached {
        CellPos pos;
        int32_t cost;
    };
    std::vector<Reached> found;
    for (const Facility* piece : pieces) {
        if (!all && !piece->IsFinished()) {
            continue;
        }
        const size_t first = found.size();
        for (const CellPos part : CellsOf(piece->Footprint())) {
            const PathNode* node = ApproachNode(nodes, part, 0);
            if (node != nullptr) {
                found.push_back({part, node->cost});
            }
        }
        std::reverse(found.begin() + static_cast<std::ptrdiff_t>(first), found.end());
    }
    std::ranges::stable_sort(found, {}, &Reached::cost);
    std::vector<CellPos> nearest;
    for (const Reached& cell : found) {
        nearest.push_back(cell.pos);
    }
    return nearest;
}

}  // namespace heron
