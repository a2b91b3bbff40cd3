#include "framework/input/view_manager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "framework/core/maths/math_util.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/threads/dispatcher.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/application.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"

namespace heron {

namespace {

constexpr int QuietFrames = 10;

std::unique_ptr<ViewManager>& Instance() {
    static std::unique_ptr<ViewManager> view;
    return view;
}

}  // namespace

ViewManager::ViewManager()
    : ScreenPointer(ToFloat(IntPoint{engine::Screen::Width() / 2, engine::Screen::Height() / 2})) {}

ViewManager& ViewManager::GetCurrent() {
    std::unique_ptr<ViewManager>& view = Instance();
    if (!view) {
        view.reset(new ViewManager());
    }
    return *view;
}

void ViewManager::Drop() {
    Instance().reset();
}

void ViewManager::PumpInput(int frame) {
    if (std::exchange(pumpedFrame, frame) == frame) {
        engine::Application::PumpEvents();
        return;
    }
    EndPointerFrame();
    States takers;
    ViewHooks::Get().addKeyStates(takers);
    for (const engine::KeyEvent& event : engine::Input::KeyEvents()) {
        if (event.down) {
            OnKeyDown(event.key, takers);
        } else {
            OnKeyUp(event.key, takers);
        }
    }
    if (frame > QuietFrames && host) {
        touches.Read([this](const TouchSnapshot& snapshot) {
            if (FrameworkConfig::showTouchAreas) {
                ShowCursorAt({snapshot.points.front().x, snapshot.points.front().y});
            }
            host->OnRawTouch(snapshot);
        });
        if (const int notches = engine::Input::Wheel(); notches != 0) {
            const engine::PointerPosition at = engine::Input::MousePosition();
            host->OnWheel({Truncate(at.x), engine::Screen::Height() - Truncate(at.y)}, notches);
        }
    }
}

void ViewManager::UnlockTouches() {
    if (engine::Input::TouchCount() == 0) {
        touches.Unlock();
    }
}

void ViewManager::ResetKeys() {
    Dispatcher::Invoke([this] { GetKeyState().Reset(); }, true);
}

void ViewManager::ResetInput() {
    Dispatcher::Invoke(
        [this] {
            GetKeyState().Reset();
            ForgetShift();
            engine::Input::CancelInput();
        },
        true);
}

Graphics* ViewManager::BeginPaint() {
    if (isPainting) {
        return nullptr;
    }
    if (!graphics) {
        graphics = std::make_unique<Graphics>();
    }
    isPainting = true;
    graphics->BeginPaint();
    graphics->SetFont(defaultFont);
    return graphics.get();
}

void ViewManager::EndPaint() {
    if (isPainting) {
        graphics->EndPaint();
        isPainting = false;
    }
}

int ViewManager::GetViewHeight() const {
    return heightPercent ? Truncate(static_cast<float>(PlatformService::GetScreenWidth()) *
                                        *heightPercent / 100 +
                                    0.01f)
                         : PlatformService::GetScreenHeight();
}

IntPoint ViewManager::GetViewSize() const {
    return {PlatformService::GetScreenWidth(), GetViewHeight()};
}

void ViewManager::TellRawKey(engine::KeyCode code) {
    if (host) {
        host->OnRawKey(code);
    }
}

void ViewManager::TellKeys(uint32_t mask, bool areDown) {
    if (host && mask != 0) {
        host->OnKeyBits(mask, areDown);
    }
}

}  // namespace heron
