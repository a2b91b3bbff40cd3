#include <algorithm>

#include "game/characters/action_steps.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/map/walk_path.h"
#include "game/characters/people.h"
#include "game/characters/walking.h"

namespace heron::steps {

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
    const IntPoint step = GameTables::ScreenSteps[static_cast<size_t>(
        spot.lineDirection < 0 ? 3 : spot.lineDirection)];
    return {point.x + step.x * before * 10, point.y + step.y * before * 5};
}

bool HasPlace(const Agent& person, int32_t place) {
    return person.target && place >= 0 &&
           place < static_cast<int32_t>(person.target->Places().size());
}

}  // namespace

Progress Walk(Agent& person, Action& action, Shop&) {
    return DoneIf(person.StepTowards({action[1], action[2]}, action[3]));
}

Progress WalkRoundCorner(Agent& person, Action& action, Shop&) {
    const IntPoint target{action[1], action[2]};
    const bool columnsFirst = action[4] == -1 ? person.facing % 2 == 1 : action[4] != 0;
    const IntPoint corner = CornerPoint(person.Position(), target, columnsFirst);
    for (const IntPoint point : {corner, target}) {
        person.QueueAction({Act::Walk, point.x, point.y, action[3]});
    }
    return Progress::Done;
}

Progress WalkPath(Agent& person, Action& action, Shop& shop) {
    IntPoint from = person.Position();
    for (const IntPoint turn :
         FindTurns(shop.map, from, {action[1], action[2]}, person.facing, {.snap = action[4]})) {
        if (IsStraight(from, turn)) {
            person.QueueAction({Act::Walk, turn.x, turn.y, action[3]});
        } else {
            person.QueueAction({Act::WalkRoundCorner, turn.x, turn.y, action[3], -1});
        }
        from = turn;
    }
    return Progress::Done;
}

Progress Turn(Agent& person, Action& action, Shop&) {
    int32_t& delay = action[2];
    if (delay > 0) {
        delay--;
        return Progress::Lasts;
    }
    if (Opposite(person.facing) == action[1]) {
        person.facing = person.facing % 2 == 0 ? Direction::Right : Direction::Down;
        delay = 1;
        return Progress::Lasts;
    }
    person.facing = action[1];
    return Progress::Done;
}

Progress EnterPlaceLine(Agent& person, Action& action, Shop& shop) {
    if (!HasPlace(person, action[1])) {
        return Leave(person, action, shop);
    }
    person.reservation.slotIndex = action[1];
    int32_t last = -1;
    for (const std::shared_ptr<Agent>& other : shop.people.Guests()) {
        last = IsInPlaceLine(person, *other) ? std::max(last, other->reservation.linePos) : last;
    }
    person.reservation.linePos = last + 1;
    const IntPoint spot = PlaceLineSpot(*person.target, action[1], CountBefore(person, shop));
    person.QueueAction({Act::WalkPath, spot.x, spot.y, 0, 0});
    person.QueueAction({Act::AdvancePlaceLine, action[1]});
    return Progress::Done;
}

Progress AdvancePlaceLine(Agent& person, Action& action, Shop& shop) {
    if (!HasPlace(person, action[1])) {
        return Leave(person, action, shop);
    }
    const int32_t before = CountBefore(person, shop);
    if (!person.StepTowards(PlaceLineSpot(*person.target, action[1], before))) {
        return Progress::Lasts;
    }
    person.facing = person.target->Places()[static_cast<size_t>(action[1])].facing;
    return DoneIf(before == 0);
}

Progress GoToCell(Agent& person, Action& action, Shop& shop) {
    Facility* piece = shop.map.cells.FacilityAt({action[2], action[3]});
    const CellPos from = action[6] == -1 ? person.Cell() : CellPos{action[6], action[7]};
    const auto mode = static_cast<Agent::LineMode>(action[1]);
    if (!piece) {
        return Leave(person, action, shop);
    }
    GoToCellFrom(person, shop, mode, *piece, action[5], from);
    return Progress::Done;
}

Progress Leave(Agent& person, Action&, Shop& shop) {
    heron::Leave(person, shop);
    return Progress::Done;
}

}  // namespace heron::steps
