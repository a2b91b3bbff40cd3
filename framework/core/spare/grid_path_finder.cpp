#include "framework/core/spare/grid_path_finder.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <stdexcept>

#include "framework/core/values/direction.h"

namespace heron {

namespace {

constexpr int64_t Unreached = std::numeric_limits<int64_t>::max();

}  // namespace

void GridPathFinder::SetCosts(std::vector<std::vector<int>> newCosts) {
    for (const std::vector<int>& row : newCosts) {
        if (row.size() != newCosts.front().size()) {
            throw std::invalid_argument("the rows of a grid are of different length");
        }
    }
    costs = std::move(newCosts);
}

std::optional<GridPathFinder::Path> GridPathFinder::FindPath(IntPoint start, IntPoint goal,
                                                             int preferred) {
    return FindPathToAny(start, std::span(&goal, 1), preferred);
}

std::optional<GridPathFinder::Path> GridPathFinder::FindPathToRect(IntPoint start,
                                                                   const IntRect& goals,
                                                                   int preferred) {
    std::vector<IntPoint> cells;
    for (int y = goals.y; y < goals.Bottom(); ++y) {
        for (int x = goals.x; x < goals.Right(); ++x) {
            cells.push_back({x, y});
        }
    }
    return FindPathToAny(start, cells, preferred);
}

std::optional<GridPathFinder::Path> GridPathFinder::FindPathToAny(IntPoint start,
                                                                  std::span<const IntPoint> goals,
                                                                  int preferred) {
    if (costs.empty() || costs.front().empty()) {
        throw std::logic_error("the grid has no costs yet");
    }
    ResetNodes();
    for (const IntPoint& goal : goals) {
        if (Node* node = NodeAt(goal)) {
            node->isGoal = true;
        }
    }
    Node* first = NodeAt(start);
    if (first == nullptr) {
        throw std::out_of_range("the way begins beyond the grid");
    }
    first->cost = first->estimate = 0;
    Queue(*first);

    const Node* best = nullptr;
    while (!open.empty()) {
        Node& node = *open.front();
        open.pop_front();
        node.isOpen = false;
        if (node.isGoal && (best == nullptr || node.cost < best->cost)) {
            best = &node;
        }
        if (best == nullptr || node.estimate < best->estimate) {
            Expand(node, goals, preferred);
        }
    }
    if (best == nullptr) {
        return std::nullopt;
    }
    Path path;
    for (const Node* node = best; node != nullptr; node = node->parent) {
        path.push_back(node->cell);
    }
    std::ranges::reverse(path);
    return path;
}

void GridPathFinder::ResetNodes() {
    open.clear();
    nodes.clear();
    for (int y = 0; y < static_cast<int>(costs.size()); ++y) {
        for (int x = 0; x < static_cast<int>(costs.front().size()); ++x) {
            nodes.push_back({{x, y}, Unreached, Unreached});
        }
    }
}

GridPathFinder::Node* GridPathFinder::NodeAt(IntPoint cell) {
    const int columns = static_cast<int>(costs.front().size());
    const bool isInside =
        cell.x >= 0 && cell.x < columns && cell.y >= 0 && cell.y < static_cast<int>(costs.size());
    return isInside ? &nodes[static_cast<size_t>(cell.y * columns + cell.x)] : nullptr;
}

void GridPathFinder::Expand(Node& node, std::span<const IntPoint> goals, int preferred) {
    for (int direction = 0; direction < Direction::Count; ++direction) {
        const IntPoint step = Direction::GridOffsets[static_cast<size_t>(direction)];
        Node* next = NodeAt({node.cell.x + step.x, node.cell.y + step.y});
        if (next == nullptr) {
            continue;
        }
        const int cost =
            costs[static_cast<size_t>(next->cell.y)][static_cast<size_t>(next->cell.x)];
        if (cost < 0) {
            continue;
        }
        int distance = std::numeric_limits<int>::max();
        for (const IntPoint& goal : goals) {
            distance = std::min(distance,
                                std::abs(goal.x - next->cell.x) + std::abs(goal.y - next->cell.y));
        }
        const int64_t total =
            node.cost + 10 * (int64_t{10} * cost + Penalty(node, direction, preferred));
        const int64_t estimate = total + int64_t{10} * distance;
        // Of equal ways the one found last counts. Over cells that cost nothing it might lead round
        // in a circle.
        if (next->estimate < estimate || (next->estimate == estimate && cost == 0)) {
            continue;
        }
        next->parent = &node;
        next->cost = total;
        next->estimate = estimate;
        Queue(*next);
    }
}

// Turning costs a little, and so does a first step that is not the wanted one.
int GridPathFinder::Penalty(const Node& node, int direction, int preferred) {
    const IntPoint step = Direction::GridOffsets[static_cast<size_t>(direction)];
    if (node.parent != nullptr) {
        const bool goesOn = node.cell.x - node.parent->cell.x == step.x &&
                            node.cell.y - node.parent->cell.y == step.y;
        return goesOn ? 0 : 1;
    }
    if (preferred == AnyDirection || preferred == direction) {
        return 0;
    }
    return preferred % 2 == direction % 2 ? 2 : 1;
}

// Equal estimates keep the order in which they came; one that waited already comes before them.
void GridPathFinder::Queue(Node& node) {
    if (node.isOpen) {
        std::erase(open, &node);
    }
    const auto equal = std::ranges::equal_range(open, node.estimate, {}, &Node::estimate);
    open.insert(node.isOpen ? equal.begin() : equal.end(), &node);
    node.isOpen = true;
}

}  // namespace heron
