#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <span>

#include "tests/game/simulation/test_world.h"

using namespace heron;

namespace {

constexpr int32_t Mats = 4;
constexpr int32_t Suki = 5;

Facility& StationOf(World& world, int32_t type = FurnitureType::KitchenStation) {
    return *world.map.FacilitiesOfKind(type)[0];
}

int32_t WorkerAt(World& world, int32_t type = FurnitureType::KitchenStation) {
    const Agent* worker = StationOf(world, type).worker.Get();
    return worker == nullptr ? -1 : int32_t{worker->typeIndex};
}

}  // namespace

TEST(Employees, HiringIsPaidAndEndsWhenTheShopIsFull) {
    TestWorld world;
    const int64_t money = world.accounts.Money();
    EXPECT_TRUE(world.employees.HireStaff(Mats));
    EXPECT_EQ(world.accounts.Money(), money - 10000);
    EXPECT_FALSE(world.employees.HireStaff(Mats));  // works here already
    EXPECT_FALSE(world.employees.HireStaff(0));     // is a guest
    EXPECT_FALSE(world.employees.HireStaff(60));    // is not in town yet
    EXPECT_TRUE(world.employees.HireStaff(Suki));
    EXPECT_TRUE(world.employees.HireStaff(53));
    EXPECT_FALSE(world.employees.HireStaff(54));
    world.accounts.Spend(world.accounts.Money(), Account::Other);
    world.employees.DismissStaff(53);
    EXPECT_FALSE(world.employees.HireStaff(54));  // no money
    EXPECT_EQ(world.employees.List(), (std::vector<CharacterId>{Mats, Suki}));
}

TEST(Employees, TheLastCookIsMissed) {
    TestWorld world;
    world.employees.HireStaff(Mats);
    EXPECT_FALSE(world.employees.AreLastCooks({Mats}));  // the part-timer cooks
    world.employees.AssignWorker(StationOf(world), Mats);
    EXPECT_TRUE(world.employees.AreLastCooks({Mats}));
    world.employees.HireStaff(Suki);
    Facility& second = *world.map.PlaceObject(FurnitureType::KitchenStation, 0, {12, 8}, true);
    world.employees.AssignWorker(second, Suki);
    EXPECT_FALSE(world.employees.AreLastCooks({Mats}));
    world.employees.FindAgent(Suki)->seatPart = &second;  // as if it were the test kitchen
    EXPECT_TRUE(world.employees.AreLastCooks({Mats})) << "who invents doesn't cook";
    world.employees.Lend(Mats);
    EXPECT_FALSE(world.employees.AreLastCooks({Mats}));  // he is away already
}

TEST(Employees, StationsFindTheirWorkersAndChangeThem) {
    TestWorld world;
    EXPECT_EQ(WorkerAt(world), CharacterRecord::PartTimer);
    EXPECT_EQ(WorkerAt(world, FurnitureType::Reception), CharacterRecord::PartTimer);

    world.employees.HireStaff(Mats);  // cooks better than Suki
    world.employees.HireStaff(Suki);
    Facility& second = *world.map.PlaceObject(FurnitureType::KitchenStation, 0, {12, 8}, true);
    world.employees.ServeStations();
    EXPECT_EQ(second.worker->typeIndex, Mats);

    world.employees.AssignWorker(StationOf(world), Mats);  // the two change places
    EXPECT_EQ(WorkerAt(world), Mats);
    EXPECT_EQ(second.worker->typeIndex, CharacterRecord::PartTimer);
    EXPECT_EQ(second.worker->seat, &second);

    Facility& fast = *world.map.PlaceObject(FurnitureType::FastStation, 0, {10, 8}, true);
    world.employees.AssignWorker(fast, Mats);
    world.employees.ServeStations();
    EXPECT_EQ(WorkerAt(world), Suki);  // nobody was there to change places with Mats

    EXPECT_TRUE(world.employees.DismissStaff(Mats));
    EXPECT_FALSE(fast.worker);
    world.TickUntil([&] { return world.employees.FindAgent(Mats) == nullptr; }, 200);
    EXPECT_EQ(world.employees.FindAgent(Mats), nullptr);
}

// The part-timer fills in everywhere, but who knows him sees him once. Nobody changes his looks, in
// a game that goes on from a save either.
TEST(Employees, NoTwoOfThemLookAlike) {
    TestWorld world;
    const auto looks = [&world] {
        std::vector<CharacterId> all;
        for (const std::shared_ptr<Agent>& person : world.people.Staff()) {
            all.push_back(person->looks);
        }
        return all;
    };
    const std::vector<CharacterId> before = looks();
    EXPECT_EQ(std::ranges::count(before, CharacterRecord::PartTimer), 1);
    for (const CellPos cell : {CellPos{12, 12}, {13, 14}, {9, 14}}) {
        world.map.PlaceObject(FurnitureType::Reception, 0, cell, true);
    }
    world.employees.ServeStations();
    world.employees.HireStaff(Mats);
    world.employees.AssignWorker(StationOf(world), Mats);
    const std::vector<CharacterId> all = looks();
    EXPECT_EQ(all.size(), before.size() + 4);
    EXPECT_EQ(std::set<int32_t>(all.begin(), all.end()).size(), all.size());
    EXPECT_TRUE(std::ranges::equal(before, std::span(all).first(before.size())));
    world.Unpack(world.Pack());
    EXPECT_EQ(looks(), all);
    std::vector<CharacterId> rest;
    world.TickUntil([&] { return (rest = looks()).size() < all.size(); }, 200);
    EXPECT_EQ(std::ranges::count(rest, CharacterRecord::PartTimer), 0);
    world.Unpack(world.Pack());
    EXPECT_EQ(looks(), rest);
}

TEST(Employees, ACourseBringsBackSomebodyBetter) {
    TestWorld world;
    world.employees.HireStaff(Mats);
    const CharacterRecord& mats = world.records.characters[Mats];
    world.events.SetFeature(CampaignsFeature);
    world.accounts.AddPoints(50);
    constexpr int32_t Course = 18;
    EXPECT_FALSE(world.campaigns.StartCampaign(Course, Suki));  // does not work here
    EXPECT_TRUE(world.campaigns.StartCampaign(Course, Mats));
    EXPECT_EQ(world.accounts.Points(), 30);
    EXPECT_FALSE(world.employees.DismissStaff(Mats));
    EXPECT_EQ(mats.state, CharacterRecord::Lent);

    world.TickUntil([&] { return mats.state == CharacterRecord::Here; });
    EXPECT_EQ(mats.level, 1);
    EXPECT_EQ(mats.skills, (IntList{33, 10, 7, 20}));
    EXPECT_EQ(mats.wage, 1400);
    EXPECT_EQ(world.records.campaigns[Course].state, CampaignRecord::Offered);
}

// What wages and courses are paid for.
TEST(Employees, ACookFeedsMoreGuestsThanThePartTimerAndStillMoreAfterACourse) {
    const auto salesOfAYear = [](CharacterId cook, int courses) {
        TestWorld world;
        if (cook != CharacterRecord::PartTimer) {
            world.employees.HireStaff(cook);
            world.employees.AssignWorker(StationOf(world), cook);
        }
        for (int i = 0; i < courses; i++) {
            world.employees.BringBack(cook);
        }
        world.TickUntil([&] { return world.words[StateWord::MonthsPlayed] == 8; });
        return world.accounts.Booked(Accounts::Year, Accounts::In, Account::Dishes);
    };
    const int64_t partTimer = salesOfAYear(CharacterRecord::PartTimer, 0);
    const int64_t beginner = salesOfAYear(Mats, 0);
    EXPECT_GT(beginner, partTimer * 11 / 10);
    EXPECT_GT(salesOfAYear(Mats, 1), beginner);
}

TEST(Employees, ApplicantsAreOfTheGradeOrBeside) {
    TestWorld world(7);
    EXPECT_EQ(std::ranges::count(world.records.characters, true, &CharacterRecord::isNew), 0);
    for (CharacterRecord& record : world.records.characters) {
        if (record.HasFlag(CharacterRecord::Applicant)) {
            record.state = CharacterRecord::Here;
        }
    }
    std::map<int, int> grades;
    for (int i = 0; i < 100; i++) {
        const std::vector<CharacterId> people = world.employees.PickCandidates(3, 5);
        EXPECT_EQ(std::set<int32_t>(people.begin(), people.end()).size(), people.size());
        for (const CharacterId person : people) {
            grades[world.records.characters[person].Grade()]++;
        }
    }
    EXPECT_EQ(grades[4], 100);  // one of five each time
    EXPECT_GE(grades[2], 100);
    EXPECT_GE(grades[3], 200);
    EXPECT_EQ(grades[5] + grades[6], 0);
}

TEST(Employees, TeamsCountTheirBestFirst) {
    TestWorld world;
    const std::array<int32_t, 3> skills = {40, 100, 10};
    for (int32_t i = 0; i < 3; i++) {
        world.records.characters.at(i).skills = {0, 50, skills[i], 0};
    }
    EXPECT_EQ(world.employees.TeamScore({0, 1, 2}, CharacterRecord::Ideas), 122);
    EXPECT_EQ(world.employees.TeamScore({}, CharacterRecord::Ideas), 0);
    world.employees.HireStaff(Mats);
    world.records.characters[Mats].skills[CharacterRecord::Cooking] = 50;
    EXPECT_EQ(world.employees.TeamRating(), 10);
}

TEST(Employees, ACookComesWithTheFirstTestKitchenOnly) {
    TestWorld world;
    world.map.PlaceObject(FurnitureType::TestKitchen, 0, {15, 13}, true);
    world.employees.ServeStations();
    ASSERT_EQ(world.employees.List().size(), 1u);
    world.employees.DismissStaff(world.employees.List()[0]);
    world.map.RemoveObject({15, 13});
    world.map.PlaceObject(FurnitureType::TestKitchen, 0, {15, 13}, true);
    world.employees.ServeStations();
    EXPECT_TRUE(world.employees.List().empty());
}

TEST(Employees, TheNightVisitorComesOnceAndOnlyToTheHeron) {
    TestWorld world;
    const CharacterRecord& visitor = world.records.characters[world.records.nightVisitor];
    const auto look = [&](int32_t clockTime) {
        world.words[StateWord::Week] = clockTime / 21600;
        world.words[StateWord::Ticks] = clockTime % 21600 * 4;
        world.employees.WelcomeNightVisitor(world.index);
        return visitor.state;
    };
    EXPECT_EQ(look(22 * 3600), 0);
    world.map.PlaceObject(FurnitureType::StoneHeron, 0, {8, 13}, true);
    EXPECT_EQ(look(12 * 3600), 0);
    EXPECT_EQ(look(2 * 3600), 1);
    EXPECT_EQ(world.index[IndexWord::VisitorFound], 1);
}
