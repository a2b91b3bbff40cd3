/*
 * Follows guests from cell to cell and decides whether a door they pass draws them in from the
 * street. A guest who has not turned in yet gets one decision when a new door comes into view: to
 * eat or to play, with a chance that shrinks as the shop fills up. If he turns in, a flag is set
 * and he is sent to a reception or an amusement. From then on the same entry point watches for his
 * step through the door instead, where he is heard and counted.
 */
#include <algorithm>

#include "game/characters/guest.h"
#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"

namespace heron {

namespace {

bool IsDoor(const Facility* piece) {
    return piece && piece->type == FurnitureType::Door;
}

// The door that somebody outside the walls has in front of him when he looks at the house; null
// when he looks at a wall or past it.
const Facility* FindDoorFrom(const MapGrid& map, CellPos cell) {
    const MapGrid::Span& span = map.CellSpan();
    int towards = cell.column < span.minColumn ? Direction::Right : Direction::Left;
    // Rows are tested last and override the left or right chosen above. Someone outside both the
    // rows and the columns stands off a corner and faces no side of the house.
    if (cell.row < span.minRow || cell.row > span.maxRow) {
        towards = cell.row < span.minRow ? Direction::Down : Direction::Up;
        if (cell.column < span.minColumn || cell.column > span.maxColumn) {
            return nullptr;
        }
    } else if (span.Holds(cell)) {
        return nullptr;
    }
    // Looks ahead cell by cell until a door, a wall or the edge of the map. A start outside the
    // map ends this at once with null.
    while (map.cells.IsCellInMap(cell) && map.cells.GroupAt(cell) != FurnitureType::Wall) {
        const Facility* piece = map.cells.FacilityAt(cell);
        if (IsDoor(piece)) {
            return piece;
        }
        cell = cell.Neighbour(towards);
    }
    return nullptr;
}

bool HasFinishedReception(const MapGrid& map) {
    return std::ranges::any_of(map.FacilitiesOfKind(FurnitureType::Reception),
                               &Facility::IsFinished);
}

// The shop begins small: in its first days hardly anybody comes before the evening.
bool IsQuietTime(Shop& shop, int32_t endHour) {
    // The clock is compared in seconds: an `endHour` of 18 means before 64800. After the first
    // month no time is quiet.
    return shop.calendar.IsFirstMonth() && shop.calendar.GetClockTime() < endHour * 3600;
}

// Percent by how many guests the shop still has room for; `chances` begins with four and more.
template <size_t Count>
int32_t ChanceFor(int room, const std::array<int32_t, Count>& chances) {
    // Room for 4 or more gives entry 0, room for 1 gives entry 3. Room may be negative: with seven
    // entries, two guests too many still reach the last one, and three too many get 0.
    const int index = std::max(0, 4 - room);
    return index < static_cast<int>(Count) ? chances[static_cast<size_t>(index)] : 0;
}

int32_t ChanceToEat(const Agent& guest, Shop& shop, int guestsThere) {
    constexpr std::array<int32_t, 7> Chances = {100, 50, 20, 5, 2, 1, 1};
    const int room = shop.rating.DetourCapacity() - guestsThere;
    // Comes before the other tests, so neither a quiet time nor a full house keeps this guest out.
    if (guest.guestMode == 1) {
        return 100;
    }
    // In quiet times the chance only falls to 0 once two guests are there.
    return IsQuietTime(shop, 18) && guestsThere > 1 ? 0 : ChanceFor(room, Chances);
}

int32_t ChanceToPlay(Shop& shop) {
    constexpr std::array<int32_t, 5> Chances = {20, 15, 10, 5, 1};
    const int room = shop.rating.SecondTargetCapacity() - shop.people.CountGuestsAtAmusements();
    return IsQuietTime(shop, 20) ? 0 : ChanceFor(room, Chances);
}

void TurnIn(Agent& guest, Shop& shop, Agent::Phase phase, Agent::LineMode mode, Facility& piece,
            int32_t patience) {
    CharacterRecord& record = guest.Record(shop.records);
    record.visits++;
    record.hoursAway = 0;
    guest.phase = phase;
    guest.SetFlag(Agent::TurnedIn);
    guest.ClearActions();
    GoToCell(guest, shop, mode, piece, patience);
    shop.people.CountDrawn(1);
    // Holds for later guests too and not just for the fiftieth, so PostFirst is called again each
    // time.
    if (shop.words[StateWord::GuestsDrawn] >= 50) {
        shop.events.PostFirst(GameEvent::FiftyDrawn);
    }
}

void TurnInToEat(Agent& guest, Shop& shop, int guestsThere) {
    constexpr int LongestLine = 6;
    const int32_t chance = ChanceToEat(guest, shop, guestsThere);
    if (shop.random.NextInt(100) >= chance) {
        return;
    }
    // Receptions with six or more waiting are passed over. If none is left he walks on, and
    // nothing about him has changed yet.
    Facility* reception = ChooseReception(guest, shop, Agent::ToAskForSeat, LongestLine);
    if (reception) {
        TurnIn(guest, shop, Agent::InRestaurant, Agent::ToAskForSeat, *reception, 200);
    }
}

void TurnInToPlay(Agent& guest, Shop& shop) {
    const int32_t chance = ChanceToPlay(shop);
    // Null stands for both a lost draw and a lack of anything that suits him. He does not try to
    // eat instead.
    Facility* piece =
        shop.random.NextInt(100) < chance ? ChooseNextFacility(guest, shop, true) : nullptr;
    if (!piece) {
        return;
    }
    guest.PostFirst(GameEvent::FirstPlayer, shop, piece->Record().name);
    shop.words[StateWord::FacilityGuests]++;
    TurnIn(guest, shop, Agent::AtAmusement, Agent::ToUse, *piece, 400);
}

// He decides once for each door that he passes.
void PassDoor(Agent& guest, Shop& shop, CellPos before) {
    const int32_t hour = shop.calendar.GetSeasonHour();
    const Facility* door = FindDoorFrom(shop.map, guest.Cell());
    // Seeing the same door as from the cell before means that he has already decided. A finished
    // reception is needed even for those who only want to play.
    if (hour < 11 || hour > 68 || !door || door == FindDoorFrom(shop.map, before) ||
        !HasFinishedReception(shop.map)) {
        return;
    }
    const int guestsThere = shop.people.CountGuestsInRestaurant();
    // The coin is tossed only when somebody is in the restaurant, so while it is empty everybody
    // who gets here tries to eat.
    const bool wantsToPlay = guest.guestMode != 1 && guestsThere > 0 && shop.random.NextInt(2) == 1;
    if (wantsToPlay) {
        TurnInToPlay(guest, shop);
    } else {
        TurnInToEat(guest, shop, guestsThere);
    }
}

void PassThroughDoor(Agent& guest, Shop& shop, CellPos before) {
    const CellTable& cells = shop.map.cells;
    // Only the step from another cell onto a door counts, so a door of several cells sounds once.
    if (!IsDoor(cells.FacilityAt(guest.Cell())) || IsDoor(cells.FacilityAt(before))) {
        return;
    }
    shop.notices.PlaySound(Notices::DoorSound);
    // The sound comes with each door he goes through, but the accounts count him once.
    if (!guest.HasFlag(Agent::IsCounted)) {
        guest.SetFlag(Agent::IsCounted);
        shop.accounts.CountGuest();
    }
}

}  // namespace

void EnterCell(Agent& guest, Shop& shop, CellPos before) {
    if (!guest.HasFlag(Agent::TurnedIn)) {
        PassDoor(guest, shop, before);
    } else if (!guest.HasFlag(Agent::IsLeaving)) {
        PassThroughDoor(guest, shop, before);
    }
}

}  // namespace heron
