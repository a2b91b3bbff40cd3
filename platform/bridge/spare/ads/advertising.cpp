// This build shows no advertisements: each call only says so.

#include "platform/ios/plugin_api.h"
#include "platform/uikit/application.h"

namespace {

void LogMissing(const char* function) {
    uikit::Application::Log(std::string(function) + "<ERROR>\tnot define[USE_ADMOB]");
}

}  // namespace

void create_AdMobView(int32_t, const char*) {
    LogMissing("create_AdMobView");
}

void remove_AdMobView() {
    LogMissing("remove_AdMobView");
}

void start_AdMobView() {
    LogMissing("start_AdMobView");
}

int32_t getFlagA_AdMobView() {
    return 1;
}

int32_t getFlagB_AdMobView() {
    return 1;
}

int32_t getHeight_AdMobView() {
    return 0;
}

void create_InterstitialAd(const char*) {
    LogMissing("create_InterstitialAd");
}

void remove_InterstitialAd() {
    LogMissing("remove_InterstitialAd");
}

void start_InterstitialAd() {
    LogMissing("start_InterstitialAd");
}

int32_t getState_InterstitialAd() {
    LogMissing("getState_InterstitialAd");
    return -1;
}
