/*
 * Runs the working day of the employees: coming, cooking, resting, standing by and going home.
 * DecideStaff acts only when an employee has no actions queued. It compares where he belongs with
 * where he is, and then hands over to Work, Rest or StandBy. These queue actions, often ending
 * with a SetActivity that picks the branch of a later call. StaffInterval gives the lane fill that
 * makes a cook pause, and ValueOfStation rates a station by the state of its cook.
 */
#include "game/characters/staff.h"

#include <algorithm>

#include "framework/core/maths/weighted_pick.h"
#include "game/characters/action.h"
#include "game/characters/people.h"
#include "game/characters/walking.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

void QueueGoodbye(Agent& employee, Balloon balloon) {
    employee.QueueWait(2);
    employee.QueueAction(act::Say{balloon, 10});
    employee.QueueWait(15);
}

// AtHome comes last because DecideStaff may bring back anyone at home, which must not happen
// before he has sunk.
void QueueGoingHome(Agent& employee) {
    employee.QueueAction(act::Sink{});
    employee.QueueAction(act::SetActivity{Agent::AtHome});
}

bool IsOpen(Shop& shop) {
    // Goes by the order of the phases: whatever is numbered up to Open counts, not Open alone.
    return shop.words[StateWord::Phase] <= Open;
}

// Steps to the place at his station from which he cooks, or the one from which he serves.
void QueueTakePlace(Agent& employee, const Facility& station, int number) {
    const int place = station.FindPlace(Place::ForStaff, number);
    // Without such a place nothing is queued, and he works from where he stands.
    if (place < 0) {
        return;
    }
    const IntPoint point = station.PlacePoint(place);
    if (point != employee.Position()) {
        employee.QueueAction(act::WalkRoundCorner{point, station.Record().workbench->stepSpeed});
    }
    employee.QueueAction(act::TakePlace{place});
}

// How quickly he makes the next dish.
void SetServeTimer(Agent& cook, Shop& shop, const Facility& station) {
    constexpr int32_t SlowUnit = 15;
    constexpr int32_t FastUnit = 5;
    constexpr int32_t Highest = 200;
    const int32_t speed = cook.Record(shop.records).skills[CharacterRecord::Speed] * 3 +
                          station.Record().workbench->speedBonus;
    // Rounded down to steps of 50. A skill of 40 with a bonus of 10 gives 130, so level 100 and a
    // unit of (3000 - 1000) / 200 = 10. The clamp keeps the unit between 15 and 5.
    const int32_t level = std::clamp(speed / 50 * 50, 0, Highest);
    cook.timeUnit = (SlowUnit * Highest - (SlowUnit - FastUnit) * level) / Highest;
}

// What he thinks will sell: popular dishes, new ones, and those of which few are on the lane.
DishPtr ChooseDish(Shop& shop, const Facility* lane) {
    const std::vector<DishPtr> dishes = shop.dishes.All();
    std::vector<int32_t> weights;
    for (const DishPtr& dish : dishes) {
        // The factor 12 leaves room for the divisions below: a weight of 1 would drop to 0 with a
        // single plate on the loop. A StandingWeight of 2 in season, with two plates on the loop,
        // gives 24, 36 and then 12.
        int32_t weight = dish->StandingWeight() * 12;
        weight *= shop.dishes.IsHouseDish(dish) ? 3 : 1;
        weight *= dish->newTicks > 0 ? 2 : 1;
        weight = shop.dishes.InSeason(*dish) ? weight * 3 / 2 : weight;
        weight /= 1 + (lane ? shop.map.lanes.CountOnLoop(*lane, dish) : 0);
        // At least 1, so that a dish which fills the lane can still be chosen. The weights keep
        // the order of dishes, as the choice is an index into both.
        weights.push_back(std::max(1, weight));
    }
    const int choice = WeightedPick(shop.random, weights);
    return choice < 0 ? nullptr : dishes[static_cast<size_t>(choice)];
}

void StartCooking(Agent& cook, Shop& shop, const Facility& station, const DishPtr& dish,
                  bool isOrder) {
    cook.order = dish;
    // An order is for one guest, so it makes a single portion; otherwise the container of the dish
    // decides.
    cook.portionsLeft = isOrder ? 1 : shop.records.containers[dish->container].portions;
    SetServeTimer(cook, shop, station);
    cook.QueueAction(act::Cook{.isOrder = isOrder});
}

// Dishes from yesterday come first.
void FetchStoredDishes(Shop& shop, Facility& station) {
    std::vector<DishPtr>& stored = shop.dishes.stored;
    while (!stored.empty() && station.CountPlates() < static_cast<int>(station.slots.size())) {
        const auto choice =
            stored.begin() + shop.random.NextInt(static_cast<int32_t>(stored.size()));
        shop.map.lanes.PutIntoStation(
            shop.map.lanes.MakePlate(*choice, Plate::FromStore, Plate::HasFood | Plate::IsPlate),
            station);
        // Erased only after the plate is made, since choice points into the list. Each round takes
        // one dish out, so the loop ends even if the station does not fill up.
        stored.erase(choice);
    }
}

void WorkAtStation(Agent& cook, Shop& shop, Facility& station) {
    const Facility* lane = shop.map.lanes.CounterOf(station);
    const int plates = station.CountPlates();
    const People::Order* order = shop.people.OpenOrderFor(cook);
    // An order goes before everything else, even before tiredness, but needs a free slot. At a
    // full station he serves first, which is the next branch.
    if (order && order->guest->orderedDish && plates < static_cast<int>(station.slots.size())) {
        QueueTakePlace(cook, station, 0);
        StartCooking(cook, shop, station, order->guest->orderedDish, true);
        return;
    }
    if (plates > 0) {
        QueueTakePlace(cook, station, 1);
        cook.QueueAction(act::Serve{});
        return;
    }
    QueueTakePlace(cook, station, 0);
    // Without a lane the fill is 0 and the limit 60, so such a cook does not stand by.
    if ((lane ? shop.map.lanes.ChainFill(*lane) : 0) > StaffInterval(shop, lane)) {
        cook.QueueAction(act::SetActivity{Agent::StandingBy});
    } else if (cook.stamina <= 0) {
        if (shop.random.NextInt(3) == 0) {
            cook.QueueAction(act::Say{.balloon = Balloon::Phew, .delay = 30});
        }
        cook.QueueAction(act::SetActivity{Agent::Resting});
    } else if (!shop.dishes.stored.empty()) {
        // Nothing is cooked here. The plates go straight into the slots, and a later call finds
        // them and serves.
        FetchStoredDishes(shop, station);
    } else if (const DishPtr dish = ChooseDish(shop, lane)) {
        StartCooking(cook, shop, station, dish, false);
    }
}

void Work(Agent& employee, Shop& shop) {
    if (!IsOpen(shop)) {
        return;
    }
    // seat is set here, as DecideStaff comes to Work only after IsAtStation has checked it.
    if (employee.seat->IsStation()) {
        WorkAtStation(employee, shop, *employee.seat);
    } else if (employee.stamina <= 0) {
        employee.QueueAction(act::SetActivity{Agent::Resting});
    }
}

// Back to work when he is nearly fresh again, at a moment that fits his picture.
void Rest(Agent& employee, Shop& shop) {
    const int32_t turn = employee.pose - 20;
    // Lets him go only in poses 40 to 43, 68 to 71 and so on, every 28. The remainder is taken
    // before the mask, which drops the lowest two bits.
    if (turn < 0 || (turn % 28 & ~3) != 20 || employee.Satisfaction(shop.records) < 95) {
        return;
    }
    employee.QueueAction(act::EndRest{});
    // One case in four each for LetsGo and Refreshed; in the other two he says nothing.
    const int32_t mood = shop.random.NextInt(4);
    if (mood < 2) {
        employee.QueueAction(act::Say{mood == 1 ? Balloon::LetsGo : Balloon::Refreshed});
    }
    employee.QueueAction(act::SetActivity{Agent::AtStation});
}

// Until there is room on the lane, or an order.
void StandBy(Agent& cook, Shop& shop) {
    if (--cook.restDelay >= 0) {
        return;
    }
    // Spreads the checks: the next one comes after 1 to 20 calls.
    cook.restDelay = shop.random.NextInt(20);
    const Facility* lane = cook.seat ? shop.map.lanes.CounterOf(*cook.seat) : nullptr;
    const int fill = lane ? shop.map.lanes.ChainFill(*lane) : 0;
    // Returns at a lower fill than the one that sent him away, so that he does not switch back and
    // forth: with a limit of 60 he stops above 60 and starts again below 39. While the limit is 0,
    // only an order brings him back.
    if (shop.people.OpenOrderFor(cook) || fill < StaffInterval(shop, lane) * 65 / 100) {
        cook.QueueAction(act::SetActivity{Agent::AtStation});
    }
}

// Somebody without a station: he goes home, and then for good.
bool LoseWork(Agent& employee, Shop& shop) {
    employee.target = nullptr;
    // False is returned only here, once he is at home and has nothing left to do.
    if (employee.activity == Agent::AtHome) {
        return false;
    }
    // Part-timers, and those who are still employed, go without a farewell.
    if (employee.typeIndex != CharacterRecord::PartTimer &&
        !shop.people.isEmployed(employee.typeIndex)) {
        QueueGoodbye(employee, Balloon::Farewell);
    }
    employee.SetActivity(Agent::OnTheWay, shop);
    employee.QueueAction(act::Sink{});
    employee.QueueAction(act::LeaveMap{});
    return true;
}

bool IsAtStation(const Agent& employee) {
    return employee.seat && employee.seat->Covers(employee.Cell());
}

}  // namespace

int32_t StaffInterval(Shop& shop, const Facility* lane) {
    const int32_t hour = shop.calendar.GetSeasonHour();
    // The result is a limit for ChainFill, not a time. The check for a null lane has to stay in
    // front, because the count below dereferences it.
    if (!lane || shop.words[StateWord::Phase] == BeforeOpening || (hour >= 11 && hour <= 68)) {
        return 60;
    }
    const int guests = shop.people.CountSeatedAtChain(*lane);
    // Outside these hours cooks fill the lane only for guests who are there: none gives 0, up to
    // four 15, more 30. Somebody waiting for a seat is enough for 15.
    if (guests == 0 && !shop.people.IsAnybodyWaitingForSeat()) {
        return 0;
    }
    return guests < 5 ? 15 : 30;
}

int32_t ValueOfStation(const Facility& station, const RecordTables& records) {
    const Agent* cook = station.worker.Get();
    if (cook == nullptr || cook->activity == Agent::Inventing) {
        return 0;
    }
    const CharacterRecord& record = records.characters[cook->typeIndex];
    // A cook who works or rests counts with his own skill: a speed of 40 and a bonus of 10 make
    // 30. In other states the station's quality stands in for him, unless he is lent out and at
    // home, which gives 0.
    if (cook->activity == Agent::AtStation || cook->activity == Agent::Resting) {
        return record.skills[CharacterRecord::Speed] / 2 + station.Record().workbench->qualityBonus;
    }
    const bool isLent = cook->activity == Agent::AtHome && record.state == CharacterRecord::Lent;
    return isLent ? 0 : station.Stat(FurnitureType::Quality);
}

void TakeWorkplace(Agent& employee, Shop& shop, Facility& piece) {
    employee.ClearFlag(Agent::IsLeaving);
    ReleaseActivity(employee, shop);
    employee.SetActivity(Agent::OnTheWay, shop);
    employee.target = &piece;
    employee.stayMode = 1;
    // Has to come before the search below, which starts from the position that the seat gives him.
    employee.SetSeat(piece.FindPlace(Place::ForStaff));
    const bool invents = piece.type == FurnitureType::TestKitchen;
    if (invents) {
        // Several stand in a row. He takes the first place in it that is free.
        const auto isTaken = [&](const IntPoint& point) {
            return std::ranges::any_of(shop.people.Staff(), [&](const auto& other) {
                return other.get() != &employee && other->activity != Agent::AtHome &&
                       other->Position() == point;
            });
        };
        IntPoint point = employee.Position();
        // Each taken point moves him one place on: if (100, 50) is taken he tries (86, 43). Points
        // are compared exactly, so those in the row must stand on these steps. Colleagues at home
        // do not block a place.
        while (isTaken(point)) {
            point = {point.x - 14, point.y - 7};
        }
        employee.SetPosition(employee.facing, point);
    }
    employee.QueueAction(act::Rise{});
    employee.QueueAction(act::SetActivity{invents ? Agent::Inventing : Agent::AtStation});
}

void FinishShift(Agent& employee, Shop& shop, bool clear) {
    // Without clear, the queued actions stay and he leaves after finishing them.
    if (clear) {
        for (const Action& action : employee.actions) {
            // Has to happen before ClearActions, which would drop the sparkles still queued.
            if (const auto* sparkle = std::get_if<act::Sparkle>(&action)) {
                // What he has found is not lost.
                shop.people.sparks.push_back({sparkle->value, sparkle->amount});
            }
        }
        employee.ClearActions();
        ReleaseActivity(employee, shop);
    }
    employee.SetFlag(Agent::IsLeaving);
    employee.SetActivity(Agent::OnTheWay, shop);
    // Turns him round if he faces up or left; the other two directions stay.
    if (employee.facing == Direction::Up || employee.facing == Direction::Left) {
        employee.facing = employee.facing == Direction::Up ? Direction::Down : Direction::Right;
    }
    if (employee.target && employee.target->IsStation()) {
        employee.QueueAction(act::ClearPlates{});
    }
    employee.QueueWait(10);
    if (!IsOpen(shop)) {
        constexpr std::array<Balloon, 2> Goodbyes = {Balloon::GoodNight, Balloon::WellDone};
        // Three outcomes for two balloons: the third says nothing. Somebody called away while the
        // shop is open skips this.
        const auto choice = static_cast<size_t>(shop.random.NextInt(3));
        if (choice < Goodbyes.size()) {
            employee.QueueAction(act::Say{Goodbyes[choice]});
        }
    }
    employee.QueueWait(13);
    QueueGoingHome(employee);
}

bool DecideStaff(Agent& employee, Shop& shop) {
    if (!employee.actions.empty()) {
        return true;
    }
    // The test kitchen counts only while inventing is on and he has a place there; otherwise he
    // belongs to his own station.
    Facility* place = shop.people.isInventing && employee.seatPart ? employee.seatPart.Get()
                                                                   : employee.seat.Get();
    if (!place) {
        return LoseWork(employee, shop);
    }
    constexpr int32_t Here = 1;
    const bool isHere = employee.Record(shop.records).state == Here;
    if (employee.activity == Agent::AtHome) {
        // Those who are lent out, or whose place is not finished, stay at home and are asked again
        // on a later call.
        if (isHere && IsOpen(shop) && place->IsFinished()) {
            TakeWorkplace(employee, shop, *place);
        }
        return true;
    }
    const bool invents = employee.activity == Agent::Inventing;
    // The right side says whether he should be inventing, the left whether he is. If they differ
    // he goes home first, and from there a later call brings him to the new place.
    if (invents != (employee.seatPart == place)) {
        FinishShift(employee, shop, true);  // he is needed elsewhere
        return true;
    }
    // Either he is lent out, or his station no longer covers the cell he stands on. In the second
    // case he sinks without a word and, once at home, can rise again at the station.
    if (!invents && (!isHere || !IsAtStation(employee))) {
        employee.target = nullptr;
        employee.SetActivity(Agent::OnTheWay, shop);
        if (!isHere) {
            QueueGoodbye(employee, Balloon::OffToHelp);
        }
        QueueGoingHome(employee);
        return true;
    }
    switch (employee.activity) {
        // No actions are left, so he has arrived and only the activity is still to change.
        case Agent::OnTheWay:
            employee.QueueAction(act::SetActivity{Agent::AtStation});
            break;
        case Agent::AtStation:
            Work(employee, shop);
            break;
        case Agent::Resting:
            Rest(employee, shop);
            break;
        case Agent::StandingBy:
            StandBy(employee, shop);
            break;
        default:
            break;
    }
    return true;
}

}  // namespace heron
