#include "game/screens/play/first_place.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

#include "game/characters/map/room_outline.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

constexpr int InTheWay = 100;  // farther than any other place

// From where guests come in to a cell.
int StepsInFrom(const Facility& door, CellPos cell) {
    int steps = std::numeric_limits<int>::max();
    for (const CellPos part : CellsOf(door.Footprint())) {
        steps = std::min(steps, part.Neighbour(Opposite(door.Facing())).Distance(cell));
    }
    return steps;
}

// The way that they have to a cell when something stands on another one.
int StepsRound(MapGrid& map, const Facility& door, CellPos closed, CellPos cell) {
    int steps = InTheWay;
    for (const CellPos part : CellsOf(door.Footprint())) {
        const PathNodes& ways =
            map.ways.FindPath(part, InTheWay, {closed.column, closed.row, 1, 1});
        steps = ways.At(cell).IsReached() ? std::min(steps, ways.At(cell).cost / 10) : steps;
    }
    return steps;
}

// The floor of the shop where nothing stands, nobody sits, and guests neither come in nor wait.
class FreeFloor {
  public:
    explicit FreeFloor(const MapGrid& map) : floor(map.cells.Columns(), map.cells.Rows()) {
        constexpr int WayIn = 3;  // cells
        for (const MapCell& cell : map.cells.All()) {
            const bool isRoom = cell.belongsToShop && cell.type != FurnitureType::KitchenFloor &&
                                map.cells.GroupAt(cell.pos) == FurnitureType::Floor;
            floor.At(cell.pos) = isRoom ? Free : RoomPlan::None;
        }
        for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
            if (piece->HasSeat()) {
                Mark(piece->anchor, Opposite(piece->SeatFacing()), 1, RoomPlan::None);
            } else if (piece->type == FurnitureType::Reception) {
                Mark(piece->anchor, piece->Facing(), Line, Way);
            } else if (piece->type == FurnitureType::Door) {
                for (const CellPos part : CellsOf(piece->Footprint())) {
                    Mark(part, Opposite(piece->Facing()), WayIn, Way);
                }
            }
        }
    }

    // For what would stand in the crowd there, or hide the clerk.
    void KeepClearOf(const Facility& reception) {
        for (const CellPos beside : CellsOf(Grown(reception.Footprint(), 1))) {
            Use(beside, Way);
        }
        for (int side = 0; side < Direction::Count; ++side) {
            Mark(reception.anchor, side, Line, Way);
        }
    }

    bool IsFree(CellPos cell) const { return floor.Holds(cell) && floor.At(cell) == Free; }
    // Rather on somebody's way than on his seat, and best on neither.
    int Disturbance(const IntRect& area) const {
        int sum = 0;
        for (const CellPos cell : CellsOf(area)) {
            const bool isWay = floor.Holds(cell) && floor.At(cell) == Way;
            sum += IsFree(cell) ? 0 : isWay ? InTheWay : InTheWay * InTheWay;
        }
        return sum;
    }
    // A lane could lie here, and guests get to its seats over so many cells round it.
    bool HasRoomForLane(const IntRect& lane, int wayRound) const {
        for (const CellPos cell : CellsOf(Grown(lane, wayRound))) {
            const bool isWay = !Holds(lane, cell) && floor.Holds(cell) && floor.At(cell) == Way;
            if (!IsFree(cell) && !isWay) {
                return false;
            }
        }
        return true;
    }

    static constexpr int LongLine = 4;  // cells
    int RoomForLine(CellPos reception, int side) const {
        int room = 0;
        for (CellPos next = reception.Neighbour(side); room < LongLine && IsFree(next); ++room) {
            next = next.Neighbour(side);
        }
        return room;
    }
    int SideForLine(CellPos reception) const {
        int best = 0;
        for (int side = 1; side < Direction::Count; ++side) {
            best = RoomForLine(reception, side) > RoomForLine(reception, best) ? side : best;
        }
        return best;
    }

  private:
    enum : int32_t { Free, Way };
    static constexpr int Line = 2;  // cells

    void Use(CellPos cell, int32_t use) {
        if (floor.Holds(cell) && floor.At(cell) != RoomPlan::None) {
            floor.At(cell) = use;
        }
    }
    void Mark(CellPos cell, int direction, int length, int32_t use) {
        for (int i = 0; i < length; ++i) {
            cell = cell.Neighbour(direction);
            Use(cell, use);
        }
    }

    RoomPlan floor;
};

template <class Drawback>
std::vector<CellPos> BestFirst(const MapGrid& map, CellPos wish, Drawback drawbackOf) {
    struct Place {
        std::pair<int, int> drawback;
        CellPos cell;
    };
    std::vector<Place> places;
    for (const MapCell& cell : map.cells.All()) {
        places.push_back({{drawbackOf(cell.pos), cell.pos.Distance(wish)}, cell.pos});
    }
    std::ranges::stable_sort(places, {}, &Place::drawback);
    std::vector<CellPos> cells;
    std::ranges::transform(places, std::back_inserter(cells), &Place::cell);
    return cells;
}

}  // namespace

bool IsFrontBlocked(const CellTable& cells, const FurnitureType& type, CellPos anchor) {
    const auto isFree = [&](CellPos cell) { return cells.GroupAt(cell) == FurnitureType::Floor; };
    return type.facings.empty() && type.SideCosts(0) != nullptr &&
           std::ranges::none_of(FrontOf(type, 0, anchor), isFree);
}

std::vector<CellPos> PlacesNear(const MapGrid& map, CellPos wish) {
    return BestFirst(map, wish, [](CellPos) { return 0; });
}

std::vector<CellPos> PlacesForThing(const MapGrid& map, const FurnitureType& type, CellPos wish) {
    constexpr int AboutAsNear = 3;  // cells more
    struct Reach {
        const Facility* door;
        int steps;
    };
    std::vector<Reach> reaches;
    for (const Facility* door : map.FacilitiesOfKind(FurnitureType::Door)) {
        int nearest = InTheWay;
        for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
            if (type.CostsGuests() && piece->Record().CostsGuests()) {
                nearest = std::min(nearest, StepsInFrom(*door, piece->anchor));
            }
        }
        reaches.push_back({door, nearest + AboutAsNear});
    }
    FreeFloor floor(map);
    for (const Facility* reception : map.FacilitiesOfKind(FurnitureType::Reception)) {
        floor.KeepClearOf(*reception);
    }
    return BestFirst(map, wish, [&](CellPos cell) {
        int tooFar = reaches.empty() ? 0 : InTheWay;
        for (const Reach& reach : reaches) {
            tooFar = std::min(tooFar, std::max(0, StepsInFrom(*reach.door, cell) - reach.steps));
        }
        return tooFar + floor.Disturbance(FootprintOf(type, 0, cell)) +
               (IsFrontBlocked(map.cells, type, cell) ? InTheWay : 0);
    });
}

std::vector<CellPos> PlacesForReception(MapGrid& map, CellPos wish) {
    const std::vector<Facility*> doors = map.FacilitiesOfKind(FurnitureType::Door);
    const auto door = std::ranges::min_element(
        doors, {}, [&](const Facility* each) { return StepsInFrom(*each, wish); });
    const FreeFloor floor(map);
    return BestFirst(map, wish, [&](CellPos cell) {
        if (door == doors.end() || !floor.IsFree(cell)) {
            return InTheWay;
        }
        const int side = floor.SideForLine(cell);
        return StepsRound(map, **door, cell, cell.Neighbour(side)) + FreeFloor::LongLine -
               floor.RoomForLine(cell, side);
    });
}

int SideForLine(const MapGrid& map, CellPos reception) {
    return FreeFloor(map).SideForLine(reception);
}

std::vector<CellPos> PlacesForLane(const MapGrid& map, CellPos wish) {
    struct Room {
        int length, width, wayRound;  // cells
    };
    constexpr std::array Rooms{Room{9, 4, 1}, Room{6, 4, 1}, Room{6, 3, 1},
                               Room{3, 3, 1}, Room{3, 3, 0}, Room{1, 1, 0}};
    const FreeFloor floor(map);
    const auto fits = [&](CellPos corner, int columns, int rows, int wayRound) {
        for (const int left : {corner.column, corner.column - columns + 1}) {
            for (const int top : {corner.row, corner.row - rows + 1}) {
                if (floor.HasRoomForLane({left, top, columns, rows}, wayRound)) {
                    return true;
                }
            }
        }
        return false;
    };
    return BestFirst(map, wish, [&](CellPos cell) {
        const auto best = std::ranges::find_if(Rooms, [&](const Room& room) {
            return floor.IsFree(cell) && (fits(cell, room.length, room.width, room.wayRound) ||
                                          fits(cell, room.width, room.length, room.wayRound));
        });
        return static_cast<int>(best - Rooms.begin());
    });
}

}  // namespace heron
