/*
 * Runs a whole shop without its screen, for tests that need guests and staff. A tick moves the
 * clock, steps the phases of the business day from that, staffs new pieces and then lets people,
 * lanes and orders act on the outcome. The phases go round in one direction: before opening, open,
 * closing, closed. Tests drive it through the tick functions and may change its public state
 * between ticks. All chance comes from one generator, so a seed fixes the run as long as the same
 * draws are made in the same order.
 */
#pragma once

#include "framework/core/maths/weighted_pick.h"
#include "game/characters/action.h"
#include "game/characters/guest.h"
#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/characters/staff.h"
#include "game/characters/walking.h"
#include "tests/game/characters/map/test_map.h"

// A new game with people in it. Tick does what the rules of the shop do with them: the clock, the
// business day, walk-ins, and part-timers for all stations.
struct TestFloor : TestMap {
    // Members are built in the order of their declaration. People takes the rating and the shop
    // takes both, so the three must stay in this order.
    heron::Rating rating{records, map, words, calendar, random};
    heron::People people{words,  events, notices, calendar, accounts,
                         keeper, dishes, map,     rating,   random};
    heron::Shop shop{words,  events, notices, calendar, accounts, records,
                     keeper, dishes, map,     rating,   random,   people};

    bool walkIns = true;
    int guestsRemoved = 0;  // at the end of a day that did not end by itself

    // The seed is set after the base and all members are built, so it governs the draws from here
    // on.
    explicit TestFloor(int seed = 1) { random.SetSeed(seed); }

    void Tick() {
        using namespace heron;
        dishes.UpdatePrices();
        dishes.AgeNewDishes();
        map.BeginTick();
        // With walk-ins off the condition stops early and draws no number, so switching them
        // changes the later course of the same seed. On average a guest comes every 20 ticks by
        // day and every 30 by night.
        if (walkIns && random.NextInt(IsNight() ? 30 : 20) == 0) {
            SpawnWalkIn();
        }
        StepBusinessDay(calendar.Advance(TicksOfStep()));
        // Comes before the people are stepped, so a new worker already acts in the tick in which
        // he is hired.
        StaffStations();
        people.StepPersons();
        map.lanes.Tick();
        people.StepOrders();
        map.TickPieces(people.WalkersAtDoors());
        people.OfferSeat();
        map.UpdateFacilityTiers();
        dishes.UpdateBest();
        // Nobody plays scripts here; they are taken and dropped so that they do not pile up.
        while (events.TakeScript()) {
        }
    }
    void Tick(int count) {
        for (int i = 0; i < count; i++) {
            Tick();
        }
    }
    // Ticks that it took until something was so, -1 when it did not happen.
    template <class Test>
    int TickUntil(Test test, int most = 20000) {
        // The test comes before the tick: what is already so gives 0 and nothing moves. With most
        // at 100 it is asked up to 101 times.
        for (int i = 0; i <= most; i++) {
            if (test()) {
                return i;
            }
            Tick();
        }
        return -1;
    }
    int TickUntilPhase(heron::BusinessPhase phase) {
        return TickUntil([&] { return words[heron::StateWord::Phase] == phase; });
    }

    // An open shop in July, with plates on the lane and nobody but its staff.
    void OpenShop() {
        // Months count from 0, so 6 is July.
        words[heron::StateWord::Month] = 6;
        walkIns = false;
        TickUntilPhase(heron::Open);
        Tick(500);
    }

    // A guest on the street, who walks from one end to the other.
    heron::Agent& SpawnWalkIn(heron::CharacterId character = -1) {
        using namespace heron;
        std::vector<int32_t> weights;
        for (const CharacterRecord& record : records.characters) {
            const bool comes = record.HasFlag(CharacterRecord::Guest) &&
                               record.state == CharacterRecord::Here &&
                               (record.ageClass != 0 || !IsNight());
            // Who cannot come gets weight 0 instead of being left out, because the picked position
            // is used as the character's number.
            weights.push_back(comes ? 10 : 0);
        }
        if (character == -1) {
            character = heron::CharacterId::Of(WeightedPick(random, weights));
        }
        AreaNode& entrance = map.AreaNodes()[random.NextInt(map.AreaNodes().size())];
        // Exits and weights of an entrance run side by side, so the position picked from one is
        // valid in the other.
        const StreetEnd& exit = entrance.exits[WeightedPick(random, entrance.weights)];
        Agent& guest = people.SpawnAgent(Agent::Guest, character);
        guest.SetPosition(entrance.area.direction, CellCenter(entrance.area.cell));
        guest.QueueAction(
            act::WalkRoundCorner{.to = CellCenter(exit.cell), .first = act::AlongColumns});
        guest.QueueAction(act::LeaveMap{});
        return guest;
    }

    // Looks at the first piece of the type only. Null means either that there is no such piece or
    // that nobody works there.
    heron::Agent* StaffAt(int type) const {
        const std::vector<heron::Facility*> pieces = map.FacilitiesOfKind(type);
        return pieces.empty() ? nullptr : pieces[0]->worker.Get();
    }

  private:
    bool IsNight() const {
        const int hour = calendar.GetClockTime() / 3600;
        return hour < 6 || hour >= 22;
    }

    // How far the clock moves in one tick, at four clock ticks to the second: 120 is half a
    // minute, 480 two minutes, and 2400 ten minutes to shorten the night. After closing time the
    // clock stands still once a new season has begun, until the day is over, so the next opening
    // cannot slip by.
    int TicksOfStep() const {
        using namespace heron;
        const int phase = words[StateWord::Phase];
        const int clock = calendar.GetClockTime() / 3600;
        if (phase == Closed) {
            return 2400;
        }
        if (phase != BeforeOpening && calendar.IsClosingTime()) {
            return calendar.GetSeasonHour() < GameCalendar::OpeningHour ? 0 : 120;
        }
        return clock >= 11 && clock < 23 ? 120 : 480;
    }

    void StepBusinessDay(const heron::TimeStep& step) {
        using namespace heron;
        int32_t& phase = words[StateWord::Phase];
        int32_t& ticks = words[StateWord::ClosingSteps];
        if (phase == BeforeOpening && calendar.GetSeasonHour() >= GameCalendar::OpeningHour) {
            phase = Open;
            ticks = 0;
        } else if (phase == Open && calendar.IsClosingTime()) {
            // Counts only ticks in which the clock stood still. After 1200 of them the guests
            // still inside are taken away, so the day ends even if somebody is stuck.
            ticks += step.ticks == 0 ? 1 : 0;
            if (ticks >= 1200) {
                RemoveGuestsInside();
            }
            // Asked after the removal, so the shop can begin to close in the same tick.
            if (people.CountGuestsOnFloor() == 0) {
                phase = Closing;
                ticks = 0;
                people.SendStaffHome();
            }
        } else if (phase == Closing && people.IsStaffAtHome()) {
            phase = Closed;
            map.lanes.ClearForNight();
            dishes.StoreForMorning(0);
        } else if (phase == Closed &&
                   step.PassedSeasonTime(GameCalendar::OpeningHour * 3600 - 1800)) {
            // Half an hour before opening. The moment is tested as passed and not as equal, since
            // night steps of ten minutes need not land on it.
            phase = BeforeOpening;
        }
    }

    void RemoveGuestsInside() {
        // A copy, because removing a person changes the list of people while this loop runs.
        const heron::People::List guests = people.Guests();
        for (const std::shared_ptr<heron::Agent>& guest : guests) {
            // Guests out on the street do not keep the shop open and may stay.
            if (map.CellSpan().Holds(guest->Cell())) {
                guestsRemoved++;
                people.RemovePerson(*guest);
            }
        }
    }

    // A part-timer for everything that needs somebody.
    void StaffStations() {
        using namespace heron;
        for (Facility* piece : map.TakeFinished()) {
            const bool needsStaff = piece->IsStation() || piece->type == FurnitureType::Reception;
            if (needsStaff && !piece->worker) {
                Agent& worker = people.SpawnAgent(Agent::Staff, CharacterRecord::PartTimer);
                worker.activity = Agent::AtHome;
                worker.seat = piece;
                // Seat and worker refer to each other and are set together; StaffAt finds people
                // by the piece's side of the pair.
                piece->worker = &worker;
            }
        }
    }
};
