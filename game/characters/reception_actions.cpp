/*
 * Plays the scenes at the reception, tick by tick: asking for a seat, paying and leaving.
 * AskForSeat and Pay are run by both sides. The guest's step does the work and queues the same
 * action for the clerk, whose own step merely counts ticks until he is free again. A guest finds
 * the clerk through his target, so he leaves AskForSeat when the target is gone, and Pay when
 * there is no clerk to serve him.
 */
#include <algorithm>

#include "game/characters/action.h"
#include "game/characters/guest.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/payments.h"
#include "game/characters/people.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

// Null when the guest's target is gone as well as when nobody works there, so callers need only
// one check.
Agent* ClerkOf(const Agent& guest) {
    const Facility* reception = guest.target.Get();
    return reception ? reception->worker.Get() : nullptr;
}

bool IsIdle(const Agent& clerk) {
    return clerk.activity == Agent::AtStation && clerk.actions.empty();
}

// The nearest bench with room, or null.
Facility* FindBench(const Agent& guest, Shop& shop) {
    std::vector<Facility*> benches = shop.map.FacilitiesOfKind(FurnitureType::Bench);
    std::erase_if(benches, [&](const Facility* bench) {
        // The guest himself is handed to the count as its last argument, and a bench without a
        // free place drops out before the nearest is sought.
        return !bench->IsFinished() ||
               shop.people.CountWaiting(*bench, -1, &guest) >= bench->GuestCapacity();
    });
    return shop.people.FindNearest(guest, benches);
}

// Looks for a seat every now and then, or else for a bench to wait on. Whoever finds neither asks
// about it, and gives up after a while: both right after a look, so never while he could have one.
Progress LookForSeat(Agent& guest, int32_t& waited, Shop& shop) {
    constexpr int32_t Interval = 20;
    constexpr int32_t Asks = 5 * Interval;
    constexpr int32_t GivesUp = 10 * Interval;
    // Looks on the first call and then on every twentieth. Asks and GivesUp must stay multiples of
    // Interval, or the checks below would not meet those counts: he asks at 100 and gives up at
    // 200.
    const int32_t now = waited++;
    if (now % Interval != 0) {
        return Progress::Lasts;
    }
    // Those on the benches were here before.
    guest.nextTarget = shop.people.IsSeatOwed() ? nullptr : shop.people.FindFreeSeat(guest);
    // Once nextTarget is set, AskForSeat stops calling this and lets its ticks run on to the walk.
    if (guest.nextTarget) {
        return Progress::Lasts;
    }
    if (Facility* bench = FindBench(guest, shop)) {
        GoToCell(guest, shop, Agent::ToUse, *bench);
        return Progress::Done;
    }
    if (now == Asks) {
        guest.ShowBalloon(Balloon::NoSeat);
        shop.words[StateWord::NoSeatCount]++;
        guest.PostFirst(GameEvent::NoSeat, shop);
    }
    if (now < GivesUp) {
        return Progress::Lasts;
    }
    guest.ShowBalloon(Balloon::IGiveUp);
    guest.QueueAction(act::Wait{10});
    guest.QueueAction(act::Leave{});
    return Progress::Done;
}

void ThankGuest(Agent& guest, Shop& shop) {
    // Ten points per plate, and the divisor below, so there must be at least one plate. Pay checks
    // that before it calls. With 3 plates and 24 wanted, percent is 80.
    const auto available = static_cast<int32_t>(guest.emptyPlates.size()) * 10;
    const int32_t percent = guest.wanted * 100 / available;
    if (!shop.events.HasFeature(PointsFeature)) {
        guest.ShowBalloon(Balloon::Delicious);
        AddReputation(guest, shop, 10);
        return;
    }
    const Balloon balloon = percent > 69 ? Balloon::Delicious : Balloon::Tasty;
    if (shop.random.NextInt(5) == 0) {
        guest.ShowBalloon(balloon);
        const int32_t gain = std::min(guest.wanted, available);
        // A gain of 1 would be halved to 0.
        if (gain > 1) {
            ChangeMood(guest, shop, gain / 2);
        }
    } else if (LuckyRoll(shop)) {
        const int32_t grade = guest.Record(shop.records).Grade();
        guest.ShowBalloon(balloon);
        // Grade 3 at 80 percent gives 10 * 85 / 100 = 8.
        AddReputation(guest, shop, (grade * 3 + 1) * std::min(percent + 5, 100) / 100);
    }
}

}  // namespace

Progress act::AskForSeat::Step(Agent& person, Shop& shop) {
    constexpr int32_t ClerkTicks = 47;
    constexpr int32_t LooksForSeat = 50;
    constexpr int32_t Goes = 70;
    if (!person.IsGuest()) {
        return ++ticks < ClerkTicks ? Progress::Lasts : Progress::Done;
    }
    if (!person.target) {
        return Leave().Step(person, shop);
    }
    // Checked on every step, so a guest who is still looking for a seat is also sent away when the
    // hours end.
    const int32_t hour = shop.calendar.GetSeasonHour();
    if (hour < 11 || hour > 68) {
        person.ShowBalloon(Balloon::TooLate);
        return Leave().Step(person, shop);
    }
    if (ticks >= LooksForSeat && !person.nextTarget) {
        return LookForSeat(person, waited, shop);
    }
    // The clerk is asked on the first tick only. If he is busy or others wait, the guest goes on
    // without him.
    Agent* clerk = ++ticks == 1 ? ClerkOf(person) : nullptr;
    if (clerk && IsIdle(*clerk) && shop.people.CountWaiting(*person.target, Agent::ToUse) == 0) {
        clerk->QueueAction(AskForSeat{});
    }
    if (ticks < Goes) {
        return Progress::Lasts;
    }
    // nextTarget is set here: without one, the branch above returns from tick 50 on, before the
    // count can reach 70.
    heron::GoToCell(person, shop, Agent::ToUse, *person.nextTarget);
    return Progress::Done;
}

Progress act::Pay::Step(Agent& person, Shop& shop) {
    // Ticks of what happens at the till, by kind of bill.
    struct Timing {
        int32_t counts;  // the clerk counts the plates,
        int32_t countTicks;
        int32_t thanks;
        int32_t tips;
        int32_t leaves;
        int32_t clerkTicks;
    };
    // In each row the clerk stays ten ticks longer than the guest. A count of -1 is never met,
    // because ticks is at least 1 when compared, so the first kind shows no plates. In the third
    // the thanks come at 5, before the counting at 8.
    constexpr std::array<Timing, 3> Timings{
        {{-1, 15, 30, 61, 74, 84}, {8, 10, 23, 46, 59, 69}, {8, 15, 5, 22, 35, 45}}};
    const Timing& timing = Timings.at(static_cast<size_t>(plates));
    if (!person.IsGuest()) {
        return ++ticks < timing.clerkTicks ? Progress::Lasts : Progress::Done;
    }
    Agent* clerk = ClerkOf(person);
    if (ticks == 0) {
        // His dishes are paid already, so he need not wait for somebody who will not come.
        if (!clerk || clerk->activity == Agent::AtHome || clerk->seatPart) {
            return Leave().Step(person, shop);
        }
        // ticks stays 0 while the clerk is busy, so the guest tries again at each step and the
        // scene starts for both together.
        if (!IsIdle(*clerk)) {
            return Progress::Lasts;
        }
        clerk->QueueAction(Pay{.plates = plates});
    }
    ticks++;
    if (ticks == timing.counts && clerk && !person.emptyPlates.empty()) {
        clerk->emptyPlates = person.emptyPlates;
        clerk->ShowBalloon(Balloon::PlatesEaten, timing.countTicks);
    }
    if (ticks == timing.thanks && !person.emptyPlates.empty()) {
        ThankGuest(person, shop);
    }
    if (ticks == timing.tips && person.tip > 0) {
        // Needs the namespace, because inside this method Pay alone means the action.
        heron::Pay(person, shop, person.tip, Account::Dishes);
        person.PostFirst(GameEvent::FirstTip, shop);
    }
    return ticks < timing.leaves ? Progress::Lasts : Leave().Step(person, shop);
}

Progress act::GoToExit::Step(Agent& guest, Shop& shop) {
    GoToBestExit(guest, shop);
    return Progress::Done;
}

}  // namespace heron
