// The screen and the shape of the device.

#include <algorithm>
#include <mutex>

#include "framework/core/program/framework_config.h"
#include "platform/bridge/native_bridge.h"
#include "platform/bridge/on_main.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/screen.h"
#include "platform/uikit/device_profile.h"

namespace heron {

namespace {

constexpr int NotchedPhone = 39;

// The last scale and what it was made for.
struct Layout {
    int32_t designWidth = 0, designHeight = 0;
    int32_t screenWidth = 0, screenHeight = 0;
    float scale = 0;      // percent
    float reference = 0;  // the design's side that counts, in the scale's own terms
};

// What is known of the screen. The lock is never held while the main thread is asked.
struct Known {
    std::mutex mutex;
    std::optional<int32_t> width, height, statusBar;
    Layout layout;
};

Known& Shared() {
    static Known known;
    return known;
}

template <class Work>
int32_t Remember(std::optional<int32_t>& slot, bool asksAlways, Work work) {
    {
        const std::lock_guard lock(Shared().mutex);
        if (slot && !asksAlways) {
            return *slot;
        }
    }
    const int32_t value = OnMain(work);
    const std::lock_guard lock(Shared().mutex);
    slot = value;
    return value;
}

}  // namespace

int32_t PlatformService::GetScreenWidthNow() {
    return OnMain(engine::Screen::Width);
}

int32_t PlatformService::GetScreenHeightNow() {
    return OnMain(engine::Screen::Height);
}

int32_t PlatformService::GetScreenWidth() {
    return Remember(Shared().width, FrameworkConfig::desktopMode, engine::Screen::Width);
}

int32_t PlatformService::GetScreenHeight() {
    return Remember(Shared().height, FrameworkConfig::desktopMode, engine::Screen::Height);
}

void PlatformService::InvalidateScreenCache() {
    const std::lock_guard lock(Shared().mutex);
    Shared().width.reset();
    Shared().height.reset();
    Shared().statusBar.reset();
}

void PlatformService::RefreshScreenSize() {
    {
        const std::lock_guard lock(Shared().mutex);
        Shared().width.reset();
        Shared().height.reset();
    }
    GetScreenWidth();
    GetScreenHeight();
}

void PlatformService::MatchScreenOrientation() {
    Known& known = Shared();
    const std::lock_guard lock(known.mutex);
    const bool isUpright = engine::Screen::Width() < engine::Screen::Height();
    if (known.width && known.height && (*known.width < *known.height) != isUpright) {
        std::swap(known.width, known.height);
    }
}

float PlatformService::FitScale(int32_t designWidth, int32_t designHeight) {
    const auto percent = [](int32_t screen, int32_t design) {
        return static_cast<float>(screen) * 100 / static_cast<float>(design);
    };
    return std::min(percent(GetScreenWidth(), designWidth),
                    percent(GetScreenHeight(), designHeight));
}

float PlatformService::GetLayoutScale(int32_t designWidth, int32_t designHeight) {
    const int32_t width = GetScreenWidth(), height = GetScreenHeight();
    Layout last;
    {
        const std::lock_guard lock(Shared().mutex);
        last = Shared().layout;
    }
    const bool isSameScreen = last.screenWidth == width && last.screenHeight == height;
    if (last.designWidth == designWidth && last.designHeight == designHeight && isSameScreen) {
        return last.scale;
    }
    const auto side = static_cast<float>(FrameworkConfig::fitHeight ? designHeight : designWidth);
    if (isSameScreen && last.reference > 0 && GetActiveNativeDialog()) {
        return side * 100 / last.reference;
    }
    const float scale = FitScale(designWidth, designHeight);
    const std::lock_guard lock(Shared().mutex);
    Shared().layout = {designWidth, designHeight, width, height, scale, side * 100 / scale};
    return scale;
}

int32_t PlatformService::GetStatusBarHeight() {
    return Remember(Shared().statusBar, false, [] {
        constexpr float Guard = 0.01f;  // against a product just below a whole number
        if (FrameworkConfig::desktopMode) {
            return 0;
        }
        const auto height = static_cast<float>(NativeBridge::getStatusBarHeight());
        return static_cast<int32_t>(height * PlatformHooks::Get().displayScale() / 100 + Guard);
    });
}

bool PlatformService::IsFullScreen() {
    return OnMain(engine::Screen::IsFullScreen);
}

void PlatformService::SetFullScreen(bool fullScreen) {
    if (!FrameworkConfig::fixedScreenMode) {
        OnMain([=] { engine::Screen::SetFullScreen(fullScreen); });
    }
}

bool PlatformService::IsIPhoneX() {
    return uikit::DeviceProfile::Get().generation == NotchedPhone;
}

std::optional<std::array<int32_t, 4>> PlatformService::GetSafeAreaInsets(int32_t flag) {
    if (!IsIPhoneX()) {
        return std::nullopt;
    }
    const auto packed = static_cast<uint32_t>(NativeBridge::getSafeAreaInsets(flag));
    const auto side = [&](int shift) { return static_cast<int32_t>(packed >> shift & 255); };
    return std::array{side(24), side(16), side(8), side(0)};
}

int32_t PlatformService::GetNotchSide() {
    constexpr int32_t Above = 2, Left = 3, Right = 1;
    if (!IsIPhoneX()) {
        return 0;
    }
    if (FrameworkConfig::desktopMode) {
        return engine::Screen::Height() >= engine::Screen::Width() ? Above : editorNotchSide;
    }
    return NativeBridge::isLandscapeLeft() ? Left : NativeBridge::isLandscapeRight() ? Right : 0;
}

bool PlatformService::IsListedDeviceModel() {
    constexpr std::array<std::string_view, 3> Listed{"listed-a", "listed-b", "listed-c"};
    const std::string& model = uikit::DeviceProfile::Get().deviceModel;
    return std::any_of(Listed.begin(), Listed.end(), [&](std::string_view fragment) {
        return model.find(fragment) != model.npos;
    });
}

std::shared_ptr<NativeDialogRequest> PlatformService::GetActiveNativeDialog() {
    return PlatformHooks::Get().activeDialog();
}

}  // namespace heron
