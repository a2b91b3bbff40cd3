#include "platform/uikit/automation.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include "platform/uikit/alert_view.h"
#include "platform/uikit/picker_view.h"
#include "tests/platform/uikit/device_test.h"
#include "tests/support/temp_folder.h"

namespace uikit {

namespace {

class AutomationTest : public DeviceTest {
  protected:
    // A dialog with the buttons NO and YES, and a field when it starts with a text.
    std::shared_ptr<AlertView> Ask(const std::string& title, const char* text = nullptr) {
        auto alert = std::make_shared<AlertView>();
        alert->title = title;
        alert->AddButton("NO");
        alert->AddButton("YES");
        if (text) {
            alert->AddTextField();
            alert->textField->SetText(text);
        }
        alert->Show();
        return alert;
    }
};

TEST_F(AutomationTest, TheFirstFittingAnswerIsGivenInTheSecondFrame) {
    Automation::Add("other\t\t\tYES");
    Automation::Add("\t\t\tMAYBE");
    Automation::Add("\tname\t\tYES");
    Automation::Add("\t\t2\t");
    Automation::Add("\t\t\t#0");
    Automation::Add("name\t\t\t");

    Ask("a");
    Frame();
    EXPECT_EQ(Answers(), "a=;");  // a game that looks once a frame has seen it open
    Frame();
    EXPECT_EQ(Answers(), "a=NO;");

    const auto named = Ask("b", "old");
    Frame();
    Frame();
    EXPECT_EQ(named->textField->GetText(), "name");

    const auto picker = std::make_shared<PickerView>();
    picker->rows = {"x", "y", "z"};
    const auto list = Ask("name");  // two fit; the older one is taken
    list->AddSubview(picker);
    Frame();
    Frame();
    EXPECT_EQ(picker->SelectedRow(), 2);
    EXPECT_EQ(Answers(), "a=NO;b=YES;name=YES;");

    testing::internal::CaptureStderr();
    Automation::LogLeft();
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("\"other\" with the button \"YES\""), std::string::npos);
    EXPECT_NE(log.find("\"MAYBE\""), std::string::npos);
    EXPECT_NE(log.find("\"name\""), std::string::npos);
}

TEST_F(AutomationTest, WithoutAnAnswerTheSafeButtonIsPressed) {
    Ask("below");
    Ask("above")->safeTag = 1;
    Frame();
    EXPECT_EQ(Automation::DefaultsInFrame(), 0);
    Frame();
    EXPECT_EQ(Automation::DefaultsInFrame(), 1);
    EXPECT_EQ(Answers(), "below=;above=YES;");
    Frame();
    EXPECT_EQ(Answers(), "below=;above=YES;");
    Frame();
    EXPECT_EQ(Answers(), "below=NO;above=YES;");
}

TEST_F(AutomationTest, LinesThatAreNoAnswersAreRefused) {
    for (const char* line : {"", "a\tb\t1\tc\td", "\t\tfirst\tOK", "\t\t1x\t"}) {
        EXPECT_THROW(Automation::Add(line), std::invalid_argument) << line;
    }
}

TEST(DeviceProfile, SettingsFillItsFields) {
    DeviceProfile profile;
    EXPECT_TRUE(profile.Set("tablet", "true"));
    EXPECT_TRUE(profile.Set("scale", "1.5"));
    EXPECT_TRUE(profile.Set("safeArea", "0,44,0,34"));
    EXPECT_TRUE(profile.Set("schemes", "line, mail"));
    EXPECT_TRUE(profile.Set("generation", "39"));
    EXPECT_TRUE(profile.tablet);
    EXPECT_EQ(profile.scale, 1.5f);
    EXPECT_EQ(profile.safeArea, (std::array<float, 4>{0, 44, 0, 34}));
    EXPECT_EQ(profile.schemes, (std::vector<std::string>{"line", "mail"}));
    EXPECT_EQ(profile.generation, 39);

    EXPECT_FALSE(profile.Set("colour", "red"));
    for (const auto& [field, value] :
         {std::pair{"tablet", "yes"}, {"scale", "1,5"}, {"safeArea", "0,44"}, {"generation", ""}}) {
        EXPECT_THROW(profile.Set(field, value), std::invalid_argument) << field;
    }
}

TEST(DeviceProfile, LanguageAndZoneAreThePersonsOwnOnlyWithAWindow) {
    const struct {
        const char* variable;
        const char* language;
        const char* country;
    } cases[] = {{"ja_JP.UTF-8", "ja-JP", "JP"},
                 {"en_GB.UTF-8", "en-GB", "GB"},
                 {"de", "de", "US"},
                 {"C.UTF-8", "en-US", "US"},
                 {"POSIX", "en-US", "US"}};
    setenv("TZ", ":Asia/Tokyo", 1);
    for (const auto& known : cases) {
        setenv("LC_ALL", known.variable, 1);
        const DeviceProfile profile = DeviceProfile::ForRun(false);
        EXPECT_EQ(profile.language, known.language) << known.variable;
        EXPECT_EQ(profile.country, known.country) << known.variable;
        EXPECT_EQ(profile.timeZone, "Asia/Tokyo");
    }
    const TempFolder folder;
    const std::string elsewhere = folder.path / "zone";
    std::ofstream(elsewhere) << "TZif2...\nJST-9\n";
    for (const auto& [zone, name] : {std::pair<std::string, const char*>{"JST-9", "JST-9"},
                                     {"/usr/share/zoneinfo/Asia/Tokyo", "Asia/Tokyo"},
                                     {":" + elsewhere, "JST-9"}}) {
        setenv("TZ", zone.c_str(), 1);
        EXPECT_EQ(DeviceProfile::ForRun(false).timeZone, name) << zone;
    }
    setenv("LC_ALL", "ja_JP", 1);
    const DeviceProfile headless = DeviceProfile::ForRun(true);
    unsetenv("LC_ALL");
    unsetenv("TZ");
    EXPECT_EQ(headless.language + headless.country + headless.timeZone, "en-USUSUTC");
    EXPECT_FALSE(headless.openAddresses || headless.webPages);
}

}  // namespace

}  // namespace uikit
