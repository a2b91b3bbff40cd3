/*
 * Turns a dragged rectangle into one Change per map cell and later builds these changes. Plan
 * takes the standing loops that meet the rectangle, paints them and the rectangle as numbered
 * rooms, and traces new outlines from these. It then fills `changes` in a fixed order: old lanes
 * cleared, new pieces, floors, and last the larger things, since the later steps read what the
 * earlier ones wrote. Price compares the plan with the map as it still stands, so it has to be
 * asked before Commit, which empties the plan.
 */
#include "game/characters/map/lane_planner.h"

#include <algorithm>
#include <utility>

#include "game/data/furniture_type.h"
#include "game/data/row_reader.h"

namespace heron {

namespace {

// An empty list of floors means that the piece is not particular and may stand on any.
bool MayStandOn(const Facility& piece, int32_t floor) {
    const IntList& allowed = piece.Record().allowedFloors;
    return allowed.empty() || std::ranges::count(allowed, floor) > 0;
}

}  // namespace

bool LanePlanner::Kitchen::Meets(const IntRect& area) const {
    const auto isMet = [&](CellPos cell) { return Holds(area, cell); };
    return std::ranges::any_of(lane, isMet) || std::ranges::any_of(inside, isMet);
}

// Counts the inner cells that lie in the area and compares with its size, so a thing with even one
// cell on the lane itself is not enclosed.
bool LanePlanner::Kitchen::Encloses(const IntRect& area) const {
    return std::ranges::count_if(inside, [&](CellPos cell) { return Holds(area, cell); }) ==
           area.width * area.height;
}

template <class Action>
void LanePlanner::Kitchen::ForEachCell(Action action) const {
    std::ranges::for_each(lane, action);
    std::ranges::for_each(inside, action);
}

// The index runs by row, in step with map.cells.All(), and Commit relies on that. The cell must be
// on the map and a plan must have been started; `at` throws when the index is out of range.
LanePlanner::Change& LanePlanner::ChangeAt(CellPos cell) {
    return changes.at(static_cast<size_t>(cell.row * map.cells.Columns() + cell.column));
}

// Without a plan, or off the map, the answer is a Change that changes nothing. The cast only lets
// it share ChangeAt; nothing is written.
LanePlanner::Change LanePlanner::At(CellPos cell) const {
    return changes.empty() || !map.cells.IsCellInMap(cell)
               ? Change()
               : const_cast<LanePlanner*>(this)->ChangeAt(cell);
}

bool LanePlanner::IsEmpty() const {
    return std::ranges::all_of(changes, [](const Change& change) { return change == Change(); });
}

bool LanePlanner::CanHoldLane(CellPos cell) const {
    return map.cells.IsCellTaken(cell) && map.cells.TypeAt(cell) != FurnitureType::Door &&
           (map.cells.GroupAt(cell) == FurnitureType::Floor || map.IsUsable(cell));
}

// Rows of lane pieces that are not closed count too. They enclose nothing.
std::vector<LanePlanner::Kitchen> LanePlanner::StandingKitchens() const {
    std::vector<Kitchen> kitchens;
    for (const Lanes::Chain& chain : map.lanes.Chains()) {
        Kitchen& kitchen = kitchens.emplace_back();
        // FindChains puts at least the piece it starts from into each chain, so there is a first
        // one to ask.
        kitchen.type = chain.pieces[0]->type;
        for (const Link<Facility>& piece : chain.pieces) {
            kitchen.lane.push_back(piece->anchor);
        }
        if (chain.isClosed) {
            kitchen.inside = CellsInside(kitchen.lane);
        }
    }
    return kitchens;
}

// A new lane may lie on an old one. Inside a kitchen there is no room for another.
bool LanePlanner::HasFreeCell(const IntRect& area, const std::vector<Kitchen>& standing) const {
    RoomPlan taken(map.cells.Columns(), map.cells.Rows());
    for (const Kitchen& kitchen : standing) {
        for (const CellPos cell : kitchen.inside) {
            // The 1 is a mere mark: below it only matters that the cell no longer reads as None.
            taken.At(cell) = 1;
        }
    }
    bool isFree = false;
    for (const CellPos cell : CellsOf(area)) {
        isFree = isFree || (CanHoldLane(cell) && taken.At(cell) == RoomPlan::None);
    }
    return isFree;
}

// The lanes that will run round what is laid, joined with the kitchens of its type, and round what
// is left of the others.
std::vector<LanePlanner::Kitchen> LanePlanner::Redraw(const IntRect& area, int32_t type,
                                                      const std::vector<Kitchen>& met) const {
    RoomPlan rooms(map.cells.Columns(), map.cells.Rows());
    // Kitchens keep their index in `met` as room number, and the next number stands for what is
    // laid. With three met, of which number 1 has the laid type, 0 and 2 keep their numbers, while
    // kitchen 1 and the rectangle both become 3 and so are traced as one.
    const auto laid = static_cast<int32_t>(met.size());
    for (int32_t i = 0; i < laid; i++) {
        const Kitchen& kitchen = met[static_cast<size_t>(i)];
        const bool joins = kitchen.type == type;
        kitchen.ForEachCell([&](CellPos cell) {
            // Kitchens of the same type keep all their cells; others lose those under the
            // rectangle. With TakeAway no type matches, so each kitchen loses them.
            if (CanHoldLane(cell) && (joins || !Holds(area, cell))) {
                rooms.At(cell) = joins ? laid : i;
            }
        });
    }
    if (type != TakeAway) {
        for (const CellPos cell : CellsOf(area)) {
            rooms.At(cell) = CanHoldLane(cell) ? laid : rooms.At(cell);
        }
    }
    std::vector<Kitchen> planned;
    for (const RoomOutline& outline : TraceRoomOutlines(rooms)) {
        // An outline does not say whose it is, so the number is read back from its first cell.
        const int32_t room = rooms.At(outline[0]);
        const int32_t laneType = room == laid ? type : met[static_cast<size_t>(room)].type;
        planned.push_back({laneType, outline, CellsInside(outline)});
    }
    return planned;
}

// What is shut in already is no reason to leave a kitchen as it is.
bool LanePlanner::ShutsSomethingIn(const std::vector<Kitchen>& planned,
                                   const std::vector<Kitchen>& standing) const {
    const std::vector<Facility*> pieces = map.FacilitiesWithFlag(FurnitureType::Reachable);
    return std::ranges::any_of(pieces, [&](const Facility* piece) {
        const auto isIn = [&](const Kitchen& kitchen) {
            return kitchen.Encloses(piece->Footprint());
        };
        return std::ranges::any_of(planned, isIn) && std::ranges::none_of(standing, isIn);
    });
}

IntRect LanePlanner::Widened(const IntRect& area) {
    // One side of 1 makes a line, two make a single cell, which stays as it is. 1 by 5 becomes 2
    // by 5, growing to the right, and 5 by 1 becomes 5 by 2, growing downwards.
    const bool isLine = (area.width == 1) != (area.height == 1);
    return isLine ? IntRect{area.x, area.y, std::max(area.width, 2), std::max(area.height, 2)}
                  : area;
}

void LanePlanner::Plan(IntRect area, int32_t type) {
    // Done before any return below, so that a refused plan reads as empty and Commit does nothing
    // with it.
    changes.clear();
    shutsSomethingIn = lacksRoomForCook = false;
    if (type != TakeAway) {
        area = Widened(area);
    }
    // The span includes its last column and row, hence the + 1: columns 2 to 9 are 8 wide.
    // Clipping comes after widening, because the added row or column may fall outside.
    const MapGrid::Span& span = map.CellSpan();
    area = Shared(area, {span.minColumn, span.minRow, span.maxColumn - span.minColumn + 1,
                         span.maxRow - span.minRow + 1});
    std::vector<Kitchen> met = StandingKitchens();
    if (type != TakeAway && !HasFreeCell(area, met)) {
        return;
    }
    // Loops that the rectangle does not touch drop out here, so nothing of them is cleared or
    // drawn anew.
    std::erase_if(met, [&](const Kitchen& kitchen) { return !kitchen.Meets(area); });
    const std::vector<Kitchen> planned = Redraw(area, type, met);
    shutsSomethingIn = ShutsSomethingIn(planned, met);

    changes.assign(map.cells.All().size(), {});
    // At first each old lane cell is to go. PlanPieces takes that back where a new outline runs
    // over it, which leaves only the abandoned cells cleared.
    for (const Kitchen& kitchen : met) {
        for (const CellPos cell : kitchen.lane) {
            ChangeAt(cell).isCleared = true;
        }
    }
    bool laysSomething = false;
    for (const Kitchen& kitchen : planned) {
        const bool isNew = PlanPieces(kitchen);
        laysSomething = laysSomething || (isNew && kitchen.type == type);
        // Only loops with new pieces count, so an old one without inner cells that stays as it was
        // does not raise this.
        lacksRoomForCook = lacksRoomForCook || (isNew && kitchen.inside.empty());
    }
    if (type != TakeAway && !laysSomething) {
        changes.clear();
        return;
    }
    // Room floor goes first, over everything the old kitchens covered, and kitchen floor then
    // overrides it inside the new loops. The first pass never clears a thing, so whatever stands
    // in both the old and the new kitchen is judged by the second alone.
    for (const Kitchen& kitchen : met) {
        kitchen.ForEachCell([&](CellPos cell) { PlanFloor(cell, FurnitureType::RoomFloor); });
    }
    for (const Kitchen& kitchen : planned) {
        for (const CellPos cell : kitchen.inside) {
            PlanFloor(cell, FurnitureType::KitchenFloor);
        }
    }
    ClearWholeThings();
}

void LanePlanner::PlanFloorsWithoutLane() {
    shutsSomethingIn = lacksRoomForCook = false;
    changes.assign(map.cells.All().size(), {});
    for (const MapCell& cell : map.cells.All()) {
        if (map.cells.FloorAt(cell.pos) == FurnitureType::KitchenFloor) {
            PlanFloor(cell.pos, FurnitureType::RoomFloor);
        }
    }
    // The loop above took the floor of all kitchens. Those still closed get theirs back, which is
    // done by forgetting the change; nothing but a floor can have been planned here.
    for (const Kitchen& kitchen : StandingKitchens()) {
        for (const CellPos cell : kitchen.inside) {
            ChangeAt(cell) = {};
        }
    }
}

// True when there are new pieces among them.
bool LanePlanner::PlanPieces(const Kitchen& kitchen) {
    bool isNew = false;
    for (size_t i = 0; i < kitchen.lane.size(); i++) {
        const CellPos cell = kitchen.lane[i];
        const int shape = ShapeInOutline(kitchen.lane, i);
        Change& change = ChangeAt(cell);
        // Also drops the clearing that Plan has set, so a piece that already fits stays untouched.
        change = {};
        // A piece of the right type but with another shape is laid anew as well, as where a loop
        // now turns a corner.
        if (map.cells.TypeAt(cell) != kitchen.type || map.cells.FrameAt(cell) != shape) {
            change.lane = kitchen.type;
            change.shape = shape;
            isNew = true;
        }
    }
    return isNew;
}

// Kitchens have a floor of their own. A thing that may not stand on it goes; one that may stand
// only there keeps it when the kitchen goes.
void LanePlanner::PlanFloor(CellPos cell, int32_t floor) {
    if (!map.cells.IsCellTaken(cell) || map.cells.GroupAt(cell) == FurnitureType::Wall) {
        return;
    }
    const int32_t present = map.cells.FloorAt(cell);
    Change& change = ChangeAt(cell);
    // A second call for the same cell replaces the floor of the first. Where kitchen floor lies
    // and stays, the first call plans room floor and the second leaves -1, so nothing is laid.
    change.floor = -1;
    const Facility* piece = map.cells.FacilityAt(cell);
    const bool stays = piece != nullptr && !change.isCleared && change.lane == -1;
    if (stays && !MayStandOn(*piece, floor)) {
        // Leaves the floor at -1: the thing stays and keeps the kitchen floor below it.
        if (floor == FurnitureType::RoomFloor) {
            return;
        }
        change.isCleared = true;
    }
    // Floors are only exchanged to or from kitchen floor. Another floor that already lies in the
    // room is not replaced by the plain one.
    if (present != floor &&
        (floor == FurnitureType::KitchenFloor || present == FurnitureType::KitchenFloor)) {
        change.floor = floor;
    }
}

// Larger things go as a whole.
void LanePlanner::ClearWholeThings() {
    for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
        // A thing is hit when one of its cells is cleared or gets a lane. This also marks what
        // stands under a new lane piece, which nothing before has done, so it has to come after
        // the pieces and floors are planned.
        bool isHit = false;
        for (const CellPos cell : CellsOf(piece->Footprint())) {
            isHit = isHit || ChangeAt(cell).isCleared || ChangeAt(cell).lane != -1;
        }
        for (const CellPos cell : CellsOf(piece->Footprint())) {
            ChangeAt(cell).isCleared = isHit;
        }
    }
}

int32_t LanePlanner::Price() const {
    int32_t price = 0;
    for (const MapCell& cell : map.cells.All()) {
        const int32_t lane = At(cell.pos).lane;
        // Only a change of type is paid for. A piece that is laid anew just to turn it costs
        // nothing.
        if (lane != -1 && lane != map.cells.TypeAt(cell.pos)) {
            price += records.Furniture(lane).price;
        }
    }
    return price;
}

void LanePlanner::Commit() {
    const std::vector<Change> planned = std::exchange(changes, {});
    if (planned.empty()) {
        return;
    }
    map.ChangeMany([&] {
        // Everything is removed before the first piece is placed, so that no lane is put where an
        // old thing still stands.
        for (size_t i = 0; i < planned.size(); i++) {
            const Change& change = planned[i];
            const CellPos cell = map.cells.All()[i].pos;
            const Facility* old = map.cells.FacilityAt(cell);
            if (change.isCleared && old != nullptr) {
                // Taken before RemoveObject, as `old` must not be used after it.
                FurnitureType& type = records.Furniture(old->type);
                type.spareCount += type.HasFlag(FurnitureType::Counted) ? 1 : 0;
                map.RemoveObject(cell);
            }
            if (change.floor != -1) {
                map.LayFloor(cell, change.floor);
            }
        }
        for (size_t i = 0; i < planned.size(); i++) {
            if (planned[i].lane != -1) {
                map.PlaceObject(planned[i].lane, planned[i].shape, map.cells.All()[i].pos);
            }
        }
    });
}

}  // namespace heron
