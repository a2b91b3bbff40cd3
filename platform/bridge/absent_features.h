#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// What other devices have and this one does not: the operations of PlatformService whose answer
// never changes. Most still wait for the main thread's turn, as those with work do.
class AbsentFeatures {
  public:
    using OptionalText = std::optional<std::string>;

    // Of the device itself: these wait for nobody.
    static bool HasPlatformFeature() { return false; }
    static int32_t GetPlatformLevel() { return 21; }
    static int32_t GetPlatformOffset() { return 0; }
    static std::string GetPlatformInfoText() { return ""; }

    static bool HasNativeTimer() { return Answer(false); }
    static int32_t GetPlatformNumber() { return Answer(0); }
    static std::string GetPlatformText() { return Answer(std::string()); }
    static OptionalText GetPlatformMessage() { return Answer(OptionalText()); }
    static OptionalText GetPlatformSetting(int32_t) { return Answer(OptionalText()); }
    static std::optional<std::vector<std::string>> GetPlatformItems() {
        return Answer(std::optional<std::vector<std::string>>());
    }
    static bool GetPlatformFlagB() { return Answer(false); }
    static bool GetPlatformFlagC() { return Answer(false); }
    static bool GetPlatformFlagD() { return Answer(false); }
    static bool IsPlatformSupportedB() { return false; }

    static int32_t GetLaunchState() { return Answer(0); }
    static std::string GetLaunchText() { return Answer(std::string()); }
    static int32_t ConnectionStateA() { return Answer(0); }
    static int32_t ConnectionStateB() { return Answer(0); }
    static bool TestTextTrue(const std::string& text) { return text.empty() || Answer(true); }
    static bool TestTextFalse(const std::string& text) { return !text.empty() && Answer(false); }

    static void NotifyPlatform() { MeetMainThread(); }
    static void ApplyViewSetting() { MeetMainThread(); }
    static void SetPlatformValue(int32_t) { MeetMainThread(); }
    static void SendPlatformText(const std::string&) { MeetMainThread(); }
    static void RequestPlatformText() { MeetMainThread(); }
    static void HandleText(const std::string& text) { TestTextFalse(text); }
    static void RunPlatformStepA() { MeetMainThread(); }
    static void RunPlatformStepB() { MeetMainThread(); }
    static void RunPlatformStepC() { MeetMainThread(); }
    static void Feedback(int64_t, int64_t) { MeetMainThread(); }
    static void Request3(int32_t, int32_t, int32_t) { MeetMainThread(); }
    static void Trace(const std::string&) {}

    // A store of the platform's own for files
    static std::vector<std::string> StorageList() { return Answer(std::vector<std::string>()); }
    static std::optional<Bytes> StorageRead(const std::string&) {
        return Answer(std::optional<Bytes>());
    }
    static void StorageWrite(ByteView, const std::string&) { MeetMainThread(); }
    static void StorageDelete(const std::string&) { MeetMainThread(); }

  private:
    template <class Value>
    static Value Answer(Value value) {
        MeetMainThread();
        return value;
    }
    static void MeetMainThread();
};

}  // namespace heron
