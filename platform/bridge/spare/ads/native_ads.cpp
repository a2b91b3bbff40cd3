#include <atomic>

#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/threads/dispatcher.h"
#include "platform/bridge/native_bridge.h"
#include "platform/ios/plugin_api.h"

namespace heron {

namespace {

std::atomic<bool> adsBlocked = false;

// On the main thread; `instead` without the device.
template <class Work>
auto Ask(Work work, decltype(work()) instead) {
    return FrameworkConfig::desktopMode ? instead : Dispatcher::InvokeFunc(work);
}

void Tell(void (*work)()) {
    if (!FrameworkConfig::desktopMode) {
        Dispatcher::Invoke(work, true);
    }
}

std::unique_ptr<NativeBridge::Ad> Create(const std::function<void()>& create) {
    if (adsBlocked || FrameworkConfig::desktopMode) {
        return nullptr;
    }
    Dispatcher::Invoke(create, true);
    DebugLog::Log("an advertisement was asked for", "NativeBridge");
    return std::make_unique<NativeBridge::Ad>();
}

}  // namespace

void NativeBridge::SetAdsBlocked(bool blocked) {
    adsBlocked = blocked;
}

std::unique_ptr<NativeBridge::Ad> NativeBridge::CreateBannerAd(int32_t position,
                                                               const std::string& unit) {
    return Create([&] { ::create_AdMobView(position, unit.c_str()); });
}

void NativeBridge::RemoveBannerAd() {
    Tell(::remove_AdMobView);
}

void NativeBridge::StartBannerAd() {
    Tell(::start_AdMobView);
}

bool NativeBridge::GetBannerFlagA() {
    return Ask([] { return ::getFlagA_AdMobView() != 0; }, false);
}

bool NativeBridge::GetBannerFlagB() {
    return Ask([] { return ::getFlagB_AdMobView() != 0; }, false);
}

int32_t NativeBridge::GetBannerHeight() {
    return Ask(::getHeight_AdMobView, 0);
}

std::unique_ptr<NativeBridge::Ad> NativeBridge::CreateInterstitialAd(const std::string& unit) {
    return Create([&] { ::create_InterstitialAd(unit.c_str()); });
}

int32_t NativeBridge::GetInterstitialState() {
    return Ask(::getState_InterstitialAd, -1);
}

void NativeBridge::StartInterstitialAd() {
    Tell(::start_InterstitialAd);
}

}  // namespace heron
