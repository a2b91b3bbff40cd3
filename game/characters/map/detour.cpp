#include "game/characters/map/detour.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "game/characters/map/cell_thirds.h"

namespace heron {

namespace {

// The places of the cell in which somebody stands, with one row of places round them: those of the
// cell that he goes to lie there.
class Window {
  public:
    Window(const CellTable& cells, CellPos from, CellPos to) {
        Fill(cells, from, {0, 0}, Free);
        const IntPoint steps = from.StepsTo(to);
        Fill(cells, to, {steps.x * 3, steps.y * 3}, Goal);
        if (!hasGoal) {
            OpenBorder();
        }
    }

    // The way from a place to the nearest goal, without the start; empty when there is none.
    std::vector<IntPoint> FindWay(IntPoint start) {
        std::vector<Node*> open{&nodes[start.y][start.x]};
        open[0]->place = start;
        open[0]->cost = 0;
        while (!open.empty()) {
            Node& node = *open.front();
            open.erase(open.begin());
            node.isClosed = true;
            if (node.state == Goal) {
                return WayTo(node);
            }
            for (const IntPoint step : {IntPoint{0, 1}, {0, -1}, {1, 0}, {-1, 0}}) {
                Visit(node, step, open);
            }
        }
        return {};
    }

  private:
    static constexpr int Size = 5;
    enum State { Outside, Shut, Free, Goal };

    struct Node {
        State state = Outside;
        IntPoint place{};
        IntPoint step{};  // that led here
        const Node* previous = nullptr;
        int cost = std::numeric_limits<int>::max();
        bool isClosed = false;
    };

    void Fill(const CellTable& cells, CellPos cell, IntPoint offset, State open) {
        const std::optional<CellTable::WalkMask> mask = cells.WalkMaskAt(cell);
        for (int y = 0; y < 3; y++) {
            for (int x = 0; x < 3; x++) {
                const IntPoint place{offset.x + x + 1, offset.y + y + 1};
                if (std::min(place.x, place.y) < 0 || std::max(place.x, place.y) >= Size) {
                    continue;
                }
                const bool isOpen =
                    !mask || mask->places[static_cast<size_t>(y)][static_cast<size_t>(x)];
                nodes[place.y][place.x].state = isOpen ? open : Shut;
                hasGoal |= isOpen && open == Goal;
            }
        }
    }

    void OpenBorder() {
        for (int y = 0; y < Size; y++) {
            for (int x = 0; x < Size; x++) {
                const bool isBorder = x == 0 || y == 0 || x == Size - 1 || y == Size - 1;
                if (isBorder && nodes[y][x].state == Shut) {
                    nodes[y][x].state = Goal;
                }
            }
        }
    }

    void Visit(const Node& from, IntPoint step, std::vector<Node*>& open) {
        constexpr int StepCost = 10;
        constexpr int ShutCost = 1000;  // only when there is no other way
        const IntPoint place{from.place.x + step.x, from.place.y + step.y};
        if (std::min(place.x, place.y) < 0 || std::max(place.x, place.y) >= Size) {
            return;
        }
        Node& node = nodes[place.y][place.x];
        const int cost = from.cost + StepCost + (node.state >= Free ? 0 : ShutCost) +
                         (from.previous && from.step != step ? 1 : 0);
        if (node.isClosed || cost > node.cost) {
            return;
        }
        node.place = place;
        node.step = step;
        node.previous = &from;
        if (cost < node.cost) {
            std::erase(open, &node);
            node.cost = cost;
            open.insert(std::ranges::upper_bound(open, cost, {}, &Node::cost), &node);
        }
    }

    static std::vector<IntPoint> WayTo(const Node& goal) {
        std::vector<IntPoint> way;
        for (const Node* node = &goal; node->previous; node = node->previous) {
            way.insert(way.begin(), node->place);
        }
        return way;
    }

    std::array<std::array<Node, Size>, Size> nodes;
    bool hasGoal = false;
};

// Places of a window, and points of the map. Its middle is the point's cell, or `cell`.
IntPoint PlaceOf(IntPoint point) {
    const IntPoint thirds = ThirdsOf(point);
    return {1 + thirds.x, 1 + thirds.y};
}

IntPoint PointOf(CellPos cell, IntPoint place) {
    const IntPoint corner = CellToPixel(cell);
    return {corner.x + (place.x - place.y) * 10 + 30, corner.y + (place.x + place.y) * 5 - 5};
}

// The way from a point into the cell of the next one; empty when it can go straight on.
std::vector<IntPoint> Detour(const CellTable& cells, IntPoint from, IntPoint next) {
    const CellPos cell = PixelToCell(from);
    const CellPos other = PixelToCell(next);
    if (cell.Distance(other) != 1 || (!cells.WalkMaskAt(cell) && !cells.WalkMaskAt(other))) {
        return {};
    }
    std::vector<IntPoint> way = Window(cells, cell, other).FindWay(PlaceOf(from));
    std::ranges::transform(way, way.begin(), [&](IntPoint place) { return PointOf(cell, place); });
    return way;
}

}  // namespace

void InsertDetours(const CellTable& cells, IntPoint from, std::vector<IntPoint>& points) {
    // From the target back to him, so that he ends where he wants to.
    std::vector<IntPoint> back(points.rbegin(), points.rend());
    back.push_back(from);
    for (size_t i = 0; i + 1 < back.size(); i++) {
        const CellPos cell = PixelToCell(back[i]);
        size_t next = i + 1;
        while (next < back.size() && PixelToCell(back[next]) == cell) {
            next++;
        }
        if (next == back.size()) {
            break;
        }
        const std::vector<IntPoint> way = Detour(cells, back[i], back[next]);
        if (!way.empty()) {
            const auto place = back.erase(back.begin() + static_cast<ptrdiff_t>(next));
            back.insert(place, way.begin(), way.end());
            i = next + way.size() - 2;
        }
    }
    back.pop_back();
    points.assign(back.rbegin(), back.rend());
}

}  // namespace heron
