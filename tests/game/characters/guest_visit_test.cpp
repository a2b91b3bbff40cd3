#include <gtest/gtest.h>

#include <set>

#include "tests/game/characters/test_floor.h"

// Visits as they happen, step by step, on the map of a new game.

namespace heron {
namespace {

constexpr int32_t Hana = 0;
constexpr int32_t DrinksMachine = 28;

struct GuestVisit : testing::Test {
    TestFloor floor;
    Link<Agent> guest;

    void SendGuest(CharacterId character = Hana) {
        guest = &floor.SpawnWalkIn(character);
        guest->guestMode = 1;  // he will turn in
    }
    std::vector<Agent*> TakeAllSeats() {
        std::vector<Agent*> others;
        for (Facility* lane : floor.map.FacilitiesOfGroup(FurnitureType::Lane)) {
            if (lane->IsServing()) {
                others.push_back(&floor.people.SpawnAgent(Agent::Guest, Hana));
                others.back()->nextTarget = lane;
                others.back()->QueueWait(100000);
            }
        }
        return others;
    }
    // Lets people come in from the street until this is so for somebody: he is the guest.
    template <class Test>
    testing::AssertionResult FindGuest(Test test) {
        floor.walkIns = true;
        guest = nullptr;
        const bool found = Comes([&] {
            for (const std::shared_ptr<Agent>& other : floor.people.Guests()) {
                if (test(*other)) {
                    guest = other.get();
                }
            }
            return bool(guest);
        });
        floor.walkIns = false;
        return testing::AssertionResult(found);
    }

    template <class Act>
    bool Does() const {
        return guest && guest->Doing<Act>();
    }

    // Lets time go by until this is so.
    template <class Test>
    testing::AssertionResult Comes(Test test) {
        constexpr int LongestWait = 4000;
        if (floor.TickUntil(test, LongestWait) >= 0) {
            return testing::AssertionSuccess();
        }
        return testing::AssertionFailure()
               << (guest ? "action " : "gone ") << (guest ? guest->ActionCode() : 0);
    }
    testing::AssertionResult ComesTo(Agent::Activity activity) {
        return Comes([&] { return guest && guest->activity == activity; });
    }
    template <class Act>
    testing::AssertionResult ComesTo() {
        return Comes([&] { return Does<Act>(); });
    }
};

TEST_F(GuestVisit, FromTheStreetToTheLaneAndBack) {
    floor.OpenShop();
    const int64_t money = floor.accounts.Money();
    SendGuest();

    // She comes along the street and turns in at the door.
    ASSERT_TRUE(Comes([&] { return guest->HasFlag(Agent::TurnedIn); }));
    EXPECT_FALSE(floor.map.CellSpan().Holds(guest->Cell()));
    EXPECT_EQ(floor.records.characters[Hana].visits, 1);
    EXPECT_EQ(floor.accounts.GuestsEntered(), 0);

    // At the reception she asks for a seat; the clerk looks for one.
    ASSERT_TRUE(ComesTo<act::AskForSeat>());
    EXPECT_EQ(guest->Position(), (IntPoint{-28, 354}));
    EXPECT_EQ(floor.accounts.GuestsEntered(), 1);
    floor.Tick(2);
    EXPECT_TRUE(floor.StaffAt(FurnitureType::Reception)->Doing<act::AskForSeat>());

    // She walks to the nearest one, sits down and settles.
    ASSERT_TRUE(ComesTo(Agent::AtLane));
    EXPECT_EQ(guest->nextTarget->anchor, (CellPos{11, 9}));
    EXPECT_EQ(guest->Position(), (IntPoint{78, 321}));
    EXPECT_EQ(guest->facing, Direction::Up);
    EXPECT_TRUE(floor.events.EventSeen(GameEvent::FirstSeated));

    // A plate comes by that she likes. She pays for it when she has it, and eats. The field over
    // her head shows what she has paid for.
    ASSERT_TRUE(ComesTo<act::TakePlate>());
    EXPECT_EQ(guest->currentDish, nullptr);
    const Link<Plate> plate = guest->heldPlate;
    EXPECT_EQ(plate->promisedTo, guest);
    EXPECT_EQ(plate->state, Plate::Riding);
    ASSERT_TRUE(Comes([&] { return guest->salePending > 0; }));
    EXPECT_EQ(guest->currentDish, plate->dish);
    ASSERT_TRUE(ComesTo<act::EatQuickly>());
    const int32_t price = guest->bills.at(0).price;
    EXPECT_GT(price, 0);
    EXPECT_EQ(guest->wallet, floor.records.characters[Hana].money - price);
    EXPECT_EQ(floor.accounts.Money(), money + price);
    ASSERT_TRUE(Comes([&] { return !plate; }));
    EXPECT_EQ(guest->emptyPlates.size(), 1u);  // the empty plate stands beside her
    EXPECT_EQ(floor.words[StateWord::PlatesThrown], 0);

    // When she has had enough she goes to the reception and pays, and leaves.
    ASSERT_TRUE(ComesTo<act::Pay>());
    EXPECT_EQ(guest->Position(), (IntPoint{-12, 346}));
    const int64_t paid = floor.accounts.Money();
    guest->tip = 70;
    ASSERT_TRUE(Comes([&] { return guest->HasFlag(Agent::IsLeaving) && !guest->target; }));
    EXPECT_TRUE(floor.people.IsSeatFree(*floor.map.cells.FacilityAt({11, 9}), *guest));
    ASSERT_TRUE(Comes([&] { return !guest; }));
    EXPECT_EQ(floor.people.Guests().size(), 0u);
    EXPECT_EQ(floor.accounts.GuestsEntered(), 1);
    EXPECT_EQ(floor.accounts.Money(), paid + 70);
}

TEST_F(GuestVisit, ADishIsMadeToOrder) {
    floor.OpenShop();
    ASSERT_TRUE(FindGuest([](const Agent& other) { return other.orderedDish != nullptr; }));
    const DishPtr dish = guest->orderedDish;
    const size_t plates = guest->bills.size();

    // The kitchen hears of it, a cook makes it, and the lane brings it to nobody else.
    ASSERT_TRUE(ComesTo<act::AwaitOrder>());
    ASSERT_TRUE(Comes([&] { return floor.people.OrderOf(*guest)->cook; }));
    EXPECT_EQ(floor.people.OrderOf(*guest)->cook, floor.StaffAt(FurnitureType::KitchenStation));
    ASSERT_TRUE(Comes([&] { return floor.people.OrderOf(*guest)->plate; }));
    EXPECT_EQ(floor.people.OrderOf(*guest)->plate->promisedTo, guest);
    ASSERT_TRUE(ComesTo<act::EatQuickly>());
    ASSERT_EQ(guest->bills.size(), plates + 1);
    EXPECT_EQ(guest->bills.back().dish, dish);
    EXPECT_EQ(floor.people.OrderOf(*guest), nullptr);
    EXPECT_EQ(floor.words[StateWord::OrdersLost], 0);
}

TEST_F(GuestVisit, WithoutAPlateSheLeavesHungry) {
    floor.OpenShop();
    floor.map.RemoveObject({11, 8});  // the kitchen
    floor.map.lanes.ClearForNight();
    SendGuest();
    ASSERT_TRUE(ComesTo(Agent::AtLane));
    guest->wallet = 0;  // so she orders nothing
    ASSERT_TRUE(Comes([&] { return guest->speech.icon == static_cast<int32_t>(Balloon::Hungry); }));
    EXPECT_EQ(floor.words[StateWord::LeftHungry], 1);
}

TEST_F(GuestVisit, NobodyFetchesMoneyWhileOthersCouldHaveHisSeat) {
    floor.OpenShop();
    floor.map.PlaceObject(FurnitureType::CashMachine, 0, {15, 12}, true);
    for (const bool isFull : {true, false}) {
        SendGuest();
        ASSERT_TRUE(ComesTo(Agent::AtLane));
        guest->wallet = 0;
        const std::vector<Agent*> others = isFull ? TakeAllSeats() : std::vector<Agent*>();
        for (Agent* other : others) {
            other->phase = Agent::InRestaurant;
        }
        ASSERT_TRUE(Comes(
            [&] { return guest->HasFlag(Agent::OnErrand) || guest->HasFlag(Agent::IsLeaving); }));
        EXPECT_EQ(guest->HasFlag(Agent::OnErrand), !isFull);
        for (Agent* other : others) {
            floor.people.RemovePerson(*other);
        }
    }
}

TEST_F(GuestVisit, SheSaysTheTruthWhenSheGetsUp) {
    floor.OpenShop();
    SendGuest();
    ASSERT_TRUE(ComesTo(Agent::AtLane));
    floor.map.RemoveObject({11, 8});  // the kitchen: the lane stays as it is
    const auto goodbyes = [&] {
        std::set<Balloon> said;
        for (int i = 0; i < 20; i++) {
            guest->ClearActions();
            guest->servedCount = 1;
            guest->idleSteps = 1000;
            ActAtCounter(*guest, floor.shop);
            for (const Action& action : guest->actions) {
                if (const auto* say = std::get_if<act::Say>(&action)) {
                    said.insert(say->balloon);
                }
            }
        }
        return said;
    };
    EXPECT_EQ(goodbyes(), std::set{Balloon::Hungry});
    guest->wallet = 0;
    EXPECT_EQ(goodbyes(), std::set{Balloon::TooDear});
    for (const DishPtr& dish : floor.dishes.All()) {
        std::ranges::fill(dish->likings, 0);
    }
    EXPECT_EQ(goodbyes(), std::set{Balloon::NothingILike});
    guest->bills.resize(1);
    EXPECT_EQ(goodbyes(), std::set{Balloon::ThatsAll});
    guest->bills.resize(3);
    EXPECT_EQ(goodbyes(), (std::set{Balloon::ThatsAll, Balloon::SoFull}));
}

TEST_F(GuestVisit, AnOrderWithoutACookIsLost) {
    floor.OpenShop();
    ASSERT_TRUE(FindGuest([](const Agent& other) { return other.orderedDish != nullptr; }));
    floor.map.RemoveObject({11, 8});
    floor.map.lanes.ClearForNight();
    int32_t& points = guest->Record(floor.records).loyaltyPoints;
    points = 12;
    ASSERT_TRUE(ComesTo<act::AwaitOrder>());
    ASSERT_TRUE(Comes([&] { return !Does<act::AwaitOrder>(); }));
    EXPECT_EQ(floor.words[StateWord::OrdersLost], 1);
    EXPECT_EQ(points, 2);
    EXPECT_EQ(guest->speech.icon, static_cast<int32_t>(Balloon::NeverMind));
    ASSERT_TRUE(Comes([&] { return !guest; }));
}

TEST_F(GuestVisit, WhatIsNotWaitedForAnyLongerIsForEverybody) {
    floor.OpenShop();
    ASSERT_TRUE(FindGuest([](const Agent& other) { return other.orderedDish != nullptr; }));
    ASSERT_TRUE(ComesTo<act::AwaitOrder>());
    ASSERT_TRUE(Comes([&] { return floor.people.OrderOf(*guest)->plate; }));
    const Link<Plate> plate = floor.people.OrderOf(*guest)->plate;
    guest->Doing<act::AwaitOrder>()->ticks = 1199;  // he gives up after 1200
    floor.Tick();
    EXPECT_EQ(floor.people.OrderOf(*guest), nullptr);
    ASSERT_TRUE(plate);
    EXPECT_FALSE(plate->promisedTo);
}

TEST_F(GuestVisit, AnOrderEndsWithItsDish) {
    floor.OpenShop();
    ASSERT_TRUE(FindGuest([](const Agent& other) { return other.orderedDish != nullptr; }));
    ASSERT_TRUE(ComesTo<act::AwaitOrder>());
    const DishPtr dish = floor.dishes.Make(3, {0});
    floor.dishes.Add(dish);
    guest->orderedDish = dish;
    floor.dishes.Discard(dish);
    EXPECT_EQ(floor.people.OrderOf(*guest), nullptr);
    EXPECT_EQ(guest->activity, Agent::AtLane);
    floor.Tick(5);
    EXPECT_FALSE(Does<act::AwaitOrder>());
    EXPECT_EQ(floor.words[StateWord::OrdersLost], 0);
}

TEST_F(GuestVisit, AnAmusementAlone) {
    floor.map.PlaceObject(DrinksMachine, 0, {15, 8}, true);
    floor.OpenShop();

    // Some of those who pass a shop with guests in it want to play.
    ASSERT_TRUE(FindGuest([](const Agent& other) { return other.phase == Agent::AtAmusement; }));
    EXPECT_TRUE(floor.events.EventSeen(GameEvent::FirstPlayer));
    EXPECT_EQ(floor.words[StateWord::FacilityGuests], 1);

    ASSERT_TRUE(ComesTo<act::Stay>());
    const int32_t wallet = guest->wallet;
    ASSERT_TRUE(Comes([&] { return guest->wallet < wallet; }));
    EXPECT_EQ(floor.accounts.Booked(Accounts::Year, Accounts::In, Account::Facilities),
              wallet - guest->wallet);
    ASSERT_TRUE(Comes([&] { return !guest; }));
}

TEST_F(GuestVisit, WhoeverFindsNoSeatWaitsOnABench) {
    floor.map.PlaceObject(FurnitureType::Bench, 2, {14, 11}, true);
    floor.OpenShop();
    const std::vector<Agent*> others = TakeAllSeats();
    SendGuest();
    ASSERT_TRUE(Comes([&] { return floor.people.IsAnybodyWaitingForSeat(); }));
    EXPECT_EQ(guest->target->type, FurnitureType::Bench);
    EXPECT_EQ(guest->activity, Agent::AtFacility);
    floor.Tick(300);
    EXPECT_EQ(guest->target->type, FurnitureType::Bench);

    const Link<Facility> seat = others[3]->nextTarget;
    floor.people.RemovePerson(*others[3]);
    ASSERT_TRUE(ComesTo(Agent::AtLane));
    EXPECT_EQ(guest->nextTarget, seat);
    EXPECT_FALSE(floor.people.IsAnybodyWaitingForSeat());
}

TEST_F(GuestVisit, WhoeverComesTooLateSaysSo) {
    constexpr int32_t Hour = 4 * 3600;  // ticks
    floor.map.PlaceObject(FurnitureType::Bench, 2, {14, 11}, true);
    floor.OpenShop();
    TakeAllSeats();
    SendGuest();
    ASSERT_TRUE(Comes([&] { return floor.people.IsAnybodyWaitingForSeat(); }));
    const Link<Agent> onBench = guest;
    SendGuest();
    ASSERT_TRUE(ComesTo<act::AskForSeat>());

    // The last evening of a season: from 20:00 nobody waits for a seat, from 21:00 nobody gets one.
    floor.words[StateWord::Month] = 7;
    floor.words[StateWord::Week] = 3;
    floor.words[StateWord::Ticks] = 2 * Hour;
    floor.Tick(2);
    EXPECT_EQ(onBench->speech.icon, static_cast<int32_t>(Balloon::TooLate));
    EXPECT_EQ(guest->speech.icon, -1);
    floor.words[StateWord::Ticks] = 3 * Hour;
    floor.Tick();
    EXPECT_EQ(guest->speech.icon, static_cast<int32_t>(Balloon::TooLate));
    EXPECT_TRUE(guest->HasFlag(Agent::IsLeaving));
}

TEST_F(GuestVisit, NobodyComplainsOrGivesUpBesideAFreeSeat) {
    floor.OpenShop();
    std::vector<Agent*> others = TakeAllSeats();
    for (const int32_t waited : {99, 199}) {  // the moments before
        SendGuest();
        ASSERT_TRUE(ComesTo<act::AskForSeat>());
        ASSERT_TRUE(Comes([&] { return guest->Doing<act::AskForSeat>()->waited == waited; }));
        const int32_t complaints = floor.words[StateWord::NoSeatCount];
        floor.people.RemovePerson(*others.back());
        others.pop_back();
        EXPECT_TRUE(ComesTo(Agent::AtLane));
        EXPECT_EQ(floor.words[StateWord::NoSeatCount], complaints);
        guest->ClearActions();
        guest->QueueWait(100000);  // and keeps it
    }
}

TEST_F(GuestVisit, WhoeverIsShutInKeepsNobodyFromASeat) {
    const Facility& bench = *floor.map.PlaceObject(FurnitureType::Bench, 2, {14, 11}, true);
    floor.OpenShop();
    const std::vector<Agent*> others = TakeAllSeats();
    SendGuest();
    ASSERT_TRUE(Comes([&] { return floor.people.IsAnybodyWaitingForSeat(); }));
    for (int side = 0; side < Direction::Count; ++side) {
        const CellPos beside = bench.anchor.Neighbour(side);
        if (floor.map.cells.GroupAt(beside) == FurnitureType::Floor) {
            floor.map.PlaceObject(FurnitureType::NoteDesk, 0, beside, true);
        }
    }
    for (Agent* other : others) {
        floor.people.RemovePerson(*other);
    }
    SendGuest();
    EXPECT_TRUE(ComesTo(Agent::AtLane));
    EXPECT_TRUE(floor.people.IsAnybodyWaitingForSeat());
}

}  // namespace
}  // namespace heron
