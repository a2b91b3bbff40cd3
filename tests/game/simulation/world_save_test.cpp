#include <gtest/gtest.h>

#include "framework/data/codec/data_format_exception.h"
#include "tests/game/characters/random_builder.h"
#include "tests/game/characters/test_map.h"
#include "tests/game/simulation/test_world.h"
#include "tools/play/strategy.h"

using namespace heron;

namespace {

// A shop that somebody runs: he answers its windows, buys, builds, hires and invents.
struct ManagedWorld : TestWorld {
    Manager manager{*this, FindStrategy("good")->ambition};
    RandomBuilder builder{map, records, 1};
    int32_t hour = -1;

    using TestWorld::TestWorld;

    void Play(int ticks) {
        for (int i = 0; i < ticks; i++) {
            CloseAll();
            const int32_t now = calendar.GetClockTime() / 3600;
            if (now != hour) {
                manager.LookAtShop();
                CloseAll();
                hour = now;
            }
            Tick();
        }
        CloseAll();
    }

    // What the player does last before he saves. People find out about it afterwards.
    void Rebuild() {
        manager.LookAtShop();
        for (int i = 0; i < 3; i++) {
            builder.Act();
        }
        builder.BuildMissing();
        CloseAll();
    }

  private:
    void CloseAll() {
        while (const std::optional<Notices::Request> request = notices.TakeRequest()) {
            if (!manager.Answer(*request)) {
                CloseUnseen(*request);
            }
        }
        dishes.Update();
        scripts.RunPosted();
    }
};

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
    EXPECT_EQ(world.records.items.back().state, 0);
    EXPECT_NE(world.TickToPhase(Closed), -1);
    EXPECT_EQ(world.index.Log(), "");

    const DataTable before = old.Pack();
    EXPECT_THROW(old.Unpack(world.Pack()), DataFormatException);
    EXPECT_EQ(old.Pack(), before);
}

TEST(WorldSave, AScriptWhoseWindowWasOpenGoesOn) {
    TestWorld world;
    world.isUnattended = false;
    world.TickUntil([&] { return world.notices.HasRequest(); });
    ASSERT_TRUE(world.notices.Requests()[0].rest);
    TestWorld other(2);
    other.isUnattended = false;
    other.Unpack(world.Pack());
    EXPECT_FALSE(other.notices.HasRequest());
    other.Tick();
    world.CloseUnseen(*world.notices.TakeRequest());
    EXPECT_NE(other.AskedFor(), -1);
    EXPECT_EQ(other.AskedFor(), world.AskedFor());
}
