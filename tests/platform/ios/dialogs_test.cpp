#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <memory>
#include <optional>
#include <sstream>

#include "platform/ios/panel.h"
#include "platform/ios/plugin_api.h"
#include "platform/uikit/application.h"
#include "platform/uikit/button.h"
#include "platform/uikit/modal_view.h"
#include "tests/platform/uikit/device_test.h"

namespace heron {

namespace {

using uikit::Automation;

std::string Take(char* copy) {
    const std::unique_ptr<char, decltype(&std::free)> text(copy, &std::free);
    return text ? text.get() : "(none)";
}

class DialogsTest : public uikit::DeviceTest {
  protected:
    static std::string AskForText(const char* text, int mode, int length, bool japanese) {
        show_Panel("Name", text, mode, length, japanese);
        for (int frame = 0; frame < 20 && !buttonPressed_Panel(); ++frame) {
            Frame();
        }
        return buttonPressed_Panel() ? Take(getResult_Panel()) : "(open)";
    }

    static int AskForLanguage(int mode, bool debug) {
        show_LanguagePanel("日本語,English,Deutsch", 1, "", mode, debug);
        for (int frame = 0; frame < 20 && !buttonPressed_LanguagePanel(); ++frame) {
            Frame();
        }
        return buttonPressed_LanguagePanel() ? getResult_LanguagePanel() : -99;
    }
};

TEST_F(DialogsTest, ATextIsAskedForUntilItIsSound) {
    Automation::Add("\ta/b\t\t#1");
    Automation::Add("\tab\t\t#1");
    EXPECT_EQ(AskForText("", 2, 14, false), "ab\b");
    EXPECT_EQ(Answers(), "Name=OK;Name=OK;Message=OK;");
    EXPECT_EQ(Automation::Shown()[2].message, "Do not use: / | < > ¥ ,");

    Automation::Add("\ta/b\t\t#1");
    EXPECT_EQ(AskForText("", 2, 14, false),
              "(none)");  // it stays refused, so the safe answer comes

    show_Panel("Name", "My Shop", 2, 14, 0);  // nobody is there
    Frame();
    EXPECT_FALSE(buttonPressed_Panel());
    Frame();
    EXPECT_TRUE(buttonPressed_Panel());
    EXPECT_EQ(getResult_Panel(), nullptr);
}

TEST_F(DialogsTest, WhatATextMayBe) {
    const struct {
        const char* typed;
        int mode, length;
        bool japanese;
        const char* result;
        const char* refusal;
    } cases[] = {
        {"あいうえお", 1, 10, true, "あいうえお\b", ""},
        {"あいうえおか", 1, 10, true, "(none)", "全角5(半角10)文字以内で\n入力してください"},
        {"123", 0, 2, true, "(none)", "2文字以内で\n入力してください"},
        {"12a3", 0, 9, false, "123\b", ""},
        {"wwwwwwwwwwwwwww", 1, 10, false, "(none)", "Please shorten the content"},
        {"a\nb", 1, 10, false, "a b\b", ""},
        {"🍣", 1, 10, false, "(none)", "Please enter a name."},
        {"🍣", 1, 10, true, "(none)", "名前を入力してください"},
        {"a,b", 1, 10, true, "(none)", "システムの都合上 / | < > ¥ , は使えません"},
    };
    for (const auto& known : cases) {
        Automation::Reset();
        Automation::Add({"", known.typed, std::nullopt, "#1"});
        EXPECT_EQ(AskForText("", known.mode, known.length, known.japanese), known.result);
        const auto shown = Automation::Shown();
        EXPECT_EQ(shown.size() > 2 ? shown[2].message : "", known.refusal);
    }
}

TEST_F(DialogsTest, AnUnchangedTextComesBackAsItWas) {
    Automation::Add("\t\t\t#1");
    EXPECT_EQ(AskForText("\bmy\b shop", 2, 14, false), "\bmy\b shop\b");
    Automation::Add("\t\t\t#1");
    EXPECT_EQ(AskForText("my shop\b", 2, 14, false), "my shop\b");
}

TEST_F(DialogsTest, MeasuresTexts) {
    EXPECT_EQ(Panel::getStringLength("aあ\xf0\x9f\x8d\xa3ｱ"), 1 + 2 + 4 + 1);
    EXPECT_EQ(Panel::removeEmoji("寿司\xf0\x9f\x8d\xa3★x"), "寿司x");
    // An emoji goes with all that belongs to it; accents stay with their letter.
    EXPECT_EQ(Panel::removeEmoji("a\xf0\x9f\x91\xa9\xf0\x9f\x8f\xbd\u200d\xf0\x9f\x8d\xb3"
                                 "e\u0301❤\ufe0f!"),
              "ae\u0301!");
}

TEST_F(DialogsTest, AMessageBoxAnswersItsCaller) {
    for (const auto& [type, answer] :
         {std::pair{0, 1}, {1, 1}, {2, 1}, {3, 8}, {4, 2}, {5, 8}, {7, 1}}) {
        show_Dialog(type, "t", "m");
        EXPECT_EQ(getResult_Dialog(), answer) << type;
    }
}

TEST_F(DialogsTest, ButtonsSpeakThePlayersLanguageAndAnswersKeepTheirNames) {
    const auto captions = [] {
        std::string all;
        for (const auto& button : uikit::RootView::Instance().Top()->Buttons()) {
            all += (button->caption.empty() ? button->title : button->caption) + ";";
        }
        return all;
    };
    const auto ask = [&] {
        std::string seen;
        WorkerThread worker([&] { Dispatcher::Invoke([&] { seen = captions(); }, true); });
        worker.Start();
        Automation::Add("\t\t\tYES");
        show_Dialog(4, "", "");
        worker.Join();
        EXPECT_EQ(getResult_Dialog(), 4);
        return seen;
    };
    EXPECT_EQ(ask(), "NO;CANCEL;YES;");
    uikit::Application::translate = [](const std::string& english) {
        const std::map<std::string, std::string> spanish{
            {"Yes", "Sí"}, {"Back", "Atrás"}, {"Do not use: {0}", "Sin {0}"}};
        const auto known = spanish.find(english);
        return known == spanish.end() ? english : known->second;
    };
    EXPECT_EQ(ask(), "No;Cancel;Sí;");

    Automation::Add("\ta/b\t\tOK");
    show_Panel("Name", "", 2, 14, 0);
    EXPECT_EQ(captions(), "Atrás;OK;");
    Frame();
    Frame();
    EXPECT_EQ(Automation::Shown().back().message, "Sin / | < > ¥ ,");
    Automation::Add("\t\t\tOK");
    Automation::Add("\t\t\tBack");
    for (int i = 0; i < 4; ++i) {
        Frame();
    }
    EXPECT_TRUE(buttonPressed_Panel());
}

TEST_F(DialogsTest, WorkersAreServedWhileABoxWaits) {
    // The worker asks through the main thread, which itself waits in a box. The newer one is
    // answered first, and its answer is not taken for the older one's.
    Automation::Add("inner\t\t\tYES");
    int inner = 0;
    bool returnedEarly = false;
    WorkerThread worker([&] {
        Dispatcher::Invoke([] {}, true);
        returnedEarly = Automation::Shown()[0].answer.empty();
        inner = Dispatcher::InvokeFunc([] {
            show_Dialog(3, "inner", "");
            return getResult_Dialog();
        });
    });
    worker.Start();
    show_Dialog(3, "outer", "");
    EXPECT_EQ(getResult_Dialog(), 8);
    worker.Join();
    EXPECT_TRUE(returnedEarly);
    EXPECT_EQ(inner, 4);
    EXPECT_EQ(Answers(), "outer=NO;inner=YES;");
}

TEST_F(DialogsTest, ABoxBeforeTheFirstPictureGoesToTheLog) {
    engine::ApplicationSettings settings;
    settings.headless = true;
    engine::Application::Start(settings);
    testing::internal::CaptureStderr();
    show_Dialog(4, "Trouble", "No data");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Trouble: No data [CANCEL]\n");
    EXPECT_EQ(getResult_Dialog(), 2);
}

TEST_F(DialogsTest, TheLanguageDialogsLeadToAResult) {
    const struct {
        const char* buttons;
        int mode;
        bool debug;
        int result;
    } cases[] = {
        {"", 0, false, 1},                    // closed with the current language
        {"#203", 0, false, -4},               // Read First
        {"#202 #200", 0, false, -1},          // Add, Cancel
        {"#202 #205", 0, false, -3},          // Create
        {"#202 Create 日本語", 0, true, -3},  // the same for developers
        {"#200", 1, false, -1},               // from the address on
    };
    for (const auto& known : cases) {
        Automation::Reset();
        std::istringstream buttons(known.buttons);
        for (std::string button; buttons >> button;) {
            Automation::Add({"", std::nullopt, std::nullopt, button});
        }
        EXPECT_EQ(AskForLanguage(known.mode, known.debug), known.result) << known.buttons;
    }
    EXPECT_EQ(Take(getWORK_LanguagePanel()), "ja");

    Automation::Reset();
    Automation::Add("Select Language\t\t2\tClose");
    EXPECT_EQ(AskForLanguage(2, false), 2);
}

TEST_F(DialogsTest, AnEnteredAddressIsKeptForTheNextTime) {
    Automation::Add("\t\t\t#202");
    Automation::Add("\t\t\t#204");
    Automation::Add("\thttps://x.invalid/p.csv\t\t#206");
    EXPECT_EQ(AskForLanguage(0, false), -2);
    EXPECT_EQ(Take(getURL_LanguagePanel()), "https://x.invalid/p.csv");

    show_LanguagePanel("", 0, "", 1, 0);
    Press(engine::KeyCode::Return);
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(Take(getURL_LanguagePanel()), "https://x.invalid/p.csv");

    show_LanguagePanel("", 0, "", 1, 0);
    uikit::RootView::Instance().TakeText({"https://x.invalid/q.csv"});  // in place of the old one
    Press(engine::KeyCode::Return);
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(Take(getURL_LanguagePanel()), "https://x.invalid/q.csv");

    show_LanguagePanel("", 0, "~/de.csv", 1, 0);
    Press(engine::KeyCode::Backspace);  // all of it
    Press(engine::KeyCode::Return);
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(Take(getURL_LanguagePanel()), "");

    show_LanguagePanel("", 0, "~/de.csv", 1, 0);
    Press(engine::KeyCode::Return);
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(Take(getURL_LanguagePanel()), "~/de.csv") << "that of the installed pack";
}

TEST_F(DialogsTest, AFingerLeadsThroughTheLanguageDialogs) {
    show_LanguagePanel("a,b", 0, "", 0, 0);
    Tap(180, 325);  // Add
    EXPECT_FALSE(buttonPressed_LanguagePanel());
    Tap(180 + 106, 382);  // Install
    EXPECT_FALSE(buttonPressed_LanguagePanel());
    Tap(180 + 80, 195);  // Download
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(getResult_LanguagePanel(), -2);
    EXPECT_EQ(Answers(),
              "Select Language=Add;Language Pack Service=Install;Language Pack=Download;");
}

TEST_F(DialogsTest, EscapeLeavesTheLanguageAndReturnTakesTheButtonThatShines) {
    show_LanguagePanel("a,b,c", 1, "", 0, 0);
    Press(engine::KeyCode::DownArrow);
    Press(engine::KeyCode::Escape);
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(getResult_LanguagePanel(), 1);

    show_LanguagePanel("a", 0, "", 0, 0);
    const std::shared_ptr<uikit::ModalView> list = uikit::RootView::Instance().Top();
    for (const std::shared_ptr<uikit::Button>& button : list->Buttons()) {
        EXPECT_EQ(button->backgroundColor.b == uikit::Sun.b, button->title == "Close");
    }
    Press(engine::KeyCode::Return);
    EXPECT_EQ(list->question->answer, "Close");
}

TEST_F(DialogsTest, ANewLanguagePanelClosesTheOldOne) {
    show_LanguagePanel("a,b", -1, "", 0, 0);
    show_LanguagePanel("a,b", -1, "", 0, 0);
    EXPECT_EQ(uikit::RootView::Instance().Subviews().size(), 2u);  // the panel and its list
    Press(engine::KeyCode::Escape);
    EXPECT_TRUE(uikit::RootView::Instance().Subviews().empty());
    EXPECT_TRUE(buttonPressed_LanguagePanel());
    EXPECT_EQ(getResult_LanguagePanel(), -1);  // no row was selected
}

}  // namespace

}  // namespace heron
