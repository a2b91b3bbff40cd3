#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"
#include "framework/core/time/clock.h"
#include "platform/engine/application.h"
#include "platform/engine/overlay.h"
#include "platform/engine/system_opener.h"
#include "platform/uikit/application.h"
#include "platform/uikit/automation.h"
#include "platform/uikit/device_profile.h"
#include "platform/uikit/root_view.h"

namespace uikit {

// A headless run of 720 x 840 pixels (2 to a point) after its first frame, with folders of its own.
class DeviceTest : public testing::Test {
  protected:
    DeviceTest()
        : folder(std::filesystem::path(testing::TempDir()) /
                 ("device-test-" + std::to_string(getpid()))) {
        std::filesystem::remove_all(folder);
        heron::Dispatcher::Attach();
        engine::ApplicationSettings settings;
        settings.headless = true;
        settings.folders.data = folder / "data";
        settings.folders.cache = folder / "cache";
        engine::Application::Start(settings);
        engine::FrameHooks hooks;
        hooks.serveQueue = [](int64_t ms) { heron::Dispatcher::Serve(ms); };
        hooks.workersRest = heron::Dispatcher::IsSettled;
        engine::Application::SetHooks(hooks);
        UseProfile([](DeviceProfile&) {});
        RootView::Instance();
        Frame();
    }

    ~DeviceTest() override {
        RootView::Close();
        Automation::Reset();
        engine::Application::Stop();
        engine::SystemOpener::ForgetOpened();
        Application::isJapanese = [] { return false; };
        Application::translate = [](const std::string& english) { return english; };
        std::filesystem::remove_all(folder);
    }

    template <class Change>
    static void UseProfile(Change change) {
        DeviceProfile profile = DeviceProfile::ForRun(true);
        change(profile);
        DeviceProfile::Use(profile);
    }

    static void Frame() { engine::Application::RunFrame(); }

    // A finger on the screen, in points. True when the device's views take it.
    static bool Finger(engine::PointerAction action, float x, float y, float wheel = 0) {
        return RootView::Instance().TakePointer({action, 0, x * 2, y * 2, wheel});
    }
    static void ReadOn() { heron::Clock::Advance(500); }  // who answers has seen the question
    static bool Tap(float x, float y) {
        ReadOn();
        const bool isTaken = Finger(engine::PointerAction::Down, x, y);
        Finger(engine::PointerAction::Up, x, y);
        return isTaken;
    }
    static bool Press(engine::KeyCode key, bool control = false, bool shift = false) {
        ReadOn();
        const bool isTaken = RootView::Instance().TakeKey({key, true, false, control, shift});
        RootView::Instance().TakeKey({key, false, false, control, shift});
        return isTaken;
    }

    // Chooses a button of the next dialog, which has then done its work.
    static void Answer(const std::string& button) {
        Automation::Add({"", std::nullopt, std::nullopt, button});
        Frame();
        Frame();
    }

    // The answers given so far, with the titles of their dialogs.
    static std::string Answers() {
        std::string all;
        for (const Question& question : Automation::Shown()) {
            all += question.title + "=" + question.answer + ";";
        }
        return all;
    }

    static size_t CountFiles(const std::filesystem::path& where) {
        return std::filesystem::exists(where) ? static_cast<size_t>(std::distance(
                                                    std::filesystem::directory_iterator(where), {}))
                                              : 0;
    }

    const std::filesystem::path folder;
};

}  // namespace uikit
