#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <map>
#include <thread>

#include "tests/app/player.h"
#include "tests/app/test_display.h"

namespace fs = std::filesystem;

namespace heron {
namespace {

// A player at a desktop that can end the program at any moment, and does not ask it first.
class EndedGameTest : public PlayerTest {
  protected:
    EndedGameTest() {
        Play(
            "wait window 1\ntap \"Play\"\nanswer \tHarbour Roll\t\t#1\ntap \"New game\"\n"
            "wait window 4\ntap 60 10 until window 2\nquit\n");
        begun = Saves();
    }
    ~EndedGameTest() override {
        if (program > 0) {
            kill(program, SIGKILL);
            waitpid(program, nullptr, 0);
        }
    }

    // Returns when he has played for a moment.
    void PlayOn(const std::string& then, const std::vector<std::string>& options,
                const std::function<void()>& surround) {
        Start(GoOn(begun) + "wait window 2\nwait 20\n" + then + "shot playing\nwait 999999999\n",
              options, surround);
        ASSERT_TRUE(Waits([&] { return fs::exists(data + "/shots/playing.png"); }));
    }

    // `surround` runs in the new process.
    void Start(const std::string& script, const std::vector<std::string>& options,
               const std::function<void()>& surround) {
        std::vector<std::string> words{"game",   "--size", "240x280", "--seed",     "1",
                                       "--home", home,     "--input", Write(script)};
        words.insert(words.end(), options.begin(), options.end());
        std::vector<char*> arguments;
        for (std::string& word : words) {
            arguments.push_back(word.data());
        }
        arguments.push_back(nullptr);
        program = fork();
        if (program == 0) {
            surround();
            execv(BUILD_DIR "/game", arguments.data());
            _exit(127);
        }
    }

    static void ShowOn(const TestDisplay& display) {
        setenv("DISPLAY", display.name.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        setenv("LSAN_OPTIONS", "detect_leaks=0", 1);  // the desktop's libraries have some
    }

    void ExpectSaved() {
        int status = -1;
        ASSERT_TRUE(Waits([&] { return waitpid(program, &status, WNOHANG) != 0; }));
        program = -1;
        ASSERT_EQ(status, 0);
        const Saves left;
        ASSERT_GT(left.automatic, begun.Newest());
        GoOnFrom(left);
    }

    // False when it has not come after a time that is long for any machine.
    static bool Waits(const std::function<bool()>& come) {
        using Time = std::chrono::steady_clock;
        for (const auto end = Time::now() + std::chrono::minutes(3); Time::now() < end;) {
            if (come()) {
                return true;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return false;
    }

    Saves begun;
    pid_t program = -1;
};

TEST_F(EndedGameTest, AClosedTerminalSaves) {
    // Nobody reads the log any more, and the shell and the system both tell of the end.
    fs::create_directories(home + "/config");
    std::ofstream(home + "/config/settings") << "something for the log\n";
    PlayOn("", {"--headless"}, [] {
        int log[2];
        if (pipe(log) == 0) {
            dup2(log[1], 2);
            close(log[0]);
            close(log[1]);
        }
    });
    kill(program, SIGHUP);
    kill(program, SIGHUP);
    ExpectSaved();
}

TEST_F(EndedGameTest, AMinimisedGameSavesWhenItIsToldToEnd) {
    PlayOn("pause\n", {"--headless"}, [] {});
    kill(program, SIGTERM);
    ExpectSaved();
}

TEST_F(EndedGameTest, ALostWindowSaves) {
    TestDisplay display;
    // Without standard streams the display must not take their place: a line of log would end it.
    const auto surround = [&] {
        ShowOn(display);
        for (int stream = 0; stream <= 2; ++stream) {
            close(stream);
        }
    };
    PlayOn("", {}, surround);
    for (const char* stream : {"0", "1", "2"}) {
        EXPECT_EQ(fs::read_symlink("/proc/" + std::to_string(program) + "/fd/" + stream),
                  "/dev/null");
    }
    display.DestroyWindows();
    ASSERT_NO_FATAL_FAILURE(ExpectSaved());

    fs::remove_all(data + "/shots");
    begun = Saves();
    PlayOn("", {}, surround);
    display.End();
    ExpectSaved();
}

// A second click on the window's button may come before he has read that the shop cannot be saved.
// It loses nothing, and needs no other click once there is room on the disk.
TEST_F(EndedGameTest, AWindowClosedAgainTriesAgainToSave) {
    const TestDisplay display;
    const std::string log = home + "/log";
    PlayOn("", {}, [&] {
        ShowOn(display);
        dup2(open(log.c_str(), O_WRONLY | O_CREAT, 0600), 2);
    });
    fs::rename(data + "/save", data + "/away");
    std::ofstream(data + "/save") << "in the way";
    for (const int clicks : {1, 2}) {
        display.CloseWindows();
        ASSERT_TRUE(Waits([&] {
            std::ifstream file(log);
            const std::string text(std::istreambuf_iterator<char>(file), {});
            return std::ranges::count(text, '\n') == clicks;
        }));
    }
    fs::remove(data + "/save");
    fs::rename(data + "/away", data + "/save");
    display.CloseWindows();
    ExpectSaved();
}

// Two would write over each other's games and settings, and a setting could move them elsewhere.
TEST_F(EndedGameTest, ASecondProgramLeavesAnOpenGameAlone) {
    const TestDisplay display;
    const std::string look = folder.path / "look", answers = folder.path / "answers";
    std::ofstream(look) << "shot second\n";
    std::ofstream(answers) << "\t\t\tOK\n";
    const auto files = [&] {
        std::map<std::string, fs::file_time_type> found;
        for (const auto& entry : fs::recursive_directory_iterator(home)) {
            found[entry.path()] = fs::last_write_time(entry.path());
        }
        return found;
    };
    PlayOn("pause\n", {"--headless"}, [] {});
    const auto before = files();
    const std::string onDisplay =
        "SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy DISPLAY=" + display.name +
        " LSAN_OPTIONS=detect_leaks=0";
    for (const std::string options : {"--headless", "--headless --set usePersistentFolder=1",
                                      "--answers ", "--headless --set device.language=ja"}) {
        const bool hasWindow = options.ends_with(' ');
        const ProgramResult second =
            RunProgram(home, options + (hasWindow ? answers : "") + " --input " + look,
                       hasWindow ? onDisplay : "");
        EXPECT_EQ(second.code, 1) << options;
        EXPECT_EQ(second.output, "The game is already open.\n") << options;
        EXPECT_EQ(files(), before) << options;
    }
    kill(program, SIGTERM);
    ExpectSaved();
}

// The system lets whoever opens a leased file wait, for 45 seconds or until its owner agrees.
TEST_F(EndedGameTest, ADiskThatStandsStillHoldsUpNoEndWhileTheGameLoads) {
    const TestDisplay display;
    const fs::path shipped = folder.path / "shipped", sound = shipped / "sound/title-song.wav";
    fs::create_directories(sound.parent_path());
    std::ofstream(sound) << "slow";
    for (const fs::path& part : {fs::path(), fs::path("sound")}) {
        for (const auto& file : fs::directory_iterator(BUILD_DIR "/data" / part)) {
            const fs::path link = shipped / part / file.path().filename();
            if (!fs::exists(link)) {
                fs::create_symlink(file.path(), link);
            }
        }
    }
    signal(SIGIO, SIG_IGN);  // by which the system asks the owner
    const std::function<void()> ends[] = {
        [&] { display.CloseWindows(); },
        [&] { display.PressKey("Escape"); },
        [&] { kill(program, SIGTERM); },
    };
    for (const auto& end : ends) {
        const int leased = open(sound.c_str(), O_RDWR | O_CLOEXEC);
        ASSERT_EQ(fcntl(leased, F_SETLEASE, F_WRLCK), 0);
        Start("", {"--data", shipped}, [&] { ShowOn(display); });
        ASSERT_TRUE(Waits([&] { return fcntl(leased, F_GETLEASE) != F_WRLCK; }));
        const auto start = std::chrono::steady_clock::now();
        end();
        int status = -1;
        ASSERT_TRUE(Waits([&] { return waitpid(program, &status, WNOHANG) != 0; }));
        program = -1;
        EXPECT_EQ(status, 0);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(30));
        close(leased);
    }
}

TEST_F(EndedGameTest, ItIsAloneAlsoWhereSettingsCannotBeKept) {
    fs::rename(home + "/config", home + "/away");
    fs::create_symlink("/proc/none", home + "/config");
    PlayOn("", {"--headless"}, [] {});
    EXPECT_EQ(RunProgram(home, "--headless").output, "The game is already open.\n");
    fs::remove(home + "/config");
    fs::rename(home + "/away", home + "/config");
    kill(program, SIGTERM);
    ExpectSaved();
}

}  // namespace
}  // namespace heron
