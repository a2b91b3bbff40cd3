#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <vector>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// Finds the cheapest way over a grid, in steps to the four sides. Of ways that cost the same it
// takes the one with fewer turns.
class GridPathFinder {
  public:
    static constexpr int AnyDirection = -1;  // of Direction

    // costs[row][column] of stepping onto a cell; below 0 it is blocked. All rows have the length
    // of the first, else std::invalid_argument.
    void SetCosts(std::vector<std::vector<int>> newCosts);

    // From cell to cell, both included; none when no goal can be reached. Of several goals it leads
    // to the cheapest. The first step rather goes in the preferred direction.
    // std::logic_error before SetCosts, std::out_of_range for a start beyond the grid.
    using Path = std::vector<IntPoint>;
    std::optional<Path> FindPath(IntPoint start, IntPoint goal, int preferred = AnyDirection);
    std::optional<Path> FindPathToRect(IntPoint start, const IntRect& goals,
                                       int preferred = AnyDirection);
    std::optional<Path> FindPathToAny(IntPoint start, std::span<const IntPoint> goals,
                                      int preferred = AnyDirection);

  private:
    struct Node {
        IntPoint cell;
        int64_t cost;
        int64_t estimate;  // with what is left at least
        Node* parent = nullptr;
        bool isOpen = false;
        bool isGoal = false;
    };

    void ResetNodes();
    Node* NodeAt(IntPoint cell);
    void Expand(Node& node, std::span<const IntPoint> goals, int preferred);
    static int Penalty(const Node& node, int direction, int preferred);
    void Queue(Node& node);

    std::vector<std::vector<int>> costs;
    std::vector<Node> nodes;  // row by row
    std::deque<Node*> open;   // the lowest estimate first
};

}  // namespace heron
