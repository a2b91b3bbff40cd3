/*
 * Runs the stranger tool on the built data under BUILD_DIR, once through twelve Japanese months
 * and once for a single scene. Each test has a new temporary home, so the two share no files
 * there. Problems come back as strings, and each one becomes a failure of its own.
 */
#include "tools/stranger/stranger.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "framework/core/bytes/whole_file.h"
#include "tests/folders.h"
#include "tests/support/temp_folder.h"
#include "tools/stranger/agreement.h"

namespace heron {
namespace {

TEST(Stranger, PlaysAYearInJapaneseByTouchAlone) {
    const TempFolder home;
    const Strategy& strategy = *FindStrategy("good");
    const TouchedGame game = PlayByTouch({.data = BUILD_DIR "/data",
                                          .home = home.path.string(),
                                          .strategy = strategy,
                                          .isJapanese = true,
                                          .months = 12});
    for (const std::string& fault : game.faults) {
        ADD_FAILURE() << fault;
    }
    // The faults above do not end the test, so they are told even when this count stops it. Twelve
    // months must give exactly one year.
    ASSERT_EQ(game.years.size(), 1U);
    const GameFiles files = GameFiles::LoadFrom([](const std::string& archive) {
        return WholeFile::Read(std::filesystem::path(BUILD_DIR "/data") / archive);
    });
    for (const std::string& difference : CompareYears(game.years, files, strategy)) {
        ADD_FAILURE() << difference;
    }
}

TEST(Stranger, ShowsOneScene) {
    const TempFolder home;
    const TempFolder pictures;
    const std::filesystem::path old = pictures.path / "3.png";  // of a longer scene
    // An empty file stands in for an earlier, longer run; SeeScene has to remove it, as the last
    // check demands.
    WholeFile::Write(old, {});
    constexpr int32_t HalfABoat = 225;
    EXPECT_EQ(SeeScene({.data = BUILD_DIR "/data",
                        .home = home.path.string(),
                        .strategy = *FindStrategy("good")},
                       HalfABoat, pictures.path),
              std::set<std::string>());
    EXPECT_GT(std::filesystem::file_size(pictures.path / "2.png"), 1000U);
    EXPECT_FALSE(std::filesystem::exists(old));
}

}  // namespace
}  // namespace heron
