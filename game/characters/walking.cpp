/*
 * Sends people to a piece of furniture, lets them stand in line for it, and sends them off the
 * map. GoToCell releases the old place, finds a route, fills in the reservation and queues the
 * walk, JoinLine and the activity that follows. JoinLine then runs each tick until a place is
 * free, patience ends or the piece is no longer usable. Lines are not stored as lists: they follow
 * from target, mode and linePos in the reservations of the guests, so these must be changed in the
 * right order. Leave drops everything and queues the way out.
 */
#include "game/characters/walking.h"

#include <algorithm>

#include "framework/core/maths/weighted_pick.h"
#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

// On which side of a piece a cell lies.
int32_t SideOf(const Facility& piece, CellPos cell) {
    // Columns are tested before rows, so a cell to the left and above counts as Left. A cell
    // inside the footprint comes out as Down.
    const IntRect box = piece.Footprint();
    if (cell.column < box.x) {
        return Direction::Left;
    }
    if (cell.column >= box.Right()) {
        return Direction::Right;
    }
    return cell.row < box.y ? Direction::Up : Direction::Down;
}

// Where he walks off the map: mostly at the end of the street that is nearer to the door.
CellPos PickExit(Shop& shop, CellPos door) {
    const std::vector<StreetEnd>& exits = shop.map.Exits();
    std::vector<int32_t> distances;
    int32_t sum = 0;
    for (const StreetEnd& exit : exits) {
        distances.push_back(exit.cell.Distance(door));
        sum += distances.back();
    }
    const int32_t mean = SafeDiv(sum, static_cast<int32_t>(exits.size()));
    // Only an end closer than half the mean distance gets more than the least weight. Distances 4
    // and 20 have the mean 12, so the weights are (6 - 4) * 10 = 20 and 1. With 10 and 14 both get
    // 1, and the choice is even.
    std::ranges::transform(distances, distances.begin(), [mean](int32_t distance) {
        return std::max(1, (mean / 2 - distance) * 10);
    });
    const int exit = WeightedPick(shop.random, distances);
    return exit < 0 ? CellPos() : exits[static_cast<size_t>(exit)].cell;
}

// The door through which he gets out soonest; null when he is outside or there is no way to one.
const Facility* NearestDoor(Shop& shop, CellPos from) {
    if (!shop.map.cells.IsCellTaken(from)) {
        return nullptr;
    }
    const std::vector<Facility*> doors = shop.map.FacilitiesOfKind(FurnitureType::Door);
    const PathNodes& nodes = shop.map.ways.FindPath(from);
    const std::vector<CellPos> cells = shop.map.ways.NearestOfKind(doors, nodes);
    return cells.empty() ? nullptr : shop.map.cells.FacilityAt(cells[0]);
}

// The nearest cell in the house from which there is a way to a door; not set when no cell has one.
CellPos NearestWayOut(Shop& shop, CellPos from) {
    CellPos nearest;
    for (const Facility* door : shop.map.FacilitiesOfKind(FurnitureType::Door)) {
        const PathNodes& nodes = shop.map.ways.FindPath(door->anchor);
        for (const MapCell& cell : shop.map.cells.All()) {
            // Reach is tested along paths from the door, but nearness as plain distance from where
            // he stands, because he climbs there directly. Of equally near cells the first one
            // found stays.
            if (cell.belongsToShop && nodes.At(cell.pos).IsReached() &&
                (!nearest.IsSet() || cell.pos.Distance(from) < nearest.Distance(from))) {
                nearest = cell.pos;
            }
        }
    }
    return nearest;
}

void QueueWalk(Agent& person, CellPos cell) {
    person.QueueAction(act::WalkPath{CellCenter(cell)});
}

// People with another mode stand in another line, even at the same piece.
bool IsInLine(const Agent& person, const Agent& other) {
    return other.IsGuest() && &other != &person && other.reservation.linePos >= 0 &&
           other.reservation.mode == person.reservation.mode && other.target == person.target;
}

// Those behind him come closer, one after the other from the front.
void MoveLineUp(const Agent& person, Shop& shop) {
    // Compares with his own target, mode and linePos, so it must run before any of these is reset.
    for (const std::shared_ptr<Agent>& other : shop.people.Guests()) {
        int32_t& place = other->reservation.linePos;
        if (IsInLine(person, *other) && place > person.reservation.linePos) {
            place--;
            if (auto* line = other->Doing<act::JoinLine>()) {
                // The delay grows towards the back: when the first leaves, those at 1 and 2 become
                // 0 and 1 and start after 1 and 2 ticks.
                line->delay = place + 1;
            }
        }
    }
}

int32_t EndOfLine(const Agent& person, Shop& shop) {
    // Takes the highest number, not the count, so that a gap in the numbers cannot give one out
    // twice. In an empty line he gets 0.
    int32_t last = -1;
    for (const std::shared_ptr<Agent>& other : shop.people.Guests()) {
        if (IsInLine(person, *other)) {
            last = std::max(last, other->reservation.linePos);
        }
    }
    return last + 1;
}

bool IsPlaceTaken(const Agent& person, int32_t place, Shop& shop) {
    return std::ranges::any_of(shop.people.Guests(), [&](const std::shared_ptr<Agent>& other) {
        return other.get() != &person && other->reservation.seatIndex == place &&
               other->target == person.target;
    });
}

// The number of a place at his target that nobody else has, -1 = none.
int32_t FindFreePlace(const Agent& person, const Facility& piece, Shop& shop) {
    int32_t first = 0;
    int32_t last = piece.GuestCapacity() - 1;
    if (piece.type == FurnitureType::Reception) {
        const bool pays = person.reservation.mode != Agent::ToAskForSeat;
        // At a reception just one place comes into question, chosen by whether he pays or asks for
        // a seat.
        first = last = piece.FindPlace(pays ? Place::ForPaying : Place::ForGuests);
    }
    for (int32_t place = first; place <= last; place++) {
        if (!IsPlaceTaken(person, place, shop)) {
            return place;
        }
    }
    return -1;
}

// Where he stands or sits when he is served there.
IntPoint PointOfPlace(const Facility& piece, int32_t mode, int32_t place, Shop& shop) {
    // At a reception, or where the piece has no place of that number, he is served at spot 0 of
    // the line. Those who wait stand from spot 1 on.
    if (piece.IsLane()) {
        return piece.SeatPoint();
    }
    const bool isOwnPoint = piece.type != FurnitureType::Reception &&
                            place < static_cast<int32_t>(piece.Places().size());
    return isOwnPoint ? piece.PlacePoint(place) : shop.map.LineSpot(piece, mode, 0);
}

// Amusements close with the shop.
bool IsClosing(const Facility& piece, Shop& shop) {
    // In the last hour each call has a chance of 1 in 50, so guests drift away one by one instead
    // of all together when it closes. The random number is drawn only in that hour.
    return piece.Record().HasFlag(FurnitureType::ForGuests) &&
           (shop.calendar.IsClosingTime() ||
            (shop.calendar.GetSeasonHour() == GameCalendar::LastHour &&
             shop.random.NextInt(50) == 0));
}

}  // namespace

void GoToCellFrom(Agent& person, Shop& shop, Agent::LineMode mode, Facility& piece,
                  int32_t patience, CellPos from) {
    // Comes before the new target and reservation are set; otherwise the old line could not be
    // found and would not move up.
    ReleaseActivity(person, shop);
    person.SetActivity(Agent::OnTheWay, shop);
    const CellPos goal =
        shop.map.ways.FindRoute(shop.map.cells.Clamp(from), piece.anchor, person.facing, true).goal;
    // Leave clears his actions too, so nothing may be queued for the piece after it.
    if (!goal.IsSet()) {
        Leave(person, shop);
        return;
    }
    person.target = &piece;
    person.reservation = {
        .type = piece.type, .mode = mode, .cell = piece.anchor, .facing = SideOf(piece, goal)};
    QueueWalk(person, goal);
    person.QueueAction(act::JoinLine{patience});
    person.QueueAction(act::SetActivity{Agent::AtFacility});
}

void GoToCell(Agent& person, Shop& shop, Agent::LineMode mode, Facility& piece, int32_t patience) {
    GoToCellFrom(person, shop, mode, piece, patience, person.Cell());
}

void ReleaseActivity(Agent& person, Shop& shop) {
    // Only somebody in a line has a linePos of 0 or more. JoinLine sets it to -1 when he gets a
    // place, so the line does not move up a second time here.
    if (person.reservation.linePos >= 0) {
        MoveLineUp(person, shop);
    }
    person.reservation = {};
    person.stayMode = 0;
}

void Leave(Agent& person, Shop& shop) {
    person.ClearActions();
    // The target must still be set here, as the people behind him are found by it.
    ReleaseActivity(person, shop);
    person.target = nullptr;
    person.nextTarget = nullptr;
    person.SetActivity(Agent::OnTheWay, shop);
    person.DropPlate(shop);
    person.ClearFlag(Agent::OnErrand);
    person.SetFlag(Agent::IsLeaving);
    shop.people.StopWaitingForSeat(person);

    // He may stand beyond the edge of the map, and the cell tests below need a cell on it.
    CellPos from = shop.map.cells.Clamp(person.Cell());
    const Facility* door = NearestDoor(shop, from);
    if (!door && shop.map.cells.IsCellTaken(from)) {
        // A new lane has shut him in. He climbs over it, and then walks like everybody.
        const CellPos open = NearestWayOut(shop, from);
        if (open.IsSet()) {
            person.QueueAction(act::Walk{CellCenter(open)});
            door = NearestDoor(shop, open);
        }
    }
    if (door) {
        // The door is two cells wide and leads out in the direction of its row or its column.
        from = door->anchor.Neighbour(door->Facing());
    }
    const CellPos exit = PickExit(shop, from);
    if (door) {
        // He takes the half of the door on the side of his exit. If the door leads down and the
        // exit is 6 columns to the left, steps.x is -6 and he goes through the left cell.
        const IntPoint steps = from.StepsTo(exit);
        const bool leadsDown = door->Facing() == Direction::Down;
        const bool leftHalf = (leadsDown ? steps.x : steps.y) < 0;
        const int across = leadsDown ? Direction::Left : Direction::Up;
        QueueWalk(person, leftHalf ? from.Neighbour(across) : from);
    }
    // Without an exit he vanishes where the walk so far has brought him.
    if (exit.IsSet()) {
        QueueWalk(person, exit);
    }
    person.QueueAction(act::LeaveMap{});
}

// Leaves if the piece is gone, unfinished, of another type than he came for, or closing. After
// Leave his actions and reservation are cleared, so each such branch returns at once.
Progress act::JoinLine::Step(Agent& person, Shop& shop) {
    const Facility* piece = person.target.Get();
    if (!piece || !piece->IsFinished() || piece->type != person.reservation.type ||
        IsClosing(*piece, shop)) {
        return Leave().Step(person, shop);
    }
    int32_t& place = person.reservation.linePos;
    if (place < 0) {
        place = EndOfLine(person, shop);
    }
    // Tested before the search for a place: with a patience of 100 he goes on the 100th tick, even
    // if a place has just become free.
    if (patience != -1 && --patience <= 0) {
        return Leave().Step(person, shop);
    }
    // Only the first in line looks for a place, so nobody is overtaken.
    const int32_t free = place == 0 ? FindFreePlace(person, *piece, shop) : -1;
    if (free >= 0) {
        // The others move up while his linePos is still 0; with -1 set first, the one at 0 would
        // count as behind him.
        MoveLineUp(person, shop);
        place = -1;
        person.reservation.seatIndex = free;
        person.routeIndex = free;
        person.QueueAction(Walk{PointOfPlace(*piece, person.reservation.mode, free, shop)});
        return Progress::Done;
    }
    if (delay > 0) {
        delay--;
    } else if (person.StepTowards(shop.map.LineSpot(*piece, person.reservation.mode, place + 1))) {
        // The reservation holds the side on which he stands, so the opposite direction looks at
        // the piece.
        person.facing = Opposite(person.reservation.facing);
    }
    return Progress::Lasts;
}

}  // namespace heron
