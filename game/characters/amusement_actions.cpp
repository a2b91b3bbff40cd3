/*
 * Runs a guest's stay at an amusement, one tick per call of Step. Three tick marks steer it: at
 * one he reacts, at one he pays, and past the last he is done. A guest who grows hungry when he
 * reacts stays 30 ticks longer, and the value IsHungry in reacts carries this to the end, where he
 * is sent to a reception if one can be chosen. Balloons and drawn money depend on the pastime and
 * on the ticks.
 */
#include <algorithm>
#include <limits>

#include "game/characters/action.h"
#include "game/characters/guest.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/payments.h"
#include "game/characters/people.h"
#include "game/characters/reactions.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"

namespace heron {

namespace {

// Says instead of when he reacts: he grew hungry here, and goes over to the restaurant.
constexpr int32_t IsHungry = -2;

// The better the amusement, the more people it makes hungry.
bool GrowsHungry(const Agent& guest, Shop& shop, const Facility& piece) {
    // The bar rises by ten with each guest counted as come over. With two of them enough is 30:
    // quality 35 gives a chance of 25 in 100 and quality 40 gives 50, but while GuestsCameOver is
    // 0 it is certain.
    const int32_t enough = shop.people.CountGuestsWhoCameOver() * 10 + 10;
    const int32_t quality = piece.Stat(FurnitureType::Quality);
    if (guest.phase != Agent::AtAmusement || quality < enough ||
        shop.words[StateWord::FacilityGuests] <= 5 || shop.calendar.GetSeasonHour() >= 66) {
        return false;
    }
    const int32_t chance = shop.words[StateWord::GuestsCameOver] == 0 ? 100
                           : quality < enough + 10                    ? 25
                                                                      : 50;
    return shop.random.NextInt(100) < chance;
}

// What some say shortly before they have done.
void SayLastWord(Agent& guest, Shop& shop, Pastime pastime, int32_t left, bool sangWell) {
    // What he says now must not change what others do later, so all draws come first.
    const auto say = [&](Balloon balloon, int32_t delay) {
        if (guest.speech.icon == -1) {
            guest.ShowBalloon(balloon, 20, delay);
        }
    };
    const auto sayHowItWas = [&](int32_t answer, int32_t delay) {
        // 0 gives Phew, 1 gives Lovely, anything higher is silent. So a rider has an answer in two
        // of six cases, a marble player in two of ten once the first draw has let him.
        if (answer < 2) {
            say(answer == 1 ? Balloon::Lovely : Balloon::Phew, delay);
        }
    };
    if (left != (pastime == Pastime::Sing ? 30 : 5)) {
        return;
    }
    switch (pastime) {
        case Pastime::Drum:
        case Pastime::DrinkTea:
        case Pastime::Stargaze:
        case Pastime::Swing:
            if (shop.random.NextInt(pastime == Pastime::Swing ? 5 : 8) == 0) {
                say(Balloon::Ahh, 10);
            }
            break;
        case Pastime::PlayMarbles:
            if (shop.random.NextInt(8) == 0) {
                sayHowItWas(shop.random.NextInt(10), 15);
            }
            break;
        case Pastime::Ride:
            sayHowItWas(shop.random.NextInt(6), 15);
            break;
        case Pastime::Sing:
            if (sangWell) {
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
    // Money of 6000 gives 1500, and anything up to 4000 gives 1000. The record's money is only
    // read here, not lowered.
    const int32_t amount = std::max(1000, guest.Record(shop.records).money / 4);
    guest.wallet += amount;
    ShowMoney(guest, shop, amount);
}

// False when there is no restaurant for him.
bool GoOverToRestaurant(Agent& guest, Shop& shop) {
    // Chosen before anything is changed, so that on null he can still end his stay in the ordinary
    // way.
    Facility* reception =
        ChooseReception(guest, shop, Agent::ToAskForSeat, std::numeric_limits<int>::max());
    if (!reception) {
        return false;
    }
    shop.words[StateWord::GuestsCameOver]++;
    guest.PostFirst(GameEvent::FromPlayToPlate, shop, guest.target->Record().name);
    guest.ClearActions();
    guest.phase = Agent::InRestaurant;
    guest.SetFlag(Agent::CameOver);
    GoToCell(guest, shop, Agent::ToAskForSeat, *reception, 200);
    return true;
}

}  // namespace

Progress act::Stay::Step(Agent& guest, Shop& shop) {
    const Facility* piece = guest.target.Get();
    const Amusement* fun = piece ? piece->Record().amusement : nullptr;
    if (!fun) {
        return Leave().Step(guest, shop);
    }
    ticks++;
    if (ticks == reacts) {
        if (GrowsHungry(guest, shop, *piece)) {
            guest.hasReacted = true;
            guest.ShowBalloon(ReactionIcon(*piece));
            end += 30;
            // The rising ticks do not meet a negative mark, so he does not react a second time.
            reacts = IsHungry;
        } else {
            ReactToFacility(guest, shop, *piece);
        }
    }
    if (ticks == pays) {
        PayFee(guest, shop, *piece);
        if (fun->pastime == Pastime::DrawMoney) {
            DrawMoney(guest, shop);
        }
    }
    // With an end of 100 moved to 130 he says it at tick 105.
    if (reacts == IsHungry && end == ticks + 25) {
        guest.ShowBalloon(Balloon::Hungry);
    }
    if (fun->pastime == Pastime::Sing && (ticks == 45 || ticks == 46)) {
        guest.posX -= 2;
        guest.posY -= 1;
    }
    if (end != -1) {
        SayLastWord(guest, shop, fun->pastime, end - ticks, singsWell);
    }
    // An end of -1 sets no limit: the stay then lasts until something else breaks it off.
    if (end == -1 || ticks <= end) {
        return Progress::Lasts;
    }
    if (reacts == IsHungry && GoOverToRestaurant(guest, shop)) {
        return Progress::Done;
    }
    if (piece->Record().reactionIcon == 0 && shop.random.NextInt(5) == 0) {
        guest.ShowBalloon(Balloon::Lovely, 20, 20);
    }
    return Progress::Done;
}

}  // namespace heron
