#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "game/data/small_records.h"
#include "game/simulation/saved_games.h"
#include "tests/folders.h"
#include "tests/framework/render/storage/home.h"
#include "tests/game/simulation/test_world.h"

using namespace heron;
namespace fs = std::filesystem;

namespace {

const fs::path Saves = SOURCE_DIR "/tests/game/simulation/saves";

// Puts a save where the automatic one of the first game lies.
void Put(const fs::path& save, const Home& home) {
    fs::remove_all(home.data / "save");
    fs::create_directories(home.data / "save");
    fs::copy_file(save, home.data / "save" / "0003");
}

}  // namespace

// The folder holds games as players have saved them, with versions that went out; its README tells
// which. Whoever saves a new field without a form of its own makes them unreadable.
TEST(OldSaves, GoOnAndAreSavedAgain) {
    const Home home;
    int count = 0;
    for (const auto& file : fs::directory_iterator(Saves)) {
        if (file.path().has_extension()) {
            continue;
        }
        SCOPED_TRACE(file.path().filename());
        Put(file.path(), home);
        TestWorld world;
        SavedGames games(world);
        games.Start();
        EXPECT_STREQ(world.index.Trouble(0, true), nullptr);
        ASSERT_NO_THROW(games.Load(0, true));
        // Cooks are as good and as dear as in new games.
        for (const CharacterRecord& record : world.records.characters) {
            if (record.HasFlag(CharacterRecord::Applicant)) {
                for (size_t skill = 0; skill < record.skills.size(); skill++) {
                    EXPECT_EQ(record.skills[skill], record.SkillOfLevel(skill)) << record.name;
                }
                EXPECT_EQ(record.wage, record.WageOfLevel()) << record.name;
            }
        }
        const int32_t months = world.words[StateWord::MonthsPlayed];
        for (int tick = 0; tick < 10000; tick++) {
            world.Tick();
        }
        EXPECT_GT(world.words[StateWord::MonthsPlayed], months);
        games.Save(true);
        TestWorld next;
        SavedGames(next).Load(0, true);
        EXPECT_EQ(next.Pack(), world.Pack());
        EXPECT_EQ(world.index.Log(), "");
        count++;
    }
    EXPECT_GE(count, 7);
}

// Its version had none of the scenes that speak of a cup or a trip. This shop has won and done it
// all, so each of them could come at once.
TEST(OldSaves, HearNewScenesOneByOne) {
    const Home home;
    Put(Saves / "year-6", home);
    TestWorld world;
    SavedGames(world).Load(0, true);
    const std::vector<int32_t> before = world.events.counts;
    const auto isNew = [&](const EventRecord& event) {
        return event.checkTime == static_cast<int32_t>(CheckTime::EachHour) &&
               before[event.id] == 0 && world.events.EventSeen(event.id);
    };
    std::ptrdiff_t told = 0;
    for (int month = 0; month < 12; month++) {
        const int32_t played = world.words[StateWord::MonthsPlayed];
        world.TickUntil([&] { return world.words[StateWord::MonthsPlayed] > played; });
        const std::ptrdiff_t all = std::ranges::count_if(world.records.events, isNew);
        EXPECT_LE(all - told, 3) << "month " << month;
        told = all;
    }
    for (const char* title : {"Tilly of The Soup Ladle", "Fritz of The Frying Pan",
                              "The listening bowl", "Nine stars"}) {
        const auto scene = std::ranges::find(world.records.events, title, &EventRecord::name);
        ASSERT_NE(scene, world.records.events.end()) << title;
        EXPECT_TRUE(isNew(*scene)) << title;
    }
}
