/*
 * Decides what a guest does when nothing is queued for him, and takes him from arriving at a piece
 * to paying. StartStay works in two passes told apart by stayMode: the first claims a place or
 * queues the talk at the reception, the second queues what happens during the stay. At a lane the
 * first pass changes his activity, so later decisions go to ActAtCounter instead. GoToBestExit
 * sets GoesToPay, by which TryEnter knows at the reception that he comes to pay and not to ask for
 * a seat.
 */
#include "game/characters/guest.h"

#include <limits>

#include "game/characters/action.h"
#include "game/characters/payments.h"
#include "game/characters/people.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"

namespace heron {

namespace {

// Some guests sing well.
bool SingsWell(const Agent& guest, Shop& shop) {
    constexpr int32_t ChoirSinger = 37;
    constexpr int32_t OperaSinger = 42;
    const int32_t chance = guest.typeIndex == ChoirSinger   ? 50
                           : guest.typeIndex == OperaSinger ? 80
                                                            : 20;
    return shop.random.NextInt(100) < chance;
}

bool SitDownAtLane(Agent& guest, Shop& shop, Facility& lane) {
    // Asked on arrival, because the seat may have been taken while he walked.
    if (!lane.IsServing() || !shop.people.IsSeatFree(lane, guest)) {
        return false;
    }
    guest.nextTarget = &lane;
    guest.SetPosition(lane.SeatFacing(), lane.SeatPoint());
    guest.SetActivity(Agent::AtLane, shop);
    return true;
}

// Who has eaten much takes longer to pay.
act::Pay::Plates CountPlates(const Agent& guest) {
    const size_t plates = guest.emptyPlates.size();
    return plates <= 3 ? act::Pay::Few : plates <= 6 ? act::Pay::Some : act::Pay::Many;
}

// He takes his place at the piece before which he stands; false when he cannot.
bool TryEnter(Agent& guest, Shop& shop) {
    Facility* piece = guest.target.Get();
    if (!piece || !piece->IsFinished()) {
        return false;
    }
    if (piece->IsLane()) {
        return SitDownAtLane(guest, shop, *piece);
    }
    if (piece->type == FurnitureType::Reception) {
        if (guest.HasFlag(Agent::GoesToPay)) {
            guest.QueueAction(act::Pay{.plates = CountPlates(guest)});
        } else {
            guest.QueueAction(act::AskForSeat{});
        }
        return true;
    }
    guest.SetSeat(guest.reservation.seatIndex);
    // Marks the first pass as done; the next decision with an empty queue starts the stay itself.
    guest.stayMode = 1;
    if (piece->type == FurnitureType::Bench) {
        shop.people.WaitForSeat(guest);
    }
    return true;
}

// A seat is offered to whoever waits on a bench; in the evening he gives up.
void WaitOnBench(Agent& guest, Shop& shop) {
    const int32_t hour = shop.calendar.GetSeasonHour();
    // At other hours nothing is queued, so he sits on and is asked again at the next decision.
    if (hour >= 68 || hour < 11) {
        guest.QueueAction(act::Say{Balloon::TooLate});
        guest.QueueWait(10 + shop.random.NextInt(20));
        guest.QueueAction(act::Leave{});
    }
}

}  // namespace

void StartStay(Agent& guest, Shop& shop) {
    const Facility* piece = guest.target.Get();
    if (guest.stayMode == 0) {
        if (!TryEnter(guest, shop)) {
            Leave(guest, shop);
        }
        return;
    }
    // DecideGuest does not come this far without a target: it lets him leave before.
    if (piece->type == FurnitureType::Bench) {
        WaitOnBench(guest, shop);
        return;
    }
    guest.seenFlags.at(piece->type) = true;
    guest.hasReacted = false;
    if (const Amusement* fun = piece->Record().amusement) {
        guest.QueueAction(
            act::Stay{.end = fun->times.stays,
                      .pays = fun->times.pays,
                      .reacts = fun->times.reacts,
                      .singsWell = fun->pastime == Pastime::Sing && SingsWell(guest, shop)});
    }
    // Runs after the stay. He is then no longer AtFacility, so the next decision goes to
    // ActAtCounter, which leads him back to his seat if he was on an errand.
    guest.QueueAction(act::SetActivity{Agent::OnTheWay});
}

void DecideGuest(Agent& guest, Shop& shop) {
    if (guest.activity == Agent::AtFacility) {
        if (!guest.target) {
            Leave(guest, shop);
            return;
        }
        guest.visitCount++;
    }
    // idleSteps runs on only for somebody who is at the lane with nothing queued; anything he does
    // starts it anew.
    if (!guest.actions.empty() || guest.activity != Agent::AtLane) {
        guest.idleSteps = 0;
    }
    if (!guest.actions.empty()) {
        return;
    }
    if (guest.activity == Agent::AtFacility) {
        StartStay(guest, shop);
    } else if (!ActAtCounter(guest, shop)) {
        Leave(guest, shop);
    }
}

void GoToBestExit(Agent& guest, Shop& shop) {
    guest.ClearActions();
    guest.ClearFlag(Agent::HasFinished | Agent::OnErrand);
    guest.SetFlag(Agent::GoesToPay);
    ReleaseActivity(guest, shop);
    guest.nextTarget = nullptr;
    Facility* reception = nullptr;
    // Without bills reception stays null and he leaves without paying.
    if (!guest.bills.empty()) {
        DecideTip(guest, shop);
        reception = ChooseReception(guest, shop, Agent::ToUse, std::numeric_limits<int>::max());
    }
    if (reception) {
        GoToCell(guest, shop, Agent::ToUse, *reception);
    } else {
        Leave(guest, shop);
    }
}

}  // namespace heron
