// What only a real window can show. Each test opens it in a process that ends without a look at its
// memory: the desktop's libraries leave some behind.

#include <SDL2/SDL_events.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <functional>

#include "platform/engine/application.h"
#include "platform/engine/audio_source.h"
#include "platform/engine/device.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"
#include "platform/uikit/alert_view.h"
#include "platform/uikit/button.h"
#include "platform/uikit/root_view.h"
#include "tests/app/test_display.h"
#include "tests/support/temp_folder.h"

namespace {

using engine::Application;
using engine::Input;

class WindowTest : public testing::Test {
  protected:
    // Ends the process: 0 when `succeeds` did.
    [[noreturn]] void Open(const std::function<bool()>& succeeds) {
        setenv("DISPLAY", display.name.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        engine::ApplicationSettings settings;
        settings.width = settings.height = 300;
        settings.folders.data = home.path.string();
        settings.folders.config = home.path.string();
        Application::Start(settings);
        engine::FrameHooks hooks;
        hooks.draw = [] {
            EXPECT_FALSE(Application::standsBetweenFrames) << "what waits here would draw again";
            engine::Texture& picture = engine::Device::Get().Window();
            std::fill(picture.Row(0), picture.Row(picture.height), White);
        };
        Application::SetHooks(hooks);
        Application::RunFrame();
        _exit(succeeds() && !HasFailure() ? 0 : 1);
    }

    template <class Condition>
    static bool Comes(Condition condition, void (*wait)()) {
        for (int i = 0; i < 1000 && !condition(); ++i) {
            wait();
        }
        return condition();
    }

    bool FollowsTheSecondButton() {
        display.PressButton(3, true);
        const bool goesDown =
            Comes([] { return Input::GetMouseButtonDown(1); }, Application::RunFrame);
        Application::RunFrame();
        const bool staysDown = Input::GetMouseButton(1) && !Input::GetMouseButtonDown(1);
        display.PressButton(3, false);
        return goesDown && staysDown && !Input::GetMouseButton(0) &&
               Comes([] { return !Input::GetMouseButton(1); }, Application::RunFrame);
    }

    // Shift with a key that the game does not know is no lone Shift, nor is one that is held while
    // the keyboard goes to another program.
    bool HearsOfEachKey() {
        const auto hears = [&](const std::function<void()>& press) {
            Input::Reset();
            press();
            return Comes([] { return Input::GetKey(engine::KeyCode::Other); },
                         Application::RunFrame);
        };
        return hears([this] { display.PressKey("Print"); }) &&
               hears([this] { display.TakeFocus(); }) && hears([this] { display.PressKey("F11"); });
    }

    // As an input method does it, with the short and the long event of the host.
    static void Compose(const char* text) {
        SDL_Event event{};
        event.type = SDL_TEXTEDITING;
        SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
        if (std::strlen(text) >= sizeof event.edit.text) {
            event.type = SDL_TEXTEDITING_EXT;
            event.editExt.text = SDL_strdup(text);
        }
        SDL_PushEvent(&event);
        Application::RunFrame();
    }
    static void Press(SDL_Keycode key, SDL_Scancode place, uint16_t with = KMOD_NONE) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym = {.scancode = place, .sym = key, .mod = with, .unused = 0};
        SDL_PushEvent(&event);
        Application::RunFrame();
    }
    static void Type(const char* text) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
        Application::RunFrame();
    }
    static void Click(const uikit::View& view) {
        const uikit::Point at = view.Origin();
        for (const uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event{};
            event.type = type;
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = static_cast<int>((at.x + 5) * uikit::RootView::Scale());
            event.button.y = static_cast<int>((at.y + 5) * uikit::RootView::Scale());
            SDL_PushEvent(&event);
            Application::RunFrame();
        }
    }

    static std::shared_ptr<uikit::AlertView> AskForName() {
        auto alert = std::make_shared<uikit::AlertView>();
        alert->AddButton("OK");
        alert->AddTextField();
        alert->textField->SetText("old");
        alert->Show();
        usleep(600000);  // the player reads it
        Application::RunFrame();
        return alert;
    }

    static bool TakesWhatIsComposed() {
        const auto alert = AskForName();
        std::string name;
        alert->clicked = [&](int) { name = alert->textField->GetText(); };
        alert->textField->SelectAll();
        Compose("");
        Compose("さかなさかなさかなさかな");
        Compose("さかな");
        EXPECT_EQ(alert->textField->GetText(), "さかな");
        Press(SDLK_BACKSPACE, SDL_SCANCODE_BACKSPACE);  // belong to the input method
        Press(SDLK_ESCAPE, SDL_SCANCODE_ESCAPE);
        Click(*alert->textField);
        Compose("す");
        Click(*alert->Buttons()[0]);
        return name == "すさかな";
    }

    // On a French keyboard M is printed on another key, on a Russian one on none.
    static bool KnowsTheLettersOfEveryKeyboard() {
        const auto isM = [](SDL_Keycode letter, SDL_Scancode place) {
            Input::Reset();
            Press(letter, place);
            return Input::GetKey(engine::KeyCode::M);
        };
        EXPECT_TRUE(isM('m', SDL_SCANCODE_SEMICOLON));
        EXPECT_FALSE(isM(',', SDL_SCANCODE_M));
        EXPECT_TRUE(isM(U'ь', SDL_SCANCODE_M));

        const auto alert = AskForName();
        Press(U'ф', SDL_SCANCODE_A, KMOD_LCTRL);  // selects all
        Type("ф");
        EXPECT_EQ(alert->textField->GetText(), "old");
        Press(U'ф', SDL_SCANCODE_A);
        Type("ф");
        return alert->textField->GetText() == "ф";
    }

    // X then keeps to itself that the button was let go.
    bool LiftsTheButtonWhenAnotherWindowComesToTheFront() {
        const auto isDown = [] { return Input::GetMouseButton(0); };
        const auto isUp = [] { return !Input::GetMouseButton(0); };
        display.PressButton(1, true);
        const bool goesDown = Comes(isDown, Application::RunFrame);
        display.TakeFocus();
        const bool goesUp = Comes(isUp, Application::RunFrame);
        display.PressButton(1, true);
        return goesDown && goesUp && Comes(isDown, Application::RunFrame);
    }

    // The game waits for an answer; only between two frames it can be drawn anew.
    bool FollowsTheWindowWhileItWaits() {
        const auto isWide = [] { return Application::ShownPicture()->width == 400; };
        const auto wait = [] {
            Application::PumpEvents();
            usleep(1000);
        };
        display.ResizeWindows(400, 300);
        for (int i = 0; i < 50; ++i) {
            wait();
        }
        const bool stays = !isWide();
        display.ResizeWindows(410, 300);
        Application::standsBetweenFrames = true;
        Comes([] { return Application::ShownPicture()->width == 410; }, wait);
        display.ResizeWindows(400, 300);
        return stays && Comes(isWide, wait) && Application::ShownPicture()->Row(0)[399] == White;
    }

    // Several screens side by side can be wider than a picture.
    bool ShowsAllOfItInAVeryWideWindow() {
        constexpr int Longest = engine::Screen::MaxSide;
        display.ResizeWindows(2 * Longest, 1000);
        return Comes([] { return Application::ShownPicture()->width == Longest; },
                     Application::RunFrame) &&
               Application::ShownPicture()->height == 500;
    }

    // The next start gives the same place to its frame.
    bool KeepsThePlaceOfItsFrame() {
        display.SetFrames(1, 1, 20, 5);
        for (int i = 0; i < 5; ++i) {
            Application::RunFrame();
        }
        display.ResizeWindows(410, 300);
        for (int i = 0; i < 10; ++i) {
            Application::RunFrame();
        }
        const auto [x, y] = Application::WindowPlace();
        Application::Stop();
        std::ifstream file(home.path / "window");
        int savedX = 0, savedY = 0;
        file >> savedX >> savedY;
        EXPECT_EQ(savedX, x - 1);
        EXPECT_EQ(savedY, y - 20);
        return file.good();
    }

    // The display where it was is gone.
    bool ComesBackToADisplay() {
        const auto isSeen = [] { return Application::WindowPlace().first < 800; };
        display.MoveWindows(2000, 0);
        for (int i = 0; i < 5; ++i) {
            Application::RunFrame();
        }
        EXPECT_FALSE(isSeen());
        Press(SDLK_F11, SDL_SCANCODE_F11);
        Press(SDLK_F11, SDL_SCANCODE_F11);
        return Comes(isSeen, Application::RunFrame);
    }

    // Sound goes into a pipe from now on.
    void PlayIntoPipe(engine::AudioSource& source) {
        mkfifo(pipe.c_str(), 0600);
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", pipe.c_str(), 1);
        auto clip = std::make_shared<engine::AudioClip>();
        clip->rate = 1000;
        clip->channels = 1;
        clip->samples.assign(200, 1000);
        source.SetClip(clip);
        source.Play();
    }
    int OpenPipe() const { return open(pipe.c_str(), O_RDONLY | O_NONBLOCK); }
    static bool Hears(int listener) {
        std::array<int16_t, 1024> sound{};
        return read(listener, sound.data(), sizeof sound) > 0 && sound.back() != 0;
    }

    // Nobody empties the pipe, or even opens it.
    bool PlaysOnAndEnds(bool isOpened) {
        alarm(60);  // else who waits would wait for ever
        engine::AudioSource source;
        PlayIntoPipe(source);
        if (isOpened) {
            fcntl(OpenPipe(), F_SETPIPE_SZ, 4096);
        }
        const bool ends = Comes([&] { return !source.IsPlaying(); }, Application::RunFrame);
        Application::Stop();
        return ends;
    }

    // Whoever listens goes, and comes back later.
    bool IsHeardAgain() {
        std::signal(SIGPIPE, SIG_IGN);
        engine::AudioSource source;
        source.SetLoop(true);
        PlayIntoPipe(source);
        for (int time = 0; time < 2; ++time) {
            const int listener = OpenPipe();
            if (!Comes([&] { return Hears(listener); }, Application::RunFrame)) {
                return false;
            }
            close(listener);
            usleep(200000);  // the game notices it with the next sound
        }
        return true;
    }

    static void TellWindow(SDL_WindowEventID news) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = static_cast<uint8_t>(news);
        SDL_PushEvent(&event);
        Application::RunFrame();
    }

    // A minimised game leaves the sound server alone, whatever it plays.
    bool ClosesItsOutputWhileItIsMinimised() {
        engine::AudioSource song, other;
        song.SetLoop(true);
        PlayIntoPipe(song);
        const int listener = OpenPipe();
        const auto isHeard = [&] { return Hears(listener); };
        const auto isClosed = [&] {
            std::array<char, 4096> sound{};
            return read(listener, sound.data(), sound.size()) == 0;
        };
        const bool isHeardBefore = Comes(isHeard, Application::RunFrame);
        TellWindow(SDL_WINDOWEVENT_MINIMIZED);
        const bool closes = Comes(isClosed, Application::RunFrame);
        const float place = song.Time();
        other.SetClip(song.Clip());
        other.Play();
        for (int i = 0; i < 10; ++i) {
            Application::RunFrame();
            EXPECT_TRUE(isClosed());
        }
        EXPECT_EQ(song.Time(), place);
        EXPECT_TRUE(other.IsPlaying());
        TellWindow(SDL_WINDOWEVENT_RESTORED);
        return isHeardBefore && closes && Comes(isHeard, Application::RunFrame);
    }

    static constexpr engine::Color8 White{255, 255, 255, 255};
    const TestDisplay display;
    const TempFolder home;
    const std::string pipe = home.path / "sound";
};

TEST_F(WindowTest, TheSecondButtonOfTheMouseReachesTheGame) {
    EXPECT_EXIT(Open([this] { return FollowsTheSecondButton(); }), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AKeyThatTheGameDoesNotKnowReachesItToo) {
    EXPECT_EXIT(Open([this] { return HearsOfEachKey(); }), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, ANameCanBeTakenWhileItIsComposed) {
    EXPECT_EXIT(Open(TakesWhatIsComposed), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, LettersAreFoundOnEveryKeyboard) {
    EXPECT_EXIT(Open(KnowsTheLettersOfEveryKeyboard), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AHeldButtonIsLiftedWhenAnotherWindowComesToTheFront) {
    EXPECT_EXIT(Open([this] { return LiftsTheButtonWhenAnotherWindowComesToTheFront(); }),
                testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AQuestionBetweenTwoFramesFollowsTheWindow) {
    EXPECT_EXIT(Open([this] { return FollowsTheWindowWhileItWaits(); }), testing::ExitedWithCode(0),
                "");
}

TEST_F(WindowTest, TheNextStartOpensItWhereItWas) {
    EXPECT_EXIT(Open([this] { return KeepsThePlaceOfItsFrame(); }), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AfterTheFullScreenItIsSeen) {
    EXPECT_EXIT(Open([this] { return ComesBackToADisplay(); }), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AVeryWideWindowShowsTheGameLarger) {
    EXPECT_EXIT(Open([this] { return ShowsAllOfItInAVeryWideWindow(); }),
                testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, ADesktopThatMissesItIsAskedAgain) {
    const auto start = [this] {
        alarm(60);
        display.MissAWindow();
        Open([] { return true; });
    };
    EXPECT_EXIT(start(), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, NobodyWaitsForASoundServerThatStandsStill) {
    for (const bool isOpened : {false, true}) {
        EXPECT_EXIT(Open([&] { return PlaysOnAndEnds(isOpened); }), testing::ExitedWithCode(0), "");
    }
}

TEST_F(WindowTest, TheSoundComesBackWithItsServer) {
    EXPECT_EXIT(Open([this] { return IsHeardAgain(); }), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AMinimisedGameKeepsNoSoundOutputOpen) {
    EXPECT_EXIT(Open([this] { return ClosesItsOutputWhileItIsMinimised(); }),
                testing::ExitedWithCode(0), "");
}

}  // namespace
