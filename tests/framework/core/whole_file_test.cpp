#include "framework/core/bytes/whole_file.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <cstddef>
#include <filesystem>
#include <functional>
#include <iostream>
#include <iterator>
#include <string>
#include <thread>
#include <vector>

#include "framework/core/bytes/stream_exception.h"
#include "tests/support/as_somebody.h"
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

TEST_F(WholeFileTest, NothingThatLiesInTheWayStopsWriting) {
    const fs::path leftover = folder / ".save.tmp";
    const struct {
        const char* name;
        std::function<void()> make;
    } cases[] = {
        {"closed",
         [&] { WholeFile::Write(leftover, {}), fs::permissions(leftover, fs::perms(0)); }},
        {"pipe", [&] { mkfifo(leftover.c_str(), 0600); }},
        {"link", [&] { fs::create_symlink(leftover, leftover); }},
        {"folder", [&] { fs::create_directory(leftover); }},
    };
    fs::permissions(folder, fs::perms(0777));
    for (const auto& [name, make] : cases) {
        make();
        const AsSomebody user;
        WholeFile::Write(folder / "save", Bytes{1});
        EXPECT_EQ(WholeFile::Read(folder / "save"), Bytes{1}) << name;
        EXPECT_EQ(Names(), std::vector<std::string>{"save"}) << name;
        fs::remove(folder / "save");
    }

    const int held = open(leftover.c_str(), O_WRONLY | O_CREAT, 0600);
    ASSERT_EQ(flock(held, LOCK_EX), 0);  // by a program that stands still
    WholeFile::Write(folder / "save", Bytes{2});
    close(held);
    EXPECT_EQ(WholeFile::Read(folder / "save"), Bytes{2});
}

TEST_F(WholeFileTest, WhatCannotBeReadIsNotMissing) {
    const fs::path file = folder / "save";
    mkfifo(file.c_str(), 0600);
    EXPECT_THROW(WholeFile::Read(file), StreamException) << "nobody will ever write into it";
    fs::remove(file);
    WholeFile::Write(file, Bytes{1});
    fs::permissions(folder, fs::perms(0711));
    fs::permissions(file, fs::perms(0));
    {
        const AsSomebody user;
        EXPECT_THROW(WholeFile::Read(file), AccessException);
    }
    EXPECT_EQ(WholeFile::Read(file / "inside"), std::nullopt);
}

TEST_F(WholeFileTest, WhatIsTooLongIsNotRead) {
    WholeFile::Write(folder / "save", {});
    fs::resize_file(folder / "save", 300 << 20);
    EXPECT_THROW(WholeFile::Read(folder / "save"), StreamException);
}

// He may keep his saves on another disk.
TEST_F(WholeFileTest, ALinkToAFileStays) {
    const fs::path link = folder / "save";
    WholeFile::Write(folder / "other/save", Bytes{1});
    fs::create_symlink("other/save", link);
    WholeFile::Write(link, Bytes{2});
    EXPECT_EQ(WholeFile::Read(folder / "other/save"), Bytes{2});
    EXPECT_TRUE(fs::is_symlink(link));
}

TEST_F(WholeFileTest, WhatRootMakesInAHomeBelongsToThePlayer) {
    const uid_t player = geteuid() == 0 ? 65534 : geteuid();
    ASSERT_EQ(chown(folder.c_str(), player, getegid()), 0);
    WholeFile::Write(folder / "new/save", Bytes{1});
    for (const char* made : {"new", "new/save"}) {
        struct stat found {};
        ASSERT_EQ(stat((folder / made).c_str(), &found), 0);
        EXPECT_EQ(found.st_uid, player) << made;
    }
}

TEST_F(WholeFileTest, FullDiskLeavesTheOldFile) {
    const fs::path file = folder / "save";
    WholeFile::Write(file, Bytes{1, 2, 3});
    {
        const FullDisk disk(1000);
        EXPECT_THROW(WholeFile::Write(file, Bytes(5000, 9)), DiskFullException);
    }
    EXPECT_EQ(WholeFile::Read(file), (Bytes{1, 2, 3}));
    EXPECT_EQ(Names(), std::vector<std::string>{"save"}) << "no half file stays behind";
}

// From now on no file can be looked at by its name, as on a drive that fails.
static void FailToLook() {
    sock_filter rules[] = {
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_newfstatat, 0, 3),
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, args[3])),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, AT_SYMLINK_NOFOLLOW, 0, 1),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | EIO),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
    };
    const sock_fprog program{std::size(rules), rules};
    prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
    prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program);
}

TEST_F(WholeFileTest, ADriveThatFailsIsToldAndHoldsNothingUp) {
    const auto write = [&] {
        alarm(20);
        FailToLook();
        try {
            WholeFile::Write(folder / "save", Bytes{1});
        } catch (const StreamException& error) {
            std::cerr << error.what();
        }
        _exit(0);
    };
    EXPECT_EXIT(write(), testing::ExitedWithCode(0), "save.tmp: Input/output error");
}

TEST_F(WholeFileTest, ClosedFolderLeavesTheOldFile) {
    const fs::path file = folder / "save";
    WholeFile::Write(file, Bytes{1, 2, 3});
    for (const int permissions : {0555, 0}) {
        fs::permissions(folder, fs::perms(permissions));
        const AsSomebody user;
        EXPECT_THROW(WholeFile::Write(file, Bytes{9}), StreamException);
        EXPECT_THROW(WholeFile::Write(folder / "new/save", Bytes{9}), StreamException);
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
