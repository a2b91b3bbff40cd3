#include "game/simulation/arrivals.h"

#include <algorithm>

#include "framework/core/maths/motion_curve.h"
#include "framework/core/maths/weighted_pick.h"
#include "framework/core/values/direction.h"
#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/data/character_record.h"

namespace heron {

namespace {

constexpr int32_t Hour = 3600;

bool IsGuest(const CharacterRecord& record) {
    return record.HasFlag(CharacterRecord::Guest) && record.state == CharacterRecord::Here;
}

// How likely a guest is to pass by in this hour. Children are at home at night, and few old people
// and women are out then.
int32_t WalkInWeight(const CharacterRecord& record, int32_t hour) {
    constexpr int32_t Child = 0;
    constexpr int32_t Old = 3;
    if (!IsGuest(record) || (record.ageClass == Child && (hour < 7 || hour > 18))) {
        return 0;
    }
    int32_t weight = record.loyalty > 29 ? 30 : record.loyalty > 9 ? 20 : 10;
    if (record.ageClass == Old && (hour < 5 || hour > 21)) {
        weight /= 3;
    }
    if (record.subclass == 1 && (hour < 6 || hour > 22)) {
        weight /= 3;
    }
    return weight;
}

// The middle of a cell, moved to one side of somebody who walks through it.
IntPoint PointOnStreet(const StreetEnd& end, int32_t aside) {
    const IntPoint middle = CellCenter(end.cell);
    const IntPoint side =
        Direction::ScreenSteps[static_cast<size_t>((end.direction + 1) % Direction::Count)];
    return {middle.x + 2 * aside * side.x, middle.y + aside * side.y};
}

}  // namespace

void Arrivals::StepWalkIns() {
    const int32_t hour = shop.calendar.GetClockTime() / Hour;
    int32_t interval =
        shop.words[StateWord::Crowd] > 0
            ? 15
            : MotionCurve::EaseInt(30, 20, 200, shop.words[StateWord::RatingShown], 0);
    interval = InWrappedRange(hour, 22, 6) ? interval * 150 / 100 : interval;
    if (shop.random.NextInt(std::max(1, interval * 75 / 100)) == 0) {
        SpawnWalkInGuest();
    }
}

void Arrivals::SpawnWalkInGuest() {
    const int32_t hour = (shop.calendar.GetClockTime() / Hour + 1) % 24;
    std::vector<int32_t> weights;
    for (const CharacterRecord& record : shop.records.characters) {
        weights.push_back(WalkInWeight(record, hour));
    }
    if (std::ranges::max(weights) == 0) {
        return;
    }
    if (AreaNode* entrance = FindArrivalGroup(shop.people.Guests().empty())) {
        Spawn(*entrance, CharacterId::Of(WeightedPick(shop.random, weights)), false);
    }
}

AreaNode* Arrivals::FindArrivalGroup(bool nearest) {
    std::vector<AreaNode*> free;
    for (AreaNode& entrance : shop.map.AreaNodes()) {
        if (entrance.patience < 1 && !entrance.exits.empty()) {
            free.push_back(&entrance);
        }
    }
    if (free.empty()) {
        return nullptr;
    }
    if (nearest) {
        return *std::ranges::min_element(free, {}, &AreaNode::order);
    }
    return free[static_cast<size_t>(shop.random.NextInt(static_cast<int32_t>(free.size())))];
}

void Arrivals::Spawn(AreaNode& entrance, CharacterId character, bool isAnnounced) {
    entrance.patience = 20 + shop.random.NextInt(10);
    const int32_t aside = shop.random.NextInt(7) - 3;
    const StreetEnd& start = entrance.area;
    const StreetEnd& end = entrance.exits.at(WeightedPick(shop.random, entrance.weights));

    Agent& guest = shop.people.SpawnAgent(Agent::Guest, character);
    guest.guestMode = isAnnounced ? 1 : 0;
    guest.SetPosition(start.direction, PointOnStreet(start, aside));
    const IntPoint point = PointOnStreet(end, aside);
    if (start.cell.column != end.cell.column && start.cell.row != end.cell.row) {
        const bool isBelow = start.cell.row > shop.map.cells.Rows() / 2;
        guest.QueueAction(act::WalkRoundCorner{
            .to = point, .first = isBelow ? act::AlongColumns : act::AlongRows});
    } else {
        guest.QueueAction(act::Walk{point});
    }
    guest.QueueAction(act::LeaveMap{});
}

// ---- Announced guests ----

void Arrivals::OnLateMorning() {
    if (shop.words[StateWord::Year] == 0 && shop.words[StateWord::Month] < GameCalendar::June) {
        return;  // nobody knows the shop yet
    }
    const int32_t percent = std::max(shop.rating.DetourCapacity() - 2, 0) * 5;
    int32_t count = percent / 100 + 1;
    count += shop.random.NextInt(100) < percent % 100 / 2 ? 1 : 0;

    std::vector<int32_t> weights;  // whoever has been away for long is likelier
    for (const CharacterRecord& record : shop.records.characters) {
        weights.push_back(IsGuest(record) ? std::max(1, record.hoursAway + 1) : 0);
    }
    const size_t first = announced.size();
    for (; count > 0; count--) {
        const auto character = CharacterId::Of(WeightedPick(shop.random, weights));
        if (character < 0) {
            break;
        }
        weights[static_cast<size_t>(character)] = 0;
        Announce(character, 0);
    }
    for (size_t i = first; i < announced.size(); i++) {
        announced[i].clockTime = 11 * Hour + Hour / 2 + shop.random.NextInt(6 * Hour);
    }
}

void Arrivals::Announce(CharacterId character, int32_t clockTime) {
    announced.push_back({clockTime, character, false});
}

void Arrivals::SendAnnounced(const TimeStep& step) {
    for (TimedArrival& arrival : announced) {
        arrival.isDue = arrival.isDue || step.PassedClock(arrival.clockTime);
    }
    const auto next = std::ranges::find(announced, true, &TimedArrival::isDue);
    if (next == announced.end()) {
        return;
    }
    if (AreaNode* entrance = FindArrivalGroup(true)) {
        Spawn(*entrance, next->character, true);
        announced.erase(next);
    }
}

std::vector<SavedSection> Arrivals::Sections() {
    return {{25, [this](FieldStream& fields) {
                 const auto last = static_cast<int64_t>(shop.records.characters.size()) - 1;
                 fields.List(announced, [&](TimedArrival& arrival) {
                     fields.Int32(arrival.clockTime, {0, GameCalendar::SecondsPerDay - 1});
                     fields.Int32(arrival.character, {0, last});
                     fields.Bool(arrival.isDue);
                 });
             }}};
}

}  // namespace heron
