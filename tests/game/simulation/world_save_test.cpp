#include <gtest/gtest.h>

#include <limits>

#include "framework/data/codec/data_format_exception.h"
#include "game/characters/action.h"
#include "tests/game/characters/map/test_map.h"
#include "tests/game/simulation/managed_world.h"

using namespace heron;

namespace {

void TickBoth(World& one, World& other, int ticks) {
    for (int i = 0; i < ticks; i++) {
        one.Tick();
        other.Tick();
    }
}

}  // namespace

TEST(WorldSave, AtAnyTickTheLoadedGameGoesOnAsTheSavedOne) {
    ManagedWorld world(3);
    TestWorld other(99);
    for (int round = 0; round < 60; round++) {
        world.Play(round * 13);
        if (round % 3 == 0) {
            world.Rebuild();
        }
        const DataTable saved = world.Pack();
        other.Unpack(saved);
        ASSERT_EQ(other.Pack(), saved) << round;
        other.random = world.random;
        TickBoth(world, other, 300);
        ASSERT_EQ(other.Pack(), world.Pack()) << round;
    }
    const int32_t months = world.words[StateWord::MonthsPlayed] + 12;
    while (world.words[StateWord::MonthsPlayed] < months) {
        TickBoth(world, other, 100);
    }
    EXPECT_EQ(other.Pack(), world.Pack());
    EXPECT_EQ(world.index.Log(), "");
}

// Rows come to the end of the tables with a new version of the game.
TEST(WorldSave, OlderSavesFitLongerTables) {
    auto shorter = std::make_shared<RecordTables>(*SourceTables());
    shorter->events.pop_back();
    shorter->characters.pop_back();
    shorter->furniture.pop_back();
    shorter->items.pop_back();
    shorter->contests.pop_back();
    shorter->arrangements.pop_back();
    shorter->growth.pop_back();
    shorter->campaigns.pop_back();
    World old(shorter, SourceMap());
    old.NewGame(0, "Old Heron");
    for (int tick = 0; tick < 6000; tick++) {
        old.Tick();
    }
    TestWorld world;
    world.Unpack(old.Pack());
    EXPECT_EQ(world.words.shopName, "Old Heron");
    EXPECT_EQ(world.people.Guests().size(), old.people.Guests().size());
    EXPECT_EQ(world.records.items.back().state, ItemRecord::Locked);
    EXPECT_NE(world.TickToPhase(Closed), -1);
    EXPECT_EQ(world.index.Log(), "");

    const DataTable before = old.Pack();
    EXPECT_THROW(old.Unpack(world.Pack()), DataFormatException);
    EXPECT_EQ(old.Pack(), before);
}

// What only tells is told again; what gives has given.
TEST(WorldSave, AScriptWhoseWindowIsOpenGoesOnAfterALoad) {
    struct Case {
        std::vector<int32_t> command;
        MenuMode window;
        bool comesAgain;
    };
    const std::vector<Case> cases = {{{2, 3}, MenuMode::Conversation, true},
                                     {{18, 1, 3}, MenuMode::Applicants, true},
                                     {{12, 28, 1}, MenuMode::NewThing, false}};
    constexpr int32_t FirstParameter = std::numeric_limits<int32_t>::min();
    auto tables = std::make_shared<RecordTables>(*SourceTables());
    for (const Case& test : cases) {
        SCOPED_TRACE("command " + std::to_string(test.command[0]));
        for (EventRecord& event : tables->events) {
            event.commands.clear();
        }
        tables->events[300].commands = {{0, 100}, test.command, {0, FirstParameter}};
        World world(tables, SourceMap());
        World other(tables, SourceMap());
        world.NewGame(0, "Grey Heron");
        other.isUnattended = false;
        world.events.PostEvent(300, {}, {900});
        world.scripts.RunPosted();
        const ScreenRequest shown = *world.notices.OpenRequest();
        ASSERT_EQ(shown.mode, test.window);
        other.Unpack(world.Pack());
        other.Tick();
        EXPECT_EQ(other.accounts.Money(), test.comesAgain ? 500100 : 501000);
        const std::optional<ScreenRequest> again = other.notices.OpenRequest();
        EXPECT_EQ(again.has_value(), test.comesAgain);
        if (again) {
            EXPECT_EQ(again->mode, test.window);
            EXPECT_EQ(again->about, shown.about) << "who applied stays";
            other.scripts.CloseRequest(again->number);
        }
        EXPECT_EQ(other.accounts.Money(), 501000);
        EXPECT_EQ(other.records.Furniture(28).state, world.records.Furniture(28).state);
    }
}

// Sums just below what a save may hold, or what a person is about to do with a number of his own.
TEST(WorldSave, WhatIsTakenCanBeSavedAgain) {
    TestWorld world;
    for (const StateWord sum : {StateWord::ColourTick, StateWord::LaneTick, StateWord::OpenMoney}) {
        world.words[sum] = 999999999;
    }
    std::fill_n(world.events.counts.begin(), world.records.events.size(), 1000000000);
    world.accounts.longs[0] = 1000000000000000;
    world.Unpack(world.Pack());
    world.accounts.TakeSale(500);
    world.events.PostEvent(GameEvent::NoSeat);
    for (int tick = 0; tick < 50; tick++) {
        world.Tick();
    }
    world.Check(world.Pack());

    Agent& guest = world.people.SpawnAgent(Agent::Guest, 1);
    for (const Action& action : {Action(act::Turn{109}), Action(act::SetPace{3})}) {
        guest.actions = {action};
        EXPECT_THROW(world.Pack(), DataFormatException);
    }
}

TEST(WorldSave, DamageIsRefusedOrPlayedOn) {
    ManagedWorld good(4);
    good.Play(2500);
    const DataTable saved = good.Pack();
    TestWorld world;
    RandomSource random(1);
    int refused = 0;
    for (int round = 0; round < 100; round++) {
        DataTable damaged = saved;
        damaged.ints[random.NextInt(StateWords::Count)] += random.NextInt(3) - 1;
        Bytes& section = *damaged.blobs[static_cast<size_t>(round) % saved.blobs.size()];
        for (int i = 0; i < 3 && !section.empty(); i++) {
            section[random.NextInt(static_cast<int32_t>(section.size()))] =
                static_cast<uint8_t>(random.NextInt(256));
        }
        try {
            world.Unpack(damaged);
        } catch (const std::runtime_error&) {
            refused++;
        }
        const DataTable taken = world.Pack();
        world.Unpack(taken);
        ASSERT_EQ(world.Pack(), taken) << round;
        for (int tick = 0; tick < 50; tick++) {
            world.Tick();
        }
        ASSERT_NO_THROW(world.Check(world.Pack())) << round;
    }
    EXPECT_GT(refused, 30);
    EXPECT_LT(refused, 90);
    EXPECT_EQ(world.index.Log(), "");
}
