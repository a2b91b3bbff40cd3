/*
 * Turns a walk between two pixel positions into the points where the walker changes direction.
 * FindTurns takes the cells from a search, goes through their centers to the exact target, puts in
 * detours and has SmoothPath straighten the result. Unless the caller brings nodes, they belong to
 * the map's own search, whose next run overwrites them.
 */
#include "game/characters/map/walk_path.h"

#include <cstdlib>

#include "game/characters/map/detour.h"

namespace heron {

namespace {

// On which side of the line from a to b the point lies: 1, -1, or 0 on the line.
int SideOfLine(IntPoint point, IntPoint a, IntPoint b) {
    // Twice the signed area of the triangle, in 64 bits so that the products have room. With a (0,
    // 0) and b (4, 0), the point (0, 2) gives 8 and so 1, while (0, -2) gives -1.
    const int64_t area =
        int64_t{a.y - b.y} * point.x + int64_t{b.y - point.y} * a.x + int64_t{point.y - a.y} * b.x;
    return (area > 0) - (area < 0);
}

// Whoever walks from `from` to `a` and on to `b` turns back.
bool TurnsBack(IntPoint from, IntPoint a, IntPoint b) {
    // Negative when a and b lie in opposing directions as seen from `from`: from x = 10, going to
    // 8 and then to 20 gives 10 * -2 = -20. A right angle gives 0 and does not count.
    return int64_t{b.x - from.x} * (a.x - from.x) + int64_t{b.y - from.y} * (a.y - from.y) < 0;
}

bool IsSameCell(IntPoint a, IntPoint b) {
    return PixelToCell(a) == PixelToCell(b);
}

IntPoint Steps(IntPoint from, IntPoint to) {
    return {to.x - from.x, to.y - from.y};
}

// Puts the middle one of three points on the corner that lies on its side.
IntPoint SnapToCorner(IntPoint a, IntPoint middle, IntPoint b) {
    const IntPoint first = CornerPoint(a, b, true);
    const IntPoint second = CornerPoint(a, b, false);
    const int side = SideOfLine(middle, a, b);
    if (SideOfLine(first, a, b) == side) {
        return first;
    }
    if (SideOfLine(second, a, b) == side) {
        return second;
    }
    // Neither corner lies on the side of the middle point, for instance when that is on the line
    // itself. Then its cell decides.
    return IsSameCell(middle, first) ? first : second;
}

bool SnapCorners(std::vector<IntPoint>& points) {
    bool changed = false;
    // Steps by two, so points 1, 3, 5 move while 0, 2, 4 stay as fixed ends.
    for (size_t i = 0; i + 2 < points.size(); i += 2) {
        const IntPoint corner = SnapToCorner(points[i], points[i + 1], points[i + 2]);
        changed |= corner != points[i + 1];
        points[i + 1] = corner;
    }
    return changed;
}

// Of two equal steps one after the other only the end counts.
bool JoinEqualSteps(std::vector<IntPoint>& points) {
    bool changed = false;
    for (size_t i = 2; i < points.size();) {
        if (Steps(points[i - 2], points[i - 1]) == Steps(points[i - 1], points[i])) {
            // The index stays, as the longer step may equal the following one. Points at 0, 10,
            // 20, 30, 40 become 0, 20, 40 here; the equal steps that arise are left to a later
            // pass.
            points.erase(points.begin() + static_cast<ptrdiff_t>(i) - 1);
            changed = true;
        } else {
            i++;
        }
    }
    return changed;
}

bool RemoveBackSteps(const CellTable& cells, IntPoint from, std::vector<IntPoint>& points) {
    bool changed = false;
    for (size_t i = 0; i + 1 < points.size();) {
        // Drops a point only if it is in the walker's own cell and the mask there is zero. The
        // last point always stays, since the loop needs one behind it.
        if (TurnsBack(from, points[i], points[i + 1]) && IsSameCell(from, points[i]) &&
            !cells.WalkMaskAt(PixelToCell(from))) {
            points.erase(points.begin() + static_cast<ptrdiff_t>(i));
            changed = true;
        } else {
            from = points[i++];
        }
    }
    return changed;
}

// The cells on the way, first and last included. A target that cannot be stepped on comes behind
// the cell from which it is reached.
std::vector<CellPos> FindCells(const PathSearch& ways, const PathNodes& nodes, CellPos target) {
    if (nodes.At(target).isVisited) {
        return nodes.WayTo(target);
    }
    const PathNode* beside = ways.ApproachNode(nodes, target);
    if (!beside) {
        beside = ways.NearestRingCell(nodes, target);
    }
    std::vector<CellPos> way;
    if (beside) {
        // If neither search finds a cell beside it, the way is the target alone, so the result is
        // never empty.
        way = nodes.WayTo(beside->pos);
    }
    way.push_back(target);
    return way;
}

}  // namespace

IntPoint CornerPoint(IntPoint from, IntPoint target, bool columnsFirst) {
    if (!columnsFirst) {
        return CornerPoint(target, from, true);
    }
    // In skewed coordinates, from (2, 5) to (7, 1) the corner is (7, 5), and with the ends
    // exchanged (2, 1).
    return FromSkewed(IntPoint{ToSkewed(target).x, ToSkewed(from).y});
}

bool IsStraight(IntPoint from, IntPoint target) {
    // True near a slope of 2 across to 1 down: 40 and 18 differ by 20 - 18 = 2, but 40 and 10 by
    // 10.
    return std::abs(std::abs((target.x - from.x) / 2) - std::abs(target.y - from.y)) < 5;
}

void SmoothPath(const CellTable& cells, IntPoint from, std::vector<IntPoint>& points) {
    constexpr int MostPasses = 3;
    for (int pass = 0; pass < MostPasses; pass++) {
        const bool snapped = SnapCorners(points);
        const bool joined = JoinEqualSteps(points);
        // RemoveBackSteps stands first in the condition so that it runs in every pass, whatever
        // the other two did.
        if (!RemoveBackSteps(cells, from, points) && !snapped && !joined) {
            return;
        }
    }
}

std::vector<IntPoint> FindTurns(MapGrid& map, IntPoint from, IntPoint target, int facing,
                                const WalkWishes& wishes) {
    const CellPos start = map.cells.Clamp(PixelToCell(from));
    const CellPos end = map.cells.Clamp(PixelToCell(target));
    const PathNodes& nodes =
        wishes.nodes ? *wishes.nodes : map.ways.FindRoute(start, end, facing, true).nodes;
    std::vector<CellPos> way = FindCells(map.ways, nodes, end);
    if (wishes.snap != 0 && !nodes.At(end).isVisited && way.size() > 1) {
        const IntPoint behind = way[way.size() - 2].StepsTo(end);
        // Moves the target on in the direction of the last step: a step of one column with snap 3
        // adds 6 to x and 3 to y.
        target.x += (behind.x - behind.y) * 2 * wishes.snap;
        target.y += (behind.x + behind.y) * wishes.snap;
        if (!(PixelToCell(target) == end)) {
            // The moved point has left the end cell, so the walk should not go through that cell's
            // center first.
            way.pop_back();
        }
    }
    std::vector<IntPoint> points;
    for (const CellPos cell : way) {
        points.push_back(CellCenter(cell));
    }
    if (points.back() != target) {
        points.push_back(target);
    }
    if (wishes.next) {
        const IntPoint before = points.size() > 1 ? points[points.size() - 2] : from;
        if (!TurnsBack(points.back(), before, *wishes.next)) {
            points.push_back(*wishes.next);
        }
    }
    InsertDetours(map.cells, from, points);
    SmoothPath(map.cells, from, points);

    std::vector<IntPoint> turns;
    for (const IntPoint point : points) {
        // Leaves out points equal to the one before, and to `from` at the beginning. The result is
        // empty if the walker is already there.
        if (point != (turns.empty() ? from : turns.back())) {
            turns.push_back(point);
        }
    }
    return turns;
}

}  // namespace heron
