#include "platform/bridge/native_bridge.h"

#include <cstdlib>

#include "platform/ios/plugin_api.h"

namespace heron {

namespace {

struct FreeText {
    void operator()(char* text) const { std::free(text); }
};

std::optional<std::string> Take(char* copy) {
    const std::unique_ptr<char, FreeText> text(copy);
    return text ? std::optional<std::string>(text.get()) : std::nullopt;
}

std::string TakeText(char* copy) {
    return Take(copy).value_or("");
}

int32_t Length(ByteView data) {
    return static_cast<int32_t>(data.size());
}

}  // namespace

void NativeBridge::show_Panel(const std::string& title, const std::string& defaultText,
                              int32_t mode, int32_t maxLength, bool japanese) {
    ::show_Panel(title.c_str(), defaultText.c_str(), mode, maxLength, japanese);
}

bool NativeBridge::buttonPressed_Panel() {
    return ::buttonPressed_Panel() != 0;
}

NativeBridge::OptionalText NativeBridge::getResult_Panel() {
    return Take(::getResult_Panel());
}

void NativeBridge::show_Dialog(int32_t type, const std::string& title, const std::string& message) {
    ::show_Dialog(type, title.c_str(), message.c_str());
}

int32_t NativeBridge::getResult_Dialog() {
    return ::getResult_Dialog();
}

void NativeBridge::show_LanguagePanel(const std::string& names, int32_t index,
                                      const std::string& location, int32_t mode, bool debugMode) {
    ::show_LanguagePanel(names.c_str(), index, location.c_str(), mode, debugMode);
}

bool NativeBridge::buttonPressed_LanguagePanel() {
    return ::buttonPressed_LanguagePanel() != 0;
}

int32_t NativeBridge::getResult_LanguagePanel() {
    return ::getResult_LanguagePanel();
}

NativeBridge::OptionalText NativeBridge::getURL_LanguagePanel() {
    return Take(::getURL_LanguagePanel());
}

NativeBridge::OptionalText NativeBridge::getWORK_LanguagePanel() {
    return Take(::getWORK_LanguagePanel());
}

bool NativeBridge::openURLInApp(const std::string& url) {
    return ::openURLInApp(url.c_str()) != 0;
}

void NativeBridge::shareText(const std::string& first, const std::string& second) {
    ::shareText(first.c_str(), second.c_str());
}

bool NativeBridge::saveToPhotoData(const std::string& name, ByteView data) {
    return ::saveToPhotoData(name.c_str(), data.data(), Length(data)) != 0;
}

bool NativeBridge::writeCaptureFile(const std::string& name, ByteView data) {
    return ::writeCaptureFile(name.c_str(), data.data(), Length(data)) != 0;
}

std::string NativeBridge::getCaptureDirectoryPath() {
    return TakeText(::getCaptureDirectoryPath());
}

void NativeBridge::clearCaptureDirectory() {
    ::clearCaptureDirectory();
}

std::optional<Bytes> NativeBridge::ReadUserDefaultsData(const std::string& key) {
    const auto release = [](uint8_t* block) { ::freeUserDefaultsData(&block); };
    uint8_t* data = nullptr;
    int32_t length = 0;
    ::loadUserDefaultsData(key.c_str(), &data, &length);
    const std::unique_ptr<uint8_t, decltype(release)> buffer(data, release);
    return length > 0 ? std::optional<Bytes>(Bytes(data, data + length)) : std::nullopt;
}

std::string NativeBridge::getBundleVersion() {
    return TakeText(::getBundleVersion());
}

std::string NativeBridge::getBundleIdentifier() {
    return TakeText(::getBundleIdentifier());
}

float NativeBridge::getOSVersion() {
    return ::getOSVersion();
}

std::string NativeBridge::getOSVersionString() {
    return TakeText(::getOSVersionString());
}

int32_t NativeBridge::getBatteryState() {
    return ::getBatteryState();
}

int32_t NativeBridge::getBatteryLevel() {
    return ::getBatteryLevel();
}

int32_t NativeBridge::getFixedZero() {
    return ::getFixedZero();
}

int32_t NativeBridge::getScreenWidth() {
    return ::getScreenWidth();
}

int32_t NativeBridge::getScreenHeight() {
    return ::getScreenHeight();
}

int32_t NativeBridge::getContentWidth() {
    return ::getContentWidth();
}

int32_t NativeBridge::getContentHeight() {
    return ::getContentHeight();
}

int32_t NativeBridge::getStatusBarHeight() {
    return ::getStatusBarHeight();
}

int32_t NativeBridge::getSafeAreaInsets(int32_t flag) {
    return ::getSafeAreaInsets(flag);
}

bool NativeBridge::isLandscapeLeft() {
    return ::isLandscapeLeft() != 0;
}

bool NativeBridge::isLandscapeRight() {
    return ::isLandscapeRight() != 0;
}

std::string NativeBridge::getPreferredLanguage() {
    return TakeText(::getPreferredLanguage());
}

std::string NativeBridge::getCountryCode() {
    return TakeText(::getCountryCode());
}

std::string NativeBridge::getTimeZoneName() {
    return TakeText(::getTimeZoneName());
}

int32_t NativeBridge::getTimeZoneOffset(const std::string& name) {
    return ::getTimeZoneOffset(name.c_str());
}

void NativeBridge::logMessage(const std::string& text) {
    ::logMessage(text.c_str());
}

int32_t NativeBridge::setUpAudioSession(int32_t value) {
    return ::prepareAudio(value);
}

bool NativeBridge::isOtherAudioPlaying() {
    return ::isOtherAudioPlaying() != 0;
}

void NativeBridge::openStorePage(const std::string& appId) {
    ::openStorePage(appId.c_str());
}

void NativeBridge::openMakerStorePage() {
    ::openMakerStorePage();
}

void NativeBridge::openAppSettings() {
    ::openAppSettings();
}

void NativeBridge::enableBatteryMonitoring(int32_t setting, bool option, const std::string& info) {
    ::enableBatteryMonitoring(setting, option, info.c_str());
}

void NativeBridge::registerNotifications(int32_t types) {
    ::registerNotifications(types);
}

bool NativeBridge::isNotificationEnabled() {
    return ::isNotificationEnabled() != 0;
}

void NativeBridge::scheduleLocalNotification(int64_t due, const std::string& title,
                                             const std::string& body) {
    ::scheduleLocalNotification(due, title.c_str(), body.c_str());
}

void NativeBridge::cancelAllLocalNotifications(bool first, bool second) {
    ::cancelAllLocalNotifications(first, second);
}

NativeBridge::OptionalText NativeBridge::getStoredText() {
    return Take(::getStoredText());
}

void NativeBridge::clearStoredText() {
    ::clearStoredText();
}

}  // namespace heron
