#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "game/data/notices.h"
#include "game/data/shop_text.h"
#include "game/screens/play/build_tool.h"

#include "tests/game/simulation/test_world.h"

namespace heron {
namespace {

// In the shop of the first day; its room goes from (8, 6) to (15, 13), with a lane round (11, 8).
class BuildToolTest : public testing::Test {
  protected:
    BuildToolTest() {
        world.accounts.AddMoney(1'000'000, Account::Other);
        for (const int32_t type : {FurnitureType::TestKitchen, FurnitureType::Bench}) {
            world.records.Furniture(type).state = FurnitureType::Unlocked;
        }
    }

    // What he is told when he looks at cells and selects them, one after the other; the last one
    // counts.
    static std::string Answer(BuildTool& tool, const std::vector<CellPos>& cells) {
        const char* refusal = nullptr;
        for (const CellPos cell : cells) {
            Look(tool, cell, 10);
            refusal = tool.Select();
        }
        return refusal == nullptr ? "" : refusal;
    }

    static void Look(BuildTool& tool, CellPos cell, int frames) {
        for (int i = 0; i < frames; ++i) {
            tool.PointAt(cell);
        }
    }

    TestWorld world;
};

TEST_F(BuildToolTest, SaysWhyNothingCanStandHere) {
    struct Case {
        int32_t type;
        std::vector<CellPos> cells;
        const char* answer;
    };
    const int64_t money = world.accounts.Money();
    for (const Case& test : std::vector<Case>{
             {FurnitureType::Bench, {{11, 16}}, "That is outside the shop."},
             {FurnitureType::Bench, {{16, 12}}, "That is outside the shop."},
             {FurnitureType::TestKitchen, {{8, 12}}, "A wall is in the way."},
             {FurnitureType::Bench, {{10, 12}}, "Something stands here already."},
             {FurnitureType::KitchenStation, {{8, 12}}, "It has to stand inside a lane."},
             {FurnitureType::Door, {{9, 12}}, "A door takes two pieces of wall on the street."},
             {FurnitureType::Bench, {{12, 14}}, "Guests come in here."},
             {FurnitureType::PlainLane, {{12, 14}}, "Guests come in here."},
             {FurnitureType::PlainLane, {{9, 7}, {13, 9}}, "\"Remove\" makes lanes smaller."},
             {FurnitureType::PlainLane, {{11, 16}, {13, 18}}, "That is outside the shop."},
             {FurnitureType::PlainLane, {{9, 11}, {11, 13}}, "Guests could not reach everything."},
         }) {
        const auto tool = BuildTool::ForType(world, test.type);
        EXPECT_EQ(Answer(*tool, test.cells), test.answer) << test.type;
        EXPECT_STREQ(tool->GetOffer().refusal, test.answer);
    }
    EXPECT_EQ(Answer(*BuildTool::ForMoving(world), {{9, 7}}), "Lanes cannot be moved.");
    EXPECT_EQ(world.accounts.Money(), money);
}

TEST_F(BuildToolTest, ALaneWithoutRoomForACookIsNoSurprise) {
    const auto tool = BuildTool::ForType(world, FurnitureType::PlainLane);
    EXPECT_EQ(Answer(*tool, {{14, 10}}), "");
    tool->PointAt({15, 12});
    EXPECT_EQ(tool->GetOffer().name, "No room for a cook.");
    EXPECT_EQ(Answer(*tool, {{15, 12}}), "") << "it may still grow";
    EXPECT_TRUE(tool->HasHold()) << "he is asked twice";
    EXPECT_EQ(Answer(*tool, {{15, 12}}), "");
    EXPECT_FALSE(tool->HasHold());
    EXPECT_FALSE(tool->GetOffer().isDoubtful);

    EXPECT_EQ(Answer(*tool, {{13, 11}}), "");
    tool->PointAt({15, 13});
    EXPECT_NE(tool->GetOffer().name, "No room for a cook.");
}

TEST_F(BuildToolTest, AStationTurnsToTheLaneAndSaysWhenItHasNone) {
    const auto lane = BuildTool::ForType(world, FurnitureType::PlainLane);
    ASSERT_EQ(Answer(*lane, {{12, 10}, {15, 13}}), "");  // with room for four cooks
    size_t places = 0;
    for (const MapCell& cell : world.map.cells.All()) {
        const auto tool = BuildTool::ForType(world, FurnitureType::KitchenStation);
        tool->PointAt(cell.pos);
        if (cell.type != FurnitureType::KitchenFloor || tool->GetOffer().refusal != nullptr) {
            continue;
        }
        places++;
        EXPECT_FALSE(tool->GetOffer().isDoubtful) << tool->GetOffer().name;
        for (int i = 0; i < Direction::Count && !tool->GetOffer().isDoubtful; ++i) {
            tool->Turn();
        }
        EXPECT_EQ(tool->GetOffer().name, "Faces no lane: Kitchen station");
        EXPECT_EQ(Answer(*tool, {cell.pos}), "");
        EXPECT_EQ(world.map.cells.TypeAt(cell.pos), FurnitureType::KitchenFloor)
            << "he is asked twice";
    }
    EXPECT_EQ(places, 6U);
}

// Behind the lane there is one free row.
TEST_F(BuildToolTest, SeatsThatGetLostAreNoSurprise) {
    EXPECT_TRUE(world.map.Unreachable().empty());
    world.map.PlaceObject(FurnitureType::Bench, 2, {8, 6}, true);
    EXPECT_TRUE(world.map.Unreachable().empty()) << "there is another way";

    const auto tool = BuildTool::ForType(world, FurnitureType::Reception);
    tool->PointAt({14, 6});
    EXPECT_EQ(tool->GetOffer().name, "Way to seats blocked: 3");
    MapMarks marks;
    tool->Mark(marks);
    EXPECT_EQ(std::ranges::count(marks.cells, MapMarks::CellMark{{14, 6}, MapMarks::Held}), 1);
    EXPECT_EQ(Answer(*tool, {{14, 6}}), "");
    EXPECT_EQ(world.map.cells.FacilityAt({14, 6}), nullptr) << "he is asked twice";
    EXPECT_TRUE(tool->GetOffer().isDoubtful);
    EXPECT_EQ(Answer(*tool, {{14, 6}}), "");
    EXPECT_NE(world.map.cells.FacilityAt({14, 6}), nullptr);
    EXPECT_FALSE(tool->GetOffer().isDoubtful);
    EXPECT_EQ(world.map.Unreachable().size(), 3U);

    const auto countSigns = [&] {
        world.map.MarkUnreachable();
        return std::ranges::count_if(world.map.PlacedObjects(), [](const auto& piece) {
            return piece->IsLane() && piece->markB.icon == Balloon::NoWayIn;
        });
    };
    EXPECT_EQ(countSigns(), 1) << "one speaks for all";
    for (const CellPos cell : {CellPos{8, 7}, {8, 9}}) {  // round a seat at the other side
        world.map.PlaceObject(FurnitureType::NoteDesk, 0, cell, true);
    }
    EXPECT_EQ(countSigns(), 2) << "one for each group";
}

TEST_F(BuildToolTest, AThingInFrontOfTheReceptionIsNoSurprise) {
    const Facility* desk = world.map.FacilitiesOfKind(FurnitureType::Reception).front();
    const CellPos front = desk->anchor.Neighbour(Direction::Right);
    const auto tool = BuildTool::ForType(world, FurnitureType::Bench);
    tool->PointAt(front);
    EXPECT_EQ(tool->GetOffer().name, "Out of reach: Reception");
    EXPECT_EQ(Answer(*tool, {front}), "");
    EXPECT_EQ(world.map.cells.FacilityAt(front), nullptr) << "he is asked twice";

    // Behind the lane guests come from one side only, to seats and to this one.
    world.map.PlaceObject(FurnitureType::Reception, Direction::Right, {9, 6}, true);
    tool->PointAt({14, 6});
    EXPECT_EQ(tool->GetOffer().name, "Out of reach: Reception") << "worse than three seats";
}

TEST_F(BuildToolTest, AStationThatWouldLoseItsLaneIsNoSurprise) {
    const auto tool = BuildTool::ForMoving(world);
    EXPECT_EQ(Answer(*tool, {{11, 8}}), "");
    const Facility& standing = *world.map.cells.FacilityAt({11, 8});
    const int32_t direction = standing.frame;
    EXPECT_FALSE(tool->GetOffer().isDoubtful);
    for (int i = 0; i < Direction::Count && !tool->GetOffer().isDoubtful; ++i) {
        tool->Turn();
    }
    EXPECT_EQ(tool->GetOffer().name, "Faces no lane: Kitchen station");
    EXPECT_EQ(Answer(*tool, {{11, 8}}), "");
    EXPECT_EQ(standing.frame, direction) << "he is asked twice";
}

TEST_F(BuildToolTest, ALargerLaneKeepsItsCooks) {
    const auto lane = BuildTool::ForType(world, FurnitureType::PlainLane);
    const auto laneOf = [&] {
        return world.map.lanes.CounterOf(*world.map.cells.FacilityAt({11, 8}));
    };
    ASSERT_EQ(Answer(*BuildTool::ForMoving(world), {{11, 8}}), "");
    ASSERT_TRUE(world.building.Move(*world.map.cells.FacilityAt({11, 8}), 1, {11, 8}));
    ASSERT_EQ(laneOf(), nullptr) << "he looks along the kitchen";
    lane->PointAt({9, 9});
    lane->Select();
    lane->PointAt({13, 10});
    EXPECT_EQ(lane->GetOffer().name, "2 more seats.");
    lane->Select();
    EXPECT_NE(laneOf(), nullptr);
    const Link<Facility> served = world.map.cells.FacilityAt({11, 8});
    ASSERT_EQ(Answer(*lane, {{9, 7}, {14, 10}}), "");
    EXPECT_FALSE(served.IsLost()) << "its plates would be lost, too";

    // Where it runs farther out on all sides, the station goes on to it, with its cook.
    const Link<Agent> cook = world.map.cells.FacilityAt({11, 8})->worker;
    ASSERT_EQ(Answer(*lane, {{8, 6}}), "");
    lane->PointAt({14, 10});
    MapMarks marks;
    lane->Mark(marks);
    ASSERT_EQ(Answer(*lane, {{14, 10}, {14, 10}}), "");
    const Facility& station = *world.map.FacilitiesOfGroup(FurnitureType::Station).front();
    EXPECT_NE(world.map.lanes.CounterOf(station), nullptr);
    EXPECT_EQ(station.worker, cook);
    ASSERT_EQ(marks.stations.size(), 1U);
    EXPECT_EQ(marks.stations[0].anchor, station.anchor) << "as the plan has shown it";
}

TEST_F(BuildToolTest, ALaneThatLeavesItsCookBehindIsNoSurprise) {
    Facility& station = *world.map.cells.FacilityAt({11, 8});
    ASSERT_TRUE(world.building.LayLane(LanePlanner::TakeAway, {9, 7, 5, 3}));
    world.building.TakeAway(station);
    world.map.MoveObject(*world.map.FacilitiesOfKind(FurnitureType::Reception).front(),
                         Direction::Left, {15, 13});
    ASSERT_TRUE(world.building.LayLane(FurnitureType::PlainLane, {10, 8, 3, 3}));
    ASSERT_TRUE(world.building.Place(FurnitureType::KitchenStation, 0, {11, 9}));
    for (const CellPos cell : {CellPos{11, 7}, {9, 9}, {13, 9}, {11, 11}}) {  // in his way
        world.map.PlaceObject(FurnitureType::ColdStore, 0, cell, true);
    }
    const auto lane = BuildTool::ForType(world, FurnitureType::PlainLane);
    EXPECT_EQ(Answer(*lane, {{8, 6}}), "");
    lane->PointAt({14, 12});
    EXPECT_EQ(lane->GetOffer().name, "Seats without a cook: 10");
    EXPECT_TRUE(lane->GetOffer().isDoubtful);
}

// A station keeps the floor on which it has to stand.
TEST_F(BuildToolTest, TheKitchenFloorGoesWithWhatWasLeftOfTheKitchen) {
    const auto tool = BuildTool::ForClearing(world);
    tool->PointAt({9, 7});
    tool->Select();
    tool->PointAt({13, 9});
    EXPECT_EQ(tool->GetOffer().name, "Lane. Seats lost: 8");
    tool->Select();
    EXPECT_NE(world.map.FacilitiesOfGroup(FurnitureType::Lane).size(), 0U) << "he is asked twice";
    Answer(*tool, {{13, 9}});
    EXPECT_EQ(world.map.FacilitiesOfGroup(FurnitureType::Lane).size(), 0U);
    tool->PointAt({11, 8});
    EXPECT_EQ(tool->GetOffer().name, "Remove: Kitchen station");
    Answer(*tool, {{11, 8}, {11, 8}});
    const auto isKitchen = [](const MapCell& cell) {
        return cell.type == FurnitureType::KitchenFloor;
    };
    EXPECT_EQ(std::ranges::count_if(world.map.cells.All(), isKitchen), 0);
}

TEST_F(BuildToolTest, AThingWhereNoGuestComesSaysSo) {
    const auto tool = BuildTool::ForType(world, FurnitureType::Bench);
    tool->PointAt({10, 8});  // inside the lane
    EXPECT_EQ(tool->GetOffer().name, "Out of reach: Bench");
    tool->Select();
    EXPECT_TRUE(world.notices.FloatingTexts().empty()) << "he is asked twice";
    Answer(*tool, {{10, 8}});
    EXPECT_EQ(FillText(world.notices.FloatingTexts().back().text), "Out of reach: Bench");
}

TEST_F(BuildToolTest, AThingThatIsReadyAfterTheFinalScoreIsNoSurprise) {
    const auto tool = BuildTool::ForType(world, FurnitureType::TestKitchen);
    world.words[StateWord::Year] = 15;
    world.words[StateWord::Month] = 2;
    world.words[StateWord::Week] = 3;
    world.words[StateWord::Ticks] = 3 * 14400;  // 21:00
    EXPECT_FALSE(tool->GetOffer().isDoubtful);
    world.words[StateWord::Ticks] = 4 * 14400;
    const int64_t money = world.accounts.Money();
    tool->Begin({12, 11});
    const CellPos place = tool->Pointed();
    EXPECT_EQ(tool->GetOffer().name, "Ready after our last evening.");
    EXPECT_EQ(Answer(*tool, {place}), "");
    EXPECT_EQ(world.accounts.Money(), money) << "he is asked twice";
    EXPECT_EQ(Answer(*tool, {place}), "");
    EXPECT_LT(world.accounts.Money(), money);
}

TEST_F(BuildToolTest, AThingThatPeopleFromTheStreetPassByIsNoSurprise) {
    const CellPos nearDoor{12, 12}, far{8, 6};
    for (const int32_t type : {FurnitureType::WindBell, FurnitureType::WishingStone}) {
        world.records.Furniture(type).state = FurnitureType::Unlocked;
    }
    const auto tool = BuildTool::ForType(world, FurnitureType::WishingStone);
    tool->PointAt(far);
    EXPECT_FALSE(tool->GetOffer().isDoubtful) << "there is nothing else";
    ASSERT_TRUE(world.building.Place(FurnitureType::WindBell, 0, nearDoor));
    const int64_t money = world.accounts.Money();
    tool->PointAt({9, 6});
    tool->PointAt(far);
    EXPECT_EQ(tool->GetOffer().name, "Too far from a door: Wishing stone");
    EXPECT_EQ(Answer(*tool, {far}), "");
    EXPECT_EQ(world.accounts.Money(), money) << "he is asked twice";
    EXPECT_EQ(Answer(*tool, {far}), "");
    EXPECT_LT(world.accounts.Money(), money);

    const auto moving = BuildTool::ForMoving(world);
    ASSERT_TRUE(moving->Take(far));
    EXPECT_FALSE(moving->GetOffer().isDoubtful) << "it is there already";
}

TEST_F(BuildToolTest, SeatsWithoutAWayOrACookAreNoSurprise) {
    const auto tool = BuildTool::ForType(world, FurnitureType::PlainLane);
    EXPECT_EQ(Answer(*tool, {{13, 11}}), "");
    tool->PointAt({15, 13});
    EXPECT_EQ(tool->GetOffer().name, "Seats without a cook: 2");
    EXPECT_FALSE(tool->GetOffer().isDoubtful) << "he comes next";
    tool->LetGo();
    for (const CellPos cell : {CellPos{13, 10}, {14, 9}, {15, 10}}) {  // round one of the seats
        world.map.PlaceObject(FurnitureType::NoteDesk, 0, cell, true);
    }
    EXPECT_EQ(Answer(*tool, {{13, 11}}), "");
    tool->PointAt({15, 13});
    EXPECT_EQ(tool->GetOffer().name, "Seats out of reach: 1");
    EXPECT_TRUE(tool->GetOffer().isDoubtful);
    MapMarks marks;
    tool->Mark(marks);
    EXPECT_EQ(std::ranges::count(marks.cells, MapMarks::CellMark{{14, 11}, MapMarks::Held}), 1);

    const auto clearing = BuildTool::ForClearing(world);
    clearing->PointAt({11, 8});
    EXPECT_EQ(clearing->GetOffer().name, "Kitchen station. Seats without a cook: 8");
    clearing->PointAt(world.map.FacilitiesOfKind(FurnitureType::Door).front()->anchor);
    EXPECT_EQ(clearing->GetOffer().name, "Door. None left.");

    // Without these a shop earns nothing any more.
    world.accounts.Spend(world.accounts.Money(), Account::Other);
    EXPECT_EQ(clearing->GetOffer().name, "Door. No money for another one.");
    const auto lane = world.map.FacilitiesOfGroup(FurnitureType::Lane);
    const auto [first, last] = std::ranges::minmax_element(
        lane, {}, [](const Facility* piece) { return piece->anchor.column + piece->anchor.row; });
    EXPECT_EQ(Answer(*clearing, {(*first)->anchor}), "");
    clearing->PointAt((*last)->anchor);
    EXPECT_EQ(clearing->GetOffer().name, "Lane. No money for another one.");
}

TEST_F(BuildToolTest, AThingTurnsToWhereGuestsGetToIt) {
    constexpr int32_t WindBell = 30;
    world.records.Furniture(WindBell).state = FurnitureType::Unlocked;
    for (const CellPos besideWall : {CellPos{9, 13}, CellPos{15, 11}}) {
        const auto tool = BuildTool::ForType(world, WindBell);
        tool->PointAt(besideWall);
        EXPECT_EQ(tool->GetOffer().refusal, nullptr);
        EXPECT_FALSE(tool->GetOffer().isDoubtful) << tool->GetOffer().name;
        tool->Turn();
        EXPECT_EQ(tool->GetOffer().name, "Out of reach: Wind bell");
    }
}

TEST_F(BuildToolTest, AThingThatIsMovedTurnsToo) {
    const CellPos old{14, 11};
    const int32_t facing = world.map.PlaceObject(FurnitureType::WindBell, 0, old, true)->frame;
    const auto tool = BuildTool::ForMoving(world);
    ASSERT_TRUE(tool->Take(old));
    const auto shown = [&] {
        MapMarks marks;
        tool->Mark(marks);
        return marks.preview ? marks.preview->frame : -1;
    };
    std::set<int32_t> facings;
    for (const CellPos besideWall : {CellPos{9, 13}, {15, 11}, {8, 10}, {10, 13}}) {
        tool->PointAt(besideWall);
        EXPECT_EQ(tool->GetOffer().refusal, nullptr);
        EXPECT_FALSE(tool->GetOffer().isDoubtful) << tool->GetOffer().name;
        facings.insert(shown());
    }
    EXPECT_GT(facings.size(), 1U);
    tool->PointAt(old);
    EXPECT_EQ(shown(), facing) << "as it stood";
    tool->Turn();
    const int32_t chosen = shown();
    const CellPos open{12, 11}, besideWall{15, 11};
    tool->PointAt(open);
    EXPECT_EQ(shown(), chosen) << "he has turned it himself";
    tool->PointAt(besideWall);
    EXPECT_NE(shown(), chosen) << "where nobody would get to it";
    tool->PointAt(open);
    EXPECT_EQ(shown(), chosen);
}

TEST_F(BuildToolTest, AThingThatCannotTurnSaysThatAWallIsBeforeIt) {
    const CellPos old{14, 11};
    world.map.PlaceObject(FurnitureType::NewspaperRack, 0, old, true);
    const auto tool = BuildTool::ForMoving(world);
    ASSERT_TRUE(tool->Take(old));
    tool->PointAt({14, 13});
    EXPECT_EQ(tool->GetOffer().name, "Front blocked: Newspaper rack");
    tool->PointAt({14, 12});
    EXPECT_FALSE(tool->GetOffer().isDoubtful);
}

TEST_F(BuildToolTest, AReceptionBeginsAtTheDoorWithRoomForALine) {
    const Facility& door = *world.map.FacilitiesOfKind(FurnitureType::Door).front();
    const IntRect wayIn{door.Footprint().x, 11, door.Footprint().width, 3};
    for (int receptions = 1; receptions < 3; receptions++) {
        for (const CellPos wish : {CellPos{8, 6}, {15, 6}, {11, 8}, {15, 13}}) {
            const auto tool = BuildTool::ForType(world, FurnitureType::Reception);
            tool->Begin(wish);
            const CellPos place = tool->Pointed();
            EXPECT_EQ(tool->GetOffer().refusal, nullptr);
            EXPECT_FALSE(tool->GetOffer().isDoubtful) << tool->GetOffer().name;
            EXPECT_LE(place.Distance(door.anchor), 4);
            EXPECT_FALSE(Holds(wayIn, place)) << "guests come in here";
            MapMarks marks;
            tool->Mark(marks);
            ASSERT_TRUE(marks.preview);
            const CellPos first = place.Neighbour(marks.preview->frame);
            for (const CellPos cell : {first, first.Neighbour(marks.preview->frame)}) {
                EXPECT_EQ(world.map.cells.TypeAt(cell), FurnitureType::RoomFloor);
                EXPECT_FALSE(Holds(wayIn, cell));
            }
        }
        const auto tool = BuildTool::ForType(world, FurnitureType::Reception);
        tool->Begin({11, 8});
        EXPECT_EQ(tool->Select(), nullptr);
    }
}

// With its back to the first one it would stand near the door, and guests would have a long way.
TEST_F(BuildToolTest, AReceptionBeginsWhereGuestsComeToIt) {
    ASSERT_TRUE(world.building.LayLane(FurnitureType::PlainLane, {9, 7, 6, 3}));
    world.map.PlaceObject(FurnitureType::TestKitchen, 0, {15, 13}, true);
    const CellPos door = world.map.FacilitiesOfKind(FurnitureType::Door).front()->anchor;
    for (const CellPos wish : {CellPos{8, 6}, {11, 8}, {8, 13}}) {
        const auto tool = BuildTool::ForType(world, FurnitureType::Reception);
        tool->Begin(wish);
        MapMarks marks;
        tool->Mark(marks);
        ASSERT_TRUE(marks.preview);
        const PathNodes& ways = world.map.ways.FindPath(door, 100, tool->Area());
        EXPECT_LE(ways.At(tool->Pointed().Neighbour(marks.preview->frame)).cost / 10, 6);
    }
}

TEST_F(BuildToolTest, ALaneBeginsWhereItHasRoom) {
    for (int i = 0; i < 8; i++) {
        const std::vector<Facility*> plots = world.map.FacilitiesOfKind(FurnitureType::Plot);
        const auto plot = std::ranges::find_if(
            plots, [&](const Facility* each) { return world.map.IsUsable(each->anchor); });
        world.words[StateWord::Plots] = 1;
        ASSERT_TRUE(plot == plots.end() || world.building.OpenLand(**plot));
    }
    world.building.TakeAway(*world.map.cells.FacilityAt({11, 8}));
    ASSERT_TRUE(world.building.LayLane(LanePlanner::TakeAway, {9, 7, 5, 3}));
    const MapGrid::Span& room = world.map.CellSpan();
    for (const CellPos wish : {CellPos{room.minColumn, room.minRow}, {11, 12}, {15, 13}}) {
        const auto tool = BuildTool::ForType(world, FurnitureType::PlainLane);
        tool->Begin(wish);
        const CellPos corner = tool->Pointed();
        EXPECT_EQ(tool->Select(), nullptr);
        bool isLong = false;
        for (const IntPoint way :
             {IntPoint{8, 3}, {8, -3}, {-8, 3}, {-8, -3}, {3, 8}, {3, -8}, {-3, 8}, {-3, -8}}) {
            tool->PointAt(corner.Moved(way));
            isLong = isLong || tool->GetOffer().name == "Seats without a cook: 18";
        }
        EXPECT_TRUE(isLong) << "with seats on all sides";
    }
}

TEST_F(BuildToolTest, ADoorTurnsAlongItsWall) {
    const auto tool = BuildTool::ForMoving(world);
    const CellPos door = world.map.FacilitiesOfKind(FurnitureType::Door).front()->anchor;
    ASSERT_TRUE(tool->Take(door));
    MapMarks marks;
    tool->Mark(marks);
    size_t walls = 0;
    for (const MapMarks::CellMark& mark : marks.cells) {
        if (mark.diamond == MapMarks::Allowed) {
            tool->PointAt(mark.cell);
            EXPECT_EQ(tool->GetOffer().refusal, nullptr);
            walls++;
        }
    }
    EXPECT_GT(walls, 0U);
}

TEST_F(BuildToolTest, ADoorBehindWhichSomethingStandsSaysSo) {
    for (const int column : {8, 9}) {
        world.map.PlaceObject(FurnitureType::NoteDesk, 0, {column, 13}, true);
    }
    const auto tool = BuildTool::ForType(world, FurnitureType::Door);
    tool->PointAt({9, 14});
    EXPECT_EQ(tool->GetOffer().refusal, nullptr);
    EXPECT_EQ(tool->GetOffer().name, "Out of reach: Door");
}

TEST_F(BuildToolTest, ALaneEndsAtTheWallsAndSoDoesItsFrame) {
    const auto tool = BuildTool::ForType(world, FurnitureType::PlainLane);
    const auto frame = [&] {
        MapMarks marks;
        tool->Mark(marks);
        return marks.outline ? marks.outline->cells : IntRect{};
    };
    EXPECT_EQ(Answer(*tool, {{18, 15}}), "That is outside the shop.");
    EXPECT_EQ(Answer(*tool, {{16, 12}}), "That is outside the shop.");
    EXPECT_FALSE(tool->HasHold());
    EXPECT_EQ(Answer(*tool, {{13, 11}}), "");
    tool->PointAt({18, 15});
    EXPECT_EQ(frame(), (IntRect{13, 11, 3, 3}));
    EXPECT_EQ(Answer(*tool, {{18, 15}}), "");
    EXPECT_EQ(world.map.cells.TypeAt({15, 13}), FurnitureType::PlainLane);
    EXPECT_EQ(FillText(world.notices.FloatingTexts().back().text), "Seats without a cook: 2");

    // One cell wide counts as two, also along a wall.
    EXPECT_EQ(Answer(*BuildTool::ForClearing(world), {{13, 11}, {15, 13}}), "");
    EXPECT_EQ(Answer(*tool, {{15, 7}}), "");
    tool->PointAt({15, 10});
    EXPECT_EQ(frame(), (IntRect{14, 7, 2, 4}));
    EXPECT_EQ(tool->GetOffer().refusal, nullptr);
}

TEST_F(BuildToolTest, NothingThatWasPaidForIsLostBelowALane) {
    const Link<Facility> store = world.map.PlaceObject(FurnitureType::ColdStore, 0, {14, 11}, true);
    const Link<Facility> station = world.map.FacilitiesOfGroup(FurnitureType::Station).front();
    const int64_t money = world.accounts.Money();
    const auto tool = BuildTool::ForType(world, FurnitureType::PlainLane);
    EXPECT_EQ(Answer(*tool, {{13, 11}, {15, 13}}), "In the way: Cold store");
    MapMarks marks;
    tool->Mark(marks);
    EXPECT_EQ(std::ranges::count(marks.cells, MapMarks::CellMark{{14, 11}, MapMarks::Held}), 1);
    EXPECT_FALSE(world.building.LayLane(FurnitureType::PlainLane, {13, 11, 3, 3}));

    // What is left of a lane would close over the cook's place.
    EXPECT_EQ(Answer(*BuildTool::ForClearing(world), {{9, 7}, {13, 7}}),
              "In the way: Kitchen station");
    EXPECT_FALSE(store.IsLost());
    EXPECT_FALSE(station.IsLost());
    EXPECT_EQ(world.accounts.Money(), money);

    tool->LetGo();
    world.map.MoveObject(*store, 0, {14, 12});  // inside there is room for it
    EXPECT_EQ(Answer(*tool, {{13, 11}, {15, 13}}), "");
}

// Nobody sees at once which walls have room for it.
TEST_F(BuildToolTest, WallsForAMovedDoorAreMarked) {
    const auto wallsOf = [](const BuildTool& tool) {
        MapMarks marks;
        tool.Mark(marks);
        return std::ranges::count(marks.cells, MapMarks::Allowed, &MapMarks::CellMark::diamond);
    };
    const CellPos door = world.map.FacilitiesOfKind(FurnitureType::Door).front()->anchor;
    const auto moving = BuildTool::ForMoving(world);
    moving->PointAt(door);
    EXPECT_EQ(wallsOf(*moving), 0);
    EXPECT_EQ(Answer(*moving, {door}), "");
    EXPECT_GT(wallsOf(*moving), 0);
}

TEST_F(BuildToolTest, HeIsAskedAboutEachThingAnew) {
    const CellPos first{14, 11}, second{14, 13};
    world.map.PlaceObject(FurnitureType::Bench, 2, first, true);
    world.map.PlaceObject(FurnitureType::Bench, 2, second, true);
    const auto tool = BuildTool::ForClearing(world);
    Answer(*tool, {first, second});
    EXPECT_NE(world.map.cells.FacilityAt(second), nullptr) << "he has selected it once";
    Answer(*tool, {second});
    EXPECT_EQ(world.map.cells.FacilityAt(second), nullptr);
}

TEST_F(BuildToolTest, AnotherThingCanBeTakenInstead) {
    const CellPos first{14, 11}, second{14, 13};
    world.map.PlaceObject(FurnitureType::Bench, 2, first, true);
    world.map.PlaceObject(FurnitureType::Bench, 2, second, true);
    const auto tool = BuildTool::ForMoving(world);
    EXPECT_TRUE(tool->Take(first));
    EXPECT_TRUE(tool->Take(second)) << "he meant this one";
}

TEST_F(BuildToolTest, LandNeedsADeed) {
    for (const Facility* plot : world.map.FacilitiesOfKind(FurnitureType::Plot)) {
        if (world.map.IsUsable(plot->anchor)) {
            const auto tool = BuildTool::ForClearing(world);
            EXPECT_EQ(Answer(*tool, {plot->anchor}), "It needs a deed. The market has none now.");
            ItemRecord& deed = world.records.items[ItemRecord::LandDeed];
            deed.state = ItemRecord::Unlocked;
            deed.stock = 1;
            EXPECT_EQ(Answer(*tool, {plot->anchor}), "It needs a deed. The market has one.");
            EXPECT_EQ(tool->ChosenLand(), nullptr);
            return;
        }
    }
    FAIL();
}

TEST_F(BuildToolTest, LanesAreTakenAwayForNothing) {
    const auto laid = BuildTool::ForType(world, FurnitureType::PlainLane);
    Answer(*laid, {{9, 7}, {15, 10}});
    world.accounts.Spend(world.accounts.Money(), Account::Other);
    // What is left closes anew, with pieces where none were.
    EXPECT_EQ(Answer(*BuildTool::ForClearing(world), {{15, 7}, {15, 10}}), "");
    EXPECT_NE(world.map.cells.TypeAt({15, 8}), FurnitureType::PlainLane);
    EXPECT_EQ(world.map.cells.TypeAt({14, 8}), FurnitureType::PlainLane);
    EXPECT_EQ(world.accounts.Money(), 0);
}

// The key may come in the same frame as a touch that takes another thing.
TEST_F(BuildToolTest, WhatHasOneSideDoesNotTurn) {
    world.map.PlaceObject(FurnitureType::Bench, 2, {15, 12}, true);
    world.map.PlaceObject(FurnitureType::ColdStore, 0, {14, 11}, true);
    const auto tool = BuildTool::ForMoving(world);
    ASSERT_TRUE(tool->Take({15, 12}));
    EXPECT_TRUE(tool->CanTurn());
    ASSERT_TRUE(tool->Take({14, 11}));
    tool->Turn();
    EXPECT_EQ(Answer(*tool, {{14, 11}}), "");
}

TEST_F(BuildToolTest, ThingsTurnForNothing) {
    constexpr int32_t SideDesk = 12;  // nobody has to get to it, so it may look to any side
    const CellPos cell{14, 11};
    world.map.PlaceObject(SideDesk, 2, cell, true);
    world.accounts.Spend(world.accounts.Money(), Account::Other);
    const auto tool = BuildTool::ForMoving(world);
    ASSERT_TRUE(tool->Take(cell));
    EXPECT_EQ(Answer(*tool, {{15, 11}}), "There is not enough money.");
    tool->Turn();
    EXPECT_EQ(Answer(*tool, {cell}), "");
    EXPECT_NE(world.map.cells.FacilityAt(cell)->frame, 2);
}

TEST_F(BuildToolTest, WhatWasBoughtWithTheLastMoneyIsNotRefused) {
    const int64_t price = world.records.Furniture(FurnitureType::Bench).price;
    world.accounts.Spend(world.accounts.Money() - price, Account::Other);
    const auto tool = BuildTool::ForType(world, FurnitureType::Bench);
    EXPECT_EQ(Answer(*tool, {{14, 12}}), "");
    EXPECT_EQ(tool->GetOffer().refusal, nullptr);
    EXPECT_EQ(tool->GetOffer().name, "No money for another one.");
    tool->PointAt({15, 12});
    EXPECT_STREQ(tool->GetOffer().refusal, "There is not enough money.");
}

TEST_F(BuildToolTest, TheTestKitchenStaysWhileADishIsInvented) {
    world.map.PlaceObject(FurnitureType::TestKitchen, 0, {15, 13}, true);
    world.map.isInventing = true;
    EXPECT_EQ(Answer(*BuildTool::ForMoving(world), {{15, 13}}), "A new dish is being made here.");
    EXPECT_EQ(Answer(*BuildTool::ForClearing(world), {{15, 13}}), "A new dish is being made here.");
}

}  // namespace
}  // namespace heron
