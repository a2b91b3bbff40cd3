#pragma once

#include <limits>
#include <span>

#include "framework/core/bytes/bytes.h"
#include "game/characters/map/cell_table.h"

namespace heron {

// What a search found out about one cell.
struct PathNode {
    static constexpr int32_t NotReached = std::numeric_limits<int32_t>::max();

    CellPos pos;
    CellPos previous;            // one step back to the start; not set for the start itself
    int32_t cost = NotReached;   // from the start, in tenths of a step
    int32_t score = NotReached;  // with the estimate of what is left
    bool isVisited = false;      // its neighbours were looked at
    bool isOpen = false;         // waits for that
    bool isGoal = false;

    bool IsReached() const { return cost != NotReached; }
};

// What a search found out, cell by cell.
class PathNodes {
  public:
    // std::out_of_range outside the map.
    const PathNode& At(CellPos pos) const { return nodes.at(Index(pos)); }
    PathNode& At(CellPos pos) { return nodes.at(Index(pos)); }

    // The way from the start to a cell that was reached, both included.
    std::vector<CellPos> WayTo(CellPos pos) const;

    // Two bytes a cell: the direction back, 255 = none, and the cost in whole steps up to 127,
    // 128 = not reached. Decoded, a cell that was not reached costs more than any other.
    // Decode is for a search over the same map; std::invalid_argument for another number of bytes.
    Bytes EncodeNodes() const;
    void DecodeNodes(ByteView bytes);

  private:
    friend class PathSearch;
    size_t Index(CellPos pos) const {
        const bool isInRow = pos.column >= 0 && pos.column < columns;
        return isInRow ? static_cast<size_t>(pos.row) * static_cast<size_t>(columns) +
                             static_cast<size_t>(pos.column)
                       : nodes.size();
    }

    int columns = 0;
    std::vector<PathNode> nodes;
};

// Finds ways over the map. Each search reuses the nodes of the one before: what must live on has to
// be copied. From and to cells outside the map there is no way.
class PathSearch {
  public:
    explicit PathSearch(const CellTable& mapCells) : cells(mapCells) {}

    // All cells from which the start can be reached in fewer than `limit` steps. It counts steps
    // alone, ten for each. Nobody gets through the `closed` ones, whatever stands there.
    const PathNodes& FindPath(CellPos start, int limit = std::numeric_limits<int>::max(),
                              const IntRect& closed = {});

    // The way to a cell or to the piece on it. It ends beside the target, at a side that is open
    // towards it; `goal` is that cell, or not set when there is no way. Turns cost a little, so
    // straight ways win; `facing` is where the walker looks at the start, -1 = nowhere.
    //
    // With `retry` a second search follows where the first finds nothing, over sides that only open
    // in the second layer of costs.
    struct Route {
        const PathNodes& nodes;
        CellPos goal;
    };
    Route FindRoute(CellPos start, CellPos target, int facing = -1, bool retry = false);

    // The same without a target: what it costs to walk to every cell.
    const PathNodes& FloodFrom(CellPos start, int facing = -1);

    // The cheapest cell from which one can step onto this one, or null. Layer -1 takes sides that
    // are open in either layer.
    const PathNode* ApproachNode(const PathNodes& nodes, CellPos cell, int layer = -1) const;

    // The cheapest cell beside the piece on this cell from which it can be used, or null.
    const PathNode* NearestRingCell(const PathNodes& nodes, CellPos cell) const;

    // All cells of the finished pieces that can be stepped on, nearest first, and of a piece its
    // lowest one; a piece with several cells comes several times. `all` takes those too that are
    // being built.
    std::vector<CellPos> NearestOfKind(std::span<Facility* const> pieces, const PathNodes& nodes,
                                       bool all = false) const;

  private:
    struct Goals;

    void Reset();
    Goals MarkGoals(CellPos target, int layer);
    CellPos Search(CellPos start, CellPos target, int facing, int layer);
    void Enqueue(PathNode& node);

    const CellTable& cells;
    PathNodes result;
    std::vector<PathNode*> queue;  // from `head` on, by score in FindRoute
    size_t head = 0;
};

}  // namespace heron
