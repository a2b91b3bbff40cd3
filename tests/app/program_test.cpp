#include <gtest/gtest.h>
#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>
#include <utility>

#include "tests/app/program_run.h"
#include "tests/folders.h"
#include "tests/support/temp_folder.h"

namespace fs = std::filesystem;

namespace {

using Result = ProgramResult;

class ProgramTest : public testing::Test {
  protected:
    Result Run(const std::string& options, const std::string& variables = "") const {
        return RunProgram(folder / "home", options, variables);
    }

    std::string Write(const std::string& name, const std::string& text) const {
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
        return (folder / name).string();
    }

    static std::string Read(const fs::path& path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const TempFolder temporary;
    const fs::path folder = temporary.path;
};

TEST_F(ProgramTest, OneSeedAndOneScriptGiveTheSamePictures) {
    const std::string script = "\"" SOURCE_DIR "/tests/app/first-look.script\"";
    const auto play = [&](const std::string& shots, const std::string& seed) {
        fs::remove_all(folder / "home");  // with the game that was begun
        const Result result = Run("--headless --frames 4000 --input " + script + " --seed " + seed +
                                  " --shots " + (folder / shots).string());
        EXPECT_EQ(result.code, 0);
        EXPECT_EQ(result.output, "");
    };
    play("a", "7");
    play("b", "7");
    play("c", "8");
    for (const char* name : {"loading.png", "title.png", "games.png", "front.png"}) {
        EXPECT_GT(Read(folder / "a" / name).size(), 1000u);
        EXPECT_EQ(Read(folder / "a" / name), Read(folder / "b" / name));
    }
    EXPECT_NE(Read(folder / "a/loading.png"), Read(folder / "c/loading.png"));
    EXPECT_NE(Read(folder / "a/title.png"), Read(folder / "a/later.png"));

    // Without --shots they lie with what the program keeps.
    fs::remove_all(folder / "home");
    EXPECT_EQ(Run("--headless --input " + script).code, 0);
    EXPECT_TRUE(fs::exists(folder / "home/share/shots/front.png"));
}

// By touch alone; each step of the scripts waits for what the one before must bring.
TEST_F(ProgramTest, AShopGoesOnWhereItWasSaved) {
    for (const std::string script : {"first-year", "next-start"}) {
        const Result result = Run("--headless --seed 1 --input \"" SOURCE_DIR "/tests/app/" +
                                  script + ".script\" --shots " + (folder / "shots").string());
        EXPECT_EQ(result.code, 0) << script;
        EXPECT_EQ(result.output, "") << script;
    }
    EXPECT_TRUE(fs::exists(folder / "shots/entered.png"));
}

TEST_F(ProgramTest, WhatItCannotReadEndsItWithOneLineAndCodeTwo) {
    const struct {
        std::string options;
        const char* line;
    } cases[] = {
        {"--fast", "There is no option \"--fast\""},
        {"--size 720", "--size WxH, not with \"720\""},
        {"--size 0x10", "--size WxH, not with \"0x10\""},
        {"--size 9000x10", "--size WxH, not with \"9000x10\": 8192x8192 is the largest"},
        {"--frames many", "--frames N, not with \"many\""},
        {"--seed", "--seed N"},
        {"--set name", "--set NAME=VALUE, not with \"name\""},
        {"--set noSuchThing=1", "\"noSuchThing=1\" is wrong: there is none of this name."},
        {"--set debugDialogs=perhaps", "\"debugDialogs=perhaps\" is wrong"},
        {"--set device.scale=1,5", "\"device.scale=1,5\" is wrong: not a number."},
        {"--answers " + Write("bad.answers", "\tname\t\t#1\n\t\tfirst\n"),
         "bad.answers:2: \"first\" is no row of a list"},
        {"--input /no/such/file", "The file /no/such/file cannot be read."},
        {"--input /", "The file / cannot be read."},
        {"--input /dev/zero", "The file /dev/zero cannot be read."},
        {"--home " + Write("file", ""), "/file/share cannot be read: Not a directory."},
        {"--answers /no/such/file", "The file /no/such/file cannot be read."},
        {"--input " + Write("bad.script", "wait 1\njump\n"),
         "bad.script:2: there is no command \"jump\""},
    };
    for (const auto& known : cases) {
        const Result result = Run("--headless --frames 1 " + known.options);
        EXPECT_EQ(result.code, 2) << known.options;
        EXPECT_NE(result.output.find(known.line), std::string::npos) << result.output;
        EXPECT_EQ(result.output.find('\n'), result.output.size() - 1) << result.output;
    }
}

TEST_F(ProgramTest, WhereItWasStartedMayBeGone) {
    const std::string gone = "\"" + (folder / "gone").string() + "\"";
    const Result result = RunProgram("home", "--headless --frames 1",
                                     "mkdir " + gone + "; cd " + gone + "; rmdir " + gone + ";");
    EXPECT_EQ(result.code, 2);
    EXPECT_EQ(result.output.find('\n'), result.output.size() - 1) << result.output;
}

TEST_F(ProgramTest, ItTellsItsOptions) {
    const Result result = Run("--help");
    EXPECT_EQ(result.code, 0);
    EXPECT_TRUE(result.output.starts_with("--size WxH          the picture in pixels"));
    EXPECT_NE(result.output.find("\n--headless          no window"), std::string::npos);
    EXPECT_FALSE(fs::exists(folder / "home"));
}

TEST_F(ProgramTest, SettingsComeFromTheFileAndTheCommandLine) {
    Write("home/config/settings", "# mine\n\nlogTimings=true\nnonsense\n");
    const Result result = Run("--headless --frames 1 --set device.tablet=true --set landscape=0");
    EXPECT_EQ(result.code, 0);
    EXPECT_NE(result.output.find("/settings: The setting \"nonsense\" is wrong"),
              std::string::npos);
}

// Scripts still read what lies under the marks of the touch areas.
TEST_F(ProgramTest, ADeviceThatLiesHasWidePictures) {
    const std::string script = Write("look.script", "wait \"Play\"\nshot title\nquit\n");
    const Result result = Run("--headless --set landscape=true --set showTouchAreas=true --input " +
                              script + " --shots " + (folder / "shots").string());
    EXPECT_EQ(result.code, 0) << result.output;
    const std::string size("\0\0\x03\x48\0\0\x02\xd0", 8);  // 840 by 720, as PNG files have it
    EXPECT_EQ(Read(folder / "shots/title.png").substr(16, 8), size);
}

TEST_F(ProgramTest, PipesInPlaceOfItsFilesStopNoStart) {
    fs::create_directories(folder / "home/config");
    for (const char* name : {"settings", "prefs"}) {
        ASSERT_EQ(mkfifo((folder / "home/config" / name).c_str(), 0600), 0);
    }
    EXPECT_EQ(Run("--headless --frames 10", "timeout 60").code, 0);
}

// Each of its own files, as a broken disk or another program may leave it.
TEST_F(ProgramTest, DamagedFilesStopNoStartAndLoseNoGame) {
    const std::string server = "http://127.0.0.1:9";  // where nobody answers
    const std::string options = "--headless --seed 1 --set serviceBaseUrl=" + server + " --input ";
    ASSERT_EQ(Run(options + "\"" SOURCE_DIR "/tests/app/first-day.script\"").code, 0);
    Write("home/share/files/installed-pack.csv", "#title,Deutsch\n#tag,de\n#app,25\n");
    Write("home/config/prefs", "s\tpackId\t/deutsch.csv\ns\tselection\t/deutsch.csv\n");
    ASSERT_TRUE(fs::exists(folder / "home/share/files/online.dat"));
    fs::rename(folder / "home", folder / "whole");
    const std::string script = Write("look.script", R"(
wait window 1
answer Select Language		1	Close
tap 220 64
wait 60
wait window 1
key select     # the saved games
wait 10
key escape
wait 10
quit
)");
    using Damage = std::function<void(const fs::path&)>;
    const std::pair<const char*, Damage> damages[] = {
        {"cut", [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); }},
        {"empty", [](const fs::path& file) { fs::resize_file(file, 0); }},
        {"noise", [](const fs::path& file) { std::ofstream(file) << std::string(999, '\xA6'); }},
        {"unreadable",
         [](const fs::path& file) {
             fs::remove(file);
             fs::create_symlink(file.filename(), file);  // a link round itself
         }},
    };
    for (const auto& [name, damage] : damages) {
        fs::remove_all(folder / "home");
        fs::copy(folder / "whole", folder / "home", fs::copy_options::recursive);
        for (const auto& entry : fs::recursive_directory_iterator(folder / "whole")) {
            if (entry.is_regular_file()) {
                damage(folder / "home" / fs::relative(entry.path(), folder / "whole"));
            }
        }
        const fs::path save = folder / "home/share/save/0001";
        const std::string left = Read(save);
        const Result result = Run(options + script);
        EXPECT_EQ(result.code, 0) << name << ": " << result.output;
        EXPECT_EQ(Read(save), left) << name;
    }
}

TEST_F(ProgramTest, WithoutADisplayItSaysSo) {
    for (const char* driver : {"dummy", "offscreen", "no-such-driver"}) {
        const Result result = Run("--frames 1", "SDL_VIDEODRIVER=" + std::string(driver));
        EXPECT_EQ(result.code, 1) << driver;
        EXPECT_TRUE(result.output.starts_with("There is no display to open a window on ("));
        EXPECT_EQ(result.output.find('\n'), result.output.size() - 1) << result.output;
    }
    EXPECT_EQ(Run("--frames 1 --headless", "SDL_VIDEODRIVER=no-such-driver").code, 0);
}

TEST_F(ProgramTest, AFailedScriptOrPictureIsAFailedRun) {
    Result result =
        Run("--headless --input " + Write("wait.script", "wait window 3 2\nshot never\n"));
    EXPECT_EQ(result.code, 1);
    EXPECT_NE(result.output.find("wait.script:1: window 3 did not appear"), std::string::npos);

    result = Run("--headless --input " + Write("shot.script", "shot one\n") + " --shots " +
                 Write("file", "in the way"));
    EXPECT_EQ(result.code, 1);
    EXPECT_NE(result.output.find("/file"), std::string::npos);
}

TEST_F(ProgramTest, ItSaysWhichOfItsFilesIsDamaged) {
    for (const std::string name :
         {"slot00.dat", "slot08.dat", "slot10.dat", "ui.dat", "common.dat"}) {
        const fs::path data = folder / name;
        fs::create_directories(data);
        for (const fs::directory_entry& file : fs::directory_iterator(BUILD_DIR "/data")) {
            fs::create_symlink(file.path(), data / file.path().filename());
        }
        std::string options = "--headless --frames 2000 --data " + data.string();
        if (name.starts_with("slot")) {
            options += " --input " + Write("told.script", "wait window 3\n");
        }
        fs::remove(data / name);
        for (const bool isThere : {false, true}) {
            if (isThere) {
                std::ofstream(data / name) << "damaged";
            }
            const Result result = Run(options);
            EXPECT_EQ(result.code, 1) << name;
            EXPECT_NE(result.output.find(name), std::string::npos) << result.output;
            EXPECT_EQ(result.output.find('\n'), result.output.size() - 1) << result.output;
        }
    }
}

TEST_F(ProgramTest, ADiskWithoutRoomIsToldOfOnceForEachFile) {
#ifdef __SANITIZE_THREAD__
    GTEST_SKIP() << "The thread sanitizer could not write a file of its own.";
#endif
    const Result result = Run("--headless --frames 100", "ulimit -f 0;");
    EXPECT_EQ(result.code, 1);
    EXPECT_EQ(std::ranges::count(result.output, '\n'), 2) << result.output;
}

}  // namespace
