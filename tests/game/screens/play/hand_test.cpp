// How the player builds, by touches and by keys.

#include "framework/graphics/painting_record.h"
#include "tests/game/screens/play/shop_floor_fixture.h"

namespace heron {
namespace {

using engine::KeyCode;
using Type = FurnitureType;

class HandTest : public ShopFloorTest {};

// Also when the place is low in the picture, and whoever touches trembles.
TEST_F(HandTest, TheFirstTouchPointsAndTheSecondBuildsInAPictureThatStandsStill) {
    const CellPos room = FindRoom(3, 3).Moved({0, 1});  // where nothing costs a seat
    const int64_t money = World().accounts.AddMoney(100000, Account::Other);
    const int64_t price = World().records.Furniture(Type::Bench).price;
    for (int i = 0; i < 2; ++i) {
        const bool isMouse = i == 1;
        const CellPos cell = room.Moved({i, 0});
        LookAt({CellCenter(cell).x + 40, CellCenter(cell).y - 55});
        StartBuilding(PlayMode::Place, Type::Bench);
        EXPECT_EQ(shop->Mode(), PlayMode::Place);
        Frames(10);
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

TEST_F(HandTest, ALargeThingComesOneCellFurtherByATouchOnTheNextCell) {
    World().accounts.AddMoney(100000, Account::Other);
    const CellPos room = FindRoom(3, 3);
    LookAt(CellCenter(room.Moved({2, 1})));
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

TEST_F(HandTest, TheFirstPlaceIsNearTheCursorAndWorks) {
    constexpr int32_t WindBell = 30;
    World().accounts.AddMoney(1000000, Account::Other);
    const CellPos lane = World().map.FacilitiesOfGroup(Type::Lane).front()->anchor;
    for (const int32_t type : {+Type::Bench, +Type::KitchenStation, +Type::TestKitchen, +Type::Door,
                               WindBell, +Type::PlainLane}) {
        for (const CellPos wish : {lane, lane.Moved({1, 1}), lane.Moved({9, 9})}) {
            LookAt(CellCenter(wish));
            StartBuilding(type == Type::PlainLane ? PlayMode::Lay : PlayMode::Place, type);
            const BuildTool::Offer offer = shop->Tool()->GetOffer();
            EXPECT_STREQ(offer.refusal, nullptr) << type;
            EXPECT_FALSE(offer.isDoubtful) << type << ": " << offer.name;
            EXPECT_EQ(shop->Map().CursorCell(), shop->Tool()->Pointed());
            EXPECT_LE(wish.Distance(shop->Tool()->Pointed()), 14) << type;
        }
    }
}

TEST_F(HandTest, ADragTakesAlongWhatItBeginsOn) {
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
    CloseAll();

    StartBuilding(PlayMode::Lay, Type::PlainLane);
    DragMap(CellCenter(room), CellCenter(room.Moved({1, 2})));
    ASSERT_TRUE(shop->Tool()->HasHold());
    MapMarks marks;
    shop->Tool()->Mark(marks);
    EXPECT_EQ(marks.outline->cells, (IntRect{room.column, room.row, 2, 3}));
    EXPECT_EQ(shop->Map().Middle(), middle);

    // Beside all this it moves the picture.
    DragMap(CellCenter(room.Moved({2, 0})), CellCenter(room.Moved({1, 0})));
    EXPECT_NE(shop->Map().Middle(), middle);
}

TEST_F(HandTest, AFingerThatIsHeldAtTheEdgeMovesThePictureAndNothingElse) {
    LookAt(CellCenter(FindRoom(3, 4)));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    const IntPoint middle = shop->Map().Middle();
    Down(230, 120);
    Frames(20);
    Up();
    Frames(2);
    EXPECT_GT(shop->Map().Middle().x, middle.x + 20);
    EXPECT_EQ(shop->Map().Middle().y, middle.y);
    EXPECT_FALSE(shop->Tool()->HasHold());
}

TEST_F(HandTest, WhatIsTooDearStillTellsItsPrice) {
    LookAt(CellCenter(FindRoom(1, 1)));
    World().accounts.Spend(World().accounts.Money() - 10, Account::Other);
    StartBuilding(PlayMode::Place, Type::Bench);
    const PaintingRecord painting;
    Frames(1);
    EXPECT_TRUE(painting.Find("There is not enough money."));
    EXPECT_TRUE(painting.Find("80"));
    Shoot("play-too-dear");
}

TEST_F(HandTest, WhoeverPressesOnceTooOftenPaysNoGreatSum) {
    const int64_t money = World().accounts.AddMoney(1000000, Account::Other);
    constexpr int32_t StoneHeron = 46;
    ASSERT_TRUE(World().accounts.IsGreatSum(World().records.Furniture(StoneHeron).price));
    StartBuilding(PlayMode::Place, StoneHeron);
    Frames(20);
    Press(KeyCode::Return);
    EXPECT_STREQ(shop->Tool()->GetOffer(true).question, "Here? Touch again.");
    EXPECT_EQ(World().accounts.Money(), money);
    Frames(10);
    Press(KeyCode::Return);
    EXPECT_LT(World().accounts.Money(), money);
}

// Also when he has built the last thing at the side of the picture.
TEST_F(HandTest, TheShopStandsStillWhenHeBuildsOn) {
    const CellPos room = FindRoom(3, 3).Moved({1, 1});
    for (const int side : {-70, 70}) {
        LookAt({CellCenter(room).x + side, CellCenter(room).y});
        StartBuilding(PlayMode::Place, Type::Tree);
        Frames(10);
        TapMap(CellCenter(room));
        Press(KeyCode::Escape);
        CloseAll();
        const IntPoint looked = shop->Map().Middle();
        StartBuilding(PlayMode::Place, Type::Tree);
        EXPECT_EQ(shop->Map().Middle(), looked) << side;
        Press(KeyCode::Escape);
        CloseAll();
    }
}

TEST_F(HandTest, KeysBuildTurnMoveAndTakeAway) {
    constexpr int32_t SideDesk = 12;  // nobody has to get to it, so it may look to any side
    constexpr int ASecond = 20;
    const CellPos cell = FindRoom(2, 1);
    World().accounts.AddMoney(100000, Account::Other);
    LookAt(CellCenter(cell));
    StartBuilding(PlayMode::Place, SideDesk);
    Press(KeyCode::Return);
    EXPECT_EQ(World().map.cells.FacilityAt(cell), nullptr) << "that still meant the list";
    Frames(ASecond);
    Press(KeyCode::LeftShift);
    Press(KeyCode::Return);
    const Link<Facility> bench = World().map.cells.FacilityAt(cell);
    ASSERT_TRUE(bench);
    const int32_t direction = bench->frame;
    EXPECT_NE(direction, 2) << "it was turned";
    Press(KeyCode::RightShift);  // to the list from which it came
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
    EXPECT_FALSE(IsOnTop());
    CloseAll();

    const int64_t money = World().accounts.Money();
    StartBuilding(PlayMode::Move);
    Frames(ASecond);
    Press(KeyCode::Return);
    Press(KeyCode::LeftShift);
    Press(KeyCode::Return);
    const Facility* turned = World().map.cells.FacilityAt(cell);
    ASSERT_NE(turned, nullptr);
    EXPECT_NE(turned->frame, direction);
    EXPECT_EQ(World().accounts.Money(), money) << "turning is free";
    Press(KeyCode::Return);
    EXPECT_FALSE(shop->Tool()->HasHold()) << "a second press has not taken it again";

    Frames(5);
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
    CloseAll();

    LookAt(CellCenter(next));
    StartBuilding(PlayMode::Clear);
    Frames(ASecond);
    Press(KeyCode::Return);
    EXPECT_NE(World().map.cells.FacilityAt(next), nullptr) << "its price would be lost";
    EXPECT_TRUE(shop->Tool()->GetOffer().isDoubtful) << "and he is told so";
    Frames(10);
    Press(KeyCode::Return);
    EXPECT_EQ(World().map.cells.FacilityAt(next), nullptr);
}

TEST_F(HandTest, AnArrowLeadsToTheNextCellAndRunsOnWhileItIsHeld) {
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
    Frames(100);  // to the end of the map
    engine::Input::KeyUp(KeyCode::DownArrow);
    Frames(1);
    EXPECT_EQ(shop->Map().CursorCell().column, cell.column);
    EXPECT_GT(shop->Map().CursorCell().row, cell.row + 4);
    const IntPoint seen = shop->Map().ToCanvas(shop->Map().Cursor());
    const IntRect free = shop->Map().FreeFrame();
    EXPECT_TRUE(seen.x >= free.x && seen.x < free.Right() && seen.y >= free.y &&
                seen.y < free.Bottom())
        << "the picture follows";
}

TEST_F(HandTest, WhoeverLeadsAThingByKeysHasSeenWhereItIs) {
    World().accounts.AddMoney(100000, Account::Other);
    LookAt(CellCenter(FindRoom(3, 3)));
    StartBuilding(PlayMode::Place, Type::Tree);
    Press(KeyCode::DownArrow);
    const CellPos cell = shop->Map().CursorCell();
    Press(KeyCode::Return);
    EXPECT_EQ(World().map.cells.TypeAt(cell), Type::Tree) << "without another second";
}

TEST_F(HandTest, TheUpperPartOfAThingBelongsToIt) {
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
    Frames(2);  // he touches where he has touched before
    TapMap(top);
    EXPECT_EQ(shop->Map().CursorCell(), cell);
}

TEST_F(HandTest, LanesAreLaidFromCornerToCorner) {
    const CellPos corner = FindRoom(3, 4);
    const int64_t money = World().accounts.AddMoney(1000000, Account::Other);
    const size_t before = World().map.FacilitiesOfKind(Type::PlainLane).size();
    const auto lanes = [&] {
        return World().map.FacilitiesOfKind(Type::PlainLane).size() - before;
    };
    LookAt(CellCenter(corner.Moved({1, 2})));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TapMap(CellCenter(corner));
    EXPECT_TRUE(shop->Tool()->HasHold());
    TapMap(CellCenter(corner));
    EXPECT_EQ(shop->Tool()->GetOffer().name, "Now choose the opposite corner.");
    EXPECT_EQ(shop->Tool()->GetOffer().refusal, nullptr) << "he has done nothing wrong";
    EXPECT_EQ(World().accounts.Money(), money);
    const IntPoint opposite = CellCenter(corner.Moved({0, 2}));
    const FloatPoint at = ToFloat(shop->Map().ToCanvas(opposite));
    Tap(at.x, at.y);
    Frames(2);
    TapMap(opposite);
    Shoot("play-lane");
    EXPECT_FALSE(shop->Tool()->GetOffer().question) << "first he sees what it costs";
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
    CloseAll();
    StartBuilding(PlayMode::Clear);
    TapMap(CellCenter(corner));
    TapMap(CellCenter(corner));
    EXPECT_EQ(shop->Tool()->GetOffer().name, "Now choose the opposite corner.");
    EXPECT_EQ(lanes(), 8U);
    TapMap(CellCenter(corner.Moved({1, 3})));
    TapMap(CellCenter(corner.Moved({1, 3})));
    EXPECT_EQ(lanes(), 0U);
}

TEST_F(HandTest, BackTakesTheCornerFirst) {
    LookAt(CellCenter(FindRoom(3, 4)));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TapMiddle();
    ASSERT_TRUE(shop->Tool()->HasHold());
    Press(KeyCode::RightShift);
    ASSERT_EQ(shop->Mode(), PlayMode::Lay);
    EXPECT_FALSE(shop->Tool()->HasHold());
    Press(KeyCode::RightShift);
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
    for (const MenuMode mode : {MenuMode::Build, MenuMode::MainMenu}) {  // the way he came
        ASSERT_TRUE(TopMenu());
        EXPECT_EQ(TopMenu()->mode, mode);
        Press(KeyCode::Escape);
        Frames(5);
    }
    EXPECT_TRUE(IsOnTop());
}

TEST_F(HandTest, AThingInHandIsPutBackFirst) {
    const CellPos room = FindRoom(3, 4);
    World().map.PlaceObject(Type::Bench, 2, room, true);
    World().accounts.AddMoney(1000000, Account::Other);
    LookAt(CellCenter(room.Moved({1, 1})));
    StartBuilding(PlayMode::Move);
    TapMap(CellCenter(room));
    TapMap(CellCenter(room.Moved({1, 2})));
    ASSERT_TRUE(shop->Tool()->HasHold());
    Shoot("play-in-hand");
    Press(KeyCode::RightShift);
    ASSERT_EQ(shop->Mode(), PlayMode::Move);
    EXPECT_FALSE(shop->Tool()->HasHold());
    EXPECT_EQ(shop->Tool()->GetOffer().refusal, nullptr);
    EXPECT_EQ(World().map.cells.TypeAt(room), Type::Bench);
    Press(KeyCode::RightShift);
    EXPECT_EQ(shop->Mode(), PlayMode::Browse);
}

TEST_F(HandTest, FameGrowsAsSoonAsAThingStands) {
    const CellPos cell = FindRoom(2, 2).Moved({1, 1});
    World().accounts.AddMoney(100000, Account::Other);
    LookAt(CellCenter(cell));
    const int32_t before = World().words[StateWord::RatingShown];
    StartBuilding(PlayMode::Place, Type::Tree);
    TapMiddle();
    EXPECT_EQ(World().words[StateWord::RatingShown], before) << "he has only said where";
    TapMiddle();
    ASSERT_EQ(shop->Mode(), PlayMode::Place);
    EXPECT_GT(World().words[StateWord::RatingShown], before);
    Shoot("play-fame");
}

TEST_F(HandTest, WhoeverOnlyLooksAroundHasNotPointedYet) {
    const CellPos cell = FindRoom(3, 3);
    World().accounts.AddMoney(100000, Account::Other);
    LookAt(CellCenter(cell.Moved({1, 1})));
    StartBuilding(PlayMode::Place, Type::Tree);
    const CellPos proposed = shop->Tool()->Pointed();
    const IntPoint middle = shop->Map().Middle();
    DragMap({middle.x + 70, middle.y + 60}, {middle.x + 30, middle.y + 60});
    const CellPos taken = shop->Tool()->Pointed();
    ASSERT_FALSE(taken == proposed) << "the picture takes it along";
    TapMap(CellCenter(taken));
    EXPECT_NE(World().map.cells.TypeAt(taken), Type::Tree);
    TapMap(CellCenter(taken));
    EXPECT_EQ(World().map.cells.TypeAt(taken), Type::Tree);

    DragMap({middle.x + 30, middle.y + 60}, {middle.x + 70, middle.y + 60});
    const CellPos next = shop->Tool()->Pointed();
    ASSERT_FALSE(next == taken);
    TapMap(CellCenter(next));
    EXPECT_NE(World().map.cells.TypeAt(next), Type::Tree) << "nor has he the second time";
}

// By keys, and by touches.
class HasteTest : public HandTest, public testing::WithParamInterface<bool> {
  protected:
    // So many ms after the last time.
    void Select(int ms) {
        constexpr int FrameMs = 50, OwnFrames = 2;
        Frames(ms / FrameMs - OwnFrames);
        if (GetParam()) {
            const FloatPoint at = ToFloat(shop->Map().ToCanvas(shop->Map().Cursor()));
            Tap(at.x, at.y);
        } else {
            Press(KeyCode::Return);
        }
    }
};
INSTANTIATE_TEST_SUITE_P(ByTouch, HasteTest, testing::Bool());

TEST_P(HasteTest, HastyClicksAreNoAnswer) {
    const CellPos bell = FindRoom(1, 1);
    World().map.PlaceObject(Type::WindBell, 0, bell, true);
    LookAt(CellCenter(bell));
    StartBuilding(PlayMode::Clear);
    for (const int ms : {600, 450, 200, 200}) {
        Select(ms);
        EXPECT_STREQ(shop->Tool()->GetOffer().question, "No money back. Sure? Touch again.");
        EXPECT_NE(World().map.cells.FacilityAt(bell), nullptr) << ms;
    }
    Select(300);
    EXPECT_EQ(World().map.cells.FacilityAt(bell), nullptr);
}

TEST_P(HasteTest, TheSecondClickFindsNothingInTheWayOfWhatTheFirstHasBuilt) {
    World().accounts.AddMoney(100000, Account::Other);
    const CellPos cell = FindRoom(3, 3).Moved({1, 1});
    LookAt(CellCenter(cell));
    StartBuilding(PlayMode::Place, Type::Tree);
    TapMap(CellCenter(cell));
    Select(500);
    EXPECT_EQ(World().map.cells.TypeAt(cell), Type::Tree);
    Select(200);
    EXPECT_EQ(shop->Tool()->GetOffer().refusal, nullptr);
    Select(300);
    EXPECT_STREQ(shop->Tool()->GetOffer().refusal, "Something stands here already.");
}

// Where the picture has taken what he builds, the first touch only says that he means the place.
class TakenAlongTest : public HandTest {
  protected:
    TakenAlongTest() {
        World().accounts.AddMoney(1000000, Account::Other);
        World().words[StateWord::Plots] = 1;
    }

    // Moves the picture until this cell has come to where the plan is.
    void BringToPlan(CellPos cell) {
        const FloatPoint plan = ToFloat(shop->Map().ToCanvas(shop->Map().Cursor()));
        const FloatPoint place = ToFloat(shop->Map().ToCanvas(CellCenter(cell)));
        const FloatPoint beside{120, 70};
        Down(beside.x, beside.y);
        Move(beside.x + plan.x - place.x, beside.y + plan.y - place.y);
        Frames(3);
        Up();
        Frames(2);
        ASSERT_EQ(shop->Tool()->Pointed(), cell);
    }
    void TouchPlan() {
        TapMap(shop->Map().Cursor());
        Frames(20);
    }
    std::pair<int64_t, int32_t> Means() const {
        return {World().accounts.Money(), World().words[StateWord::Plots]};
    }
    void ExpectOnlyTheSecondTouchToSpend() {
        const auto before = Means();
        TouchPlan();
        EXPECT_EQ(Means(), before);
        TouchPlan();
        EXPECT_LT(Means(), before);
    }
};

TEST_F(TakenAlongTest, TheOtherCornerOfALane) {
    LookAt(CellCenter(FindRoom(3, 4)));
    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TouchPlan();
    ASSERT_TRUE(shop->Tool()->HasHold());
    BringToPlan(shop->Tool()->Pointed().Moved({2, -3}));
    ExpectOnlyTheSecondTouchToSpend();
}

TEST_F(TakenAlongTest, AThingInHand) {
    const CellPos cell = FindRoom(3, 4);
    World().map.PlaceObject(Type::Tree, 0, cell, true);
    LookAt(CellCenter(cell));
    StartBuilding(PlayMode::Move);
    TouchPlan();
    ASSERT_TRUE(shop->Tool()->HasHold());
    BringToPlan(cell.Moved({1, 2}));
    ExpectOnlyTheSecondTouchToSpend();
}

TEST_F(TakenAlongTest, AField) {
    const IntRect area = World().map.FacilitiesOfKind(Type::Plot).front()->Footprint();
    const CellPos field{area.x, area.y + 3};
    LookAt(CellCenter(field.Moved({-3, 0})));
    StartBuilding(PlayMode::Clear);
    BringToPlan(field);
    ExpectOnlyTheSecondTouchToSpend();
}

TEST_F(TakenAlongTest, OnlyWhatCanBeDoneIsAsked) {
    const auto isAsked = [] {
        const PaintingRecord painting;
        Frames(1);
        return std::ranges::count(painting.parts, "Here? Touch again.",
                                  &PaintingRecord::Part::text) == 1;
    };
    const CellPos cell = FindRoom(3, 4);
    World().map.PlaceObject(Type::Tree, 0, cell, true);
    LookAt(CellCenter(cell.Moved({2, 2})));
    StartBuilding(PlayMode::Place, Type::Tree);
    TouchPlan();
    EXPECT_TRUE(isAsked());
    TapMap(CellCenter(cell.Moved({2, 1})));
    EXPECT_TRUE(isAsked()) << "he has brought it there";
    BringToPlan(cell);
    TouchPlan();
    EXPECT_FALSE(isAsked()) << "something stands here";
    const Facility* desk = World().map.FacilitiesOfKind(Type::Reception).front();
    BringToPlan(desk->anchor.Neighbour(Direction::Right));
    EXPECT_TRUE(shop->Tool()->GetOffer().isDoubtful);
    TouchPlan();
    EXPECT_TRUE(isAsked()) << "also where it does harm, no touch is without an answer";
    TouchPlan();
    EXPECT_FALSE(isAsked()) << "now he is asked whether he is sure";
    Press(KeyCode::Escape);
    CloseAll();

    LookAt(CellCenter(cell));
    StartBuilding(PlayMode::Move);
    Frames(2);
    TouchPlan();
    BringToPlan(cell.Moved({1, 2}));
    TouchPlan();
    EXPECT_TRUE(isAsked());
    Press(KeyCode::Escape);
    EXPECT_FALSE(shop->Tool()->HasHold());
    EXPECT_FALSE(isAsked()) << "he has let go of it";
    Press(KeyCode::Escape);
    CloseAll();

    StartBuilding(PlayMode::Lay, Type::PlainLane);
    TouchPlan();
    EXPECT_TRUE(shop->Tool()->HasHold());
    EXPECT_FALSE(isAsked()) << "the opposite corner is wanted";
}

// The panel with a question is higher than the one without.
TEST_F(TakenAlongTest, NoQuestionHidesWhatItAsksAbout) {
    const auto seen = [&](const char* text) {
        const PaintingRecord painting;
        Frames(1);
        const std::optional<FloatPoint> found = painting.Find(text);
        const float place = ToFloat(shop->Map().ToCanvas(shop->Map().Cursor())).y * Scale();
        EXPECT_TRUE(!found || found->y > place + 20) << text;
        return found.has_value();
    };
    const Facility* desk = World().map.FacilitiesOfKind(Type::Reception).front();
    const CellPos front = desk->anchor.Neighbour(Direction::Right);  // where it does harm
    for (const CellPos cell : {FindRoom(3, 3).Moved({1, 1}), front}) {
        for (const int below : {40, 56, 72}) {
            LookAt({CellCenter(cell).x, CellCenter(cell).y - below});
            StartBuilding(PlayMode::Place, Type::Bench);
            TapMap(CellCenter(cell));
            const bool isAsked = seen("Here? Touch again.");
            Shoot("play-question-" + std::to_string(below));
            if (shop->Tool()->GetOffer().isDoubtful) {
                EXPECT_TRUE(seen(shop->Tool()->GetOffer().name.c_str())) << "he reads it first";
                TouchPlan();
                EXPECT_TRUE(seen("Sure? Touch again."));
            } else {
                EXPECT_TRUE(isAsked);
            }
            Press(KeyCode::Escape);
            CloseAll();
        }
    }
}

// It comes to the middle when a zoom takes its place out of sight.
TEST_F(TakenAlongTest, ANewThingThatAZoomHasMoved) {
    const CellPos cell = FindRoom(3, 3);
    LookAt({CellCenter(cell).x - 60, CellCenter(cell).y});
    StartBuilding(PlayMode::Place, Type::Tree);
    TapMap(CellCenter(cell));
    engine::Input::Hover(30, 390);
    for (int i = 0; i < 3; ++i) {
        engine::Input::TurnWheel(1);
        Frames(1);
    }
    ASSERT_FALSE(shop->Tool()->Pointed() == cell);
    const auto before = Means();
    Press(KeyCode::Return);
    EXPECT_EQ(Means(), before) << "nor does a key build what he has hardly seen";
    ExpectOnlyTheSecondTouchToSpend();
}

// Tables may sell a floor; ours keep all of theirs.
TEST_F(HandTest, FloorsAreLaidFromCornerToCorner) {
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

// The lane of the first day is gone, and planned anew from corner to corner.
class PlannedLaneTest : public HandTest {
  protected:
    PlannedLaneTest() {
        World().accounts.AddMoney(1000000, Account::Other);
        CellPos last = first;
        while (CountLanes() > 0) {
            const CellPos cell = World().map.FacilitiesOfKind(Type::PlainLane).front()->anchor;
            first = {std::min(first.column, cell.column), std::min(first.row, cell.row)};
            last = {std::max(last.column, cell.column), std::max(last.row, cell.row)};
            World().map.RemoveObject(cell);
        }
        LookAt(CellCenter(first.Moved({2, 2})));
        StartBuilding(PlayMode::Lay, Type::PlainLane);
        TapMap(CellCenter(first));
        const FloatPoint corner = ToFloat(shop->Map().ToCanvas(CellCenter(last)));
        Tap(corner.x, corner.y);
        Frames(7);
        TapMap(CellCenter(last));
        EXPECT_EQ(CountLanes(), 0U) << "a slow double click, and he has hardly read what it costs";
    }
    size_t CountLanes() const { return World().map.FacilitiesOfKind(Type::PlainLane).size(); }

    const size_t all = CountLanes();
    CellPos first = World().map.FacilitiesOfKind(Type::PlainLane).front()->anchor;
};

TEST_F(PlannedLaneTest, ATouchAnywhereOnItLaysAllOfIt) {
    Shoot("play-lane-planned");
    TapMap(CellCenter(first.Moved({1, 2})));
    EXPECT_EQ(CountLanes(), all);
}

TEST_F(PlannedLaneTest, StaysWhereItIsHoweverHeLooksAroundAndIsLaidOnlyInSight) {
    const MapView& map = shop->Map();
    const CellPos planned = shop->Tool()->Pointed();
    auto expectLookedAround = [&, before = map.Visible()](const char* how) mutable {
        EXPECT_FALSE(std::exchange(before, map.Visible()) == before) << how;
        EXPECT_EQ(shop->Tool()->Pointed(), planned) << how;
        EXPECT_FALSE(shop->IsOnlyProposed()) << how;
    };
    DragMap({map.Middle().x, map.Middle().y - 80}, {map.Middle().x - 40, map.Middle().y - 60});
    expectLookedAround("dragged");
    Down(232, 120);
    Frames(60);
    Up();
    expectLookedAround("held at the edge");
    ASSERT_FALSE(map.IsSeen(map.Cursor()));
    engine::Input::Hover(360, 300);
    engine::Input::TurnWheel(1);
    Frames(10);
    expectLookedAround("zoomed");
    Down(100, 150);
    engine::Input::FingerDown(1, 430, 450);
    Frames(2);
    engine::Input::FingerMove(1, 600, 450);
    Frames(2);
    engine::Input::FingerUp(1);
    Up();
    Frames(10);
    expectLookedAround("pinched");

    Press(KeyCode::Return);
    Press(KeyCode::Return);
    EXPECT_TRUE(map.IsSeen(map.Cursor())) << "first he sees it";
    EXPECT_EQ(CountLanes(), 0U);
    Frames(10);
    Press(KeyCode::Return);
    EXPECT_EQ(CountLanes(), all);
}

// Whoever clicks on and on where he has taken a thing from the list has bought nothing yet.
TEST_F(HandTest, ClicksThatStillMeanTheListBuildNothing) {
    const CellPos cell = FindRoom(3, 3).Moved({1, 1});
    const int64_t money = World().accounts.AddMoney(1000000, Account::Other);
    World().records.Furniture(Type::Tree).state = Type::Unlocked;
    struct Case {
        int clicks, frames;
    };
    for (const Case& test : {Case{2, 9}, Case{3, 7}, Case{4, 4}, Case{8, 3}}) {
        LookAt(CellCenter(cell));
        const IntPoint place = shop->Map().ToCanvas(CellCenter(cell));
        const auto click = [&] { Tap(static_cast<float>(place.x), static_cast<float>(place.y)); };
        click();
        CloseAll();
        World().notices.OpenNotice(
            {.what = ScreenRequest::Play, .playMode = PlayMode::Place, .about = {Type::Tree}});
        for (int i = 1; i < test.clicks; ++i) {
            Frames(test.frames - 1);
            click();
        }
        Frames(2);
        EXPECT_EQ(shop->Mode(), PlayMode::Place);
        EXPECT_EQ(World().accounts.Money(), money) << test.clicks << " clicks";
        Press(KeyCode::Escape);
        CloseAll();
    }
}

TEST_F(HandTest, NoLaneShutsTheReceptionIn) {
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

TEST_F(HandTest, LandIsShownFirstAndThenOpened) {
    World().words[StateWord::Plots] = 1;
    World().events.counts[GameEvent::LandInView] = 0;
    const MapGrid::Span before = World().map.CellSpan();
    StartBuilding(PlayMode::Clear);
    EXPECT_EQ(shop->Mode(), PlayMode::Follow);
    Frames(14);
    EXPECT_TRUE(World().events.EventSeen(GameEvent::LandInView));
    CloseAll();
    EXPECT_EQ(shop->Mode(), PlayMode::Clear);
    Shoot("play-land");
    Frames(8);
    TapMiddle();
    EXPECT_EQ(shop->Mode(), PlayMode::Clear) << "he has only said which";
    TapMiddle();
    EXPECT_EQ(shop->Mode(), PlayMode::OpenLand);
    Frames(4);
    Shoot("play-dust");
    Frames(20);
    EXPECT_FALSE(World().map.CellSpan() == before);
    EXPECT_EQ(World().words[StateWord::Plots], 0);
}

TEST_F(HandTest, WhoeverPressesOnceTooOftenStillChoosesBetweenTwoFields) {
    const std::vector<Facility*> fields = World().map.FacilitiesOfKind(Type::Plot);
    ASSERT_EQ(fields.size(), 2U);
    const Link<Facility> shown = fields[0], other = fields[1];
    const auto countMarked = [this](MapMarks::Diamond diamond) {
        MapMarks marks;
        shop->Tool()->Mark(marks);
        return std::ranges::count(marks.cells, diamond, &MapMarks::CellMark::diamond);
    };
    World().words[StateWord::Plots] = 1;
    World().events.counts[GameEvent::LandInView] = 0;
    StartBuilding(PlayMode::Clear);
    Frames(14);
    EXPECT_TRUE(TopMenu()) << "Juno tells about it";
    CloseAll();
    Frames(20);
    EXPECT_EQ(countMarked(MapMarks::Allowed), 2 * 4 * 10);
    Press(KeyCode::Return);
    EXPECT_EQ(countMarked(MapMarks::Held), 4 * 10);
    EXPECT_STREQ(shop->Tool()->GetOffer().question, "Here? Touch again.");
    while (!other->Covers(shop->Map().CursorCell())) {
        Press(KeyCode::LeftArrow);
    }
    Frames(10);
    Press(KeyCode::Return);
    Frames(30);
    EXPECT_TRUE(shown);
    EXPECT_FALSE(other);
}

}  // namespace
}  // namespace heron
