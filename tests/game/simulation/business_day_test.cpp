#include <gtest/gtest.h>

#include "game/characters/action.h"
#include "game/data/shop_text.h"
#include "tests/game/simulation/test_world.h"

using namespace heron;

TEST(BusinessDay, AnEmptyShopOpensAndClosesByTheClock) {
    TestWorld world;
    world.KeepStreetEmpty();
    world.Tick();
    EXPECT_EQ(world.words[StateWord::Phase], Open);

    EXPECT_EQ(world.TickToPhase(Closing) + 1, 3241);
    EXPECT_EQ(world.words[StateWord::Month], 4);
    EXPECT_EQ(world.calendar.GetClockTime() / 3600, 23);

    for (int season = 0; season < 2; season++) {
        world.TickToPhase(Closed);
        world.TickToPhase(Open);
    }
    const int day = world.TickToPhase(Closing);
    const int staffGoesHome = world.TickToPhase(Closed);
    EXPECT_EQ(staffGoesHome, 41);
    EXPECT_EQ(day + staffGoesHome + world.TickToPhase(Open), 5162);
}

TEST(BusinessDay, KnowsWhatTheFinalScoreComesBefore) {
    TestWorld world;
    world.KeepStreetEmpty();
    world.Tick();
    EXPECT_FALSE(world.businessDay.EndsWithin(9999)) << "there are years to come";
    world.words[StateWord::Year] = 15;
    world.words[StateWord::Month] = 2;
    world.words[StateWord::Week] = 3;
    world.words[StateWord::Ticks] = 4 * 14400;  // 22:00
    int32_t steps = 1;
    while (!world.businessDay.EndsWithin(steps)) {
        steps++;
    }
    // What is told meanwhile takes some steps of its own.
    const auto build = [&](CellPos cell, int32_t ticks) {
        world.map.PlaceObject(FurnitureType::Reception, 0, cell, false);
        Facility& thing = *world.map.cells.FacilityAt(cell);
        thing.buildTicks = ticks;
        return Link<Facility>(&thing);
    };
    const Link<Facility> late = build({12, 12}, steps), inTime = build({14, 12}, steps - 5);
    EXPECT_EQ(world.TickUntil([&] { return world.words[StateWord::Finished] == 1; }), steps);
    EXPECT_FALSE(late->IsFinished());
    EXPECT_TRUE(inTime->IsFinished());
    EXPECT_FALSE(world.businessDay.EndsWithin(9999)) << "there is only one final score";
}

TEST(BusinessDay, TheClockWaitsForTheLastGuestButNotForever) {
    TestWorld world;
    world.KeepStreetEmpty();
    Agent& guest = world.people.SpawnAgent(Agent::Guest, 0);
    guest.SetPosition(0, CellCenter({8, 13}));
    guest.QueueAction(act::Wait{1000000});
    const Link<Agent> stays(&guest);

    world.TickUntil([&] { return world.calendar.GetSeasonHour() == 71; });
    EXPECT_EQ(world.words[StateWord::Phase], Open);
    EXPECT_EQ(world.businessDay.TicksOfStep(), 120);
    world.TickUntil([&] { return world.words[StateWord::Month] == 5; });
    EXPECT_EQ(world.businessDay.TicksOfStep(), 0);
    const int waited = world.TickToPhase(Closing);
    EXPECT_GT(waited, 1190);
    EXPECT_LT(waited, 1210);
    EXPECT_FALSE(stays);
}

TEST(BusinessDay, StaffWhoCannotGoHomeAreThereAllTheSame) {
    TestWorld world;
    world.KeepStreetEmpty();
    world.TickToPhase(Closing);
    world.people.Staff()[0]->actions = {act::Wait{1000000}};
    const int waited = world.TickToPhase(Closed);
    EXPECT_GT(waited, 190);
    EXPECT_LE(waited, 200);
}

TEST(BusinessDay, SeasonsGoOnWithTheWholeShopBuiltOver) {
    TestWorld world;
    world.Tick();
    for (int32_t row = 6; row < 14; row++) {
        for (int32_t column = 8; column < 16; column++) {
            world.map.PlaceObject(FurnitureType::Bench, 0, {column, row}, true);
        }
    }
    world.map.RemoveObject({12, 14});
    for (int season = 0; season < 4; season++) {
        EXPECT_NE(world.TickToPhase(Closed), -1);
        EXPECT_NE(world.TickToPhase(Open), -1);
    }
}

TEST(BusinessDay, UpkeepAndWagesAreOneBooking) {
    TestWorld world;
    const TimeStep night = world.StepTo(5, 3600 + 2700);
    world.businessDay.PayMonthlyCosts(world.StepTo(5, 3600), {});
    EXPECT_FALSE(world.notices.TakeNews());
    const auto upkeep = static_cast<int32_t>(world.businessDay.MonthlyUpkeep());
    EXPECT_EQ(upkeep, 3200);
    world.businessDay.PayMonthlyCosts(night, {});
    EXPECT_EQ(world.notices.TakeNews()->command, (std::vector<int32_t>{35, -3200, 3, 0, 4}));
    world.businessDay.PayMonthlyCosts(night, {4, 5});
    EXPECT_EQ(world.notices.TakeNews()->command, (std::vector<int32_t>{35, -3200, 3, -2400, 4}));

    const auto isToldWith = [&](int64_t money) {
        world.accounts.longs[0] = 5600;
        world.businessDay.PayMonthlyCosts(night, {4, 5});
        world.accounts.longs[0] = money;  // the news has waited for other news
        while (!world.notices.FloatingTexts().empty()) {
            world.notices.TickFloatingTexts();
        }
        world.scripts.ShowNews();
        return FillText(world.notices.FloatingTexts().at(0).text);
    };
    EXPECT_EQ(isToldWith(5600), "5,600 for upkeep and wages.");
    EXPECT_EQ(isToldWith(5599), "5,600 for upkeep and wages. We are in debt.");
}
