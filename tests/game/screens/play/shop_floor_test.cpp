#include "game/screens/play/shop_floor.h"

#include "framework/core/program/framework_config.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/painting_record.h"
#include "game/screens/menu/menus.h"
#include "game/screens/play/panels.h"
#include "game/screens/play/status_bar.h"
#include "tests/game/screens/play/shop_floor_fixture.h"
#include "tests/support/full_disk.h"

namespace heron {
namespace {

using engine::KeyCode;
using Type = FurnitureType;

// --- Frame ---

TEST_F(ShopFloorTest, TheClockRunsOnlyWhileNothingLiesOverTheShop) {
    const auto ticks = [&] { return World().words[StateWord::ColourTick]; };
    int32_t before = ticks();
    Frames(10);
    EXPECT_EQ(ticks(), before + 10);
    World().words[StateWord::DoubleSpeed] = 1;
    before = ticks();
    Frames(10);
    EXPECT_EQ(ticks(), before + 20);
    Press(KeyCode::M);
    EXPECT_FALSE(IsOnTop());
    before = ticks();
    Frames(10);
    EXPECT_EQ(ticks(), before);
}

class WindowTest : public ShopFloorTest, public testing::WithParamInterface<IntPoint> {
  protected:
    WindowTest() : ShopFloorTest(GetParam().x, GetParam().y) {}
};

INSTANTIATE_TEST_SUITE_P(Sizes, WindowTest,
                         testing::Values(IntPoint{720, 840}, IntPoint{1280, 720}));

TEST_P(WindowTest, BalloonsCanBeReadBelowTheBarAndThePoints) {
    constexpr int Head = 32;  // over the feet
    constexpr int Unit = 3;   // pixels of the window
    World().events.SetFeature(PointsFeature);
    Agent& guest = World().people.SpawnAgent(Agent::Guest, 0);
    const IntRect frame = shop->Map().Frame();
    const IntRect points = PointsPanel(frame.width);
    for (const int fromRight : {frame.width / 2, 75, 62, 30}) {
        for (int y = frame.y + 50; y > frame.y + 6; y -= 6) {
            const IntPoint head = shop->Map().ToMap({frame.width - fromRight, y});
            guest.SetPosition(Direction::Down, {head.x, head.y + Head});
            guest.ShowBalloon(Balloon::Farewell);
            Frames(1);
            const PaintingRecord painting;
            Frames(1);
            const auto said =
                std::ranges::find(painting.parts, "Farewell", &PaintingRecord::Part::text);
            ASSERT_NE(said, painting.parts.end()) << fromRight << ", " << y;
            EXPECT_GE(said->area.y, Unit * frame.y) << fromRight << ", " << y;
            EXPECT_TRUE(said->area.Right() <= Unit * points.x ||
                        said->area.y >= Unit * points.Bottom())
                << fromRight << ", " << y;
        }
    }
    Shoot("play-balloon-" + std::to_string(frame.width));
}

TEST_F(ShopFloorTest, NoonAndMidnightAreTwelveOnlyInEnglish) {
    const auto hourAt = [this](int32_t week) {
        World().words[StateWord::Week] = week;
        World().words[StateWord::Ticks] = 0;
        PaintingRecord painting;
        Frames(1);
        const auto colon =
            std::ranges::find(painting.parts, ":", [](const auto& part) { return part.text; });
        return colon == painting.parts.end() ? "" : std::prev(colon)->text;
    };
    constexpr int32_t Midnight = 0, Morning = 1, Noon = 2;
    for (const auto& [language, twelve] :
         {std::pair{LanguageList::English, "12"}, {LanguageList::Japanese, "0"}}) {
        TextService::Select(language, {}, false);
        EXPECT_EQ(hourAt(Midnight), twelve);
        EXPECT_EQ(hourAt(Morning), "6");
        EXPECT_EQ(hourAt(Noon), twelve);
    }
}

TEST_F(ShopFloorTest, ANewDishIsNamedInTheLanguageThatIsShown) {
    constexpr int32_t Suki = 5;
    World().employees.HireStaff(Suki);
    World().map.PlaceObject(Type::TestKitchen, 0, {15, 13}, true);
    World().employees.ServeStations();
    ASSERT_TRUE(World().testKitchen.Start(3, 0, {Suki}));
    World().testKitchen.InWork()->name = "ごはん";  // in which it was begun
    PassTime(1);
    Frames(1);
    const PaintingRecord painting;
    Frames(1);
    EXPECT_EQ(std::ranges::count(painting.parts, "Rice", &PaintingRecord::Part::text), 1);
}

TEST_F(ShopFloorTest, TheBarTellsTheSeasonByDayAndNothingButTheNightByNight) {
    const auto iconIn = [&](int32_t month, int32_t week) {
        World().words[StateWord::Month] = month;
        World().words[StateWord::Week] = week;
        World().words[StateWord::Ticks] = 0;
        const auto picture = Image::CreateBlank(240, 24, engine::Texture::FormatAlpha);
        StatusBar(World(), Context().pictures).Draw(*picture->GetGraphics(), 240);
        return picture->GetPixels(1, 0, 24, 20);
    };
    constexpr int32_t April = 3, October = 9, Midnight = 0, Noon = 2;
    EXPECT_NE(iconIn(April, Noon), iconIn(October, Noon));
    EXPECT_EQ(iconIn(April, Midnight), iconIn(October, Midnight));
}

TEST_F(ShopFloorTest, CommandsComeOneAfterTheOther) {
    using Command = ShopFloor::Command;
    const auto ticks = [&] { return World().words[StateWord::ColourTick]; };
    World().events.counts[GameEvent::LostAgain] = 0;
    World().records.events[GameEvent::LostAgain].commands.clear();
    shop->QueueCommand({Command::Wait, 1});
    shop->QueueCommand({Command::Event, GameEvent::LostAgain});
    shop->QueueCommand({Command::Pause, 10});
    const int32_t before = ticks();
    Frames(1);
    EXPECT_EQ(World().events.counts[GameEvent::LostAgain], 1);
    EXPECT_EQ(shop->Commands().size(), 1u);
    Frames(1);
    EXPECT_FALSE(IsOnTop());
    Frames(15);
    EXPECT_TRUE(IsOnTop());
    EXPECT_EQ(ticks(), before);
    shop->QueueCommand({Command::Wait, 0});
    Frames(2);
    EXPECT_GT(ticks(), before);
    EXPECT_EQ(shop->ToString().substr(0, 18), "the shop in mode 0");
}

TEST_F(ShopFloorTest, TheInfoKeyBringsDevelopersMoney) {
    const int64_t before = World().accounts.Money();
    Press(KeyCode::Hash);
    EXPECT_LT(World().accounts.Money(), before + 100000);
    FrameworkConfig::debugDialogs = true;
    Press(KeyCode::Hash);
    FrameworkConfig::debugDialogs = false;
    EXPECT_GE(World().accounts.Money(), before + 100000);
}

TEST_F(ShopFloorTest, TheMenuOpensWhereItWasLeft) {
    for (int i = 0; i < 2; ++i) {
        Press(KeyCode::M);
        Frames(5);
        ASSERT_TRUE(TopMenu());
        EXPECT_EQ(TopMenu()->GetParam(ParamId::Cursor), i);
        Press(KeyCode::DownArrow);
        Press(KeyCode::Escape);
        Frames(2);
    }
    World().events.SetFeature(MarketFeature);  // which comes above the entry that he has left
    Press(KeyCode::M);
    Frames(5);
    EXPECT_EQ(TopMenu()->GetParam(ParamId::Cursor), 3);
}

TEST_F(ShopFloorTest, TheGameSavesItselfWhenAMonthBegins) {
    World().isSaveDue = true;
    Frames(1);
    EXPECT_FALSE(World().isSaveDue);
    EXPECT_NE(World().index.GetSlot(0, true).dateStamp, -1);
    EXPECT_TRUE(IsOnTop());
}

// No month comes while he builds.
TEST_F(ShopFloorTest, TheGameSavesItselfWhenSomebodyHasBuilt) {
    const auto isSaved = [this] { return World().index.GetSlot(0, true).dateStamp != -1; };
    World().isSaveDue = false;
    LookAt(CellCenter(FindRoom(3, 3)));
    StartBuilding(PlayMode::Lay, FurnitureType::PlainLane);
    Frames(20);
    Press(KeyCode::Return);
    EXPECT_TRUE(shop->Tool()->HasHold());
    Press(KeyCode::Escape);
    Press(KeyCode::Escape);
    CloseAll();
    Frames(2);
    EXPECT_FALSE(isSaved()) << "a corner was chosen and nothing built";
    StartBuilding(PlayMode::Place, FurnitureType::Tree);
    Frames(20);
    Press(KeyCode::Return);
    Press(KeyCode::Escape);
    EXPECT_TRUE(isSaved());
}

TEST_F(ShopFloorTest, OpenedLandIsSavedAtOnce) {
    World().isSaveDue = false;
    World().words[StateWord::Plots] = 1;
    const IntRect land = World().map.FacilitiesOfKind(FurnitureType::Plot).front()->Footprint();
    LookAt(CellCenter({land.x + 1, land.y + 1}));
    StartBuilding(PlayMode::Clear);
    for (int i = 0; i < 2; ++i) {  // which one, and that he wants it
        Frames(20);
        Press(KeyCode::Return);
    }
    Frames(60);
    EXPECT_EQ(World().words[StateWord::Plots], 0);
    EXPECT_NE(World().index.GetSlot(0, true).dateStamp, -1);
}

TEST_F(ShopFloorTest, AFullDiskIsToldAndPlayGoesOn) {
    World().isSaveDue = true;
    {
        const FullDisk disk(0);
        Frames(1);
    }
    ASSERT_TRUE(TopMenu());
    CloseAll();
    const int32_t before = World().words[StateWord::ColourTick];
    Frames(10);
    EXPECT_EQ(World().words[StateWord::ColourTick], before + 10);
}

// The screen adds nothing to what the rules decide.
TEST_F(ShopFloorTest, TheSameSeedGivesTheSameShopWithAndWithoutScreens) {
    constexpr int Ticks = 600;
    Context().stack.frameEnd = [this] { CloseNews(); };
    const DataTable start = World().Pack();
    const auto begin = [&] {
        World().Unpack(start);
        World().random.SetSeed(5);
    };
    begin();
    Frames(Ticks);
    Context().stack.frameEnd = nullptr;  // it would outlive this test
    const Bytes shown = World().Pack().ToBytes();
    begin();
    for (int i = 0; i < Ticks; ++i) {
        World().Tick();
        CloseNews();
    }
    EXPECT_TRUE(shown == World().Pack().ToBytes());
}

TEST_F(ShopFloorTest, AContestFadesInAndTheShopComesBack) {
    World().notices.OpenNotice({.what = ScreenRequest::Play, .playMode = PlayMode::Contest});
    Frames(2);
    const int32_t before = World().words[StateWord::ColourTick];
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
    Press(KeyCode::Escape);  // nobody leaves in the middle
    Frames(21);
    EXPECT_EQ(shop->Mode(), PlayMode::Contest);
    Frames(70);
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
    EXPECT_TRUE(World().notices.Requests().empty());
    EXPECT_GT(World().words[StateWord::ColourTick], before);
}

// --- Looking ---

TEST_F(ShopFloorTest, APlateMayBeTakenWhileItFlashes) {
    Lanes& lanes = World().map.lanes;
    Plate& plate = lanes.MakePlate(World().dishes.Find(-1), Plate::New, 0);
    lanes.PutOnLane(plate, *World().map.cells.FacilityAt({11, 7}), 6);
    LookAt(Lanes::PointOf(plate));
    const FloatPoint point = ToFloat(shop->Map().ToCanvas(Lanes::PointOf(plate)));
    engine::Input::FingerDown(0, 3 * point.x, 3 * point.y);
    Frames(2);
    ASSERT_EQ(Context().layers.effects.Count(), 1);
    lanes.TakeOff(plate);
    Frames(3);
    EXPECT_EQ(Context().layers.effects.Count(), 1);
}

TEST_F(ShopFloorTest, ATapFollowsAGuestAndTheNextOpensHisPage) {
    while (World().people.Guests().empty()) {
        PassTime(20);
    }
    const Link<Agent> guest = World().people.Guests().front().get();
    const auto tapBesideMiddle = [&] {
        LookAt({guest->display.x + 40, guest->display.y});
        const FloatPoint chest =
            ToFloat(shop->Map().ToCanvas({guest->display.x, guest->display.y - 15}));
        Tap(chest.x, chest.y);
        return chest;
    };
    tapBesideMiddle();
    Frames(3);
    EXPECT_EQ(Context().layers.effects.Count(), 1) << "he flashes";
    Shoot("play-flash");
    Frames(17);
    ASSERT_TRUE(guest);
    EXPECT_EQ(Context().layers.effects.Count(), 0);
    EXPECT_TRUE(IsOnTop());
    EXPECT_LE(std::abs(shop->Map().Middle().x - guest->display.x), 2);
    Shoot("play-follow");
    Tap(120, 148);
    Frames(2);
    ASSERT_TRUE(TopMenu());
    EXPECT_EQ(TopMenu()->mode, MenuMode::PersonPage);

    CloseAll();
    const FloatPoint touched = tapBesideMiddle();  // and again there, where he is no more
    Frames(20);
    Tap(touched.x, touched.y);
    Frames(2);
    ASSERT_TRUE(TopMenu());
    EXPECT_EQ(TopMenu()->mode, MenuMode::PersonPage);
}

// The street ends far from the shop, where there is nothing to see.
TEST_F(ShopFloorTest, ThePictureGoesInWithAGuestAndStaysAtTheDoorWhenHeLeaves) {
    World().arrivals.SpawnWalkInGuest();
    const Link<Agent> guest = World().people.Guests().back().get();
    guest->guestMode = 1;  // he will turn in
    const Facility& door = *World().map.FacilitiesOfKind(Type::Door).front();
    LookAt(door.Center());
    const auto chest = [&] { return IntPoint{guest->display.x, guest->display.y - 15}; };
    while (!shop->Map().IsSeen({chest().x - 20, chest().y})) {
        Frames(1);
        CloseAll();
    }
    TapMap(chest());
    const auto isFollowed = [&] {
        const IntPoint middle = shop->Map().Middle();
        return std::abs(middle.x - guest->display.x) < 5 &&
               std::abs(middle.y - guest->display.y) < 20;
    };
    for (int i = 0; i < 600 && !guest->HasFlag(Agent::IsCounted); ++i) {
        Frames(1);
        CloseAll();
        ASSERT_TRUE(guest);
    }
    EXPECT_TRUE(guest->HasFlag(Agent::IsCounted));
    EXPECT_TRUE(isFollowed()) << "he comes in";

    for (int i = 0; i < 5000 && !guest->HasFlag(Agent::IsLeaving); ++i) {
        PassTime(1);
        ASSERT_TRUE(guest);
    }
    Frames(2);
    EXPECT_TRUE(isFollowed()) << "he goes to the door";
    for (int i = 0; i < 1000 && guest; ++i) {
        Frames(1);
        CloseAll();
    }
    EXPECT_FALSE(guest);
    Shoot("play-left");
    EXPECT_LT(PixelToCell(shop->Map().Middle()).Distance(door.anchor), 4);
}

// It stands up from the floor and hides a part of the lane behind it.
TEST_F(ShopFloorTest, TheEndOfACounterMeansTheCounter) {
    const IntPoint ground =
        CellCenter(World().map.FacilitiesOfGroup(Type::Station).front()->anchor);
    const IntPoint end{ground.x + 26, ground.y - 4};
    ASSERT_TRUE(World().map.cells.FacilityAt(PixelToCell(end))->IsLane());
    LookAt(ground);
    TapMap(end);
    ASSERT_TRUE(TopMenu());
    const PaintingRecord painting;
    Frames(1);
    EXPECT_TRUE(painting.Find("Kitchen station"));
    CloseAll();
    LookAt({ground.x, ground.y + 60});
    StartBuilding(PlayMode::Clear);
    TapMap(end);
    EXPECT_EQ(shop->Tool()->GetOffer().name, "Kitchen station. Seats without a cook: 8");
}

TEST_F(ShopFloorTest, KeysAndFingersLookAround) {
    LookAt(CellCenter(FindRoom(1, 1)));
    const IntPoint start = shop->Map().Middle();
    engine::Input::KeyDown(KeyCode::RightArrow);
    Frames(10);
    engine::Input::KeyUp(KeyCode::RightArrow);
    EXPECT_GT(shop->Map().Middle().x, start.x + 30);

    const IntPoint before = shop->Map().Middle();
    Down(120, 150);
    Move(123, 152);  // trembles
    EXPECT_EQ(shop->Map().Middle().x, before.x);
    Move(140, 150);
    EXPECT_EQ(shop->Map().Middle().x, before.x - 20);
    Up();
    Frames(10);
    EXPECT_LT(shop->Map().Middle().x, before.x - 20) << "it glides";
    EXPECT_TRUE(IsOnTop());
}

TEST_F(ShopFloorTest, KeysKeepTheCursorBelowTheBar) {
    engine::Input::KeyDown(KeyCode::UpArrow);
    Frames(100);
    engine::Input::KeyUp(KeyCode::UpArrow);
    const IntPoint middle = shop->Map().ToCanvas(CellCenter(shop->Map().CursorCell()));
    EXPECT_GE(middle.y - 15, MapView::Top) << "its whole cell is seen";
}

// The cell is framed in teal, which no bare floor holds.
TEST_F(ShopFloorTest, WhoeverMovesByKeysSeesWhereHeIs) {
    const auto isFramed = [&] {
        constexpr int Unit = 3;
        const engine::Texture& picture = *engine::Application::ShownPicture();
        const IntPoint middle = shop->Map().ToCanvas(CellCenter(shop->Map().CursorCell()));
        int teal = 0;
        for (int y = middle.y - 15; y < middle.y + 15; y++) {
            const engine::Color8* row = picture.Row(y * Unit);
            for (int x = middle.x - 30; x < middle.x + 30; x++) {
                const engine::Color8& pixel = row[x * Unit];
                teal += pixel.b > pixel.r + 50 ? 1 : 0;
            }
        }
        return teal > 10;
    };
    const CellPos room = FindRoom(3, 3);
    LookAt(CellCenter(room.Moved({1, 1})));
    Frames(2);
    EXPECT_FALSE(isFramed());
    engine::Input::KeyDown(KeyCode::RightArrow);
    Frames(2);
    engine::Input::KeyUp(KeyCode::RightArrow);
    Frames(2);
    EXPECT_TRUE(isFramed());
    Down(120, 150);
    Move(130, 150);
    Up();
    Frames(2);
    EXPECT_FALSE(isFramed()) << "a finger covers nothing of the shop";
}

TEST_F(ShopFloorTest, TheSecondClickOnAThingDoesNothingOnItsPage) {
    const CellPos cell = FindRoom(1, 1);
    World().map.PlaceObject(FurnitureType::Bench, 0, cell, true);
    LookAt(CellCenter(cell));
    const FloatPoint at = ToFloat(shop->Map().ToCanvas(CellCenter(cell)));
    Tap(at.x, at.y);
    Frames(7);
    ASSERT_TRUE(TopMenu());
    Tap(at.x, at.y);
    Frames(10);
    EXPECT_TRUE(TopMenu()) << "it has hardly been seen";
    Tap(at.x, at.y);
    Frames(2);
    EXPECT_FALSE(TopMenu());
}

TEST_F(ShopFloorTest, ATouchOnNothingDoesNotChangeWhereASaveGoesOn) {
    const IntPoint middle = shop->Map().Middle();
    const CellPos bare = FindRoom(1, 1);
    TapMap(CellCenter(bare));
    EXPECT_FALSE(TopMenu());
    EXPECT_EQ(shop->Map().Cursor(), middle);
}

// Near the edge of the map it is not in the middle.
TEST_F(ShopFloorTest, AKeyOnNothingLeavesTheCursorWhereItIs) {
    const IntRect map = World().map.ViewRect();
    LookAt({map.Right() - 60, map.Bottom() - 40});
    engine::Input::KeyDown(KeyCode::DownArrow);
    Frames(40);
    engine::Input::KeyUp(KeyCode::DownArrow);
    Frames(2);
    const IntPoint cursor = shop->Map().Cursor();
    ASSERT_FALSE(cursor == shop->Map().Middle());
    Press(KeyCode::Return);
    EXPECT_TRUE(IsOnTop());
    EXPECT_EQ(shop->Map().Cursor(), cursor);
}

// The last press that a talk has taken may come once too often.
TEST_F(ShopFloorTest, AKeyActsOnlyOnACursorThatIsSeen) {
    const CellPos station = World().map.FacilitiesOfGroup(Type::Station).front()->anchor;
    for (const KeyCode key : {KeyCode::Return, KeyCode::Hash}) {
        LookAt(CellCenter(station));
        Press(key);
        EXPECT_TRUE(IsOnTop());
        Press(key);
        ASSERT_TRUE(TopMenu());
        EXPECT_EQ(TopMenu()->mode, MenuMode::ThingPage);
        CloseAll();
        Press(key);
        EXPECT_TRUE(IsOnTop());
    }
}

TEST_F(ShopFloorTest, PlusAndMinusZoomAndSaveNothing) {
    const int usual = shop->Map().Zoom();
    engine::Input::KeyDown(KeyCode::LeftShift);
    Frames(1);
    Press(KeyCode::Equals);
    engine::Input::KeyUp(KeyCode::LeftShift);
    Frames(2);
    EXPECT_GT(shop->Map().Zoom(), usual);
    EXPECT_TRUE(IsOnTop());
    Press(KeyCode::KeypadMinus);
    EXPECT_EQ(shop->Map().Zoom(), usual);
}

TEST_F(ShopFloorTest, ATouchRightAfterAZoomIsMeant) {
    const CellPos cell = FindRoom(1, 1);
    World().map.PlaceObject(FurnitureType::Bench, 0, cell, true);
    LookAt({CellCenter(cell).x + 60, CellCenter(cell).y});
    const FloatPoint at = ToFloat(shop->Map().ToCanvas(CellCenter(cell)));
    Tap(at.x, at.y);
    Frames(10);
    CloseAll();
    engine::Input::Hover(3 * at.x, 3 * at.y);
    engine::Input::TurnWheel(1);
    Frames(2);
    Tap(at.x, at.y);
    Frames(2);
    EXPECT_TRUE(TopMenu());
}

TEST_F(ShopFloorTest, APinchSettlesWherePixelsAreWhole) {
    const auto fingers = [](float distance) {
        engine::Input::FingerMove(0, 360 - distance, 450);
        engine::Input::FingerMove(1, 360 + distance, 450);
        Frames(1);
    };
    engine::Input::FingerDown(0, 290, 450);
    Frames(1);
    engine::Input::FingerDown(1, 430, 450);
    Frames(2);
    fingers(70);
    fingers(85);
    fingers(70 + 45);  // 30 units
    EXPECT_EQ(shop->Map().Zoom(), 110);
    engine::Input::FingerUp(0);
    engine::Input::FingerUp(1);
    Frames(3);
    EXPECT_EQ(shop->Map().Zoom(), 100);

    // A thumb rests, the other finger moves away from it: the shop grows about its middle.
    const IntPoint middle = shop->Map().Middle();
    engine::Input::FingerDown(0, 200, 600);
    Frames(2);
    engine::Input::FingerDown(1, 320, 600);
    Frames(2);
    for (float x = 350; x <= 600; x += 50) {
        engine::Input::FingerMove(1, x, 600);
        Frames(1);
    }
    EXPECT_GT(shop->Map().Zoom(), 150);
    EXPECT_EQ(shop->Map().Middle(), middle);
    engine::Input::FingerUp(1);
    engine::Input::FingerUp(0);
    Frames(3);
}

}  // namespace
}  // namespace heron
