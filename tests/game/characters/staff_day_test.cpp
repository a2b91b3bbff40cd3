/*
 * Follows cooks and a clerk through their working day by ticking a whole floor until an expected
 * state appears. The fixture leaves out walk-ins, so nobody but the staff touches the plates
 * unless a test brings guests in. Several tests step in by hand between ticks, setting stamina, an
 * order, a seat or a frame, to reach a case at once that would take long to come about. Waits are
 * bounded, and a wait that fails gives -1, which is why the results are compared with 0 or more.
 */
#include <gtest/gtest.h>

#include "tests/game/characters/test_floor.h"

// The business day of the staff, on the map of a new game.

namespace heron {
namespace {

// The one tick in the constructor is needed: it hires a worker for the station, and Cook
// dereferences that worker without a test. Cook and Station look up the first kitchen station anew
// at each call, so they also find it after it was moved or its worker changed.
struct StaffDay : testing::Test {
    TestFloor floor;

    StaffDay() {
        floor.walkIns = false;
        floor.Tick();
    }

    Agent& Cook() const { return *floor.StaffAt(FurnitureType::KitchenStation); }
    Facility& Station() const {
        return *floor.map.FacilitiesOfKind(FurnitureType::KitchenStation)[0];
    }
    // Plates still in a station or in somebody's hand are not Riding and do not count.
    int PlatesOnLane() const {
        int count = 0;
        for (const std::shared_ptr<Plate>& plate : floor.map.lanes.Plates()) {
            count += plate->state == Plate::Riding ? 1 : 0;
        }
        return count;
    }
};

TEST_F(StaffDay, ACookComesCooksRestsAndGoesHome) {
    // She rises out of the floor at her station, where she looks at the lane.
    Agent& cook = Cook();
    EXPECT_TRUE(cook.Doing<act::Rise>());
    EXPECT_EQ(floor.TickUntil([&] { return cook.activity == Agent::AtStation; }), 20);
    EXPECT_EQ(cook.Cell(), Station().anchor);

    // She makes three plates at a time and puts them on the lane, one after the other.
    ASSERT_GE(floor.TickUntil([&] { return Station().CountPlates() > 0; }), 0);
    EXPECT_EQ(Station().CountPlates(), 3);
    EXPECT_EQ(PlatesOnLane(), 0);
    // The station is already empty while she carries the last plate, so her hand must be empty too
    // before the three can be counted on the lane.
    ASSERT_GE(floor.TickUntil([&] { return Station().CountPlates() == 0 && !cook.heldPlate; }), 0);
    EXPECT_EQ(PlatesOnLane(), 3);

    // Work makes tired. She rests when there is nothing left to put on the lane.
    const int32_t stamina = cook.stamina;
    floor.Tick(100);
    EXPECT_EQ(cook.stamina, stamina - 2);
    // At 2 points for 100 ticks, tiring her out would take thousands of ticks, so her stamina is
    // cut to the brink.
    cook.stamina = 1;
    ASSERT_GE(floor.TickUntil([&] { return cook.activity == Agent::Resting; }), 0);
    EXPECT_EQ(Station().CountPlates(), 0);
    const int rest = floor.TickUntil([&] { return cook.activity == Agent::AtStation; });
    EXPECT_NEAR(rest, 250, 50);
    EXPECT_GE(cook.Satisfaction(floor.records), 95);

    // In the evening she clears her station and sinks into the floor.
    ASSERT_GE(floor.TickUntilPhase(Closing), 0);
    EXPECT_TRUE(cook.HasFlag(Agent::IsLeaving));
    // At least 40 ticks, not 0: she must be seen to take her time to leave, and a timeout of -1
    // fails as well.
    ASSERT_GE(floor.TickUntil([&] { return cook.activity == Agent::AtHome; }), 40);
    EXPECT_EQ(Station().CountPlates(), 0);

    // At night the lane is cleared; in the morning she is back.
    ASSERT_GE(floor.TickUntilPhase(Closed), 0);
    EXPECT_EQ(PlatesOnLane(), 0);
    ASSERT_GE(floor.TickUntilPhase(BeforeOpening), 0);
    EXPECT_EQ(floor.TickUntil([&] { return cook.activity == Agent::AtStation; }), 20);
}

TEST_F(StaffDay, CooksStandByWhileTheLaneIsFull) {
    // Without guests nobody takes plates off, so the lane fills up until she has to stop.
    ASSERT_GE(floor.TickUntil([&] { return Cook().activity == Agent::StandingBy; }), 0);
    const Facility& lane = *floor.map.lanes.CounterOf(Station());
    EXPECT_GT(floor.map.lanes.ChainFill(lane), 60);
    floor.Tick(200);
    EXPECT_EQ(Cook().activity, Agent::StandingBy);
    // Emptying the lane in the middle of the day stands for guests eating; she must notice by
    // herself and go back to work.
    floor.map.lanes.ClearForNight();
    floor.Tick(30);
    EXPECT_EQ(Cook().activity, Agent::AtStation);
}

TEST_F(StaffDay, TheQuickestCooksNeedAThirdOfTheTime) {
    floor.Tick(30);
    // Each 35 points of speed take 5 off the unit of 15, down to 5 at 70; 999 shows that it goes
    // no lower.
    for (const auto& [speed, unit] : {std::pair{0, 15}, {35, 10}, {70, 5}, {999, 5}}) {
        Cook().Record(floor.records).skills[CharacterRecord::Speed] = speed;
        // An empty lane gives her a reason to cook, and dropping her actions and order makes the
        // wait below end at a new order, begun with the new speed, and not at the old one.
        floor.map.lanes.ClearForNight();
        Cook().ClearActions();
        Cook().order = nullptr;
        ASSERT_GE(floor.TickUntil([&] { return Cook().order != nullptr; }, 100), 0);
        EXPECT_EQ(Cook().timeUnit, unit) << speed;
    }
}

TEST_F(StaffDay, HouseDishesAreCookedThriceAsOften) {
    ASSERT_GE(floor.dishes.BuiltIn().size(), 2u);
    const DishPtr dish = floor.dishes.BuiltIn()[0];
    const DishPtr other = floor.dishes.BuiltIn()[1];
    // With equal popularity only the house place can tip the choice.
    other->popularity = dish->popularity;
    const auto shareOf = [&](const DishPtr& wanted) {
        constexpr int Meals = 300;
        int count = 0;
        for (int i = 0; i < Meals; i++) {
            floor.map.lanes.ClearForNight();
            Cook().ClearActions();
            Cook().order = nullptr;
            // Three hundred meals would wear her out, and a resting cook would not take an order
            // within the 100 ticks.
            Cook().stamina = 100;
            EXPECT_GE(floor.TickUntil([&] { return Cook().order != nullptr; }, 100), 0);
            count += Cook().order == wanted ? 1 : 0;
        }
        return count * 100 / Meals;
    };
    floor.Tick(30);
    EXPECT_NEAR(shareOf(dish), 50, 8);
    floor.dishes.PutInHousePlace(0, dish);
    // Weights of 3 to 1 give 3 / 4, hence 75 percent where equal weights gave 50. The 8 points
    // either way leave room for chance in 300 draws.
    EXPECT_NEAR(shareOf(dish), 75, 8);
}

TEST_F(StaffDay, DishesOfYesterdayComeFirst) {
    const DishPtr dish = floor.dishes.BuiltIn().front();
    // Four are stored but a batch holds three, so one must stay behind in the store.
    floor.dishes.stored.assign(4, dish);
    ASSERT_GE(floor.TickUntil([&] { return Station().CountPlates() > 0; }), 0);
    EXPECT_EQ(Station().CountPlates(), 3);
    EXPECT_EQ(Station().slots[0]->state, Plate::FromStore);
    EXPECT_EQ(floor.dishes.stored.size(), 1u);
}

TEST_F(StaffDay, WhoLosesHisPlaceLeavesTheFloor) {
    floor.Tick(100);
    // A link and not a reference, because the cook is gone at the end and the link then tests as
    // empty.
    const Link<Agent> cook = &Cook();
    // The moved piece is used through the returned reference from here on. Its worker has come
    // along with it, but still has to walk to the new place.
    Facility& moved = floor.map.MoveObject(Station(), Station().frame, {10, 8});
    ASSERT_EQ(moved.worker, cook);
    ASSERT_GE(floor.TickUntil([&] { return cook->Cell() == moved.anchor; }), 0);

    // Where it is only turned, he turns with it at once.
    const int32_t frame = (moved.frame + 1) % Direction::Count;
    Facility& turned = floor.map.MoveObject(moved, frame, moved.anchor);
    // The anchor has not changed, so there is no way to walk and a single tick must do.
    floor.Tick(1);
    EXPECT_EQ(cook->facing, turned.Places()[0].facing);
    EXPECT_EQ(cook->Position(), turned.PlacePoint(0));

    floor.map.RemoveObject(turned.anchor);
    ASSERT_GE(floor.TickUntil([&] { return !cook; }, 100), 0);
    EXPECT_EQ(floor.people.Staff().size(), 1u);  // the clerk
}

TEST_F(StaffDay, WithoutACookOrAClerkTheDayEndsToo) {
    // Both rounds run on the same floor. Staff are hired only for pieces just finished, so the
    // cook removed on the first day is not replaced, and on the second day the clerk goes as well.
    for (const int32_t type : {FurnitureType::KitchenStation, FurnitureType::Reception}) {
        floor.walkIns = true;
        ASSERT_GE(floor.TickUntilPhase(Open), 0);
        floor.Tick(1000);
        floor.people.RemovePerson(*floor.StaffAt(type));
        ASSERT_GE(floor.TickUntilPhase(Closed), 0);
        EXPECT_EQ(floor.StaffAt(type), nullptr);
        // Guests must have left by themselves; a day that had to be ended by force would have
        // counted them here.
        EXPECT_EQ(floor.guestsRemoved, 0);
    }
}

TEST_F(StaffDay, OrdersGoToTheCookWithTheFewest) {
    Facility& second = *floor.map.PlaceObject(FurnitureType::KitchenStation, Station().frame,
                                              {Station().anchor.column + 1, Station().anchor.row});
    // Both cooks must feed the same chain of lanes, so that either can serve a guest who waits at
    // the first station's counter.
    ASSERT_EQ(floor.map.lanes.CounterOf(second)->counter->chain,
              floor.map.lanes.CounterOf(Station())->counter->chain);
    // Takes a pointer because the second station has no worker until it is finished and staffed.
    const auto works = [](const Agent* cook) {
        return cook != nullptr &&
               (cook->activity == Agent::AtStation || cook->activity == Agent::StandingBy);
    };
    ASSERT_GE(floor.TickUntil([&] { return works(&Cook()) && works(second.worker.Get()); }), 0);
    for (int i = 0; i < 6; i++) {
        Agent& guest = floor.SpawnWalkIn();
        // A walk-in arrives with a walk and an exit queued; without dropping them the guest would
        // leave instead of waiting.
        guest.ClearActions();
        guest.QueueAction(act::AwaitOrder{});
        guest.nextTarget = floor.map.lanes.CounterOf(Station());
        floor.people.orders.push_back({.guest = &guest, .cook = {}, .plate = {}});
        // Only the orders are stepped, not the whole floor, so nothing gets cooked or eaten
        // between the counts.
        floor.people.StepOrders();
        const auto ordersOf = [&](const Agent& cook) {
            return std::ranges::count_if(floor.people.orders, [&](const People::Order& order) {
                return order.cook == &cook;
            });
        };
        EXPECT_EQ(ordersOf(Cook()) + ordersOf(*second.worker), i + 1);
        // The first order makes it 1 to 0, the second 1 to 1, and the sixth 3 to 3; the difference
        // never exceeds one.
        EXPECT_LE(std::abs(ordersOf(Cook()) - ordersOf(*second.worker)), 1);
    }

    // Whoever is called away leaves them to the others, and what is in his station to anybody.
    Plate& made = floor.map.lanes.MakePlate(floor.dishes.All()[0], Plate::New, Plate::HasFood);
    People::Order& order = *floor.people.OpenOrderFor(Cook());
    // Order and plate point at each other, so both ends are set. Once the cook is away the promise
    // has to be undone, or the plate would stay reserved for one guest.
    order.plate = &made;
    made.promisedTo = order.guest;
    Cook().activity = Agent::AtHome;
    floor.people.StepOrders();
    EXPECT_FALSE(made.promisedTo);
    for (const People::Order& other : floor.people.orders) {
        EXPECT_EQ(other.cook, second.worker);
    }
}

TEST_F(StaffDay, DevelopersWorkInTheTestKitchen) {
    floor.Tick(100);
    Facility& kitchen = *floor.map.PlaceObject(FurnitureType::TestKitchen, 0, {15, 12}, true);
    Agent& cook = Cook();
    Agent& clerk = *floor.StaffAt(FurnitureType::Reception);
    floor.people.isInventing = true;
    cook.seatPart = &kitchen;
    clerk.seatPart = &kitchen;
    // The second round shows that the place in the test kitchen outlasts a night at home.
    for (const int day : {1, 2}) {
        ASSERT_GE(floor.TickUntil([&] { return floor.people.IsStaffAtHome(); }), 0);
        ASSERT_GE(floor.TickUntil([&] {
            return cook.activity == Agent::Inventing && clerk.activity == Agent::Inventing;
        }),
                  0);
        EXPECT_NE(cook.Position(), clerk.Position()) << day;
    }

    // An idea for the looks of the dish.
    cook.QueueAction(act::Sparkle{.value = 1, .amount = 5});
    ASSERT_GE(floor.TickUntil([&] { return !floor.people.sparks.empty(); }, 40), 0);
    EXPECT_EQ(floor.people.sparks[0].value, 1);
    EXPECT_EQ(floor.people.sparks[0].amount, 5);

    // Without a seat in the kitchen her own station counts again, and she walks back to it.
    cook.seatPart = nullptr;
    ASSERT_GE(floor.TickUntil([&] { return cook.activity == Agent::AtStation; }), 0);
    EXPECT_EQ(cook.Cell(), Station().anchor);
}

// Her plates stay where they are, but she is needed elsewhere.
TEST_F(StaffDay, ACookWithoutALaneCanStillInvent) {
    constexpr int AwayFromTheLane = 3;
    Facility& kitchen = *floor.map.PlaceObject(FurnitureType::TestKitchen, 0, {15, 12}, true);
    // The frame is written directly, without MoveObject, so the station keeps its place, its
    // worker and its plates and merely faces away from the lane.
    Station().frame = AwayFromTheLane;
    ASSERT_EQ(floor.map.lanes.CounterOf(Station()), nullptr);
    ASSERT_GE(floor.TickUntil(
                  [&] { return Cook().speech.icon == static_cast<int32_t>(Balloon::NoLane); }),
              0);
    Agent& cook = Cook();
    floor.people.isInventing = true;
    cook.seatPart = &kitchen;
    EXPECT_GE(floor.TickUntil([&] { return cook.activity == Agent::Inventing; }, 300), 0);
}

}  // namespace
}  // namespace heron
