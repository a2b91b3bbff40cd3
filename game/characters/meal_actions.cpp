/*
 * Carries a guest through a meal at the lane, in actions that answer Lasts until their work is
 * done. The plate passes between them in guest.heldPlate: AwaitOrder puts it there while it still
 * rides, MoveHand lifts it and has him pay, and Eat empties it. It can vanish between two ticks,
 * so heldPlate is looked at anew in each. AwaitOrder also enters the order in shop.people.orders
 * and ends it there.
 */
#include <algorithm>

#include "game/characters/action.h"
#include "game/characters/guest.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/payments.h"
#include "game/characters/people.h"
#include "game/characters/reactions.h"
#include "game/data/character_record.h"

namespace heron {

namespace {

using act::Hand;

// The hand goes on by one tick. True when the plate stands before him, or will not come.
bool MoveHand(Agent& guest, int32_t& hand, Shop& shop) {
    // True does not say that he has the plate: callers look at heldPlate afterwards to tell a
    // served plate from a lost one.
    Plate* plate = guest.heldPlate.Get();
    if (!plate) {
        guest.heldPlate = nullptr;  // it was thrown away
        return true;
    }
    if (hand == Hand::Waits) {
        if (std::ranges::none_of(PiecesInReach(guest, shop),
                                 [&](const Facility* piece) { return plate->piece == piece; })) {
            guest.DropPlate(shop);
            return true;
        }
        // The plate may ride on a neighbouring piece first. He lifts it only from his own, once it
        // has come to the middle.
        if (plate->piece == guest.nextTarget && plate->position >= MiddleOfSeat) {
            shop.map.lanes.TakeOff(*plate);
            plate->state = Plate::Lifted;
            hand = Hand::Lifts;
        }
        return false;
    }
    hand++;
    // The hand rises by one a tick, so it has this value once and he pays once.
    if (hand == Hand::Pays) {
        PayForDish(guest, shop, plate->dish);
    }
    if (hand >= Hand::PutsDown) {
        plate->state = Plate::Served;
        return true;
    }
    return false;
}

// His plate, when it is so near that he can wait for it with his hand out.
Plate* FindPromisedPlate(const Agent& guest, Shop& shop) {
    for (const Facility* piece : PiecesInReach(guest, shop)) {
        for (const Link<Plate>& plate : piece->counter->plates) {
            // On his own piece a plate beyond the middle has gone by. One exactly at the middle
            // still counts, and MoveHand lifts it in the same tick.
            if (plate->promisedTo == &guest &&
                (piece != guest.nextTarget.Get() || plate->position <= MiddleOfSeat)) {
                return plate.Get();
            }
        }
    }
    return nullptr;
}

void LoseOrder(Agent& guest, Shop& shop) {
    constexpr int32_t LoyaltyLost = -10;
    // Counts of 1 and 2 pass in silence; from 3 on each loss posts the event.
    if (++shop.words[StateWord::OrdersLost] > 2) {
        shop.events.PostFirst(GameEvent::OrdersLost);
    }
    ChangeMood(guest, shop, LoyaltyLost);
    guest.ShowBalloon(Balloon::NeverMind);
    guest.QueueAction(act::Wait{30});
}

// Every now and then he thinks about whether it is still worth waiting.
bool GivesUpOrder(const Agent& guest, int32_t ticks, Shop& shop) {
    constexpr int32_t LongestWait = 1200;
    // The first tick that gets through is 400, then every 200th up to 1200, where he gives up in
    // any case.
    if (ticks < 300 || ticks % 200 != 0) {
        return false;
    }
    const People::Order* order = shop.people.OrderOf(guest);
    return shop.calendar.IsClosingTime() || ticks >= LongestWait || !order ||
           (!order->cook && !order->plate);
}

// How long he eats, by pace, and how many ticks before the end he says and knows how he likes it.
struct Meal {
    std::array<int32_t, 3> lengths;
    int32_t reacts;
    int32_t tastes;
};

Progress Eat(Agent& guest, int32_t& ticks, const Meal& meal, Shop& shop) {
    constexpr int32_t PlateEmpty = 10;  // ticks before the end
    constexpr int32_t PlateStays = 20;
    Plate* plate = guest.heldPlate.Get();
    if (!plate) {
        guest.idleSteps = 0;
        return Progress::Done;
    }
    if (ticks == 0) {
        guest.hasReacted = false;
    }
    const int32_t left = meal.lengths.at(guest.pace) - ++ticks;
    // Each moment is met by equality, as ticks rise by one. EatQuickly at pace 0 lasts 40: the
    // balloon comes at tick 15, taste and the empty plate at tick 30.
    if (left == meal.reacts) {
        RollTasteBalloon(guest, shop, plate->dish);
    }
    if (left == meal.tastes) {
        TasteDish(guest, shop, plate->dish);
    }
    if (left == PlateEmpty) {
        plate->Clear(Plate::HasFood);
        guest.effectTimer = PlateStays;
    }
    if (left > 0) {
        return Progress::Lasts;
    }
    guest.idleSteps = 0;
    return Progress::Done;
}

}  // namespace

Progress act::ActAtCounter::Step(Agent& guest, Shop& shop) {
    // Without heron:: the name would mean this class. When the function says no, he begins to
    // leave in the same tick.
    return heron::ActAtCounter(guest, shop) ? Progress::Done : Leave().Step(guest, shop);
}

Progress act::Settle::Step(Agent& guest, Shop&) {
    const int32_t length = guest.servedCount == 0 ? 75 : 50;
    if (++ticks < length) {
        return Progress::Lasts;
    }
    guest.idleSteps = 0;
    guest.servedCount++;
    return Progress::Done;
}

Progress act::SetPace::Step(Agent& guest, Shop&) {
    guest.pace = pace;
    return Progress::Done;
}

Progress act::TakePlate::Step(Agent& guest, Shop& shop) {
    if (!MoveHand(guest, hand, shop)) {
        return Progress::Lasts;
    }
    if (guest.heldPlate) {
        guest.QueueAction(Wait{20});
    }
    return Progress::Done;
}

Progress act::AwaitOrder::Step(Agent& guest, Shop& shop) {
    if (!guest.nextTarget) {
        return Progress::Done;
    }
    if (!isKnown) {
        // Entered without a cook; People::StepOrders looks for one. isKnown keeps the order from
        // being entered twice.
        shop.people.orders.push_back({.guest = &guest, .cook = {}, .plate = {}});
        isKnown = true;
    }
    ticks++;
    if (hand == Empty && GivesUpOrder(guest, ticks, shop)) {
        shop.people.EndOrder(guest);
        LoseOrder(guest, shop);
        return Progress::Done;
    }
    if (hand == Empty) {
        Plate* plate = FindPromisedPlate(guest, shop);
        if (!plate) {
            return Progress::Lasts;
        }
        guest.heldPlate = plate;
        hand = Waits;
    }
    const bool isServed = MoveHand(guest, hand, shop);
    if (!guest.heldPlate) {
        hand = Empty;  // somebody took it away: the kitchen makes another
        // No order is left if it was ended at Lifts; then the next tick enters a new one. The
        // ticks he has waited are kept.
        isKnown = shop.people.OrderOf(guest);
        return Progress::Lasts;
    }
    if (hand == Lifts) {
        // The order ends when the plate is off the lane, so FindCook no longer counts it as the
        // cook's work while the hand still moves.
        shop.people.EndOrder(guest);
    }
    if (!isServed) {
        return Progress::Lasts;
    }
    guest.orderedDish.reset();
    return Progress::Done;
}

Progress act::EatQuickly::Step(Agent& guest, Shop& shop) {
    return Eat(guest, ticks, {{40, 50, 60}, 25, 10}, shop);
}

Progress act::EatSlowly::Step(Agent& guest, Shop& shop) {
    // At pace 1 this lasts 136 ticks: the balloon comes at 81, the taste at 106, and the plate is
    // empty at 126.
    return Eat(guest, ticks, {{84, 136, 170}, 55, 30}, shop);
}

Progress act::EatBowl::Step(Agent& guest, Shop& shop) {
    return Eat(guest, ticks, {{108, 150, 198}, 55, 30}, shop);
}

}  // namespace heron
