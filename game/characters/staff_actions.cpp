/*
 * Carries out the actions of the staff, where each Step does the work of one tick and answers
 * Lasts or Done. Food goes from Cook or Store into the slots of the station, and Serve takes it
 * from there to the lane; on both ways the plate is in heldPlate. Cook and Store act when their
 * counter equals a certain tick, so it must not skip a value. Those who serve share
 * shop.people.claims, which goes into each test for a gap. ClearPlates empties hand and station
 * again.
 */
#include <algorithm>

#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/characters/staff.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"
#include "game/data/notices.h"

namespace heron {

namespace {

constexpr int32_t PutsAt = 6;  // position on the lane piece in front of a station

// The lane before his station; null when there is none or it stands still.
Facility* LaneOf(const Agent& cook, Shop& shop) {
    const Facility* station = cook.seat.Get();
    Facility* lane = station && station->IsStation() ? shop.map.lanes.CounterOf(*station) : nullptr;
    return lane && shop.map.lanes.Length(*lane) > 0 ? lane : nullptr;
}

// Fills the free slots of his station with what he has made, all at once.
void PutPortions(Agent& cook, Shop& shop, Facility& station, bool isOrder) {
    People::Order* order = isOrder ? shop.people.OpenOrderFor(cook) : nullptr;
    Plate* plate = cook.heldPlate.Get();
    for (; cook.portionsLeft > 0; cook.portionsLeft--) {
        // The first portion is the plate already in his hand; further ones are made here with the
        // food on them.
        if (!plate) {
            plate =
                &shop.map.lanes.MakePlate(cook.order, Plate::New, Plate::HasFood | Plate::IsPlate);
        }
        // A plate that the station does not take is removed again, and portionsLeft keeps the
        // number that did not fit.
        if (!shop.map.lanes.PutIntoStation(*plate, station)) {
            shop.map.lanes.Remove(*plate);
            break;
        }
        // The guest may want something else by now, so the plate is promised only if his dish is
        // still this one.
        if (order && order->guest->orderedDish == cook.order) {
            plate->promisedTo = order->guest;
            order->plate = plate;
        }
        plate = nullptr;
    }
    cook.heldPlate = nullptr;
}

// Plates for somebody go first.
Plate* NextPlate(const Facility& station) {
    const auto isPromised = [](const Link<Plate>& plate) { return plate && plate->promisedTo; };
    auto next = std::ranges::find_if(station.slots, isPromised);
    if (next == station.slots.end()) {
        next = std::ranges::find_if(station.slots,
                                    [](const Link<Plate>& plate) { return bool(plate); });
    }
    return next == station.slots.end() ? nullptr : next->Get();
}

// Makes room on a lane that has been full for a while.
void ThrowOneAway(Facility& lane, Shop& shop) {
    // Returns right after the discard, so the loop never goes on over a list that may have
    // changed. If all plates are promised, nothing is thrown away.
    for (const Link<Plate>& plate : lane.counter->plates) {
        if (!plate->promisedTo) {
            shop.map.lanes.Discard(*plate);
            return;
        }
    }
}

// He has a plate in his hand, or nothing to serve any more.
bool TakeNextPlate(Agent& cook, act::Serve& serving, Facility& lane, Shop& shop) {
    constexpr int32_t Patience = 100;
    constexpr int FreeAt = 1;  // what is free there now will be before him when he puts it down
    if (!shop.map.lanes.IsGapFree(lane, FreeAt, shop.people.claims)) {
        // Serve asks again as long as ticks is 0 or less, so -1 keeps him waiting here. At the
        // 100th failed try one plate goes and the count starts anew.
        serving.ticks = -1;
        if (++serving.waited >= Patience) {
            serving.waited = 0;
            ThrowOneAway(lane, shop);
        }
        return false;
    }
    serving.ticks = 0;
    if (Plate* plate = NextPlate(*cook.seat)) {
        shop.map.lanes.TakeOff(*plate);
        cook.heldPlate = plate;
    }
    return true;
}

// Counts first and compares then: from 0 with an end of 20, the first 19 calls last and the 20th
// is done.
Progress CountTo(int32_t& ticks, int32_t end) {
    return ++ticks < end ? Progress::Lasts : Progress::Done;
}

}  // namespace

Progress act::Cook::Step(Agent& cook, Shop& shop) {
    Facility* station = cook.seat.Get();
    if (!station || !cook.order) {
        return Progress::Done;
    }
    ticks++;
    if (ticks == 1) {
        cook.heldPlate = &shop.map.lanes.MakePlate(cook.order, Plate::New, Plate::IsPlate);
    }
    // With a timeUnit of 5 the food appears at tick 40, the portions go into the station at 50,
    // and he is done at 60.
    if (ticks == 8 * cook.timeUnit && cook.heldPlate) {
        cook.heldPlate->Set(Plate::HasFood);
    }
    if (ticks == 10 * cook.timeUnit) {
        PutPortions(cook, shop, *station, isOrder);
    }
    return ticks < 12 * cook.timeUnit ? Progress::Lasts : Progress::Done;
}

Progress act::Serve::Step(Agent& cook, Shop& shop) {
    Facility* lane = LaneOf(cook, shop);
    if (!lane) {
        constexpr int32_t SaysAgain = 80;
        if (waited == 0) {
            cook.ShowBalloon(Balloon::NoLane);
        }
        return CountTo(waited, SaysAgain);  // and between, he may be needed elsewhere
    }
    if (ticks <= 0 && !TakeNextPlate(cook, *this, *lane, shop)) {
        return Progress::Lasts;
    }
    // The seat needs no test here: LaneOf gives a lane only if there is a station.
    const Workbench& bench = *cook.seat->Record().workbench;
    ticks++;
    if (Plate* plate = cook.heldPlate.Get()) {
        if (ticks >= bench.putsAfter &&
            shop.map.lanes.IsGapFree(*lane, PutsAt, shop.people.claims)) {
            shop.map.lanes.PutOnLane(*plate, *lane, PutsAt);
            cook.heldPlate = nullptr;
        } else {
            // Claims the spot on every tick that he still holds the plate. ticks runs on
            // meanwhile, so after a long wait he can put the plate down and be done in the same
            // tick.
            shop.people.claims.push_back({lane->anchor, PutsAt});
            return Progress::Lasts;
        }
    }
    return ticks < bench.servesFor ? Progress::Lasts : Progress::Done;
}

Progress act::Store::Step(Agent& cook, Shop& shop) {
    ticks++;
    if (ticks == 1 && cook.heldPlate) {
        cook.heldPlate->Set(Plate::HasFood);
    }
    // If the station has no room, the plate stays in his hand.
    if (ticks == 4 && cook.heldPlate && cook.seat &&
        shop.map.lanes.PutIntoStation(*cook.heldPlate, *cook.seat)) {
        cook.heldPlate = nullptr;
    }
    return ticks < 14 ? Progress::Lasts : Progress::Done;
}

Progress act::ClearPlates::Step(Agent& cook, Shop& shop) {
    ticks++;
    if (cook.heldPlate) {
        cook.DropPlate(shop);
        return Progress::Lasts;
    }
    // One plate goes per tick, first the one in his hand, then those in the station, until none is
    // left.
    Plate* plate = cook.seat ? NextPlate(*cook.seat) : nullptr;
    if (!plate) {
        return Progress::Done;
    }
    shop.map.lanes.Discard(*plate);
    return Progress::Lasts;
}

Progress act::Rise::Step(Agent&, Shop&) {
    return CountTo(ticks, 20);
}

Progress act::Sink::Step(Agent& employee, Shop& shop) {
    const Progress progress = CountTo(ticks, 20);
    if (progress == Progress::Done) {
        // Stamina is filled up only when he has sunk completely; an action broken off earlier
        // restores nothing.
        employee.stamina = employee.Record(shop.records).skills[CharacterRecord::Stamina];
    }
    return progress;
}

Progress act::EndRest::Step(Agent&, Shop&) {
    return CountTo(ticks, 20);
}

Progress act::FinishShift::Step(Agent& employee, Shop& shop) {
    // Inside this action the bare name would mean the action itself, hence the namespace.
    heron::FinishShift(employee, shop, atOnce);
    return Progress::Done;
}

Progress act::Sparkle::Step(Agent& developer, Shop& shop) {
    constexpr int32_t Shows = 8;
    constexpr int32_t Ends = 13;
    if (ticks == -1) {
        // Waits for a pose in which bit 8 is clear, so that the effect begins in step with the
        // animation: pose 13 waits, pose 16 starts.
        ticks = (developer.pose & 8) == 0 ? 0 : -1;
        return Progress::Lasts;
    }
    ticks++;
    if (ticks == Shows && developer.target) {
        const IntPoint corner = CellToPixel(developer.target->anchor);
        const IntPoint point{corner.x + 38, corner.y - 9};
        shop.notices.AddEffect({.type = Notices::Effect::Sparkle, .x = point.x, .y = point.y});
        shop.notices.QueueEffect(
            {Notices::FloatingEffect::DishGain, point.x, point.y, 0, value, amount});
    }
    if (ticks < Ends) {
        return Progress::Lasts;
    }
    // The gain is handed over at the end, even if the target was gone and nothing could be shown.
    shop.people.sparks.push_back({value, amount});
    return Progress::Done;
}

}  // namespace heron
