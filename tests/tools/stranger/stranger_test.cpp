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
    ASSERT_EQ(game.years.size(), 1U);
    const GameFiles files = GameFiles::LoadFrom([](const std::string& archive) {
        return WholeFile::Read(std::filesystem::path(BUILD_DIR "/data") / archive);
    });
    for (const std::string& difference : CompareYears(game.years, files, strategy)) {
        ADD_FAILURE() << difference;
    }
}

}  // namespace
}  // namespace heron
