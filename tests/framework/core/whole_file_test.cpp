#include "framework/core/bytes/whole_file.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>
#include <thread>
#include <vector>

#include "framework/core/bytes/stream_exception.h"
#include "tests/support/full_disk.h"
#include "tests/support/temp_folder.h"

namespace heron {
namespace {

namespace fs = std::filesystem;

class WholeFileTest : public testing::Test {
  protected:
    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (const auto& entry : fs::directory_iterator(folder)) {
            names.push_back(entry.path().filename());
        }
        return names;
    }

    TempFolder temporary;
    const fs::path& folder = temporary.path;
};

TEST_F(WholeFileTest, WritesAndReads) {
    const fs::path file = folder / "a/b/save";
    EXPECT_EQ(WholeFile::Read(file), std::nullopt);
    WholeFile::Write(file, Bytes{1, 2, 3});
    EXPECT_EQ(WholeFile::Read(file), (Bytes{1, 2, 3}));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms(0600));
    EXPECT_EQ(fs::status(folder / "a").permissions(), fs::perms(0700));

    WholeFile::Write(file, {});
    EXPECT_EQ(WholeFile::Read(file), Bytes());
    const Bytes large(200000, 7);
    WholeFile::Write(file, large);
    EXPECT_EQ(WholeFile::Read(file), large);
    EXPECT_THROW(WholeFile::Read(folder), StreamException);
}

TEST_F(WholeFileTest, LeftoverOfACrashIsNoObstacle) {
    const fs::path leftover = folder / ".save.tmp";
    WholeFile::Write(leftover, Bytes(1000, 9));
    WholeFile::Write(folder / "save", Bytes{1});
    EXPECT_EQ(WholeFile::Read(folder / "save"), Bytes{1});
    EXPECT_EQ(Names(), std::vector<std::string>{"save"});
}

TEST_F(WholeFileTest, FullDiskLeavesTheOldFile) {
    const fs::path file = folder / "save";
    WholeFile::Write(file, Bytes{1, 2, 3});
    {
        const FullDisk disk(1000);
        EXPECT_THROW(WholeFile::Write(file, Bytes(5000, 9)), StreamException);
    }
    EXPECT_EQ(WholeFile::Read(file), (Bytes{1, 2, 3}));
    EXPECT_EQ(Names(), std::vector<std::string>{"save"}) << "no half file stays behind";
}

TEST_F(WholeFileTest, ClosedFolderLeavesTheOldFile) {
    const fs::path file = folder / "save";
    WholeFile::Write(file, Bytes{1, 2, 3});
    const bool isRoot = geteuid() == 0;  // who may write everywhere
    for (const int permissions : {0555, 0}) {
        fs::permissions(folder, fs::perms(permissions));
        if (isRoot) {
            ASSERT_EQ(seteuid(65534), 0);
        }
        EXPECT_THROW(WholeFile::Write(file, Bytes{9}), StreamException);
        EXPECT_THROW(WholeFile::Write(folder / "new/save", Bytes{9}), StreamException);
        if (isRoot) {
            ASSERT_EQ(seteuid(0), 0);
        }
    }
    fs::permissions(folder, fs::perms(0700));
    EXPECT_EQ(WholeFile::Read(file), (Bytes{1, 2, 3}));
    EXPECT_EQ(Names(), std::vector<std::string>{"save"});
}

TEST_F(WholeFileTest, WritersOfOneFileTakeTurns) {
    const fs::path file = folder / "save";
    const size_t size = 100000;
    std::vector<std::thread> writers;
    for (uint8_t fill = 1; fill <= 4; fill++) {
        writers.emplace_back([&file, fill] {
            for (int i = 0; i < 25; i++) {
                WholeFile::Write(file, Bytes(size, fill));
            }
        });
    }
    for (int i = 0; i < 200; i++) {
        if (const std::optional<Bytes> bytes = WholeFile::Read(file)) {
            ASSERT_EQ(*bytes, Bytes(size, bytes->at(0))) << "a mixture or a part of a file";
        }
    }
    for (std::thread& writer : writers) {
        writer.join();
    }
    EXPECT_EQ(Names(), std::vector<std::string>{"save"});
}

}  // namespace
}  // namespace heron
