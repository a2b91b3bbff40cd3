/*
 * Tests a thing against the map part by part and answers with the first problem met, so the order
 * of the checks decides which reason comes out when several apply. At spreads the thing over its
 * footprint, Test settles the general cases for one part, and TestGround has the last word on what
 * may stand on what. The searches for placeable cells and their price build on At, while
 * FacingBesideLane stands apart and looks only at neighbouring lanes.
 */
#include "game/characters/map/placement_check.h"

#include <algorithm>

#include "game/characters/map/facility.h"
#include "game/data/furniture_type.h"
#include "game/data/record_keeper.h"

namespace heron {

PlacementCheck::Problem PlacementCheck::At(CellPos cell, int32_t type, int32_t frame,
                                           const Facility* moved) const {
    const FurnitureType& thing = keeper.records.Furniture(type);
    const Problem problem = FirstProblem(cell, thing, frame, moved);
    // The second try swaps frames 0 and 1. Across comes out just when the turned door has no
    // problem at all; otherwise NeedsWall stays.
    const bool isAcross =
        problem == NeedsWall && FirstProblem(cell, thing, 1 - frame, moved) == None;
    return isAcross ? Across : problem;
}

PlacementCheck::Problem PlacementCheck::FirstProblem(CellPos cell, const FurnitureType& thing,
                                                     int32_t frame, const Facility* moved) const {
    for (const CellPos part : CellsOf(FootprintOf(thing, frame, cell))) {
        // Cells that the moved thing covers now count as free, so it can shift by one cell and
        // overlap its old place.
        if (moved != nullptr && moved->Covers(part)) {
            continue;
        }
        const Answer answer = Test(part, thing, frame);
        // A final answer ends the loop even with None: one part whose floor can be changed speaks
        // for all parts not yet tested.
        if (answer.isFinal || answer.problem != None) {
            return answer.problem;
        }
    }
    return None;
}

PlacementCheck::Problem PlacementCheck::AtCell(CellPos cell, int32_t type, int32_t frame,
                                               const Facility* moved) const {
    const bool isOwn = moved != nullptr && moved->Covers(cell);
    return isOwn ? None : Test(cell, keeper.records.Furniture(type), frame).problem;
}

PlacementCheck::Answer PlacementCheck::Test(CellPos cell, const FurnitureType& thing,
                                            int32_t frame) const {
    const CellTable& cells = map.cells;
    if (!cells.IsCellTaken(cell)) {
        return {Outside};
    }
    const FurnitureType& present = cells.RecordAt(cell);
    const auto isAllowedOn = [&](int32_t floor) {
        return std::ranges::count(thing.allowedFloors, floor) > 0;
    };
    if (thing.id == FurnitureType::Ground && present.id != FurnitureType::Ground) {
        return {Blocked};
    }
    if (present.id == thing.id) {
        return {Occupied};
    }
    // A floor can be changed below what does not cover it.
    const int32_t floor = cells.At(cell).overlayType;
    if (thing.group == FurnitureType::Floor && present.ShowsFloor(cells.FrameAt(cell)) &&
        floor != -1 && floor != thing.id) {
        // Without a list of allowed floors the one below only has to be of the Floor group. If it
        // does not fit, the checks further down still decide.
        const bool isFloor = keeper.records.Furniture(floor).group == FurnitureType::Floor;
        if (thing.allowedFloors.empty() ? isFloor : isAllowedOn(floor)) {
            return {None, true};
        }
    }
    // Asked before TestGround, so a fixed wall gives Blocked and not Walled.
    if (keeper.IsFixed(present)) {
        return {Blocked};
    }
    if (thing.id == FurnitureType::Door && present.id == FurnitureType::OuterWall) {
        // Passing this is not enough: TestGround below still has to accept the wall as ground.
        const Problem problem = TestDoor(cell, frame);
        if (problem != None) {
            return {problem};
        }
    }
    return {TestGround(cell, thing)};
}

// Whether it may stand on what is here now.
PlacementCheck::Problem PlacementCheck::TestGround(CellPos cell, const FurnitureType& thing) const {
    const FurnitureType& present = map.cells.RecordAt(cell);
    const auto isAllowedOn = [&](int32_t floor) {
        return std::ranges::count(thing.allowedFloors, floor) > 0;
    };
    if (thing.allowedFloors.empty() ? present.group == FurnitureType::Floor
                                    : isAllowedOn(present.id)) {
        return None;
    }
    if (thing.id == FurnitureType::Door) {
        return NeedsWall;
    }
    // Comes before the wall check, so a thing for KitchenFloor gets NeedsKitchen even on a wall if
    // the floor there is another one.
    if (isAllowedOn(FurnitureType::KitchenFloor) &&
        map.cells.FloorAt(cell) != FurnitureType::KitchenFloor) {
        return NeedsKitchen;
    }
    if (present.group == FurnitureType::Wall) {
        return Walled;
    }
    return present.id == FurnitureType::Door         ? Doorway
           : present.HasFlag(FurnitureType::Movable) ? Occupied
                                                     : Blocked;
}

// A door lies along its wall, and nothing may be in the way before it.
PlacementCheck::Problem PlacementCheck::TestDoor(CellPos cell, int32_t frame) const {
    const bool isInBottomWall = frame == 1;
    if (map.cells.FrameAt(cell) != (isInBottomWall ? LaneShape::Bottom : LaneShape::Right)) {
        return NeedsWall;
    }
    // Two cells count: the one straight before the door and the one diagonal to it, down and
    // down-left for frame 1, right and up-right otherwise.
    const CellPos before = cell.Neighbour(isInBottomWall ? Direction::Down : Direction::Right);
    const CellPos beside = before.Neighbour(isInBottomWall ? Direction::Left : Direction::Up);
    const bool isFenced = map.cells.TypeAt(before) == FurnitureType::Plot ||
                          map.cells.TypeAt(beside) == FurnitureType::Plot;
    return isFenced ? Fenced : None;
}

std::vector<CellPos> PlacementCheck::PlaceableCells(const IntRect& area, int32_t type) const {
    std::vector<CellPos> found;
    for (const CellPos pos : CellsOf(area)) {
        if (At(pos, type, 0) == None) {
            found.push_back(pos);
        }
    }
    return found;
}

int32_t PlacementCheck::PriceOfPlaceableCells(const IntRect& area, int32_t type) const {
    // With 6 cells that pass out of 9 and a price of 50 this gives 300; cells that fail cost
    // nothing.
    return static_cast<int32_t>(PlaceableCells(area, type).size()) *
           keeper.records.Furniture(type).price;
}

int32_t PlacementCheck::FacingBesideLane(CellPos cell) const {
    int32_t facing = -1;
    for (int side = 0; side < Direction::Count; side++) {
        const Facility* lane = map.cells.FacilityAt(cell.Neighbour(side));
        if (lane == nullptr || !lane->IsLane()) {
            continue;
        }
        // Loops run clockwise, so their outer side is on the left hand.
        const int towards = Opposite(side);
        const int from = DirectionOf(LaneShape::Previous(lane->frame));
        const int to = DirectionOf(LaneShape::Next(lane->frame));
        // Directions count clockwise, so +3 is a turn to the left. On a straight piece with from 3
        // and to 1 both terms give 0, its left side. Where the lane turns right, from 3 and to 2,
        // sides 0 and 1 are outer. Where it turns left, from 3 and to 0, the terms give only 3 and
        // 0, where the lane itself runs, so no side is outer.
        const bool isOuter = towards != from && towards != to &&
                             (towards == (to + 3) % 4 || towards == (from + 1) % 4);
        if (isOuter) {
            if (facing != -1) {
                return -1;
            }
            facing = towards;
        }
    }
    return facing;
}

}  // namespace heron
