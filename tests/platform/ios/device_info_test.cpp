#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>

#include "platform/engine/screen.h"
#include "platform/ios/my_unity_app_controller.h"
#include "platform/ios/plugin_api.h"
#include "platform/ios/time_zone_file.h"
#include "tests/platform/uikit/device_test.h"

namespace heron {

using namespace std::string_literals;

namespace {

std::string Take(char* copy) {
    const std::unique_ptr<char, decltype(&std::free)> text(copy, &std::free);
    return text.get();
}

class DeviceInfoTest : public uikit::DeviceTest {
  protected:
    ~DeviceInfoTest() override { engine::Screen::SetOrientation(1); }
};

TEST_F(DeviceInfoTest, AnswersFromTheProfile) {
    EXPECT_EQ(getOSVersion(), 11.4f);
    EXPECT_EQ(Take(getPreferredLanguage()), "en-US");
    EXPECT_EQ(getBatteryState(), 3);
    EXPECT_EQ(getBatteryLevel(), 100);
    EXPECT_EQ(getScreenWidth(), 360);
    EXPECT_EQ(getScreenHeight(), 420);

    UseProfile([](uikit::DeviceProfile& profile) {
        profile.language = "ja-JP";
        profile.batteryState = 3;
        profile.batteryLevel = 0.456f;
        profile.statusBar = 20;
        profile.safeArea = {0, 44, 0, 34};
    });
    EXPECT_EQ(Take(getPreferredLanguage()), "ja");
    EXPECT_EQ(getBatteryState(), 5);
    EXPECT_EQ(getBatteryLevel(), 45);
    EXPECT_EQ(getStatusBarHeight(), 40);
    EXPECT_EQ(getContentHeight(), 380);
    EXPECT_EQ(getSafeAreaInsets(0), 0x002C0022);

    UseProfile([](uikit::DeviceProfile& profile) {
        profile.batteryLevel = -1;
        profile.safeArea = {44, 0, 44, 21};
    });
    EXPECT_EQ(getBatteryLevel(), 0);
    EXPECT_EQ(getSafeAreaInsets(1), 0x2C002C15);
    engine::Screen::SetOrientation(4);
    EXPECT_EQ(getSafeAreaInsets(1), 0x00002C15);
    EXPECT_EQ(getSafeAreaInsets(0), 0x2C002C15);
    engine::Screen::SetOrientation(3);
    EXPECT_EQ(getSafeAreaInsets(1), 0x2C000015);
}

TEST_F(DeviceInfoTest, TheStatusBarFollowsTheScreen) {
    MyUnityAppController::load();
    engine::Screen::SetOrientation(3);
    EXPECT_TRUE(uikit::Application::IsStatusBarHidden());
    const auto controller = uikit::Application::Controller();
    EXPECT_EQ(controller->engineView.newOrientation, 3);
    EXPECT_EQ(controller->engineView.oldOrientation, 1);
    engine::Screen::SetOrientation(2);
    EXPECT_FALSE(uikit::Application::IsStatusBarHidden());
    EXPECT_EQ(controller->engineView.oldOrientation, 3);
}

TEST_F(DeviceInfoTest, StorePagesAreOnlyRecorded) {
    openStorePage("1&x=/../2");
    openMakerStorePage();
    openAppSettings();
    UseProfile([](uikit::DeviceProfile& profile) {
        profile.osVersion = "6.1";
        profile.openAddresses = false;
    });
    openStorePage("12");
    EXPECT_EQ(engine::SystemOpener::Opened(),
              (std::vector<std::string>{
                  "itms-apps://store.invalid/app/id1%26x%3D%2F..%2F2",
                  "itms-apps://store.invalid/apps/OrvantaCoLtd", "app-settings:",
                  "http://store.invalid/WebObjects/MZStore.woa/wa/viewSoftware?id=12&mt=8"}));
}

TEST_F(DeviceInfoTest, ZonesAreFoundByName) {
    EXPECT_EQ(getTimeZoneOffset("Asia/Tokyo"), 32400000);
    EXPECT_EQ(getTimeZoneOffset("JST-9"), 32400000);
    for (const char* name : {"UTC", "", "../x", "/etc/passwd", "No/Such", "Asia", "A\nB"}) {
        EXPECT_EQ(getTimeZoneOffset(name), 0) << name;
    }
}

// Seconds since 1970, UTC
constexpr int64_t January2030 = 1893456000, July2030 = 1909094400;

TEST(TimeZoneRule, SaysWhenSummerIs) {
    const struct {
        const char* rule;
        int32_t january, july;
    } cases[] = {
        {"CET-1CEST,M3.5.0,M10.5.0/3", 3600, 7200},
        {"EST5EDT,M3.2.0,M11.1.0", -18000, -14400},
        {"<+0330>-3:30", 12600, 12600},
        {"AEST-10AEDT,M10.1.0,M4.1.0/3", 39600, 36000},
        {"IST-1GMT0,M10.5.0,M3.5.0/1", 0, 3600},
        {"AAA3BBB,J60/0,J300/0", -10800, -7200},
        {"CET-1CEST", 3600, 7200},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(ReadRuleOffset(known.rule, January2030), known.january) << known.rule;
        EXPECT_EQ(ReadRuleOffset(known.rule, July2030), known.july) << known.rule;
    }
    // The clocks in Berlin go forward on 31 March 2030 at 01:00 UTC.
    EXPECT_EQ(ReadRuleOffset("CET-1CEST,M3.5.0,M10.5.0/3", 1901149199), 3600);
    EXPECT_EQ(ReadRuleOffset("CET-1CEST,M3.5.0,M10.5.0/3", 1901149200), 7200);

    for (const char* rule : {"", "CET", "1", "CET-1CEST,M13.1.0,M1.1.0", "CET-1CEST,M3.6.0,M1.1.0",
                             "CET-1CEST,J400,J1", "<CET"}) {
        EXPECT_THROW(ReadRuleOffset(rule, July2030), std::invalid_argument) << rule;
    }
}

TEST(TimeZoneFile, TellsTheOffsetsOfItsTable) {
    const auto number = [](int64_t value, int size) {
        std::string bytes;
        for (int shift = 8 * (size - 1); shift >= 0; shift -= 8) {
            bytes += static_cast<char>(value >> shift & 255);
        }
        return bytes;
    };
    // One change, at 1000, from 60 s to 120 s ahead; three hours ahead after the last.
    const auto table = [&](int timeSize) {
        return "TZif2" + std::string(15, '\0') + number(0, 4) + number(0, 4) + number(0, 4) +
               number(2, 4) + number(2, 4) + number(2, 4) + number(1000, timeSize) +
               number(2000, timeSize) + "\x01" + std::string(1, '\0') + number(60, 4) + "\0\0"s +
               number(120, 4) + "\0\0"s + "A\0"s;
    };
    const std::string file = table(4) + table(8) + "\nXXX-3\n";
    EXPECT_EQ(ReadZoneOffset(AsBytes(file), 999), 60);
    EXPECT_EQ(ReadZoneOffset(AsBytes(file), 1000), 120);
    EXPECT_EQ(ReadZoneOffset(AsBytes(file), 2000), 10800);
    for (size_t length = 0; length < file.size() - 8; ++length) {
        EXPECT_THROW(ReadZoneOffset(AsBytes(file).first(length), 1500), std::invalid_argument);
    }
}

}  // namespace

}  // namespace heron
