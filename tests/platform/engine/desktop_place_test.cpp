#include "platform/engine/desktop_place.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/program/folders.h"
#include "tests/support/temp_folder.h"

namespace engine {

namespace {

TEST(DesktopPlaceTest, TheNextStartFindsItUnlessItMakesNoSense) {
    const TempFolder home;
    heron::Folders::Use({"", "", home.path, ""});
    EXPECT_FALSE(DesktopPlace::Load());

    const DesktopPlace place{-20, 40, 800, 600, DesktopPlace::Desktop};
    place.Save();
    const auto loaded = DesktopPlace::Load();
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->x, -20);
    EXPECT_EQ(loaded->y, 40);
    EXPECT_EQ(loaded->width, 800);
    EXPECT_EQ(loaded->height, 600);
    EXPECT_EQ(loaded->extent, DesktopPlace::Desktop);

    for (const char* text :
         {"", "1 2 3", "1 2 0 600 0", "1 2 1 1 0", "1 2 800 600 7", "1 2 99999999999 600 0"}) {
        heron::WholeFile::Write(home.path / "window", heron::AsBytes(text));
        EXPECT_FALSE(DesktopPlace::Load()) << text;
    }
    std::filesystem::remove(home.path / "window");
    mkfifo((home.path / "window").c_str(), 0600);
    EXPECT_FALSE(DesktopPlace::Load()) << "nobody will ever write into it";
    heron::Folders::Use({});
}

}  // namespace

}  // namespace engine
