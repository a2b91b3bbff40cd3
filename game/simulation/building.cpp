/*
 * Carries out what the player builds, moves and takes away, working directly on the shop's map,
 * records and accounts. An operation first asks whether the change is possible, then pays where
 * there is a price, and then alters the map, so a refusal leaves everything as it was. Two steps
 * tidy up afterwards: when lanes have changed, stations left without a counter look for a new one,
 * and when a piece has been moved or removed, floors without a lane are put right.
 */
#include "game/simulation/building.h"

#include <optional>

#include "game/characters/map/lane_obstacle.h"
#include "game/data/furniture_type.h"
#include "game/data/item_record.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"

namespace heron {

namespace {

// The first place from which a station that goes this way over free floor of the kitchen looks at a
// lane; not set when there is none.
CellPos FindPlaceAtLane(const MapGrid& map, const PlacementCheck& check, const Facility& station,
                        const FurnitureType::Facing& way) {
    // Walks from the station's own cell in the given direction, cell by cell, until the placement
    // check objects. The station is handed to the check because it still stands on the map while
    // places are tried for it. The first hit is the nearest in this direction, and it may be the
    // cell on which the station stands already.
    CellPos cell = station.anchor;
    while (check.At(cell, station.type, way.frame, &station) == PlacementCheck::None) {
        if (map.lanes.CounterBefore(cell, way.facing) != nullptr) {
            return cell;
        }
        cell = cell.Neighbour(way.facing);
    }
    return {};
}

}  // namespace

bool Building::CanBuild(int32_t id) const {
    // Asked first, so that the record is looked up only for an id that has a row.
    if (!shop.records.HasRow(TableId::Furniture, id)) {
        return false;
    }
    const FurnitureType& type = shop.records.Furniture(id);
    return type.state == FurnitureType::Unlocked && type.HasFlag(FurnitureType::Movable) &&
           (!type.HasFlag(FurnitureType::Counted) || type.spareCount > 0);
}

bool Building::Pay(int32_t price) {
    // Callers ask this as the last of their conditions. Once it has said yes nothing may refuse
    // the operation any more, or the money would be gone for nothing.
    return shop.accounts.Buy(price, Account::Building);
}

bool Building::Place(int32_t id, int32_t frame, CellPos cell) {
    const PlacementCheck check(shop.map, shop.keeper);
    if (!CanBuild(id) || !shop.records.Furniture(id).CanBeTurnedTo(frame) ||
        check.At(cell, id, frame) != PlacementCheck::None ||
        !Pay(shop.records.Furniture(id).price)) {
        return false;
    }
    FurnitureType& type = shop.records.Furniture(id);
    // CanBuild has made sure that a counted type has a piece left, so this does not fall below
    // zero: from 1 it goes to 0, and the next call is refused.
    type.spareCount -= type.HasFlag(FurnitureType::Counted) ? 1 : 0;
    shop.map.PlaceObject(id, frame, cell);
    return true;
}

bool Building::LayFloor(int32_t type, const IntRect& area) {
    const PlacementCheck check(shop.map, shop.keeper);
    // Both the price and the laying go by the cells that can take this floor. An area that is
    // partly blocked is therefore laid in part, and refused when no cell remains.
    const std::vector<CellPos> cells = check.PlaceableCells(area, type);
    if (!CanBuild(type) || cells.empty() || !Pay(check.PriceOfPlaceableCells(area, type))) {
        return false;
    }
    for (const CellPos cell : cells) {
        shop.map.LayFloor(cell, type);
    }
    return true;
}

bool Building::LayLane(int32_t type, const IntRect& area) {
    const bool clears = type == LanePlanner::TakeAway;
    if (!clears && !CanBuild(type)) {
        return false;
    }
    LanePlanner planner(shop.map, shop.records);
    planner.Plan(area, type);
    // An empty plan is refused as well, so a call that would alter nothing answers false and costs
    // nothing. Clearing passes by Pay, as it passed by CanBuild above.
    if (planner.IsEmpty() || planner.ShutsSomethingIn() ||
        FindObstacle(shop.map, planner) != nullptr || (!clears && !Pay(planner.Price()))) {
        return false;
    }
    planner.Commit();
    // Has to follow Commit, because stations look for the lanes that are on the map now.
    BringStationsToLanes();
    if (clears) {
        shop.notices.PlaySound(Notices::Lift);
    }
    return true;
}

// Where a lane runs farther out than before, a station goes on to it: the shortest way, and if it
// can in the direction in which it looks.
void Building::BringStationsToLanes() {
    const PlacementCheck check(shop.map, shop.keeper);
    for (Facility* station : shop.map.FacilitiesOfGroup(FurnitureType::Station)) {
        if (shop.map.lanes.CounterOf(*station) != nullptr) {
            continue;
        }
        std::vector<FurnitureType::Facing> ways = station->Record().facings;
        // The present direction goes to the front of a copied list. Only a strictly smaller
        // distance replaces the best place so far, so the earlier way wins a tie: with a lane 2
        // cells ahead and one 2 cells to the side the station keeps its direction, with 2 and 1 it
        // turns.
        ways.insert(ways.begin(), {station->Facing(), station->frame});
        std::optional<FurnitureType::Facing> best;
        CellPos nearest;
        for (const FurnitureType::Facing& way : ways) {
            const CellPos cell = FindPlaceAtLane(shop.map, check, *station, way);
            // Until a first place is found, nearest is not set and cannot be measured against.
            if (cell.IsSet() &&
                (!best || cell.Distance(station->anchor) < nearest.Distance(station->anchor))) {
                best = way;
                nearest = cell;
            }
        }
        // Without a place in any direction the station stays where it is, without a lane.
        if (best) {
            shop.map.MoveObject(*station, best->frame, nearest);
        }
    }
}

// A station that outlived its lane has kept the kitchen's floor.
void Building::TidyFloors() {
    LanePlanner planner(shop.map, shop.records);
    planner.PlanFloorsWithoutLane();
    if (!planner.IsEmpty()) {
        planner.Commit();
    }
}

bool Building::Move(Facility& piece, int32_t frame, CellPos cell) {
    const PlacementCheck check(shop.map, shop.keeper);
    const bool isTurn = cell == piece.anchor;
    // The present frame is accepted without asking the record, so a piece can be shifted as it
    // stands even where its type could not be turned to that frame.
    const bool canFace = frame == piece.frame || piece.Record().CanBeTurnedTo(frame);
    if (!CanTakeAway(piece) || !canFace ||
        check.At(cell, piece.type, frame, &piece) != PlacementCheck::None ||
        !Pay(isTurn ? 0 : MovePrice)) {
        return false;
    }
    shop.map.MoveObject(piece, frame, cell);
    TidyFloors();
    return true;
}

bool Building::CanTakeAway(const Facility& piece) const {
    return shop.map.IsUsable(piece.anchor) && !piece.IsLane() &&
           piece.type != FurnitureType::Plot && !shop.keeper.IsFixed(piece.Record());
}

bool Building::TakeAway(Facility& piece) {
    if (!CanTakeAway(piece)) {
        return false;
    }
    // The type is read before the object is removed, as the piece may not outlive its removal.
    FurnitureType& type = shop.records.Furniture(piece.type);
    type.spareCount += type.HasFlag(FurnitureType::Counted) ? 1 : 0;
    shop.map.RemoveObject(piece.anchor);
    TidyFloors();
    shop.notices.PlaySound(Notices::Lift);
    return true;
}

bool Building::OpenLand(Facility& plot) {
    if (plot.type != FurnitureType::Plot || shop.words[StateWord::Plots] <= 0 ||
        !shop.map.IsUsable(plot.anchor)) {
        return false;
    }
    shop.map.OpenArea(plot);
    shop.notices.PlaySound(Notices::Lift);
    if (!shop.events.PostFirst(GameEvent::LandOpened)) {
        // Further fields have words of their own, which stand with the deed.
        shop.events.PostScript(ScriptCode(ScriptKind::ItemUse, ItemRecord::LandDeed));
    }
    return true;
}

}  // namespace heron
