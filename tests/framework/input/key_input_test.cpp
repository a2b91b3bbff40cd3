#include <gtest/gtest.h>

#include <string>

#include "framework/core/program/framework_config.h"
#include "framework/input/key_input.h"
#include "framework/input/view_hooks.h"
#include "framework/input/view_manager.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/input.h"

namespace heron {
namespace {

using engine::Input;
using engine::KeyCode;

class KeyInputTest : public testing::Test {
  protected:
    KeyInputTest() { Input::Reset(); }
    ~KeyInputTest() override {
        ViewHooks::Get() = {};
        ViewManager::Drop();
    }

    void Frame() {
        Input::NextFrame();
        view.PumpInput(++frame);
        view.GetKeyState().EndFrame();
    }

    ViewManager& view = ViewManager::GetCurrent();
    int frame = 0;
};

TEST_F(KeyInputTest, AHeldKeyIsPressedOnceAndRepeatsLater) {
    Input::KeyDown(KeyCode::Return);
    std::string pressed, repeated;
    for (int i = 1; i <= 15; ++i) {
        Frame();
        repeated += view.IsKeyRepeated(Keys::Select) ? 'x' : '.';
        pressed += view.ConsumeKeyPress(Keys::Select) ? 'x' : '.';
        EXPECT_FALSE(view.ConsumeKeyPress(Keys::Select));
    }
    EXPECT_EQ(pressed, "x..............");
    EXPECT_EQ(repeated, "x.........xxxxx");
}

TEST_F(KeyInputTest, AShortPressLastsOneFrame) {
    Input::KeyDown(KeyCode::LeftArrow);
    Input::KeyUp(KeyCode::LeftArrow);
    Frame();
    EXPECT_TRUE(view.IsKeyDown(Keys::Left));
    Frame();
    EXPECT_FALSE(view.IsKeyDown(Keys::Left));
}

TEST_F(KeyInputTest, EachKeyOfTheKeyboardHasItsBit) {
    const struct {
        KeyCode code;
        int key;
    } cases[] = {
        {KeyAfter(KeyCode::Keypad0, 5), 5},
        {KeyAfter(KeyCode::Alpha0, 5), Keys::None},
        {KeyCode::Hash, 11},
        {KeyCode::DownArrow, 19},
        {KeyCode::Space, 20},
        {KeyCode::LeftShift, 21},
        {KeyCode::RightShift, 22},
        {KeyCode::Backspace, 31},
        {KeyCode::Escape, Keys::None},
        {KeyCode::LeftControl, Keys::None},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(Keys::FromCode(known.code), known.key) << static_cast<int>(known.code);
    }
    FrameworkConfig::debugDialogs = true;
    EXPECT_EQ(Keys::FromCode(KeyCode::LeftControl), 4);
    FrameworkConfig::debugDialogs = false;
}

TEST_F(KeyInputTest, AShiftThatHasServedAnotherKeyIsNoPress) {
    const auto press = [&](const std::vector<KeyCode>& codes) {
        uint32_t pressed = 0;
        const auto pass = [&] {
            Frame();
            pressed |= view.IsKeyPressed(Keys::Soft1) ? Keys::Soft1 : 0;
            pressed |= view.IsKeyPressed(Keys::Soft2) ? Keys::Soft2 : 0;
        };
        for (const KeyCode code : codes) {
            Input::KeyDown(code);
            pass();
        }
        for (const KeyCode code : codes) {
            Input::KeyUp(code);
            pass();
        }
        return pressed;
    };
    EXPECT_EQ(press({KeyCode::LeftShift}), Keys::Soft1);
    EXPECT_EQ(press({KeyCode::RightShift}), Keys::Soft2);
    EXPECT_EQ(press({KeyCode::LeftShift, KeyCode::Equals}), 0U);
    EXPECT_EQ(press({KeyCode::LeftAlt, KeyCode::LeftShift}), 0U);
    EXPECT_EQ(press({KeyCode::RightArrow, KeyCode::LeftShift}), Keys::Soft1);
    Input::KeyDown(KeyCode::LeftShift);
    Frame();
    view.ResetInput();  // another screen has come
    Frame();
    EXPECT_FALSE(view.IsKeyPressed(Keys::Soft1));
}

// Whoever looks at the keyboard himself finds letters and digits, too.
TEST_F(KeyInputTest, AnEntryOfTheKeyTableIsDownWithAnyOfItsKeys) {
    const struct {
        KeyCode code;
        size_t entry;
    } cases[] = {
        {KeyAfter(KeyCode::Alpha0, 5), 5},
        {KeyAfter(KeyCode::Keypad0, 5), 5},
        {KeyCode::KeypadMultiply, KeyTable::Multiply},
        {KeyCode::W, KeyTable::Up},
        {KeyCode::Return, KeyTable::Select},
        {KeyCode::Home, KeyTable::Home},
        {KeyCode::M, KeyTable::Menu},
        {KeyCode::RightShift, KeyTable::Soft2},
    };
    for (const auto& known : cases) {
        Input::KeyDown(known.code);
        Frame();
        for (size_t entry = 0; entry < view.keyTable.Size(); ++entry) {
            EXPECT_EQ(view.keyTable.IsDown(entry), entry == known.entry) << entry;
        }
        Input::KeyUp(known.code);
        Frame();
    }
    EXPECT_EQ(view.keyTable.Size(), 27u);
    FrameworkConfig::desktopMode = FrameworkConfig::debugDialogs = true;
    const KeyTable editors;
    FrameworkConfig::desktopMode = FrameworkConfig::debugDialogs = false;
    EXPECT_FALSE(editors.IsDown(KeyTable::Soft2));
    EXPECT_EQ(editors.CodesOf(4).size(), 4u);
    EXPECT_EQ(Keys::SpecialKeyCode(8), view.keyTable.CodesOf(0)[0]);
    EXPECT_EQ(Keys::SpecialKeyCode(9), view.keyTable.CodesOf(4)[0]);
    EXPECT_EQ(Keys::SpecialKeyCode(7), KeyCode::None);
}

TEST_F(KeyInputTest, BackAndMenuPressTheSoftKeyOfThatName) {
    std::string asked;
    ViewHooks::Get().handleBack = [&](bool escape) { asked += escape ? "escape " : "back "; };
    const auto press = [&](KeyCode code) {
        Input::KeyDown(code);
        Input::KeyUp(code);
        Frame();
        const std::string keys = std::string(view.IsKeyDown(Keys::Soft1) ? "1" : "") +
                                 (view.IsKeyDown(Keys::Soft2) ? "2" : "");
        EXPECT_TRUE(view.IsKeyPressed(ButtonState::Back));
        EXPECT_FALSE(view.IsKeyPressed(ButtonState::Back));
        Frame();
        EXPECT_FALSE(view.IsKeyDown(Keys::Soft1 | Keys::Soft2));
        return keys;
    };
    view.SetSoftLabels({"Menu", "BACK"});
    EXPECT_EQ(press(KeyCode::Escape), "");  // the labels are not shown yet
    EXPECT_EQ(asked, "escape ");
    view.ApplySoftLabels();
    EXPECT_EQ(press(KeyCode::Escape), "2");
    EXPECT_EQ(press(KeyCode::Backspace), "2");
    EXPECT_EQ(press(KeyCode::M), "1");
    view.SetSoftLabels({"", "Done"});
    view.ApplySoftLabels();
    EXPECT_EQ(press(KeyCode::Backspace), "");
    EXPECT_EQ(asked, "escape back ");

    ViewHooks::Get().isFinished = [] { return true; };
    Input::KeyDown(KeyCode::Escape);
    Frame();
    EXPECT_EQ(asked, "escape back ");
}

TEST_F(KeyInputTest, OthersMayNameTheSoftKeysAndSwitchKeysOff) {
    view.AddBackLabel("Leave");
    view.AddMenuLabel("Tools");
    view.AddBackLabel("");
    EXPECT_TRUE(view.IsBackLabel("LEAVE"));
    EXPECT_TRUE(view.IsMenuLabel("tools"));
    EXPECT_FALSE(view.IsBackLabel("") || view.IsMenuLabel("Leave"));

    view.SetSoftLabels({"Tools", "Leave"});
    view.ApplySoftLabels();
    view.SetDisabledKeys(Keys::Select);
    for (const KeyCode code : {KeyCode::Return, KeyCode::UpArrow, KeyCode::Escape}) {
        Input::KeyDown(code);
    }
    Frame();
    EXPECT_FALSE(view.IsKeyDown(Keys::Select));
    EXPECT_TRUE(view.IsKeyDown(Keys::Up));
    EXPECT_TRUE(view.IsKeyDown(Keys::Soft2));
    view.SetDisabledKeys(0);
}

TEST_F(KeyInputTest, AKeyOfTheScreenIsHeldOrPressedForAFrame) {
    view.SetKeyBits(Keys::Left);
    Frame();
    EXPECT_TRUE(view.IsKeyPressed(Keys::Left));
    Frame();
    EXPECT_TRUE(view.IsKeyDown(Keys::Left));
    view.ClearKeyBits(Keys::Left);
    view.PulseKeys(Keys::Select);
    Frame();
    EXPECT_FALSE(view.IsKeyDown(Keys::Left));
    EXPECT_TRUE(view.IsKeyPressed(Keys::Select));
    view.SetKeyBits(Keys::Up, false);
    Frame();
    EXPECT_TRUE(view.IsKeyDown(Keys::Up));
    EXPECT_FALSE(view.IsKeyPressed(Keys::Up));
    view.ResetKeys();
    Frame();
    EXPECT_FALSE(view.IsKeyDown(~0u));
}

TEST_F(KeyInputTest, TheLayersHearOfEachKey) {
    class Layer : public TouchInput {
      public:
        void OnRawKey(KeyCode code) override {
            heard += std::to_string(static_cast<int>(code)) + " ";
        }
        void OnKeyBits(uint32_t mask, bool areDown) override {
            heard += std::to_string(Keys::NumberOf(mask)) + (areDown ? "+ " : "- ");
        }
        std::string heard;
    };
    const auto layer = std::make_shared<Layer>();
    const auto host = std::make_shared<TouchInputHost>();
    host->controllers = {layer};
    view.SetInputHost(host);
    Input::KeyDown(KeyCode::UpArrow);
    Input::KeyDown(KeyCode::A);  // no key of the game
    Frame();
    Input::KeyUp(KeyCode::UpArrow);
    Frame();
    view.SetKeyBits(Keys::Left);
    EXPECT_EQ(view.GetLatchedKeys(), Keys::Left);
    view.ClearKeyBits(Keys::Left);
    view.PulseKeys(Keys::Select);
    EXPECT_EQ(layer->heard, "273 17+ 97 17- 16+ 16- 20+ 20- ");

    view.SetSoftLabel(2, "Map");
    EXPECT_EQ(view.GetSoftLabel(2), "Map");
    EXPECT_THROW(view.SetSoftLabel(4, ""), std::out_of_range);
}

TEST_F(KeyInputTest, ThePointerStaysOnTheScreen) {
    PlatformService::InvalidateScreenCache();
    FrameworkConfig::desktopMode = true;
    PlatformService::Init(0, false, "");
    const int width = PlatformService::GetScreenWidth();
    EXPECT_EQ(view.GetCursor(), std::nullopt);  // there are the keys
    view.NextPointerMode();
    view.heightPercent = 50;
    EXPECT_EQ(view.GetViewHeight(), width / 2);
    view.SetCursor({0, 10000});
    EXPECT_EQ(view.GetCursor(), (FloatPoint{8, static_cast<float>(width / 2 - 8)}));
    EXPECT_EQ(view.GetCursorTarget(), (FloatPoint{0, 10000}));
    view.pointerStep = 0.25f;
    view.MoveCursor({20, 20});
    view.StepCursor(1, 0);
    EXPECT_EQ(view.GetCursor(), (FloatPoint{20 + 0.25f * static_cast<float>(width), 20}));

    int frames = 0;
    for (view.ShowCursorAt({30, 40}); view.GetShownCursor(); ++frames) {
        Frame();
    }
    EXPECT_EQ(frames, 12);
    FrameworkConfig::desktopMode = false;
}

TEST_F(KeyInputTest, PointsAreKnownByTheirTwoNumbers) {
    view.SetPointRecord(1, {10, 20}).state = 7;
    view.SetPointRecord(1, {30, 40}, 2);
    view.DeactivatePointRecords();
    view.SetPointRecord(1, {11, 21});
    const auto& records = view.GetPointRecords();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_TRUE(records[0].isActive);
    EXPECT_EQ(records[0].place, (IntPoint{11, 21}));
    EXPECT_EQ(records[0].state, 7);
    EXPECT_FALSE(records[1].isActive);
    view.ResetPointRecordStates();
    EXPECT_EQ(records[0].state, ScreenPointer::PointRecord::New);
    view.ResetPointerState();
    EXPECT_TRUE(records.empty());
}

TEST_F(KeyInputTest, OnePaintingAtATime) {
    Graphics* first = view.BeginPaint();
    ASSERT_NE(first, nullptr);
    EXPECT_EQ(Graphics::GetCurrent(), first);
    EXPECT_EQ(view.BeginPaint(), nullptr);
    view.EndPaint();
    EXPECT_EQ(Graphics::GetCurrent(), nullptr);
    EXPECT_EQ(view.BeginPaint(), first);
    view.EndPaint();
}

}  // namespace
}  // namespace heron
