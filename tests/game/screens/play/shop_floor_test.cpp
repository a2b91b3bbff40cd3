#include "game/screens/play/shop_floor.h"

#include "framework/core/program/framework_config.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/painting_record.h"
#include "game/screens/menu/menus.h"
#include "game/screens/play/status_bar.h"
#include "tests/game/screens/shop_fixture.h"
#include "tests/support/full_disk.h"

namespace heron {
namespace {

using engine::KeyCode;
using Type = FurnitureType;

class ShopFloorTest : public ShopTest {
  protected:
    ShopFloorTest() {
        std::fill_n(World().events.counts.begin(), World().records.events.size(),
                    1);  // nobody has a first time to tell of
        PassTime(300);
        World().events.SetFeature(FollowHintShown);
        shop = Show(std::make_shared<ShopFloor>(Context()));
    }

    // Nothing that the rules tell gets between the player and his shop.
    void PassTime(int ticks) {
        World().isUnattended = true;
        for (int i = 0; i < ticks; ++i) {
            World().Tick();
        }
        World().isUnattended = false;
        CloseNews();
    }
    void CloseNews() {
        while (const auto request = World().notices.OpenRequest()) {
            World().CloseUnseen(*request);
        }
    }

    void LookAt(IntPoint place) {
        World().words[StateWord::ViewX] = place.x;
        World().words[StateWord::ViewY] = place.y;
        shop = Show(std::make_shared<ShopFloor>(Context()));
    }
    void TapMap(IntPoint place) {
        const IntPoint at = shop->Map().ToCanvas(place);
        Tap(static_cast<float>(at.x), static_cast<float>(at.y));
        Frames(2);
    }
    void TapMiddle() { TapMap(shop->Map().Middle()); }
    void DragMap(IntPoint from, IntPoint to) {
        const FloatPoint start = ToFloat(shop->Map().ToCanvas(from));
        const FloatPoint end = ToFloat(shop->Map().ToCanvas(to));
        Down(start.x, start.y);
        Move((start.x + end.x) / 2, (start.y + end.y) / 2);
        Move(end.x, end.y);
        Frames(1);
        Up();
        Frames(10);
    }

    // As the menu does it.
    void StartBuilding(PlayMode mode, int32_t type = -1) {
        if (type >= 0) {
            World().records.Furniture(type).state = FurnitureType::Unlocked;
        }
        World().notices.OpenNotice(
            {.what = ScreenRequest::Play, .playMode = mode, .about = {type}});
        Frames(2);
    }

    // The left top cell of so much bare floor.
    CellPos FindRoom(int columns, int rows) const {
        const MapGrid& map = World().map;
        for (const MapCell& cell : map.cells.All()) {
            const auto isBare = [&](CellPos pos) {
                return map.cells.TypeAt(pos) == Type::RoomFloor;
            };
            bool isFree = true;
            for (const CellPos part : CellsOf({cell.pos.column, cell.pos.row, columns, rows})) {
                isFree = isFree && isBare(part);
            }
            if (isFree) {
                return cell.pos;
            }
        }
        ADD_FAILURE() << "the shop is full";
        return {};
    }

    MenuPtr TopMenu() const { return std::dynamic_pointer_cast<MenuScreen>(Context().stack.Top()); }
    void CloseTop() {
        Context().stack.Top()->Close();
        Frames(2);
    }
    bool IsOnTop() const { return Context().stack.Top() == shop; }

    std::shared_ptr<ShopFloor> shop;
};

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
}

TEST_F(ShopFloorTest, TheGameSavesItselfWhenAMonthBegins) {
    World().isSaveDue = true;
    Frames(1);
    EXPECT_FALSE(World().isSaveDue);
    EXPECT_NE(World().index.GetSlot(0, true).dateStamp, -1);
    EXPECT_TRUE(IsOnTop());
}

TEST_F(ShopFloorTest, AFullDiskIsToldAndPlayGoesOn) {
    World().isSaveDue = true;
    {
        const FullDisk disk(0);
        Frames(1);
    }
    ASSERT_TRUE(TopMenu());
    CloseTop();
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
    Plate& plate = lanes.MakePlate(World().dishes.Best(), Plate::New, 0);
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
    LookAt({guest->display.x + 40, guest->display.y});
    const IntPoint chest = shop->Map().ToCanvas({guest->display.x, guest->display.y - 15});
    Tap(static_cast<float>(chest.x), static_cast<float>(chest.y));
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
}

// It stands up from the floor and hides a part of the lane behind it.
TEST_F(ShopFloorTest, TheEndOfACounterMeansTheCounter) {
    const IntPoint ground =
        CellCenter(World().map.FacilitiesOfGroup(Type::Station).front()->anchor);
    const IntPoint end{ground.x + 26, ground.y - 4};
    ASSERT_TRUE(World().map.FacilityAtPixel(end)->IsLane());
    LookAt(ground);
    TapMap(end);
    ASSERT_TRUE(TopMenu());
    const PaintingRecord painting;
    Frames(1);
    EXPECT_TRUE(painting.Find("Kitchen station"));
    CloseTop();
    LookAt({ground.x, ground.y + 60});
    StartBuilding(PlayMode::Clear);
    TapMap(end);
    EXPECT_EQ(shop->Tool()->GetOffer().name, "Kitchen station: no money back.");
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

// The cell is framed in red, which no bare floor holds.
TEST_F(ShopFloorTest, WhoeverMovesByKeysSeesWhereHeIs) {
    const auto isFramed = [&] {
        constexpr int Unit = 3;
        const engine::Texture& picture = *engine::Application::ShownPicture();
        const IntPoint middle = shop->Map().ToCanvas(CellCenter(shop->Map().CursorCell()));
        int red = 0;
        for (int y = middle.y - 15; y < middle.y + 15; y++) {
            const engine::Color8* row = picture.Row(y * Unit);
            for (int x = middle.x - 30; x < middle.x + 30; x++) {
                const engine::Color8& pixel = row[x * Unit];
                red += pixel.r > pixel.g + 50 && pixel.g < pixel.b + 25 ? 1 : 0;
            }
        }
        return red > 10;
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
        CloseTop();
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

// --- Building ---

// Also when the place is low in the picture, and whoever touches trembles.
TEST_F(ShopFloorTest, TheFirstTouchPointsAndTheSecondBuildsInAPictureThatStandsStill) {
    const CellPos room = FindRoom(3, 3).Moved({0, 1});  // where nothing costs a seat
    const int64_t money = World().accounts.AddMoney(100000, Account::Other);
    const int64_t price = World().records.Furniture(Type::Bench).price;
    for (int i = 0; i < 2; ++i) {
        const bool isMouse = i == 1;
        const CellPos cell = room.Moved({i, 0});
        LookAt({CellCenter(cell).x + 40, CellCenter(cell).y - 55});
        StartBuilding(PlayMode::Place, Type::Bench);
        EXPECT_EQ(shop->Mode(), PlayMode::Place);
        const IntPoint middle = shop->Map().Middle();
        const FloatPoint at = ToFloat(shop->Map().ToCanvas(CellCenter(cell)));
        for (const int built : {i, i + 1}) {
            if (isMouse) {
                engine::Input::Hover(3 * at.x, 3 * at.y);
            }
            Tap(at.x + static_cast<float>(built), at.y);
            Frames(10);
            EXPECT_EQ(shop->Map().CursorCell(), cell);
            EXPECT_EQ(shop->Map().Middle(), middle);
            EXPECT_EQ(World().accounts.Money(), money - built * price);
        }
        Shoot("play-place");
        EXPECT_EQ(World().map.cells.TypeAt(cell), Type::Bench);
    }

    TapMap(CellCenter(shop->Map().CursorCell()));  // something stands there now
    EXPECT_TRUE(IsOnTop()) << "no window is in the way";
    EXPECT_STREQ(shop->Tool()->GetOffer().refusal, "Something stands here already.");
    EXPECT_EQ(World().accounts.Money(), money - 2 * price);
    Press(KeyCode::Escape);
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
}

TEST_F(ShopFloorTest, ALargeThingComesOneCellFurtherByATouchOnTheNextCell) {
    World().accounts.AddMoney(100000, Account::Other);
    const CellPos room = FindRoom(3, 3);
    LookAt(CellCenter(room.Moved({1, 1})));
    StartBuilding(PlayMode::Place, Type::TestKitchen);
    const IntRect start = shop->Tool()->Area();
    ASSERT_EQ(start.width * start.height, 4);
    struct Case {
        IntPoint touched, way;  // from the thing's first cell
    };
    for (const auto& [touched, way] : {Case{{2, 0}, {1, 0}}, Case{{0, 2}, {0, 1}},
                                       Case{{-1, 1}, {-1, 0}}, Case{{1, -1}, {0, -1}}}) {
        const IntRect before = shop->Tool()->Area();
        TapMap(CellCenter(CellPos{before.x, before.y}.Moved(touched)));
        const IntRect after = shop->Tool()->Area();
        EXPECT_EQ(after.x - before.x, way.x);
        EXPECT_EQ(after.y - before.y, way.y);
    }
    // Any of its cells takes it along, and builds it.
    const auto corner = [&] { return CellPos{shop->Tool()->Area().x, shop->Tool()->Area().y}; };
    DragMap(CellCenter(corner()), CellCenter(room));
    EXPECT_EQ(corner(), room);
    EXPECT_TRUE(World().map.FacilitiesOfKind(Type::TestKitchen).empty());
    Shoot("play-large");
    TapMap(CellCenter(room));
    if (shop->Tool()->GetOffer().isDoubtful) {
        TapMap(CellCenter(room));
    }
    EXPECT_EQ(World().map.cells.TypeAt(room), Type::TestKitchen);
}

TEST_F(ShopFloorTest, ADragTakesAlongWhatItBeginsOn) {
    const CellPos room = FindRoom(3, 4);
    World().map.PlaceObject(Type::Bench, 2, room, true);
    World().accounts.AddMoney(1000000, Account::Other);
    LookAt(CellCenter(room.Moved({1, 1})));
    const IntPoint middle = shop->Map().Middle();

    StartBuilding(PlayMode::Move);
    DragMap(CellCenter(room), CellCenter(room.Moved({1, 2})));
    EXPECT_EQ(World().map.cells.TypeAt(room), Type::Bench) << "it has not gone yet";
    TapMap(CellCenter(room.Moved({1, 2})));
    Facility* bench = World().map.cells.FacilityAt(room.Moved({1, 2}));
    ASSERT_NE(bench, nullptr);
    World().building.TakeAway(*bench);
    Press(KeyCode::Escape);

    StartBuilding(PlayMode::Lay, Type::PlainLane);
    DragMap(CellCenter(room), CellCenter(room.Moved({1, 2})));
    ASSERT_TRUE(shop->Tool()->HasCorner());
    MapMarks marks;
    shop->Tool()->Mark(marks);
    EXPECT_EQ(marks.outline->cells, (IntRect{room.column, room.row, 2, 3}));
    EXPECT_EQ(shop->Map().Middle(), middle);

    // Beside all this it moves the picture.
    DragMap(CellCenter(room.Moved({2, 0})), CellCenter(room.Moved({1, 0})));
    EXPECT_NE(shop->Map().Middle(), middle);
}

TEST_F(ShopFloorTest, AFingerThatIsHeldAtTheEdgeMovesThePictureAndNothingElse) {
    LookAt(CellCenter(FindRoom(3, 4)));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    const IntPoint middle = shop->Map().Middle();
    Down(230, 120);
    Frames(20);
    Up();
    Frames(2);
    EXPECT_GT(shop->Map().Middle().x, middle.x + 20);
    EXPECT_EQ(shop->Map().Middle().y, middle.y);
    EXPECT_FALSE(shop->Tool()->HasCorner());
}

TEST_F(ShopFloorTest, WhatIsTooDearStillTellsItsPrice) {
    LookAt(CellCenter(FindRoom(1, 1)));
    World().accounts.Spend(World().accounts.Money() - 10, Account::Other);
    StartBuilding(PlayMode::Place, Type::Bench);
    const PaintingRecord painting;
    Frames(1);
    EXPECT_TRUE(painting.Find("There is not enough money."));
    EXPECT_TRUE(painting.Find("80"));
    Shoot("play-too-dear");
}

TEST_F(ShopFloorTest, KeysBuildTurnMoveAndTakeAway) {
    constexpr int32_t SideDesk = 12;  // nobody has to get to it, so it may look to any side
    const CellPos cell = FindRoom(2, 1);
    World().accounts.AddMoney(100000, Account::Other);
    LookAt(CellCenter(cell));
    StartBuilding(PlayMode::Place, SideDesk);
    Press(KeyCode::LeftShift);
    Press(KeyCode::Return);
    const Link<Facility> bench = World().map.cells.FacilityAt(cell);
    ASSERT_TRUE(bench);
    const int32_t direction = bench->frame;
    EXPECT_NE(direction, 2) << "it was turned";
    Press(KeyCode::RightShift);  // to the list from which it came
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
    EXPECT_FALSE(IsOnTop());
    CloseTop();

    const int64_t money = World().accounts.Money();
    StartBuilding(PlayMode::Move);
    Press(KeyCode::Return);
    Press(KeyCode::LeftShift);
    Press(KeyCode::Return);
    const Facility* turned = World().map.cells.FacilityAt(cell);
    ASSERT_NE(turned, nullptr);
    EXPECT_NE(turned->frame, direction);
    EXPECT_EQ(World().accounts.Money(), money) << "turning is free";

    Press(KeyCode::Return);
    const CellPos next = cell.Moved({1, 0});
    Press(KeyCode::RightArrow);
    EXPECT_EQ(shop->Map().CursorCell(), next);
    Shoot("play-move");
    Press(KeyCode::Return);
    EXPECT_EQ(World().map.cells.FacilityAt(cell), nullptr);
    ASSERT_NE(World().map.cells.FacilityAt(next), nullptr);
    EXPECT_EQ(World().accounts.Money(), money - Building::MovePrice);
    Press(KeyCode::RightShift);
    CloseTop();

    LookAt(CellCenter(next));
    StartBuilding(PlayMode::Clear);
    Press(KeyCode::Return);
    EXPECT_NE(World().map.cells.FacilityAt(next), nullptr) << "its price would be lost";
    EXPECT_TRUE(shop->Tool()->GetOffer().isDoubtful) << "and he is told so";
    Press(KeyCode::Return);
    EXPECT_EQ(World().map.cells.FacilityAt(next), nullptr);
}

TEST_F(ShopFloorTest, AnArrowLeadsToTheNextCellAndRunsOnWhileItIsHeld) {
    const CellPos start = FindRoom(1, 1);
    LookAt(CellCenter(start));
    StartBuilding(PlayMode::Place, Type::Bench);
    CellPos cell = shop->Map().CursorCell();
    const IntPoint middle = shop->Map().Middle();
    constexpr std::array Arrows{KeyCode::UpArrow, KeyCode::RightArrow, KeyCode::DownArrow,
                                KeyCode::LeftArrow};
    for (int direction = 0; direction < Direction::Count; ++direction) {
        Press(Arrows.at(direction));
        cell = cell.Neighbour(direction);
        EXPECT_EQ(shop->Map().CursorCell(), cell);
    }
    EXPECT_EQ(shop->Map().Middle(), middle);
    engine::Input::KeyDown(KeyCode::DownArrow);
    Frames(20);
    engine::Input::KeyUp(KeyCode::DownArrow);
    Frames(1);
    EXPECT_EQ(shop->Map().CursorCell().column, cell.column);
    EXPECT_GT(shop->Map().CursorCell().row, cell.row + 4);
    const IntPoint seen = shop->Map().ToCanvas(shop->Map().Cursor());
    const IntRect free = shop->Map().FreeFrame();
    EXPECT_TRUE(seen.x > free.x && seen.x < free.Right() && seen.y > free.y &&
                seen.y < free.Bottom())
        << "the picture follows";
}

TEST_F(ShopFloorTest, TheUpperPartOfAThingBelongsToIt) {
    const CellPos cell = FindRoom(3, 3).Moved({1, 1});
    const IntPoint top{CellCenter(cell).x, CellCenter(cell).y - 18};
    World().map.PlaceObject(Type::Bench, 2, cell, true);
    LookAt({top.x + 60, top.y});
    StartBuilding(PlayMode::Place, Type::Bench);
    TapMap(top);
    EXPECT_FALSE(shop->Map().CursorCell() == cell) << "what he builds may stand behind it";
    Press(KeyCode::RightShift);
    LookAt({top.x + 60, top.y});
    StartBuilding(PlayMode::Clear);
    TapMap(top);
    EXPECT_EQ(shop->Map().CursorCell(), cell);
}

TEST_F(ShopFloorTest, LanesAreLaidFromCornerToCorner) {
    const CellPos corner = FindRoom(3, 4);
    const int64_t money = World().accounts.AddMoney(1000000, Account::Other);
    const size_t before = World().map.FacilitiesOfKind(Type::PlainLane).size();
    const auto lanes = [&] {
        return World().map.FacilitiesOfKind(Type::PlainLane).size() - before;
    };
    LookAt(CellCenter(corner.Moved({1, 2})));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TapMap(CellCenter(corner));
    EXPECT_TRUE(shop->Tool()->HasCorner());
    TapMap(CellCenter(corner));
    EXPECT_EQ(shop->Tool()->GetOffer().name, "Now choose the opposite corner.");
    EXPECT_EQ(shop->Tool()->GetOffer().refusal, nullptr) << "he has done nothing wrong";
    EXPECT_EQ(World().accounts.Money(), money);
    const IntPoint opposite = CellCenter(corner.Moved({0, 2}));
    TapMap(opposite);
    Shoot("play-lane");
    EXPECT_EQ(World().accounts.Money(), money) << "first he sees what it costs";
    TapMap(opposite);
    EXPECT_EQ(lanes(), 0U) << "no cook fits in, so he is asked twice";
    TapMap(opposite);
    EXPECT_EQ(lanes(), 6U) << "one cell wide counts as two";
    EXPECT_EQ(World().accounts.Money(),
              money - 6 * World().records.Furniture(Type::PlainLane).price);

    // It grows, and goes.
    TapMap(CellCenter(corner.Moved({1, 0})));
    TapMap(CellCenter(corner.Moved({0, 3})));
    TapMap(CellCenter(corner.Moved({0, 3})));
    TapMap(CellCenter(corner.Moved({0, 3})));
    EXPECT_EQ(lanes(), 8U);
    Press(KeyCode::Escape);
    StartBuilding(PlayMode::Clear);
    TapMap(CellCenter(corner));
    TapMap(CellCenter(corner));
    EXPECT_EQ(shop->Tool()->GetOffer().name, "Now choose the opposite corner.");
    EXPECT_EQ(lanes(), 8U);
    TapMap(CellCenter(corner.Moved({1, 3})));
    TapMap(CellCenter(corner.Moved({1, 3})));
    EXPECT_EQ(lanes(), 0U);
}

TEST_F(ShopFloorTest, BackTakesTheCornerFirst) {
    LookAt(CellCenter(FindRoom(3, 4)));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TapMiddle();
    ASSERT_TRUE(shop->Tool()->HasCorner());
    Press(KeyCode::RightShift);
    ASSERT_EQ(shop->Mode(), PlayMode::Lay);
    EXPECT_FALSE(shop->Tool()->HasCorner());
    Press(KeyCode::RightShift);
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
}

TEST_F(ShopFloorTest, FameGrowsAsSoonAsAThingStands) {
    const CellPos cell = FindRoom(2, 2).Moved({1, 1});
    World().accounts.AddMoney(100000, Account::Other);
    LookAt(CellCenter(cell));
    const int32_t before = World().words[StateWord::RatingShown];
    StartBuilding(PlayMode::Place, Type::Tree);
    TapMiddle();
    ASSERT_EQ(shop->Mode(), PlayMode::Place);
    EXPECT_GT(World().words[StateWord::RatingShown], before);
    Shoot("play-fame");
}

// Tables may sell a floor; ours keep all of theirs.
TEST_F(ShopFloorTest, FloorsAreLaidFromCornerToCorner) {
    Type& paving = World().records.Furniture(Type::Paving);
    paving.flags |= Type::Movable | Type::Area;
    paving.price = 300;
    const CellPos corner = FindRoom(3, 2);
    const int64_t money = World().accounts.AddMoney(100000, Account::Other);
    const auto paved = [&] {
        int count = 0;
        for (const CellPos pos : CellsOf({corner.column, corner.row, 3, 2})) {
            const MapCell& cell = World().map.cells.At(pos);
            count += cell.type == Type::Paving || cell.overlayType == Type::Paving ? 1 : 0;
        }
        return count;
    };
    const Facility* bench = World().map.PlaceObject(Type::Bench, 0, corner.Moved({1, 1}), true);
    LookAt(CellCenter(corner));
    StartBuilding(PlayMode::Lay, Type::Paving);
    TapMiddle();
    TapMap(CellCenter(corner.Moved({1, 1})));
    Shoot("play-floor");
    TapMap(CellCenter(corner.Moved({1, 1})));
    EXPECT_EQ(paved(), 4);
    EXPECT_EQ(World().accounts.Money(), money - 4 * 300);
    EXPECT_EQ(World().map.cells.FacilityAt(corner.Moved({1, 1})), bench) << "it stays";

    // By keys; what is paved already costs nothing.
    Press(KeyCode::Return);
    Press(KeyCode::UpArrow);
    EXPECT_EQ(paved(), 4);
    Press(KeyCode::Return);
    EXPECT_NE(shop->Tool()->GetOffer().refusal, nullptr) << "there is nothing left to pave";
    EXPECT_EQ(World().accounts.Money(), money - 4 * 300);
}

TEST_F(ShopFloorTest, NoLaneShutsTheReceptionIn) {
    const Facility* desk = World().map.FacilitiesOfKind(Type::Reception).front();
    const int64_t money = World().accounts.AddMoney(1000000, Account::Other);
    LookAt(CellCenter(desk->anchor.Moved({-1, -1})));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TapMiddle();
    TapMap(CellCenter(desk->anchor.Moved({1, 1})));
    TapMap(CellCenter(desk->anchor.Moved({1, 1})));
    EXPECT_NE(shop->Tool()->GetOffer().refusal, nullptr);
    EXPECT_EQ(World().accounts.Money(), money);
}

TEST_F(ShopFloorTest, LandIsShownFirstAndThenOpened) {
    World().words[StateWord::Plots] = 1;
    World().events.counts[GameEvent::LandInView] = 0;
    const MapGrid::Span before = World().map.CellSpan();
    StartBuilding(PlayMode::Clear);
    EXPECT_EQ(shop->Mode(), PlayMode::Follow);
    Frames(14);
    EXPECT_TRUE(World().events.EventSeen(GameEvent::LandInView));
    while (!IsOnTop()) {
        CloseTop();
    }
    EXPECT_EQ(shop->Mode(), PlayMode::Clear);
    Shoot("play-land");
    TapMiddle();
    EXPECT_EQ(shop->Mode(), PlayMode::OpenLand);
    Frames(4);
    Shoot("play-dust");
    Frames(20);
    EXPECT_FALSE(World().map.CellSpan() == before);
    EXPECT_EQ(World().words[StateWord::Plots], 0);
}

}  // namespace
}  // namespace heron
