/*
 * Decides what a guest at the lane does next. ActAtCounter settles the pressing matters first:
 * closing time, the way back from an errand, a plate he already holds, a break when he is full.
 * Only then does it count an idle step, adapt his pace and weigh impatience against patience;
 * after that he may order a dish, fetch money, get up or choose a plate. What he chooses goes into
 * his queue of actions, while idleSteps, which times these choices, goes on only as long as
 * nothing is queued.
 */
#include <algorithm>

#include "framework/core/maths/weighted_pick.h"
#include "game/characters/action.h"
#include "game/characters/guest.h"
#include "game/characters/people.h"
#include "game/characters/reactions.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

constexpr int32_t PlateFills = 100;
constexpr int32_t LongestWait = 350;  // ticks without anything

// Free plates that he can still get, those on his own piece first.
std::vector<Plate*> PlatesInReach(const Agent& guest, Shop& shop) {
    std::vector<Plate*> plates;
    for (const Facility* piece : PiecesInReach(guest, shop)) {
        for (const Link<Plate>& plate : piece->counter->plates) {
            // Only on his own piece can a plate have gone by; on the pieces before it every
            // position still lies ahead of him.
            const bool isPast = guest.nextTarget == piece && plate->position >= MiddleOfSeat;
            if (!plate->promisedTo && !isPast) {
                plates.push_back(plate.Get());
            }
        }
    }
    return plates;
}

bool CanAfford(const Agent& guest, Shop& shop, const Dish& dish) {
    return shop.dishes.GetPrice(dish) <= guest.wallet;
}

bool CanAffordAny(const Agent& guest, Shop& shop) {
    return std::ranges::any_of(PlatesInReach(guest, shop), [&](const Plate* plate) {
        return CanAfford(guest, shop, *plate->dish);
    });
}

// A higher number means slower: WaitForLiking takes 50, 100 and 150 percent of the wait for 0, 1
// and 2.
int32_t PaceOf(const Agent& guest, const Shop& shop) {
    const int32_t satisfaction = guest.Satisfaction(shop.records);
    return satisfaction < 30 ? 0 : satisfaction < 70 ? 1 : 2;
}

// Ticks until he runs out of it. A good seat helps.
int32_t Patience(const Agent& guest, Shop& shop) {
    // Loyalty above 50 counts half, and tiers 0 to 3 give a comfort of 0, 10, 15 and 20. Loyalty
    // 80 on a seat of tier 2 without a bonus gives (65 + 15) * 20 + 300 = 1900.
    const int32_t loyalty = guest.Record(shop.records).loyalty;
    const Facility* seat = guest.nextTarget.Get();
    const int32_t tier = seat ? seat->tier : 0;
    const int32_t comfort = tier < 2 ? tier * 10 : tier * 5 + 5;
    return ((loyalty >= 50 ? (loyalty - 50) / 2 + 50 : loyalty) + comfort + guest.patienceBonus) *
               20 +
           300;
}

void Eat(Agent& guest, Shop& shop, const Plate& plate) {
    const ContainerId container = plate.dish->container;
    const bool slowly = shop.records.containers[container].HasFlag(ContainerRecord::EatenSlowly);
    guest.QueueWait(10);
    if (slowly) {
        guest.QueueAction(act::EatSlowly{});
    } else if (container == ContainerRecord::Bowl) {
        guest.QueueAction(act::EatBowl{});
    } else {
        guest.QueueAction(act::EatQuickly{});
    }
    guest.fullness += PlateFills;
}

// A short break when he is full: he uses something and comes back. He keeps his seat.
bool TakeBreak(Agent& guest, Shop& shop) {
    // Set to 0 even when no piece is found, so he then goes on at the lane as if he had had his
    // break.
    guest.fullness = 0;
    Facility* piece = ChooseNextFacility(guest, shop);
    if (piece) {
        guest.SetFlag(Agent::OnErrand);
        GoToCell(guest, shop, Agent::ToUse, *piece);
    }
    return piece;
}

// Begins to settle, or settles anew when he has become slower.
bool AdaptPace(Agent& guest, const Shop& shop) {
    const int32_t pace = PaceOf(guest, shop);
    // As long as servedCount is 0 nothing further is tried: Settle is queued and ActAtCounter
    // stops there.
    if (guest.servedCount == 0) {
        guest.pace = 0;
        guest.QueueAction(act::Settle{});
        return true;
    }
    if (pace == guest.pace) {
        return false;
    }
    guest.QueueAction(act::SetPace{pace});
    if (pace > guest.pace) {
        guest.QueueAction(act::Settle{});
    }
    return true;
}

bool ThinksOfOrdering(const Agent& guest, Shop& shop) {
    // He thinks of it at idle steps 1, 80, 140, 200 and so on, with one draw each time.
    const int32_t idle = guest.idleSteps;
    if (shop.calendar.IsFirstMonth() || shop.calendar.GetSeasonHour() >= 66 ||
        (idle != 1 && (idle < 80 || (idle - 80) % 60 != 0))) {
        return false;
    }
    // Orders under way hold new ones down. Twelve customers and two orders give busy 4 and a
    // chance of 6 in 100; from idle step 200 it is 11, as the extras add up.
    const int32_t busy =
        shop.people.CountActiveCustomers() - 4 * static_cast<int32_t>(shop.people.orders.size());
    const int32_t chance = std::clamp(busy * 2 - 2, 1, 20) + (idle >= 100 ? 2 : 0) +
                           (idle >= 200 ? 3 : 0) + (idle >= 300 ? 5 : 0);
    return shop.random.NextInt(100) < chance;
}

// One of the three dishes that he would like best, or none.
DishPtr ChooseOrder(const Agent& guest, Shop& shop, bool isImpatient) {
    struct Wish {
        DishPtr dish;
        int32_t weight;
    };
    std::vector<Wish> wishes;
    for (const DishPtr& dish : shop.dishes.All()) {
        const int32_t liking = LikingOf(guest, shop, *dish);
        if (liking > 0 && CanAfford(guest, shop, *dish)) {
            const int32_t hurry = isImpatient && dish->container == ContainerRecord::Bowl ? 2 : 1;
            wishes.push_back(
                {dish, dish->StandingWeight() * hurry * GameTables::LikingPercent.at(liking)});
        }
    }
    if (wishes.empty()) {
        return nullptr;
    }
    // The weights only rank the dishes: the draw among the first three is even. Stable sorting
    // leaves dishes of equal weight in the order of the list.
    std::ranges::stable_sort(wishes, std::greater<>(), &Wish::weight);
    const auto choices = static_cast<int32_t>(std::min<size_t>(wishes.size(), 3));
    return wishes[static_cast<size_t>(shop.random.NextInt(choices))].dish;
}

bool OrderDish(Agent& guest, Shop& shop, int32_t impatience) {
    if (!ThinksOfOrdering(guest, shop)) {
        return false;
    }
    const DishPtr dish = ChooseOrder(guest, shop, impatience >= 80);
    if (!dish) {
        return false;
    }
    guest.ShowBalloon(Balloon::OnePlease);
    guest.QueueWait(30);
    guest.QueueAction(act::AwaitOrder{});
    guest.orderedDish = dish;
    return true;
}

// Where he can draw money. One visit has to do.
std::vector<Facility*> FindCashMachines(const Agent& guest, Shop& shop) {
    std::vector<Facility*> machines = shop.map.FacilitiesWithFlag(FurnitureType::ForGuests);
    std::erase_if(machines,
                  [](const Facility* piece) { return !piece->Record().IsFor(Pastime::DrawMoney); });
    // Tested before unfinished machines are dropped. Having used one type of machine rules out all
    // of them, so the list comes back empty.
    const bool wasThere = std::ranges::any_of(
        machines, [&](const Facility* machine) { return guest.seenFlags.at(machine->type); });
    std::erase_if(machines,
                  [&](const Facility* machine) { return wasThere || !machine->IsFinished(); });
    return machines;
}

// He has too little money even for the cheapest dish. His seat stays empty meanwhile, so he only
// goes while at least half of the seats are free.
bool FetchMoney(Agent& guest, Shop& shop, int32_t impatience) {
    const bool thinksOfIt = guest.idleSteps < 2 || guest.idleSteps % 10 == 0;
    // With 20 seats, 10 active customers still let him go and 11 do not.
    if (guest.wallet >= shop.dishes.LowestPrice() || !thinksOfIt || impatience >= 80 ||
        shop.people.CountActiveCustomers() * 2 > shop.people.CountSeats()) {
        return false;
    }
    Facility* machine = shop.people.FindBest(
        guest, FindCashMachines(guest, shop), [&](const Facility& piece, int32_t steps) {
            // The way counts for at most 30 and each person counted as waiting for 1000, so a
            // single one outweighs the longest way.
            return std::min(30, steps) + 1000 * shop.people.CountWaiting(piece, -1, &guest);
        });
    if (machine) {
        guest.SetFlag(Agent::OnErrand);
        guest.ClearActions();
        GoToCell(guest, shop, Agent::ToUse, *machine);
    }
    return machine;
}

// In the last hours before closing time those who eat slowly think of going home.
bool ThinksOfHome(const Agent& guest, Shop& shop, int32_t impatience) {
    // The hour comes forward with impatience: it is 71 at 0 percent, 69 at 50, and nears 67
    // towards 100.
    constexpr int32_t Minute = 60;
    return guest.pace == 2 &&
           shop.calendar.GetSeasonTime() >= (71 * 60 - 240 * impatience / 100) * Minute;
}

// Why he takes none of the plates before him. Where none is, or he has only waited too long for
// one, he is just hungry.
Balloon Complaint(const Agent& guest, Shop& shop) {
    const std::vector<Plate*> plates = PlatesInReach(guest, shop);
    const auto likes = [&](const Plate* plate) { return LikingOf(guest, shop, *plate->dish) > 0; };
    const auto wants = [&](const Plate* plate) {
        return likes(plate) && CanAfford(guest, shop, *plate->dish);
    };
    if (plates.empty() || std::ranges::any_of(plates, wants)) {
        return Balloon::Hungry;
    }
    return std::ranges::any_of(plates, likes) ? Balloon::TooDear : Balloon::NothingILike;
}

// What he says when he gets up. The player learns from it why somebody leaves hungry.
Balloon Goodbye(const Agent& guest, Shop& shop, bool leavesPlates) {
    constexpr size_t FullFrom = 3;  // plates
    // Drawn before the bills are looked at, so a draw is made whether or not he has eaten.
    const int choice = shop.random.NextInt(!leavesPlates && guest.pace == 2 ? 3 : 2);
    if (guest.bills.empty()) {
        return Complaint(guest, shop);
    }
    if (choice == 2) {
        return Balloon::TimeToGo;
    }
    return choice == 1 && guest.bills.size() >= FullFrom ? Balloon::SoFull : Balloon::ThatsAll;
}

void GetUp(Agent& guest, Shop& shop, bool leavesPlates) {
    guest.QueueWait(20);
    const Balloon balloon = Goodbye(guest, shop, leavesPlates);
    // The feature is asked for last, so guests are counted even while it is missing; the event can
    // then come with the next hungry guest after the feature is there.
    if ((leavesPlates || guest.bills.empty()) && !shop.events.EventSeen(GameEvent::LeftHungry) &&
        ++shop.words[StateWord::LeftHungry] >= 8 && shop.events.HasFeature(CampaignsFeature)) {
        shop.events.PostEvent(GameEvent::LeftHungry);
    }
    guest.QueueAction(act::Say{balloon});
    guest.QueueWait(25);
    guest.QueueAction(act::DropTarget{});
    guest.QueueAction(act::SetActivity{Agent::OnTheWay});
    guest.QueueWait(10);
    guest.QueueAction(act::AddFlags{Agent::IsLeaving | Agent::HasFinished});
    guest.QueueAction(act::DropNextTarget{});
    // Must come last, because GoToBestExit clears whatever is still queued.
    guest.QueueAction(act::GoToExit{});
}

// Ticks that he looks at the lane before he takes a plate, by how he likes it.
int32_t WaitForLiking(const Agent& guest, int32_t liking) {
    // Liking 3 at pace 2 waits 60 * 150 / 100 = 90 idle steps. The entry for liking 0 is not
    // reached from ChoosePlate, which asks only for likings above 0.
    constexpr std::array<int32_t, 7> Waits = {0, 200, 100, 60, 40, 20, 10};
    constexpr std::array<int32_t, 3> PacePercent = {50, 100, 150};
    return Waits.at(liking) * PacePercent.at(guest.pace) / 100;
}

void ChoosePlate(Agent& guest, Shop& shop) {
    const std::vector<Plate*> plates = PlatesInReach(guest, shop);
    std::vector<int32_t> weights;
    for (const Plate* plate : plates) {
        const int32_t liking = LikingOf(guest, shop, *plate->dish);
        const bool wants = liking > 0 && guest.idleSteps >= WaitForLiking(guest, liking) &&
                           CanAfford(guest, shop, *plate->dish);
        // Plates earlier in the list weigh a little more: of four, the first gets 4 added and the
        // last 1. Unwanted plates get an entry of 0, so that choice is an index into plates as
        // well.
        const auto before = static_cast<int32_t>(plates.size() - weights.size());
        weights.push_back(wants ? GameTables::LikingPercent.at(liking) + before : 0);
    }
    const int choice = WeightedPick(shop.random, weights);
    if (choice < 0) {
        return;
    }
    // Of equal dishes he takes the first that comes.
    const DishPtr& dish = plates[static_cast<size_t>(choice)]->dish;
    Plate* plate = *std::ranges::find(plates, dish, &Plate::dish);
    // Both links are set at once, so that PlatesInReach no longer offers the plate to others
    // before he has taken it.
    plate->promisedTo = &guest;
    guest.heldPlate = plate;
    guest.QueueAction(act::TakePlate{});
}

// Whether he stays: it depends on his patience, his money and the hour.
void GoOrChoosePlate(Agent& guest, Shop& shop, int32_t impatience) {
    const bool isPoor = guest.wallet < shop.dishes.AveragePrice();
    if (isPoor && FetchMoney(guest, shop, impatience)) {
        return;
    }
    // Stays false for a guest who is not poor, so only a poor one can get up with leavesPlates
    // set.
    const bool canAffordAny = isPoor && CanAffordAny(guest, shop);
    if (impatience >= 100 || guest.idleSteps > LongestWait ||
        (isPoor && !canAffordAny && guest.idleSteps > 60)) {
        GetUp(guest, shop, canAffordAny);
    } else if (!isPoor && ThinksOfHome(guest, shop, impatience)) {
        guest.QueueWait(10 + shop.random.NextInt(40));
        GetUp(guest, shop, false);
    } else {
        ChoosePlate(guest, shop);
    }
}

}  // namespace

std::vector<const Facility*> PiecesInReach(const Agent& guest, Shop& shop) {
    constexpr size_t Count = 3;
    std::vector<const Facility*> pieces;
    const Facility* piece = guest.nextTarget.Get();
    // His own piece comes first, and ChoosePlate relies on this order for its weights.
    while (piece && pieces.size() < Count && shop.map.lanes.Length(*piece) > 0) {
        pieces.push_back(piece);
        piece = shop.map.lanes.Previous(*piece);
    }
    return pieces;
}

bool ActAtCounter(Agent& guest, Shop& shop) {
    if (shop.calendar.IsClosingTime() || guest.HasFlag(Agent::HasFinished)) {
        GoToBestExit(guest, shop);
        return true;
    }
    // Asked before the activity, since on an errand he is away from the lane though he has kept
    // his seat.
    if (guest.HasFlag(Agent::OnErrand)) {
        Facility* seat = guest.nextTarget.Get();
        if (seat) {
            GoToCell(guest, shop, Agent::ToUse, *seat);
        }
        return seat;
    }
    if (guest.activity != Agent::AtLane) {
        return false;
    }
    if (const Plate* plate = guest.heldPlate.Get()) {
        if (plate->state == Plate::Served && plate->Has(Plate::HasFood)) {
            Eat(guest, shop, *plate);
        }
        // While the plate is not yet served he just waits. This comes before idleSteps++, so the
        // wait does not count as idle.
        return true;
    }
    if (guest.RemainingValue() <= 0 && TakeBreak(guest, shop)) {
        return true;
    }
    guest.idleSteps++;
    if (AdaptPace(guest, shop)) {
        return true;
    }
    // In percent of his patience: 950 of 1900 gives 50. From 80 on he no longer fetches money and
    // prefers bowls when ordering, and at 100 he gets up unless he has just ordered.
    const int32_t impatience = guest.impatience * 100 / std::max(1, Patience(guest, shop));
    if (!OrderDish(guest, shop, impatience)) {
        GoOrChoosePlate(guest, shop, impatience);
    }
    return true;
}

}  // namespace heron
