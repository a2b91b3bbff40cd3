#include <map>

#include "framework/core/program/framework_config.h"
#include "tests/game/screens/game_fixture.h"

namespace heron {
namespace {

using Options = TouchAreaOptions;

TEST_F(GameTest, LayersFillTheScreenAndTheKeysItsBottom) {
    EXPECT_EQ(Panel().canvas, (IntRect{0, 0, 720, 840}));
    EXPECT_EQ(Panel().CanvasWidth(), 240);
    EXPECT_EQ(Panel().CanvasHeight(), 280);
    EXPECT_EQ(KeysLayer().canvas, (IntRect{0, 741, 720, 90}));
    EXPECT_EQ(KeysLayer().CanvasWidth(), 320);
    EXPECT_EQ(KeysLayer().CanvasHeight(), 40);

    KeysLayer().mode = ItemTableView::Mode::KeyPad;  // takes its room from the windows
    Frames(2);
    EXPECT_EQ(Panel().CanvasHeight(), 160);
    EXPECT_EQ(KeysLayer().canvas, (IntRect{0, 480, 720, 360}));
}

class TallScreen : public GameTest {
  protected:
    TallScreen() : GameTest(750, 1334) {}
};

TEST_F(TallScreen, TheCanvasGrowsWithIt) {
    EXPECT_EQ(Panel().scalePercent, 312.5f);
    EXPECT_EQ(Panel().CanvasWidth(), 240);
    EXPECT_EQ(Panel().CanvasHeight(), 426);
    EXPECT_EQ(KeysLayer().canvas.y, 1231);
}

TEST_F(GameTest, ATappedRowIsChosenInTheSameFrame) {
    first->draw = [&](Graphics& g) {
        for (int i = 0; i < 5; ++i) {
            Panel().RegisterElement(g, TouchKind::ScrolledRow, {20, 40 + 20 * i, 180, 20},
                                    ParamId::Make(ParamId::Cursor, i));
        }
        Panel().RegisterPanelElement(TouchKind::Button);
    };
    Frames(1);
    Down(60, 110);
    EXPECT_EQ(first->values[ParamId::Cursor], 3);
    EXPECT_EQ(first->selects, 0);
    Up();
    EXPECT_EQ(first->selects, 1);
    EXPECT_TRUE(Panel().IsSelected(ParamId::Make(ParamId::Cursor, 3)));
    EXPECT_EQ(ParamId::Compose(2, 3), ParamId::Compose(ParamId::Cursor, 3));
    EXPECT_TRUE(Panel().IsSelected(ParamId::Compose(2, 3)));
    Tap(60, 200);  // beside the list: go on
    EXPECT_EQ(first->selects, 2);
    EXPECT_EQ(first->values[ParamId::Cursor], 3);
    Down(60, 130);
    Move(60, 200);  // changed his mind
    Up();
    EXPECT_EQ(first->selects, 2);
}

TEST_F(GameTest, AMessageOverAListTakesTheTap) {
    const auto drawButton = [&](Graphics& g) {
        Panel().RegisterElement(g, TouchKind::Button, {20, 40, 100, 40}, 0);
    };
    const auto message = std::make_shared<Screen>(4);
    first->draw = message->draw = drawButton;
    first->Open(message);
    Frames(2);
    Tap(60, 60);
    EXPECT_EQ(message->selects, 1);
    EXPECT_EQ(first->selects, 0);
}

TEST_F(GameTest, EachKindPressesItsKeyOrSetsItsValue) {
    const struct {
        int kind, sub;
        uint32_t whenDown, whenUp;  // keys that are pressed then
        int value;                  // of the cursor afterwards
    } cases[] = {
        {TouchKind::TitleEntry, 2, 0, Keys::Select, 0},
        {TouchKind::HeldArrow, Keys::NumberOf(Keys::Left), Keys::Left, 0, 0},
        {TouchKind::Button, 0, 0, Keys::Select, 0},
        {TouchKind::Tab, ParamId::Cursor | 4, 0, Keys::Select, 4},
        {TouchKind::KeyTap, 11, 0, Keys::Info, 0},
        {TouchKind::KeyPress, 17, Keys::Up, 0, 0},
        {TouchKind::KeyPress, 0, Keys::Select, 0, 0},
        {TouchKind::KeyRelease, 19, 0, Keys::Down, 0},
        {TouchKind::MenuRow, ParamId::Cursor | 1, 0, Keys::Select, 1},
        {TouchKind::PageArrow, 18, Keys::Right, 0, 0},
        {TouchKind::ValueLeft, ParamId::Cursor | 2, 0, Keys::Left, 2},
        {TouchKind::ValueRight, ParamId::Cursor | 3, 0, Keys::Right, 3},
        {TouchKind::Repeat, ParamId::Cursor | 7, 0, 0, 7},
        {TouchKind::FramedRight, ParamId::Cursor | 5, Keys::Right, 0, 5},
        {TouchKind::Floor, 0, 0, 0, 0},
    };
    uint32_t pressed = 0;
    first->update = [&] {
        ViewManager& view = ViewManager::GetCurrent();
        for (uint32_t key = 1; key != 0; key <<= 1) {
            pressed |= view.ConsumeKeyPress(key) ? key : 0;
        }
    };
    for (const auto& known : cases) {
        SCOPED_TRACE(known.kind);
        first->draw = [&](Graphics& g) {
            Panel().RegisterElement(g, known.kind, {20, 40, 60, 30}, known.sub);
        };
        first->values.clear();
        first->selects = 0;
        Frames(1);
        pressed = 0;
        const auto taken = [&] {
            const uint32_t select = std::exchange(first->selects, 0) > 0 ? Keys::Select : 0;
            return std::exchange(pressed, 0) | select;
        };
        Down(50, 55);
        EXPECT_EQ(taken(), known.whenDown);
        Up();
        EXPECT_EQ(taken(), known.whenUp);
        EXPECT_EQ(first->values[ParamId::Cursor], known.value);
        Frames(2);
        EXPECT_FALSE(ViewManager::GetCurrent().IsKeyDown(~0u));
    }
}

TEST_F(GameTest, ALongListIsDraggedOnItsRowsAndByItsBar) {
    constexpr int Total = 20, Visible = 5;
    int total = Total;
    first->draw = [&](Graphics& g) {
        const int top = first->values[ParamId::FirstRow];
        for (int i = 0; i < Visible; ++i) {
            const auto row = Options::Obtain();
            row->margins = {-5, -10, 10, 20};  // which rows share with the next ones
            Panel().RegisterElement(g, TouchKind::ScrolledRow, {20, 40 + 20 * i, 150, 20},
                                    ParamId::Make(ParamId::Cursor, top + i), row);
        }
        const auto bar = Options::Obtain();
        bar->list = {total, Visible, ParamId::Cursor};
        Panel().RegisterElement(g, TouchKind::ScrollBar, {180, 40, 3, 100}, ParamId::FirstRow, bar);
    };
    Frames(1);
    Down(60, 130);
    Move(60, 85);  // two rows up, and a bit
    Up();
    EXPECT_EQ(first->values[ParamId::FirstRow], 2);
    EXPECT_EQ(first->selects, 0);  // the finger meant the list, no row
    EXPECT_GE(first->values[ParamId::Cursor], 2);
    Tap(60, 50);
    EXPECT_EQ(first->values[ParamId::Cursor], 2);
    EXPECT_EQ(first->selects, 1);

    Down(60, 50);
    Move(60, 68);  // less than a row, but no tap
    Up();
    EXPECT_EQ(first->selects, 1);

    for (const int rows : {Total, 400}) {  // also where a row is less than a unit of the bar
        total = rows;
        first->values[ParamId::FirstRow] = 0;
        Frames(1);
        Down(188, 43);  // beside the thumb, which is thinner than a finger
        Frames(1);
        Move(200, 255);  // beside the bar is as good, and it ends at the last rows
        Up();
        EXPECT_EQ(first->values[ParamId::FirstRow], rows - Visible);
    }
}

TEST_F(GameTest, TheWheelScrollsAListAndLeafsThroughPages) {
    const auto turn = [](float notches) {
        engine::Input::Hover(360, 400);
        engine::Input::TurnWheel(notches);
        Frames(1);
    };
    first->draw = [&](Graphics& g) {
        const auto bar = Options::Obtain();
        bar->list = {20, 5, ParamId::Cursor};
        Panel().RegisterElement(g, TouchKind::ScrollBar, {180, 40, 3, 100}, ParamId::FirstRow, bar);
    };
    Frames(1);
    turn(-2);
    EXPECT_EQ(first->values[ParamId::FirstRow], 2);
    EXPECT_EQ(first->values[ParamId::Cursor], 2);  // it stays in sight
    turn(0.5F);                                    // a touchpad's; the rest is to come
    EXPECT_EQ(first->values[ParamId::FirstRow], 2);
    turn(0.5F);
    EXPECT_EQ(first->values[ParamId::FirstRow], 1);
    turn(-100);
    EXPECT_EQ(first->values[ParamId::FirstRow], 15);

    uint32_t pressed = 0;
    first->update = [&] {
        for (const uint32_t key : {Keys::Left, Keys::Right}) {
            pressed |= ViewManager::GetCurrent().ConsumeKeyPress(key) ? key : 0;
        }
    };
    first->draw = [&](Graphics& g) {
        for (const uint32_t key : {Keys::Left, Keys::Right}) {
            Panel().RegisterElement(g, TouchKind::PageArrow, {0, 0, 20, 20}, Keys::NumberOf(key));
        }
    };
    Frames(1);
    turn(-1);
    EXPECT_EQ(std::exchange(pressed, 0), Keys::Right);
    turn(1);
    EXPECT_EQ(pressed, Keys::Left);
}

class OddScreen : public GameTest {
  protected:
    OddScreen() : GameTest(1281, 703) {}
};

// Neither side is a whole number of units, and screens draw in those.
TEST_F(OddScreen, ThePictureReachesTheWindowsEdges) {
    first->draw = [&](Graphics& g) {
        g.Fill(White, 0, 0, static_cast<float>(Panel().CanvasWidth()),
               static_cast<float>(Panel().CanvasHeight()));
    };
    Frames(1);
    const engine::Texture& picture = *engine::Application::ShownPicture();
    EXPECT_EQ(picture.Row(702)[1280], (engine::Color8{255, 255, 255, 255}));
}

TEST_F(GameTest, ALevelIsSetAnywhereOnItsTrackAndDragged) {
    constexpr int Music = 0x80000;
    first->draw = [&](Graphics& g) {
        const auto steps = Options::Obtain();
        steps->grid.columns = 6;
        Panel().RegisterElement(g, TouchKind::LevelTrack, {100, 40, 90, 21}, Music, steps);
    };
    Frames(1);
    Tap(153, 50);  // a step each 17.6 units
    EXPECT_EQ(first->values[Music], 3);
    Down(95, 50);
    EXPECT_EQ(first->values[Music], 0);
    Move(175, 200);  // far below it
    EXPECT_EQ(first->values[Music], 4);
    Move(230, 50);
    EXPECT_EQ(first->values[Music], 5);
    Up();
}

TEST_F(GameTest, BehindItsSubMenuTheMainMenuStillTakesAnotherRow) {
    class SubMenu : public Screen {
      public:
        std::shared_ptr<Window> parent;
        std::shared_ptr<Window> ParentMenu() const override { return parent; }
    };
    first->draw = [&](Graphics& g) {
        for (int i = 0; i < 3; ++i) {
            Panel().RegisterElement(g, TouchKind::MainMenuRow, {20, 40 + 20 * i, 80, 20},
                                    ParamId::Make(ParamId::Cursor, i));
        }
    };
    first->values[ParamId::Cursor] = 1;
    const auto sub = std::make_shared<SubMenu>();
    sub->parent = first;
    first->Open(sub);
    Frames(2);
    Tap(60, 70);  // the row that has opened it
    EXPECT_EQ(program->stack.Count(), 2);
    Tap(60, 90);
    EXPECT_EQ(program->stack.Count(), 1);
    EXPECT_EQ(first->values[ParamId::Cursor], 2);
}

TEST_F(GameTest, ElementsThatAreDrawnSmallerAreTouchedWhereTheyAreSeen) {
    KeysLayer().mode = ItemTableView::Mode::KeyPad;  // leaves 160 of 280 units
    first->draw = [&](Graphics& g) {
        Panel().BeginFit(g);
        const auto wide = Options::Obtain();
        wide->margins = {-10, 0, 20, 0};
        Panel().RegisterElement(g, TouchKind::MenuRow, {20, 240, 100, 60}, 0, wide);
        Panel().EndFit();
    };
    Frames(2);
    const IntRect area = Panel().FindArea(TouchKind::MenuRow, 0)->rect;
    EXPECT_EQ(area, (IntRect{5, 136, 68, 24}));  // 57 percent, and cut off at the lower edge
}

TEST_F(GameTest, WhoeverWasSelectedFlashesUntilHeLeaves) {
    struct Guest : std::enable_shared_from_this<Guest> {};
    auto guest = std::make_shared<Guest>();
    int drawn = 0;
    PopEffectList& effects = program->layers->effects;
    effects.SpawnSelected(
        program->layers->panel, PopEffect::Person, *guest,
        [](const Guest&) {
            return FloatPoint{100, 100};
        },
        [&](Graphics& g, const Guest&) {
            float x = 110, y = 100;
            g.MapPoint(x, y);
            EXPECT_GE(x, 300 + 2 * 30);  // twice as large at first, about its place
            EXPECT_NEAR(y, 300, 0.01);
            ++drawn;
        });
    Frames(3);
    EXPECT_EQ(drawn, 3);
    guest = nullptr;
    Frames(1);
    EXPECT_EQ(drawn, 3);
    Frames(8);
    EXPECT_EQ(effects.Count(), 0);
}

TEST_F(GameTest, EffectsAreTakenAwayByWhatIsKnownOfThem) {
    PopEffectList& effects = program->layers->effects;
    const auto draw = [](Graphics&, FloatPoint, int) {};
    int shown = 0;
    effects.Add({.owner = program->layers->panel, .tag = 3, .draw = draw});
    effects.Add({.owner = program->layers->panel, .selected = &shown, .draw = draw});
    effects.Add({.owner = program->layers->keys, .kind = PopEffect::Tab, .tag = 3, .draw = draw});
    effects.RemoveByOwnerAndTag(Panel(), 3);
    EXPECT_EQ(effects.Count(), 2);
    effects.RemoveByOwnerAndPayload(Panel(), &shown);
    EXPECT_EQ(effects.Count(), 1);
    effects.RemoveByKind(PopEffect::Tab);
    EXPECT_EQ(effects.Count(), 0);

    PopEffect rising{.owner = {}, .speed = {10, -4}, .acceleration = {0, 8}, .draw = draw};
    rising.Move(0.25f);
    EXPECT_EQ(rising.speed.y, -2);
    rising.Move(0.5f);
    EXPECT_EQ(rising.speed.y, 0) << "it does not fall back";
    EXPECT_EQ(rising.speed.x, 10);
    EXPECT_EQ(rising.place.y, -2);
}

TEST_F(GameTest, NeighboursShareWhatTheyBothWant) {
    first->draw = [&](Graphics& g) {
        Panel().RegisterElement(g, TouchKind::MenuRow, {20, 40, 60, 30}, 0);
        Panel().RegisterElement(g, TouchKind::MenuRow, {70, 40, 60, 30}, 1);
    };
    Frames(1);
    EXPECT_EQ(Panel().FindArea(TouchKind::MenuRow, 0)->rect, (IntRect{20, 40, 55, 30}));
    EXPECT_EQ(Panel().FindArea(TouchKind::MenuRow, 1)->rect, (IntRect{75, 40, 55, 30}));
}

TEST_F(GameTest, SoftKeysWorkByTouchWhileTheyHaveALabel) {
    uint32_t pressed = 0;
    first->update = [&] {
        ViewManager& view = ViewManager::GetCurrent();
        pressed |= view.ConsumeKeyPress(Keys::Soft1) ? Keys::Soft1 : 0;
        pressed |= view.ConsumeKeyPress(Keys::Soft2) ? Keys::Soft2 : 0;
    };
    first->SetLabels("", "Back");
    Frames(2);
    Tap(20, 262);
    EXPECT_EQ(pressed, 0u);
    Tap(220, 262);
    EXPECT_EQ(pressed, Keys::Soft2);

    int longPresses = 0;
    KeysLayer().onLongPress = [&] { ++longPresses; };
    first->SetLabels("Select", "Quit");
    Frames(2);
    Down(20, 262);
    Frames(100);
    EXPECT_EQ(longPresses, 0);  // exactly five seconds are not more
    Frames(60);
    EXPECT_EQ(longPresses, 1);
    Up();
}

TEST_F(GameTest, TheSecondClickOfTwoMeansWhatTheKeySaidBefore) {
    int presses = 0;
    first->update = [&] {
        if (ViewManager::GetCurrent().ConsumeKeyPress(Keys::Soft2)) {
            ++presses;
            first->SetLabels("", "Back");
        }
    };
    first->SetLabels("", "Menu");
    Frames(2);
    const auto click = [] {
        Tap(220, 262);
        Frames(2);
    };
    click();
    click();
    click();
    EXPECT_EQ(presses, 1);
    Press(engine::KeyCode::Escape);
    EXPECT_EQ(presses, 2) << "a key means what it does";
    Frames(8);
    click();
    click();
    EXPECT_EQ(presses, 4) << "through all menus, as fast as he likes";
}

TEST_F(GameTest, NobodyLeavesAtOnceWhatHeHasJustOpened) {
    const auto menu = std::make_shared<Screen>();
    const auto click = [](int framesBefore) {
        Frames(framesBefore);
        Tap(220, 262);
        Frames(2);
    };
    const auto isPressed = [] { return ViewManager::GetCurrent().ConsumeKeyPress(Keys::Soft2); };
    first->update = [&] { isPressed() ? program->stack.Open(menu) : void(); };
    menu->update = [&] {
        menu->SetLabels("", "Back");
        isPressed() ? menu->Close() : void();
    };
    first->SetLabels("", "Menu");
    const auto isOpen = [&] { return program->stack.Top() == menu; };
    click(10);
    EXPECT_TRUE(isOpen());
    click(5);
    EXPECT_TRUE(isOpen()) << "a double click may be slow";
    click(4);
    EXPECT_FALSE(isOpen()) << "whoever tries again means it";
    click(5);
    EXPECT_FALSE(isOpen()) << "a double click to leave may be as slow";
    click(4);
    EXPECT_TRUE(isOpen()) << "and so does whoever wants it back";
}

TEST_F(GameTest, OneKeyLeadsToTheOtherKeys) {
    std::vector<ItemTableView::Mode> chosen;
    KeysLayer().onModeChange = [&](ItemTableView::Mode mode) { chosen.push_back(mode); };
    EXPECT_EQ(program->layers->ItemScalePercent(), 61);
    KeysLayer().mode = ItemTableView::Mode::KeyPad;
    first->SetLabels("Select", "Quit");
    Frames(2);
    EXPECT_EQ(program->layers->ItemScalePercent(), 0);
    Shoot("keys-pad");
    Tap(30, 264);
    Frames(2);
    Shoot("keys-row");
    Tap(30, 237);
    EXPECT_EQ(chosen, (std::vector{ItemTableView::Mode::KeyRow, ItemTableView::Mode::KeyPad}));
}

// All digits in three pages, and what changes the screen.
TEST_F(GameTest, DevelopersHaveARowOfKeysMore) {
    constexpr int Y = 238, NextDigits = 130, AltLayout = 145, Guides = 161, Pause = 177;
    FrameworkConfig::debugDialogs = true;
    KeysLayer().mode = ItemTableView::Mode::KeyRow;
    std::vector<int> digits;
    first->update = [&] {
        for (int digit = 0; digit < 12; ++digit) {
            if (ViewManager::GetCurrent().ConsumeKeyPress(Keys::FromNumber(digit))) {
                digits.push_back(digit);
            }
        }
    };
    Frames(2);
    Shoot("keys-developers");
    for (const int x : {67, 83, NextDigits, 67, 114, NextDigits, 98, NextDigits, 67}) {
        Tap(x, Y);
        Frames(2);
    }
    EXPECT_EQ(digits, (std::vector{0, 1, 4, 7, 10, 0}));

    EXPECT_LT(Panel().canvas.height, 840);
    Tap(AltLayout, Y);
    Tap(Guides, Y);
    Frames(2);
    EXPECT_EQ(Panel().canvas.height, 840);
    const engine::Color8 line = engine::Application::ShownPicture()->Row(420)[20];
    EXPECT_EQ((std::array<int, 3>{line.r, line.g, line.b}), (std::array{255, 0, 0}));
    Tap(Pause, Y);
    EXPECT_TRUE(program->stack.IsPaused());
    Tap(Pause, Y);
    EXPECT_FALSE(program->stack.IsPaused());
    FrameworkConfig::debugDialogs = false;
}

TEST(ItemTableViewTest, SlotsAndTheBatteryFollowTheirNumbers) {
    const auto slot = ItemTableView::LayoutSlot(2, 3, 0, 100, 5);
    EXPECT_EQ(slot.left, 70);
    EXPECT_EQ(slot.right, 100);
    EXPECT_EQ(slot.Centre(), 85);
    EXPECT_EQ(ItemTableView::LayoutSlot(7, 3, 0, 100, 5).left, 70);
    EXPECT_EQ(ItemTableView::BatteryIcon(false, 0), 36);
    EXPECT_EQ(ItemTableView::BatteryIcon(false, 100), 49);
    EXPECT_EQ(ItemTableView::BatteryIcon(true, 50), 50);
}

}  // namespace
}  // namespace heron
