#include <gtest/gtest.h>

#include <limits>

#include "tests/game/simulation/test_world.h"

using namespace heron;

namespace {

constexpr int32_t Mats = 4;  // looks for work from the first day
constexpr int32_t Parameter = std::numeric_limits<int32_t>::min();

}  // namespace

TEST(Scripts, EachCommandChangesWhatItSays) {
    struct Case {
        std::vector<int32_t> command;
        int64_t (*value)(const TestWorld& world);
        int64_t expected;
    };
    const std::vector<Case> cases = {
        {{0, 700}, [](const TestWorld& w) { return w.accounts.Money(); }, 500700},
        {{0, -700, 3},
         [](const TestWorld& w) {
             return w.accounts.Booked(Accounts::Month, Accounts::Out, Account::Building);
         },
         700},
        {{1, 44}, [](const TestWorld& w) -> int64_t { return w.events.counts[44]; }, 1},
        {{7, 64}, [](const TestWorld& w) -> int64_t { return w.events.HasFeature(64); }, 1},
        {{9, 0, 3}, [](const TestWorld& w) -> int64_t { return w.records.items[0].amount; }, 3},
        {{9, 27}, [](const TestWorld& w) -> int64_t { return w.records.growth[5].state; }, 1},
        {{9, 58}, [](const TestWorld& w) -> int64_t { return w.records.Furniture(73).state; }, 1},
        {{10, 9}, [](const TestWorld& w) -> int64_t { return w.records.characters[9].state; }, 1},
        {{11, 2}, [](const TestWorld& w) -> int64_t { return w.records.growth[2].state; }, 1},
        {{12, 27, 0},
         [](const TestWorld& w) -> int64_t { return w.records.Furniture(27).state; },
         1},
        {{13, 4}, [](const TestWorld& w) -> int64_t { return w.records.containers[4].state; }, 1},
        {{14, 2}, [](const TestWorld& w) -> int64_t { return w.words[StateWord::Plots]; }, 2},
        {{15, 5}, [](const TestWorld& w) -> int64_t { return w.dishes.Find(-6) != nullptr; }, 1},
        {{16, 2}, [](const TestWorld& w) -> int64_t { return w.records.campaigns[2].state; }, 1},
        {{19, 2}, [](const TestWorld& w) -> int64_t { return w.words[StateWord::Crowd]; }, 2},
        {{20, 1}, [](const TestWorld& w) -> int64_t { return w.words[StateWord::StaffLimit]; }, 4},
        {{21, 20}, [](const TestWorld& w) -> int64_t { return w.words[StateWord::LevelCap]; }, 9},
        {{22, 4, 2}, [](const TestWorld& w) -> int64_t { return w.records.items[4].stock; }, 2},
        {{23, 1},
         [](const TestWorld& w) -> int64_t { return w.words[StateWord::RestockSpread]; },
         1},
        {{24, 2},
         [](const TestWorld& w) -> int64_t { return w.words[StateWord::UnusedScriptCountA]; },
         2},
        {{25, 2000}, [](const TestWorld& w) -> int64_t { return w.accounts.Points(); }, 999},
        {{26, 5}, [](const TestWorld& w) -> int64_t { return w.words[StateWord::GuestsDrawn]; }, 5},
        {{27, 3, 0},
         [](const TestWorld& w) -> int64_t { return w.records.containers[3].rowSizes[0]; },
         2},
        {{28, 1},
         [](const TestWorld& w) -> int64_t { return std::ssize(w.dishes.HouseDishes()); },
         3},
        {{29, 2},
         [](const TestWorld& w) -> int64_t { return w.words[StateWord::UnusedScriptCountB]; },
         2},
        {{31, 1}, [](const TestWorld& w) { return std::ssize(w.notices.FloatingTexts()); }, 1},
        {{32, 2}, [](const TestWorld& w) -> int64_t { return w.records.campaigns[2].state; }, 3},
        {{33}, [](const TestWorld& w) -> int64_t { return w.index[IndexWord::EverFinished]; }, 1},
        {{34, 20},
         [](const TestWorld& w) -> int64_t { return w.records.characters[6].skills[1]; },
         20},
        {{35, -300, 3, 100, 4}, [](const TestWorld& w) { return w.accounts.Money(); }, 499800},
    };
    TestWorld world;
    for (const Case& test : cases) {
        SCOPED_TRACE("command " + std::to_string(test.command[0]));
        world.NewGame(0, "Grey Heron");
        world.employees.HireStaff(Mats);
        world.accounts.Reset();
        EXPECT_NE(test.value(world), test.expected);
        world.Run(test.command);
        EXPECT_EQ(test.value(world), test.expected);
        EXPECT_EQ(world.index.Log(), "");
        world.index[IndexWord::EverFinished] = 0;
    }

    world.NewGame(0, "Grey Heron");
    world.Run({7, 6});
    world.Run({8, 2});
    EXPECT_FALSE(world.events.HasFeature(2));
    EXPECT_TRUE(world.events.HasFeature(4));

    world.employees.HireStaff(Mats);
    world.employees.Lend(Mats);
    world.Run({17});
    EXPECT_EQ(world.records.characters[Mats].state, CharacterRecord::Here);
    EXPECT_EQ(world.records.characters[Mats].level, 1);
    EXPECT_EQ(world.AskedFor(), MenuMode::StaffUp);
}

TEST(Scripts, EveryPieceThatIsGivenShows) {
    constexpr int32_t WindBell = 55;  // of the items
    TestWorld world;
    EXPECT_TRUE(world.Run({9, WindBell}));
    EXPECT_EQ(world.AskedFor(), MenuMode::NewThing);
    EXPECT_FALSE(world.Run({9, WindBell, 2}));
    EXPECT_EQ(world.records.Furniture(world.records.items[WindBell].givenId).spareCount, 3);
    EXPECT_EQ(world.notices.FloatingTexts().size(), 1);
}

TEST(Scripts, WindowsHoldTheRestUntilTheyAreClosed) {
    struct Case {
        std::vector<int32_t> command;
        MenuMode mode;
        bool waits;
    };
    const std::vector<Case> cases = {
        {{2, 3}, MenuMode::Conversation, true},    {{3, 1}, MenuMode::Message, true},
        {{4, 1}, MenuMode::PagedText, true},       {{6, 0}, MenuMode::PicturePages, true},
        {{9, 28}, MenuMode::NewIngredient, true},  {{10, 10}, MenuMode::NewGuest, true},
        {{11, 1}, MenuMode::NewIngredient, false}, {{12, 28, 0}, MenuMode::NewThing, true},
        {{13, 1}, MenuMode::NewContainer, false},  {{18, 1, 3}, MenuMode::Applicants, true},
    };
    TestWorld world;
    for (const Case& test : cases) {
        SCOPED_TRACE("command " + std::to_string(test.command[0]));
        EXPECT_EQ(world.Run(test.command), test.waits);
        EXPECT_EQ(world.AskedFor(), test.mode);
    }

    // Whoever has had a shop needs no lessons.
    EXPECT_TRUE(world.Run({36, 3}));
    EXPECT_EQ(world.AskedFor(), MenuMode::Conversation);
    world.NewGame(0, "Grey Heron");
    world.events.SetFeature(HadShop);
    EXPECT_FALSE(world.Run({36, 3}));
    EXPECT_FALSE(world.notices.HasRequest());

    // An event that pays, talks, and pays again.
    world.NewGame(0, "Grey Heron");
    world.records.events[300].commands = {{0, 100}, {2, 3}, {0, Parameter}};
    world.events.PostEvent(300, {}, {900});
    world.scripts.RunPosted();
    EXPECT_EQ(world.accounts.Money(), 500100);
    const int32_t window = world.notices.OpenRequest()->number;
    world.scripts.RunPosted();
    EXPECT_EQ(world.accounts.Money(), 500100);
    world.scripts.CloseRequest(window);
    EXPECT_EQ(world.accounts.Money(), 501000);
}

TEST(Scripts, WhatCannotBeDoneIsLeftOutAndLogged) {
    const std::vector<std::vector<int32_t>> wrong = {
        {36},        {-1},         {0},          {0, 5, 7}, {2, 99999}, {9, 999},
        {10, 999},   {11, -1},     {12, 1},      {13, 9},   {27, 3, 2}, {0, Parameter + 1},
        {15, 99999}, {22, 999, 1}, {35, 100, 9}, {30},      {},
    };
    TestWorld world;
    const DataTable before = world.Pack();
    for (const std::vector<int32_t>& command : wrong) {
        const std::string log = world.index.Log();
        EXPECT_FALSE(world.Run(command, {5}));
        EXPECT_NE(world.index.Log(), log);
    }
    EXPECT_EQ(world.Pack(), before);
}

TEST(Scripts, PausesCountTicksFromTheirHourOn) {
    TestWorld world;
    world.KeepStreetEmpty();
    constexpr int32_t Noon = 4;  // of the week: hour 4 of 24
    world.records.events[300].commands = {{5, 3, Noon}, {25, 10}};
    world.records.events[301].commands = {{5, 60}, {25, 100}};
    world.records.events[302].commands = {{3, 1}, {25, 200}};  // messages are not on yet
    for (const int event : {300, 301, 302}) {
        world.events.PostEvent(event);
    }
    world.scripts.RunPosted();
    const auto stepUntilPoints = [&](int32_t points) {
        int ticks = 0;
        for (; world.accounts.Points() != points && ticks < 1000; ticks++) {
            world.scripts.StepWaiting();
        }
        return ticks;
    };
    EXPECT_EQ(stepUntilPoints(100), 60);
    world.words[StateWord::Ticks] = Noon * 3600;
    EXPECT_EQ(stepUntilPoints(110), 3);

    world.events.SetFeature(MessagesFeature);
    for (int i = 0; i < 200; i++) {
        world.scripts.StepWaiting();
    }
    EXPECT_EQ(world.AskedFor(), MenuMode::Message);
}

TEST(Scripts, ConditionsCompareAndCanBeTurnedRound) {
    TestWorld world;
    world.words[StateWord::Month] = 7;
    world.records.characters[0].visits = 5;
    world.records.campaigns[3].runs = 2;
    world.records.contests[1].state = ContestRecord::Won;
    world.records.campaigns[4].state = CampaignRecord::Resting;
    world.words[StateWord::Plots] = 2;
    world.records.Furniture(FurnitureType::Reception).statGains[FurnitureType::Quality] = 300;
    world.records.Furniture(28).state = FurnitureType::Unlocked;  // but nobody has built it
    struct Case {
        std::vector<int32_t> condition;
        bool holds;
    };
    const std::vector<Case> cases = {
        {{0, 0}, false},           {{1, 0}, true},          {{0, 1, 500000}, true},
        {{0, 1, 500001}, false},   {{1, 1, 1000}, false},   {{0, 2, 1}, false},
        {{1, 2, 1}, true},         {{0, 3, 1, 1}, true},    {{0, 4, 8, 8}, true},
        {{0, 4, 1, 7}, false},     {{0, 4}, true},          {{0, 5, 2}, true},
        {{0, 6, 11, 11}, true},    {{0, 7, 55, 55}, true},  {{0, 8, 0}, true},
        {{0, 8, 9}, false},        {{0, 9, 0, 5, 5}, true}, {{0, 9, 0, 6}, false},
        {{0, 10, 2, 2}, true},     {{0, 11, 17}, true},     {{0, 11, 27}, false},
        {{0, 11, 17, 1, 1}, true}, {{0, 12, 0, 1}, true},   {{0, 13, 1, 1}, true},
        {{0, 14, 0}, false},       {{0, 14, 4}, true},      {{0, 20, 3}, true},
        {{0, 20, 4}, false},       {{0, 15, 20}, true},     {{0, 16, 5, 5}, true},
        {{0, 17, 3, 2}, true},     {{0, 18, 2}, false},     {{0, 19, 1}, true},
        {{0, 19, 2}, false},       {{0, 21, 2, 2}, true},   {{0, 22, 2, 2}, true},
        {{0, 23}, false},          {{0, 8, 999}, false},    {{0}, false},
        {{0, 11, 28}, true},       {{0, 11, 28, 1}, false},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(testing::PrintToString(test.condition));
        EXPECT_EQ(world.scripts.CheckCondition(test.condition), test.holds);
    }
}

TEST(Scripts, OneThingAnHourHappensWhileNothingIsToldYet) {
    TestWorld world;
    world.words[StateWord::Month] = 5;  // June of the first year: several events and people wait
    world.scripts.CheckUnlocks(CheckTime::EachHour);
    EXPECT_EQ(std::ranges::count_if(world.events.counts, [](int32_t count) { return count > 0; }),
              1);
    world.notices.ShowFloatingText(Notices::General, "news");
    const std::vector<int32_t> before = world.events.counts;
    world.scripts.CheckUnlocks(CheckTime::EachHour);
    EXPECT_EQ(world.events.counts, before);

    world.words[StateWord::Year] = 3;
    world.words[StateWord::Month] = 11;
    world.words[StateWord::Week] = 1;
    world.events.SetFeature(CampaignsFeature);
    world.scripts.CheckUnlocks(CheckTime::EachWeek);
    world.scripts.CheckUnlocks(CheckTime::EachMonth);
    const auto open = [](const auto& record) { return record.state == 1; };
    EXPECT_GT(std::ranges::count_if(world.records.contests, open), 3);
    EXPECT_GT(std::ranges::count_if(world.records.campaigns, open), 10);
}
