#include <gtest/gtest.h>

#include <filesystem>

#include "game/simulation/saved_games.h"
#include "tests/folders.h"
#include "tests/framework/render/storage/home.h"
#include "tests/game/simulation/test_world.h"

using namespace heron;
namespace fs = std::filesystem;

// The folder holds games as players have saved them, with versions that went out; its README tells
// which. Whoever saves a new field without a form of its own makes them unreadable.
TEST(OldSaves, GoOnAndAreSavedAgain) {
    const Home home;
    int count = 0;
    for (const auto& file : fs::directory_iterator(SOURCE_DIR "/tests/game/simulation/saves")) {
        if (file.path().has_extension()) {
            continue;
        }
        SCOPED_TRACE(file.path().filename());
        fs::remove_all(home.data / "save");
        fs::create_directories(home.data / "save");
        fs::copy_file(file.path(), home.data / "save" / "0003");
        TestWorld world;
        SavedGames games(world);
        games.Start();
        EXPECT_STREQ(world.index.Trouble(0, true), nullptr);
        ASSERT_NO_THROW(games.Load(0, true));
        for (const CharacterRecord& record : world.records.characters) {
            EXPECT_LE(record.skills[CharacterRecord::Stamina],
                      record.SkillOfLevel(CharacterRecord::Stamina));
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
