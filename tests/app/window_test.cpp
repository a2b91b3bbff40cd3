// What only a real window can show. Each test opens it in a process that ends without a look at its
// memory: the desktop's libraries leave some behind.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <functional>

#include "platform/engine/application.h"
#include "platform/engine/audio_source.h"
#include "platform/engine/device.h"
#include "platform/engine/input.h"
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

    // The sound goes into a pipe that nobody empties, or not even opens.
    bool PlaysOnAndEnds(bool isOpened) {
        const std::string pipe = (home.path / "sound").string();
        mkfifo(pipe.c_str(), 0600);
        if (isOpened) {
            fcntl(open(pipe.c_str(), O_RDONLY | O_NONBLOCK), F_SETPIPE_SZ, 4096);
        }
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", pipe.c_str(), 1);
        alarm(60);  // else who waits would wait for ever
        auto clip = std::make_shared<engine::AudioClip>();
        clip->rate = 1000;
        clip->channels = 1;
        clip->samples.resize(20);
        engine::AudioSource source;
        source.SetClip(clip);
        source.Play();
        const bool ends = Comes([&] { return !source.IsPlaying(); }, Application::RunFrame);
        Application::Stop();
        return ends;
    }

    static constexpr engine::Color8 White{255, 255, 255, 255};
    const TestDisplay display;
    const TempFolder home;
};

TEST_F(WindowTest, TheSecondButtonOfTheMouseReachesTheGame) {
    EXPECT_EXIT(Open([this] { return FollowsTheSecondButton(); }), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AQuestionBetweenTwoFramesFollowsTheWindow) {
    EXPECT_EXIT(Open([this] { return FollowsTheWindowWhileItWaits(); }), testing::ExitedWithCode(0),
                "");
}

TEST_F(WindowTest, NobodyWaitsForASoundServerThatStandsStill) {
    for (const bool isOpened : {false, true}) {
        EXPECT_EXIT(Open([&] { return PlaysOnAndEnds(isOpened); }), testing::ExitedWithCode(0), "");
    }
}

}  // namespace
