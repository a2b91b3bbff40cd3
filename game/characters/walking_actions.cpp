/*
 * Carries out the single steps of walking, turning and standing in line at one numbered place of a
 * piece. The larger walks do not move anybody themselves: WalkPath splits a route into Walk and
 * WalkRoundCorner, and the latter into two Walks, which do the moving. EnterPlaceLine gives a
 * number in the line and AdvancePlaceLine moves up as people ahead disappear. Actions that find
 * their piece or place gone turn into Leave.
 */
#include <algorithm>

#include "framework/core/values/direction.h"
#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/map/walk_path.h"
#include "game/characters/people.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

Progress DoneIf(bool done) {
    return done ? Progress::Done : Progress::Lasts;
}

// The line for one place of a piece counts by itself.
bool IsInPlaceLine(const Agent& person, const Agent& other) {
    return &other != &person && other.target == person.target &&
           other.reservation.slotIndex == person.reservation.slotIndex &&
           other.reservation.linePos >= 0;
}

int32_t CountBefore(const Agent& person, Shop& shop) {
    // Counts heads instead of trusting the numbers, which may have gaps: with 0, 3 and 5 in line,
    // the one with 5 has two before him.
    return static_cast<int32_t>(
        std::ranges::count_if(shop.people.Guests(), [&](const std::shared_ptr<Agent>& other) {
            return IsInPlaceLine(person, *other) &&
                   other->reservation.linePos < person.reservation.linePos;
        }));
}

// Where he stands with so many people before him.
IntPoint PlaceLineSpot(const Facility& piece, int32_t place, int32_t before) {
    const Place& spot = piece.Places().at(static_cast<size_t>(place));
    const IntPoint point = piece.PlacePoint(place);
    // Each person ahead moves the spot by 10 across and 5 down per unit of the step. With a step
    // of (1, -1) and two ahead it lies at +20, -10; with nobody ahead it is the place itself.
    const IntPoint step = Direction::ScreenSteps[static_cast<size_t>(
        spot.lineDirection < 0 ? 3 : spot.lineDirection)];
    return {point.x + step.x * before * 10, point.y + step.y * before * 5};
}

// Must hold before PlaceLineSpot is called, which throws for a number outside the list.
bool HasPlace(const Agent& person, int32_t place) {
    return person.target && place >= 0 &&
           place < static_cast<int32_t>(person.target->Places().size());
}

}  // namespace

Progress act::Walk::Step(Agent& person, Shop&) {
    return DoneIf(person.StepTowards(to, speed));
}

Progress act::WalkRoundCorner::Step(Agent& person, Shop&) {
    // With AsHeLooks an odd facing begins along the columns, an even one along the other axis.
    const bool columnsFirst = first == AsHeLooks ? person.facing % 2 == 1 : first == AlongColumns;
    person.QueueAction(Walk{CornerPoint(person.Position(), to, columnsFirst), speed});
    person.QueueAction(Walk{to, speed});
    return Progress::Done;
}

Progress act::WalkPath::Step(Agent& person, Shop& shop) {
    IntPoint from = person.Position();
    for (const IntPoint turn : FindTurns(shop.map, from, to, person.facing, {.snap = snap})) {
        if (IsStraight(from, turn)) {
            person.QueueAction(Walk{turn, speed});
        } else {
            person.QueueAction(WalkRoundCorner{turn, speed});
        }
        // Each turn is judged from the one before it, not from where he stands now.
        from = turn;
    }
    return Progress::Done;
}

Progress act::Turn::Step(Agent& person, Shop&) {
    if (delay > 0) {
        delay--;
        return Progress::Lasts;
    }
    // Nobody flips round at once. He first looks sideways, stays so for the next tick, and takes
    // the final direction on the third.
    if (Opposite(person.facing) == facing) {
        person.facing = person.facing % 2 == 0 ? Direction::Right : Direction::Down;
        delay = 1;
        return Progress::Lasts;
    }
    person.facing = facing;
    return Progress::Done;
}

Progress act::EnterPlaceLine::Step(Agent& person, Shop& shop) {
    if (!HasPlace(person, place)) {
        return Leave().Step(person, shop);
    }
    // Set before the search, since IsInPlaceLine compares this number to find the line.
    person.reservation.slotIndex = place;
    int32_t last = -1;
    for (const std::shared_ptr<Agent>& other : shop.people.Guests()) {
        last = IsInPlaceLine(person, *other) ? std::max(last, other->reservation.linePos) : last;
    }
    person.reservation.linePos = last + 1;
    person.QueueAction(WalkPath{PlaceLineSpot(*person.target, place, CountBefore(person, shop))});
    person.QueueAction(AdvancePlaceLine{place});
    return Progress::Done;
}

Progress act::AdvancePlaceLine::Step(Agent& person, Shop& shop) {
    if (!HasPlace(person, place)) {
        return Leave().Step(person, shop);
    }
    // Counted anew on every tick, so he moves closer as soon as somebody ahead is gone. His
    // linePos stays set at the end, and those behind still count him.
    const int32_t before = CountBefore(person, shop);
    if (!person.StepTowards(PlaceLineSpot(*person.target, place, before))) {
        return Progress::Lasts;
    }
    person.facing = person.target->Places()[static_cast<size_t>(place)].facing;
    return DoneIf(before == 0);
}

Progress act::GoToCell::Step(Agent& person, Shop& shop) {
    // Looks up the piece only now, as it may have been removed since the action was queued.
    Facility* piece = shop.map.cells.FacilityAt(cell);
    if (!piece) {
        return Leave().Step(person, shop);
    }
    GoToCellFrom(person, shop, static_cast<Agent::LineMode>(mode), *piece, patience,
                 from.column == -1 ? person.Cell() : from);
    return Progress::Done;
}

Progress act::Leave::Step(Agent& person, Shop& shop) {
    heron::Leave(person, shop);
    return Progress::Done;
}

}  // namespace heron
