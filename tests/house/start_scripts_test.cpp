#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "tests/folders.h"
#include "tests/support/temp_folder.h"

// ./play and ./check with a project of one file in place of the game, on a machine that has all
// packages: a test never installs any.

namespace fs = std::filesystem;

namespace {

struct Result {
    int code;
    std::string output;
};

class StartScripts : public testing::Test {
  protected:
    StartScripts() {
        fs::create_directories(project / "cmake");
        for (const char* file : {"play", "check", "cmake/setup.sh"}) {
            fs::copy_file(fs::path(SOURCE_DIR) / file, project / file);
        }
        Write("CMakeLists.txt",
              "cmake_minimum_required(VERSION 3.24)\n"
              "project(small LANGUAGES CXX)\n"
              "option(HERON_WARNINGS_STOP \"\" ON)\n"
              "add_compile_options(-Wall $<$<BOOL:${HERON_WARNINGS_STOP}>:-Werror>)\n"
              "add_executable(packer game.cpp)\n"
              "add_executable(game game.cpp)\n"
              "enable_testing()\n"
              "add_test(NAME game COMMAND game)\n");
        WriteGame("first", "");
        fs::create_directory(folder / "machine");
        WriteCommand("machine/dpkg-query", "printf ' %s/installed ' \"$@\"");
        WriteCommand("machine/apt-get", "exit 1");
    }

    void WriteCommand(const std::string& name, const std::string& script) const {
        std::ofstream(folder / name) << "#!/bin/sh\n" << script << '\n';
        fs::permissions(folder / name, fs::perms::owner_all);
    }

    void Write(const std::string& name, const std::string& text) const {
        std::ofstream(project / name) << text;
    }

    // A game that prints a word, where it was started and its first option.
    void WriteGame(const std::string& word, const std::string& more) const {
        Write("game.cpp",
              "#include <cstdio>\n#include <unistd.h>\n"
              "int main(int, char** options) {\n" +
                  more + "char here[4096];\nstd::printf(\"" + word +
                  " %s %s\\n\", getcwd(here, sizeof here), options[1]);\n}\n");
    }

    Result Run(const std::string& command) const {
        const std::string line = "cd \"" + folder.string() +
                                 "\" && PATH=\"$PWD/machine:$PATH\" && (" + command + ") 2>&1";
        FILE* pipe = popen(line.c_str(), "r");
        std::string output;
        for (int byte; (byte = fgetc(pipe)) != EOF;) {
            output += static_cast<char>(byte);
        }
        const int status = pclose(pipe);
        return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, output};
    }

    const TempFolder temporary;
    const fs::path folder = fs::canonical(temporary.path);
    fs::path project = folder / "the cook's shop";
};

TEST_F(StartScripts, AProjectStartsWhereverItLies) {
    const std::string here = " " + folder.string() + " -x\n";
    EXPECT_TRUE(Run("\"the cook's shop/play\" -x").output.ends_with("first" + here));
    EXPECT_EQ(Run("\"the cook's shop/play\" -x").output, "first" + here) << "nothing to build";

    fs::copy(project, folder / "copy", fs::copy_options::recursive);
    fs::create_symlink("copy/play", folder / "link");
    project = folder / "copy";
    WriteGame("second", "");
    EXPECT_TRUE(Run("./link -x").output.ends_with("second" + here));

    fs::rename(project, folder / "renamed");
    EXPECT_TRUE(Run("renamed/play -x").output.ends_with("second" + here));
    EXPECT_EQ(Run("\"the cook's shop/play\" -x").output, "first" + here);
}

TEST_F(StartScripts, WarningsStopTheCheckAndNotTheGame) {
    WriteGame("first", "int forgotten;\n");
    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(Run("\"the cook's shop/play\"").code, 0);
        const Result check = Run("\"the cook's shop/check\"");
        EXPECT_EQ(check.code, 1);
        EXPECT_NE(check.output.find("forgotten"), std::string::npos) << check.output;
    }
    WriteGame("first", "int 1;\n");
    EXPECT_EQ(Run("\"the cook's shop/play\"").code, 1);
}

TEST_F(StartScripts, WithoutRightsTheyNameTheCommandForRoot) {
    // A machine with these commands only.
    fs::create_directory(folder / "bin");
    for (const char* name : {"cat", "dirname", "readlink"}) {
        fs::create_symlink(fs::path("/usr/bin") / name, folder / "bin" / name);
    }
    WriteCommand("bin/id", "echo 1000");
    WriteCommand("bin/dpkg-query", "echo ' cmake/installed '; exit 1");
    const Result result = Run("PATH=\"$PWD/bin\"; \"the cook's shop/play\"");
    EXPECT_EQ(result.code, 1);
    EXPECT_NE(result.output.find("apt-get install --no-install-recommends ninja-build g++"),
              std::string::npos)
        << result.output;
    EXPECT_FALSE(fs::exists(project / "build"));
}

}  // namespace
