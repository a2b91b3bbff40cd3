/*
 * Finds closed outlines in a plan of rooms and answers questions about them. The Tracer scans the
 * plan row by row, walks from each room cell it meets until the walk bites its own tail, and then
 * erases the outline with all it encloses, so the scan goes on with what is left. CellsInside
 * finds the enclosed cells by flooding from outside, and ShapeInOutline gives the lane shape at
 * one place of an outline.
 */
#include "game/characters/map/room_outline.h"

#include <algorithm>

#include "game/data/lane_shape.h"

namespace heron {

namespace {

// Walks round rooms with the left hand on their border.
class Tracer {
  public:
    explicit Tracer(const RoomPlan& rooms) : plan(rooms), left(rooms.Columns(), rooms.Rows()) {}

    std::vector<RoomOutline> Run() {
        std::vector<RoomOutline> outlines;
        for (int32_t row = 0; row < plan.Rows(); row++) {
            for (int32_t column = 0; column < plan.Columns(); column++) {
                // Each round closes at least one cell, so the loop ends: a walk without result
                // closes its start, and an outline closes its own cells, which need not include
                // the start.
                while (plan.At({column, row}) != RoomPlan::None) {
                    const RoomOutline outline = Trace({column, row});
                    if (outline.empty()) {
                        continue;
                    }
                    for (const CellPos cell : outline) {
                        Close(cell);
                    }
                    // Closed whatever their number, so a different room that lies wholly inside
                    // gets no outline of its own.
                    for (const CellPos cell : CellsInside(outline)) {
                        Close(cell);
                    }
                    outlines.push_back(outline);
                }
            }
        }
        return outlines;
    }

  private:
    struct Step {
        CellPos cell;
        int direction;  // in which the cell was entered
        int tries;
    };

    void Close(CellPos cell) { plan.At(cell) = RoomPlan::None; }

    // A closed walk from this cell, empty when there is none. Dead ends on the way are closed, so
    // that a walk without result closes its start too.
    RoomOutline Trace(CellPos start) {
        const int32_t room = plan.At(start);
        const auto isRoom = [&](CellPos cell) { return plan.Holds(cell) && plan.At(cell) == room; };
        std::vector<Step> way{{start, FirstDirection(start, isRoom), 0}};
        RoomOutline outline;
        while (!way.empty() && outline.empty()) {
            Step& step = way.back();
            if (step.tries > 2) {  // left, ahead and right are tried
                Close(step.cell);
                way.pop_back();
                // The cell before is on top again and has not left in a new direction yet.
                // Clearing it keeps the rule that a direction stands only in cells of the present
                // way, so a closed cell leaves none behind.
                if (!way.empty()) {
                    left.At(way.back().cell) = RoomPlan::None;
                }
                continue;
            }
            // Entered in direction 1, a cell tries 0, 1 and 2: left, ahead, right. The way back,
            // 3, is never tried.
            const int direction = (step.direction + step.tries++ + 3) % Direction::Count;
            const CellPos next = step.cell.Neighbour(direction);
            if (!isRoom(next)) {
                continue;
            }
            // Has to be set before the test below, because Follow passes through this cell when
            // the ring closes here.
            left.At(step.cell) = direction;
            // A direction in the next cell means that the walk has been there. Only the ring from
            // that cell on becomes the outline; the cells that led to it stay out.
            if (left.At(next) != RoomPlan::None) {
                outline = Follow(next);
            } else {
                // This can move the steps in memory, so `step` must not be used after it.
                way.push_back({next, direction, 0});
            }
        }
        // Leaves no direction behind, otherwise the next walk would take an old cell for its own
        // tail.
        for (const Step& step : way) {
            left.At(step.cell) = RoomPlan::None;
        }
        return outline;
    }

    template <class IsRoom>
    static int FirstDirection(CellPos start, IsRoom isRoom) {
        for (const int direction :
             {Direction::Right, Direction::Down, Direction::Left, Direction::Up}) {
            if (isRoom(start.Neighbour(direction))) {
                return direction;
            }
        }
        return Direction::Right;
    }

    RoomOutline Follow(CellPos start) const {
        RoomOutline outline;
        CellPos cell = start;
        do {
            outline.push_back(cell);
            cell = cell.Neighbour(left.At(cell));
        } while (!(cell == start));
        return outline;
    }

    // A copy, since tracing erases the rooms from it while the caller's plan must stay as it is.
    RoomPlan plan;
    RoomPlan left;  // the direction in which the walk left a cell
};

}  // namespace

std::vector<RoomOutline> TraceRoomOutlines(const RoomPlan& plan) {
    return Tracer(plan).Run();
}

int ShapeInOutline(const RoomOutline& outline, size_t index) {
    const CellPos cell = outline.at(index);
    // The size is added first because the index is unsigned: in an outline of 8 cells, index 0
    // gives 7 instead of wrapping below zero.
    const CellPos previous = outline[(index + outline.size() - 1) % outline.size()];
    const CellPos next = outline[(index + 1) % outline.size()];
    return LaneShape::Find(cell.StepsTo(previous), cell.StepsTo(next));
}

std::vector<CellPos> CellsInside(const RoomOutline& outline) {
    // What cannot be reached from outside the box around it.
    CellPos first = outline.at(0);
    CellPos last = first;
    for (const CellPos cell : outline) {
        first = {std::min(first.column, cell.column), std::min(first.row, cell.row)};
        last = {std::max(last.column, cell.column), std::max(last.row, cell.row)};
    }
    const CellPos corner = first.Moved({-1, -1});
    // One free cell on every side of the box lets the flood get all round the outline. For columns
    // 3 to 6 the corner is at 2 and the width 6 - 2 + 2 = 6.
    RoomPlan seen(last.column - corner.column + 2, last.row - corner.row + 2);
    for (const CellPos cell : outline) {
        seen.At({cell.column - corner.column, cell.row - corner.row}) = 1;
    }
    std::vector<CellPos> open{{0, 0}};
    while (!open.empty()) {
        const CellPos cell = open.back();
        open.pop_back();
        // Cells can be in the list several times, since they are marked only when taken out.
        // Outline cells hold 1 and stop the flood.
        if (!seen.Holds(cell) || seen.At(cell) != RoomPlan::None) {
            continue;
        }
        seen.At(cell) = 0;
        for (int direction = 0; direction < Direction::Count; direction++) {
            open.push_back(cell.Neighbour(direction));
        }
    }
    std::vector<CellPos> inside;
    for (int32_t row = 0; row < seen.Rows(); row++) {
        for (int32_t column = 0; column < seen.Columns(); column++) {
            if (seen.At({column, row}) == RoomPlan::None) {
                inside.push_back(corner.Moved({column, row}));
            }
        }
    }
    return inside;
}

}  // namespace heron
