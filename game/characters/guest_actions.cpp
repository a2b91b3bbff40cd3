/*
 * Carries out a guest's queued actions tick by tick: deciding at the lane, staying at a piece,
 * asking for a seat and paying. The longer steps keep their counters in the numbers of the Action
 * and answer Lasts until they have run out, then Done. AskForSeat and Pay are run by guest and
 * clerk alike: the guest's step queues the same kind of action for an idle clerk, whose own run
 * merely counts ticks. Stay may send a hungry guest to a reception, to ask for a seat there.
 */
#include <algorithm>
#include <limits>

#include "game/characters/action_steps.h"
#include "game/characters/guest.h"
#include "game/characters/map_grid.h"
#include "game/characters/payments.h"
#include "game/characters/people.h"
#include "game/characters/reactions.h"
#include "game/characters/walking.h"

namespace heron::steps {

namespace {

constexpr int NoSeatEvent = 44;
constexpr int FirstTipEvent = 194;
constexpr int CameOverEvent = 212;

// A counter of Act::Stay that says: he grew hungry here, and goes over to the restaurant.
constexpr int32_t IsHungry = -2;

// Null when he has no target or nobody works there, so callers must check.
Agent* ClerkOf(const Agent& guest) {
    const Facility* reception = guest.target.Get();
    return reception ? reception->worker.Get() : nullptr;
}

// Both are needed: a clerk at his station may still be busy with the guest before.
bool IsIdle(const Agent& clerk) {
    return clerk.activity == Agent::AtStation && clerk.actions.empty();
}

// The subject is set first, as PostEvent is given only the event and its text.
void PostOnce(Shop& shop, const Agent& guest, int event, const std::string& text) {
    if (!shop.events.EventSeen(event)) {
        shop.events.SetSubject(guest.typeIndex);
        shop.events.PostEvent(event, text);
    }
}

// The better the amusement, the more people it makes hungry.
bool GrowsHungry(const Agent& guest, Shop& shop, const Facility& piece) {
    // With no guest counted the bar is 10: quality 15 gives 25 in 100 and quality 20 gives 50,
    // unless Complaints is 0, which makes it certain. GoOverToRestaurant counts Complaints up, so
    // the certainty ends at the latest when somebody goes over.
    const int32_t enough = shop.people.CountGuestsWhoCameOver() * 10 + 10;
    const int32_t quality = piece.Stat(FurnitureType::Quality);
    if (guest.phase != Agent::AtAmusement || quality < enough ||
        shop.words[StateWord::FacilityGuests] <= 5 || shop.calendar.GetSeasonHour() >= 66) {
        return false;
    }
    const int32_t chance = shop.words[StateWord::Complaints] == 0 ? 100
                           : quality < enough + 10                ? 25
                                                                  : 50;
    return shop.random.NextInt(100) < chance;
}

Balloon ReactionOf(const Facility& piece) {
    const int32_t icon = piece.Record().reactionIcon;
    return icon == 0 ? Balloon::Lovely : static_cast<Balloon>(icon);
}

// What some say shortly before they have done.
void SayLastWord(Agent& guest, Shop& shop, const Facility& piece, int32_t left, int32_t variant) {
    // What he says now must not change what others do later, so all draws come first.
    const auto say = [&](Balloon balloon, int32_t delay) {
        // Any draw has been made by now; a balloon that he already shows is kept.
        if (guest.speech.icon == -1) {
            guest.ShowBalloon(balloon);
            guest.speech.delay = delay;
        }
    };
    const auto sayHowItWas = [&](int32_t answer, int32_t delay) {
        if (answer < 2) {
            say(answer == 1 ? Balloon::Lovely : Balloon::Phew, delay);
        }
    };
    if (left != (piece.type == FurnitureType::SingingStage ? 30 : 5)) {
        return;
    }
    switch (piece.type) {
        case 59:
        case 66:
        case FurnitureType::Telescope:
        case 69:
            if (shop.random.NextInt(piece.type == 69 ? 5 : 8) == 0) {
                say(Balloon::Ahh, 10);
            }
            break;
        case 61:
            if (shop.random.NextInt(8) == 0) {
                sayHowItWas(shop.random.NextInt(10), 15);
            }
            break;
        case FurnitureType::Carousel:
            sayHowItWas(shop.random.NextInt(6), 15);
            break;
        case FurnitureType::SingingStage:
            if (variant == 1) {
                say(Balloon::IDidIt, 0);
            } else if (shop.random.NextInt(3) == 0) {
                say(Balloon::OhNo, 0);
            }
            break;
        default:
            break;
    }
}

void DrawMoney(Agent& guest, Shop& shop) {
    const int32_t amount = std::max(1000, guest.Record(shop.records).money / 4);
    guest.wallet += amount;
    ShowMoney(guest, shop, amount);
}

// False when there is no restaurant for him.
bool GoOverToRestaurant(Agent& guest, Shop& shop) {
    Facility* reception =
        ChooseReception(guest, shop, Agent::ToAskForSeat, std::numeric_limits<int>::max());
    if (!reception) {
        return false;
    }
    shop.words[StateWord::Complaints]++;
    // The target is still the amusement here; GoToCell below sends him on to the reception.
    PostOnce(shop, guest, CameOverEvent, guest.target->Record().name);
    guest.ClearActions();
    guest.phase = Agent::InRestaurant;
    guest.SetFlag(Agent::CameOver);
    heron::GoToCell(guest, shop, Agent::ToAskForSeat, *reception, 200);
    return true;
}

// The nearest bench with room, or null.
Facility* FindBench(const Agent& guest, Shop& shop) {
    std::vector<Facility*> benches = shop.map.FacilitiesOfKind(FurnitureType::Bench);
    std::erase_if(benches, [&](const Facility* bench) {
        return !bench->IsFinished() ||
               shop.people.CountWaiting(*bench, -1, &guest) >= bench->GuestCapacity();
    });
    if (benches.empty()) {
        return nullptr;
    }
    return shop.people.FindNearest(guest, benches);
}

// Looks for a seat, or at least for a bench to wait on. True when he has somewhere to go.
bool LookForSeat(Agent& guest, Shop& shop) {
    // A newcomer does not pass those who wait already: while anybody waits for a seat, none is
    // looked for and nextTarget stays as it is.
    if (!shop.people.IsAnybodyWaitingForSeat()) {
        guest.nextTarget = shop.people.FindFreeSeat(guest);
    }
    return bool(guest.nextTarget);
}

void ThankGuest(Agent& guest, Shop& shop) {
    // Pay calls this only when there are orders, so the division is not by zero. Four orders make
    // 40 available; wanted at 30 is then 75 percent, which is above 69 and earns Delicious.
    const auto available = static_cast<int32_t>(guest.orders.size()) * 10;
    const int32_t percent = guest.wanted * 100 / available;
    if (!shop.events.HasFeature(PointsFeature)) {
        guest.ShowBalloon(Balloon::Delicious);
        AddReputation(guest, shop, 10);
        return;
    }
    const Balloon balloon = percent > 69 ? Balloon::Delicious : Balloon::Tasty;
    // In one case of five his mood grows by half of the points, capped at ten for each order; a
    // gain of 1 would be halved to 0 and is left out. Otherwise a lucky roll brings reputation,
    // and without it he says nothing.
    if (shop.random.NextInt(5) == 0) {
        guest.ShowBalloon(balloon);
        const int32_t gain = std::min(guest.wanted, available);
        if (gain > 1) {
            ChangeMood(guest, shop, gain / 2);
        }
    } else if (LuckyRoll(shop)) {
        const int32_t grade = guest.Record(shop.records).Grade();
        guest.ShowBalloon(balloon);
        // Grade 2 at 45 percent gives 7 * 50 / 100 = 3; the cap at 100 keeps the five added from
        // lifting it above the full 7.
        AddReputation(guest, shop, (grade * 3 + 1) * std::min(percent + 5, 100) / 100);
    }
}

}  // namespace

Progress ActAtCounter(Agent& guest, Action&, Shop& shop) {
    if (!heron::ActAtCounter(guest, shop)) {
        heron::Leave(guest, shop);
    }
    return Progress::Done;
}

Progress GoToExit(Agent& guest, Action&, Shop& shop) {
    GoToBestExit(guest, shop);
    return Progress::Done;
}

Progress Stay(Agent& guest, Action& action, Shop& shop) {
    // The action's numbers by place: 1 the ticks, 2 the end, 3 the tick at which he pays, 4 the
    // tick at which he reacts, and 5, which may be absent, how he sings. end and reacts are
    // references, because growing hungry changes them for the ticks to come.
    int32_t& end = action[2];
    int32_t& reacts = action[4];
    const Facility* piece = guest.target.Get();
    if (!piece) {
        heron::Leave(guest, shop);
        return Progress::Done;
    }
    const int32_t ticks = ++action[1];
    if (ticks == reacts) {
        if (GrowsHungry(guest, shop, *piece)) {
            guest.complained = true;
            guest.ShowBalloon(ReactionOf(*piece));
            end += 30;
            reacts = IsHungry;
        } else {
            ReactToFacility(guest, shop, *piece);
        }
    }
    if (ticks == action[3]) {
        PayFee(guest, shop, *piece);
        if (piece->type == FurnitureType::CashMachine) {
            DrawMoney(guest, shop);
        }
    }
    // end has grown by 30 and this comes 25 before it, so five ticks after the stay would have
    // ended.
    if (reacts == IsHungry && end == ticks + 25) {
        guest.ShowBalloon(Balloon::Hungry);
    }
    if (piece->type == FurnitureType::SingingStage && (ticks == 45 || ticks == 46)) {
        guest.posX -= 2;
        guest.posY -= 1;
    }
    if (end != -1) {
        SayLastWord(guest, shop, *piece, end - ticks, action.size() > 5 ? action[5] : 0);
    }
    if (end == -1 || ticks <= end) {
        return Progress::Lasts;
    }
    // When no reception can be chosen he ends the stay like anybody else.
    if (reacts == IsHungry && GoOverToRestaurant(guest, shop)) {
        return Progress::Done;
    }
    if (piece->Record().reactionIcon == 0 && shop.random.NextInt(5) == 0) {
        guest.ShowBalloon(Balloon::Lovely);
        guest.speech.delay = 20;
    }
    return Progress::Done;
}

Progress AskForSeat(Agent& person, Action& action, Shop& shop) {
    constexpr int32_t ClerkTicks = 47;
    constexpr int32_t Asks = 50;
    constexpr int32_t Goes = 70;
    int32_t& ticks = action[1];
    int32_t& waited = action[2];
    if (!person.IsGuest()) {
        return ++ticks < ClerkTicks ? Progress::Lasts : Progress::Done;
    }
    const int32_t hour = shop.calendar.GetSeasonHour();
    if (hour < 11 || hour > 68 || !person.target) {
        heron::Leave(person, shop);
        return Progress::Done;
    }
    // Without a seat ticks stops at 50 and the search below goes on. Once nextTarget is set, ticks
    // runs from 51 to 70, so a seat found in the first search sends him off on his 71st step. At
    // 70 nextTarget cannot be null, since only a seat lets ticks past 50.
    if (ticks < Asks || person.nextTarget) {
        Agent* clerk = ++ticks == 1 ? ClerkOf(person) : nullptr;
        if (clerk && IsIdle(*clerk) &&
            shop.people.CountWaiting(*person.target, Agent::ToUse) == 0) {
            // The clerk's 47 ticks fit into the guest's first 50.
            clerk->QueueAction({Act::AskForSeat, 0, 0});
        }
        if (ticks < Goes) {
            return Progress::Lasts;
        }
        heron::GoToCell(person, shop, Agent::ToUse, *person.nextTarget);
        return Progress::Done;
    }
    // He searches at 0, 20, 40 and so on up to 180, so a seat that becomes free may be noticed up
    // to 20 ticks late.
    if (waited % 20 == 0 && !LookForSeat(person, shop)) {
        if (Facility* bench = FindBench(person, shop)) {
            heron::GoToCell(person, shop, Agent::ToUse, *bench);
            return Progress::Done;
        }
    }
    waited++;
    if (waited == 100) {
        person.ShowBalloon(Balloon::NoSeat);
        shop.words[StateWord::NoSeatCount]++;
        PostOnce(shop, person, NoSeatEvent, person.Record(shop.records).name);
    }
    if (waited < 200) {
        return Progress::Lasts;
    }
    person.ShowBalloon(Balloon::IGiveUp);
    person.QueueAction({Act::Wait, 10, 0});
    person.QueueAction({Act::Leave});
    return Progress::Done;
}

Progress Pay(Agent& person, Action& action, Shop& shop) {
    // Ticks of what happens at the till, by kind of bill.
    struct Timing {
        int32_t counts;  // the clerk counts the plates,
        int32_t countTicks;
        int32_t thanks;
        int32_t tips;
        int32_t leaves;
        int32_t clerkTicks;
    };
    // In each row the clerk works ten ticks longer than the guest stays, such as 84 against 74.
    // The rising ticks never meet the -1, so in the first row no plates are counted.
    constexpr std::array<Timing, 3> Timings{
        {{-1, 15, 30, 61, 74, 84}, {8, 10, 23, 46, 59, 69}, {8, 15, 5, 22, 35, 45}}};
    int32_t& ticks = action[1];
    const Timing& timing = Timings.at(static_cast<size_t>(action[2]));
    if (!person.IsGuest()) {
        return ++ticks < timing.clerkTicks ? Progress::Lasts : Progress::Done;
    }
    Agent* clerk = ClerkOf(person);
    if (ticks == 0) {
        // His dishes are paid already, so he need not wait for somebody who will not come.
        if (!clerk || clerk->activity == Agent::AtHome || clerk->seatPart) {
            heron::Leave(person, shop);
            return Progress::Done;
        }
        if (!IsIdle(*clerk)) {
            // ticks stays 0, so the clerk is looked at anew in the next tick; if he has gone home
            // by then, the guest leaves.
            return Progress::Lasts;
        }
        clerk->QueueAction({Act::Pay, 0, action[2]});
    }
    ticks++;
    if (ticks == timing.counts && clerk && !person.orders.empty()) {
        clerk->orders = person.orders;
        clerk->ShowBalloon(Balloon::PlatesEaten, timing.countTicks);
    }
    if (ticks == timing.thanks && !person.orders.empty()) {
        ThankGuest(person, shop);
    }
    if (ticks == timing.tips && person.tip > 0) {
        heron::Pay(person, shop, person.tip, Account::Dishes);
        PostOnce(shop, person, FirstTipEvent, person.Record(shop.records).name);
    }
    if (ticks < timing.leaves) {
        return Progress::Lasts;
    }
    heron::Leave(person, shop);
    return Progress::Done;
}

}  // namespace heron::steps
