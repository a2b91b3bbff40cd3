/*
 * Checks the map from single pixels up to whole plots, mostly on the small shop that TestMap sets
 * up. Placing, removing and moving things changes the cell table, and floors, walls, seats, paths,
 * entrances and draw buckets have to follow from that. Some results come at once, while building,
 * doors and pauses advance by ticks, and signs and daylight change when they are asked for. A
 * thing that covers several cells is named by its anchor, its lowest cell, but may be removed
 * through another of its cells. A test that changes the map builds its own shop, so no state
 * passes from one to the next.
 */
#include <gtest/gtest.h>

#include <numeric>

#include <set>

#include "game/characters/map/map_buckets.h"
#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

constexpr int32_t DrinksMachine = 28;

// One tick is BeginTick and then TickPieces, in this order. The same walkers stand at the same
// points in all the ticks of a call.
void Tick(TestMap& shop, int count = 1, std::vector<IntPoint> walkers = {}) {
    for (int i = 0; i < count; i++) {
        shop.map.BeginTick();
        shop.map.TickPieces(walkers);
    }
}

TEST(CellPos, KnowsThePixels) {
    const std::vector<std::pair<IntPoint, CellPos>> cells{{{0, 0}, {0, 0}},
                                                          {{90, 0}, {1, -1}},
                                                          {{0, 15}, {0, 1}},
                                                          {{-30, 0}, {-1, 1}},
                                                          {{120, 60}, {3, 0}}};
    for (const auto& [point, cell] : cells) {
        EXPECT_EQ(PixelToCell(point), cell) << point.x << ", " << point.y;
    }
    // The way there and back must give the same cell, which also holds far from the origin, where
    // an error in the slant would add up.
    for (int32_t column = 0; column < 99; column += 7) {
        for (int32_t row = 0; row < 99; row += 7) {
            EXPECT_EQ(PixelToCell(CellCenter({column, row})), (CellPos{column, row}));
        }
    }
}

TEST(CellPos, LooksAlongTheSlantedAxes) {
    EXPECT_EQ(ToSkewed(IntPoint{4, 1}), (IntPoint{6, -1}));
    EXPECT_EQ(FromSkewed(IntPoint{6, -1}), (IntPoint{4, 1}));
    const std::vector<std::pair<IntPoint, int>> ways{{{60, 30}, Direction::Right},
                                                     {{-60, 30}, Direction::Down},
                                                     {{-60, -30}, Direction::Left},
                                                     {{60, -30}, Direction::Up},
                                                     {{0, 0}, Direction::Up}};
    for (const auto& [way, facing] : ways) {
        // The start is not the origin, so the result has to come from the difference of the points
        // alone.
        EXPECT_EQ(FacingBetween({7, 7}, {7 + way.x, 7 + way.y}), facing) << way.x << ", " << way.y;
    }
}

TEST(Facility, JoinsItsNeighboursInFiveWays) {
    using Neighbours = std::array<int, 4>;
    // Swapping the two pairs of opposite places keeps the shape: 5, 0, 9, 0 and 0, 5, 0, 9 both
    // give 2. A 1 in place of the 5 makes it 3, so the kind of neighbour matters and not just its
    // presence.
    for (const auto& [neighbours, shape] : std::map<Neighbours, int>{{{0, 0, 0, 0}, 4},
                                                                     {{1, 0, 5, 0}, 3},
                                                                     {{5, 0, 7, 0}, 3},
                                                                     {{5, 0, 9, 0}, 2},
                                                                     {{0, 5, 0, 9}, 2},
                                                                     {{0, 1, 0, 9}, 3},
                                                                     {{1, 1, 5, 9}, 1},
                                                                     {{5, 5, 9, 9}, 0}}) {
        EXPECT_EQ(Facility::JointShape(neighbours), shape) << neighbours[0] << neighbours[1];
    }
}

TEST(CellTable, CountsWhatLiesRoundAThing) {
    TestMap shop;
    const Facility& seat = *shop.map.cells.FacilityAt({11, 9});
    const std::vector<int32_t> counts = shop.map.cells.CountTypesAround(seat);
    EXPECT_EQ(std::accumulate(counts.begin(), counts.end(), 0), 8 + 3) << "three show a floor too";
    // The lanes on its left and right. The piece itself is not counted, or there would be three.
    EXPECT_EQ(counts[FurnitureType::PlainLane], 2);
}

TEST(CellTable, KnowsWhatIsDrawnAroundAThing) {
    TestMap shop;
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 12}, true);
    shop.map.PlaceObject(FurnitureType::ColdStore, 0, {17, 12}, true);
    const auto fountain = shop.map.cells.FindDrawNeighbours({15, 12});
    // The fountain covers columns 14 and 15, rows 11 and 12. What is drawn before it touches it on
    // the left, in column 13, or above, in row 10.
    const std::vector<CellPos> before{{13, 11}, {14, 10}, {15, 10}, {13, 12}};
    EXPECT_EQ(fountain.before, before);
    const IntRect store = shop.map.cells.FootprintAt({17, 12});
    // The store reaches column 16, next to the fountain, only if it is two cells wide. It is then
    // listed once by its anchor, however many of its cells touch.
    EXPECT_EQ(std::ranges::count(fountain.after, CellPos{17, 12}), store.width == 2 ? 1 : 0);
    // A covered cell that is not the anchor has no neighbours of its own, so the fountain is not
    // sorted twice.
    EXPECT_TRUE(shop.map.cells.FindDrawNeighbours({14, 11}).before.empty());
    // At the corner of the table the cells to the right and below still count.
    EXPECT_EQ(shop.map.cells.FindDrawNeighbours({0, 0}).after.size(), 2u);
}

TEST(CellTable, HighTopsHideWhatLiesBehindThem) {
    TestMap shop;
    const CellTable& cells = shop.map.cells;
    Facility& desk = *shop.map.FacilitiesOfKind(FurnitureType::Reception).front();
    const IntPoint ground = CellCenter(desk.anchor);
    const IntPoint top{ground.x, ground.y - 20};
    EXPECT_EQ(cells.SeenAt(ground), desk.anchor);
    EXPECT_NE(cells.SeenAt(top), desk.anchor);

    // The height belongs to the type, so this raises the desk that already stands there. The point
    // 20 pixels above its ground now shows the desk and no longer the cell behind it.
    shop.records.Furniture(desk.type).height = 20;
    EXPECT_EQ(cells.SeenAt(top), desk.anchor);
    EXPECT_EQ(shop.map.cells.FacilityAt(shop.map.cells.SeenAt(top)), &desk);
    // The middle of the raised top, less half a cell of 60 by 30 pixels, gives its upper left
    // corner.
    EXPECT_EQ(cells.TopOf(desk.anchor), (IntPoint{top.x - 30, top.y - 15}));
    EXPECT_EQ(cells.SeenAt({0, -500}), PixelToCell({0, -500})) << "outside the map";

    // Any ticks left to build make the thing unfinished, and its height counts as 0 although the
    // type still says 20.
    desk.buildTicks = 1;
    EXPECT_EQ(cells.HeightAt(desk.anchor), 0) << "nothing is there yet";
}

TEST(MapGrid, GuestsSitOutsideTheLane) {
    const TestMap shop;
    std::set<std::pair<int, int>> seats;
    for (const std::shared_ptr<Facility>& piece : shop.map.PlacedObjects()) {
        if (piece->IsServing()) {
            seats.emplace(piece->anchor.column, piece->anchor.row);
        }
    }
    // Eight of the twelve pieces of the loop: the four corners have no seat.
    EXPECT_EQ(seats, (std::set<std::pair<int, int>>{
                         {10, 7}, {11, 7}, {12, 7}, {13, 8}, {12, 9}, {11, 9}, {10, 9}, {9, 8}}));
    EXPECT_EQ(shop.map.CountSeats(), 8);
    const Facility& seat = *shop.map.cells.FacilityAt({11, 9});
    EXPECT_EQ(seat.SeatPoint(), (IntPoint{78, 321}));
    EXPECT_EQ(seat.SeatFacing(), 0);
}

TEST(MapGrid, ASeatEndsWithTheFloorBeforeIt) {
    TestMap shop;
    const Facility& seat = *shop.map.cells.FacilityAt({11, 9});
    // The guest would sit on cell 11, 10, just outside the lane. The piece itself stays the same,
    // so the reference is still good after the bench has gone.
    shop.map.PlaceObject(FurnitureType::Bench, 2, {11, 10});
    EXPECT_FALSE(seat.IsServing());
    shop.map.RemoveObject({11, 10});
    EXPECT_TRUE(seat.IsServing());
}

TEST(MapGrid, WhatIsWalledOffShowsASign) {
    TestMap shop;
    Facility& stone = *shop.map.PlaceObject(FurnitureType::WishingStone, 0, {8, 12}, true);
    const auto showsSign = [&] {
        // The sign is brought up to date by this call, so it has to come before the look at the
        // icon.
        shop.map.MarkUnreachable();
        return stone.markB.icon == Balloon::NoWayIn;
    };
    EXPECT_FALSE(showsSign());
    const CellPos gap{9, 13};  // to the corner that it faces
    // Asks what would be cut off if the cell were taken. This has to come before the desk stands
    // there, as the map is still open now.
    EXPECT_EQ(shop.map.Unreachable({gap.column, gap.row, 1, 1}), std::vector{&stone});
    shop.map.PlaceObject(FurnitureType::NoteDesk, 0, gap, true);
    EXPECT_TRUE(showsSign());
}

TEST(MapGrid, LinesBeginBesideTheReception) {
    const TestMap shop;
    const Facility& reception = *shop.map.cells.FacilityAt({10, 12});
    // Neighbours in a line are 14 pixels apart across and 7 down. The second line starts 16 to the
    // left and 8 below the first.
    const std::array<std::array<IntPoint, 3>, 2> spots{
        {{{{-12, 346}, {2, 353}, {16, 360}}}, {{{-28, 354}, {-14, 361}, {0, 368}}}}};
    for (int place = 0; place < 3; place++) {
        const auto index = static_cast<size_t>(place);
        EXPECT_EQ(shop.map.LineSpot(reception, 0, place), spots[0][index]);
        EXPECT_EQ(shop.map.LineSpot(reception, 2, place), spots[1][index]);
    }
}

TEST(MapGrid, LinesOfReceptionsFaceToFaceStayApart) {
    for (const int distance : {2, 3, 5}) {
        TestMap shop;
        const Facility& one = *shop.map.cells.FacilityAt({10, 12});
        // Turned to face the first reception, so that their lines run towards each other and
        // compete for the floor between.
        const Facility& other = *shop.map.PlaceObject(FurnitureType::Reception, Opposite(one.frame),
                                                      {10 + distance, 12}, true);
        std::vector<IntPoint> spots;
        for (const Facility* reception : {&one, &other}) {
            for (const int mode : {0, 2}) {
                for (int place = 0; place < 8; place++) {
                    spots.push_back(shop.map.LineSpot(*reception, mode, place));
                }
            }
        }
        for (size_t i = 0; i < spots.size(); i++) {
            for (size_t k = 0; k < i; k++) {
                const int across = std::abs(spots[i].x - spots[k].x);
                const int down = std::abs(spots[i].y - spots[k].y);
                // Down counts double because the floor is seen at a slant. One step along a line
                // is 14 + 2 * 7 = 28, so two people of different lines may be no closer than two
                // in the same one. With four lines of eight this compares 496 pairs.
                EXPECT_GE(across + 2 * down, 28) << distance << ": " << i << " and " << k;
            }
        }
    }
}

TEST(MapGrid, NobodyWaitsInsideAThing) {
    for (const int distance : {1, 2, 3, 4}) {
        TestMap shop;
        const Facility& reception = *shop.map.cells.FacilityAt({10, 12});
        const Facility& thing =
            *shop.map.PlaceObject(FurnitureType::Bench, 2, {10 + distance, 12}, true);
        for (const int mode : {0, 2}) {
            for (int place = 0; place < 6; place++) {
                const IntPoint spot = shop.map.LineSpot(reception, mode, place);
                // The bench stands in the way at another place for each distance, so the line has
                // to bend or shift instead of running through it.
                EXPECT_FALSE(thing.Covers(PixelToCell(spot))) << distance << ": " << place;
            }
        }
    }
    for (const int32_t type : {FurnitureType::WishingStone, FurnitureType::SingingStage}) {
        TestMap shop;
        const Facility& thing = *shop.map.PlaceObject(type, 0, {13, 12}, true);
        // Asking for plain room floor rules out the walls as well as the thing itself.
        for (int place = 1; place < 6; place++) {  // between it and a wall
            const CellPos cell = PixelToCell(shop.map.LineSpot(thing, 0, place));
            EXPECT_EQ(shop.map.cells.TypeAt(cell), FurnitureType::RoomFloor) << type << place;
        }
    }
}

TEST(MapGrid, BuildingTakesItsTime) {
    TestMap shop;
    // Without the last argument the machine starts unfinished and has to be built by ticks.
    Facility& machine = *shop.map.PlaceObject(DrinksMachine, 0, {14, 10});
    const PathSearch& ways = shop.map.ways;
    const auto isReached = [&] {
        // Searches from the street and looks for a reached cell beside the machine. The result is
        // compared with null at once and not kept.
        return ways.NearestRingCell(shop.map.ways.FindPath({11, 16}), {14, 10}) != nullptr;
    };
    Tick(shop, machine.Record().buildTicks - 1);
    EXPECT_FALSE(machine.IsFinished());
    EXPECT_EQ(machine.HeldValue(), 0);
    EXPECT_FALSE(isReached());
    // Empties the list of finished things, so that it holds nothing but the machine after the next
    // tick.
    shop.map.TakeFinished();
    Tick(shop);
    EXPECT_TRUE(machine.IsFinished());
    EXPECT_EQ(machine.HeldValue(), machine.Stat(FurnitureType::Quality));
    EXPECT_TRUE(isReached());
    EXPECT_EQ(shop.map.TakeFinished(), std::vector<Facility*>{&machine});
    EXPECT_TRUE(shop.events.EventSeen(GameEvent::FirstThing));
    Tick(shop, 30);
    EXPECT_FALSE(machine.IsBusy());
}

TEST(MapGrid, FloorsAndWallsComeBack) {
    TestMap shop;
    CellTable& cells = shop.map.cells;
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 12});
    EXPECT_EQ(cells.At({14, 11}).overlayType, FurnitureType::RoomFloor);
    EXPECT_EQ(cells.TypeAt({14, 11}), FurnitureType::Fountain);
    // Laid under the fountain: the floor changes, but the cell still shows the fountain until that
    // is removed.
    shop.map.PlaceObject(FurnitureType::KitchenFloor, 0, {15, 11});
    EXPECT_EQ(cells.TypeAt({15, 11}), FurnitureType::Fountain);
    // Not the anchor, yet the whole fountain goes and all four cells get back their own floor.
    shop.map.RemoveObject({14, 11});
    for (const CellPos cell : {CellPos{14, 11}, {15, 11}, {14, 12}, {15, 12}}) {
        const bool isNew = cell.column == 15 && cell.row == 11;
        EXPECT_EQ(cells.TypeAt(cell),
                  isNew ? FurnitureType::KitchenFloor : FurnitureType::RoomFloor);
        EXPECT_TRUE(cells.At(cell).attachments.empty());
    }

    // Several lie above one another; the first shows, and is there when all else has gone.
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 12});
    shop.map.InsertAttachment({15, 12}, 0, {FurnitureType::Paving, 0});
    EXPECT_EQ(cells.At({15, 12}).overlayType, FurnitureType::Paving);
    // After the insertion the list is paving, then room floor. This removes the room floor at
    // index 1, and the second call finds a single entry and throws.
    shop.map.RemoveAttachment({15, 12}, 1);
    EXPECT_THROW(shop.map.RemoveAttachment({15, 12}, 1), std::out_of_range);
    shop.map.RemoveObject({15, 12});
    EXPECT_EQ(cells.TypeAt({15, 12}), FurnitureType::Paving);

    shop.map.RemoveObject({12, 14});
    // The door was two cells wide. Both close to a wall with the frame of the bottom side, and the
    // way in from the street is gone.
    for (const CellPos cell : {CellPos{11, 14}, {12, 14}}) {
        EXPECT_EQ(cells.TypeAt(cell), FurnitureType::OuterWall);
        EXPECT_EQ(cells.FrameAt(cell), LaneShape::Bottom);
    }
    EXPECT_FALSE(shop.map.ways.FindPath({11, 16}).At({11, 12}).IsReached());

    // The fountain reaches one cell to the left of its anchor, so at column 0 it would need column
    // -1.
    EXPECT_THROW(shop.map.PlaceObject(FurnitureType::Fountain, 0, {0, 5}), std::out_of_range);
    EXPECT_THROW(shop.map.PlaceObject(FurnitureType::Fountain, 0, {26, 5}), std::out_of_range);
}

TEST(MapGrid, WhatIsBuiltOverIsGone) {
    TestMap shop;
    const Link<Facility> bench = shop.map.PlaceObject(FurnitureType::Bench, 2, {14, 11}, true);
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 12});
    EXPECT_TRUE(bench.IsLost());
    EXPECT_TRUE(shop.map.FacilitiesOfKind(FurnitureType::Bench).empty());
    shop.map.RemoveObject({15, 12});
    // The fountain took over the floor from below the bench, not the bench, so nothing of it comes
    // back.
    EXPECT_EQ(shop.map.cells.TypeAt({14, 11}), FurnitureType::RoomFloor);
}

TEST(MapGrid, MovingKeepsWhatAThingHolds) {
    TestMap shop;
    Facility& store = *shop.map.PlaceObject(FurnitureType::ColdStore, 0, {14, 11}, true);
    // Set before the places are counted, so the stock is filled for a store of this tier.
    store.tier = 3;
    shop.dishes.stored.assign(static_cast<size_t>(shop.map.StoragePlaces()), shop.dishes.Find(-1));
    // The returned thing is used from here on, not the old reference. The five dishes must survive
    // although removing the store, as below, empties the stock: a move is more than taking away
    // and placing anew.
    const Facility& moved = shop.map.MoveObject(store, 0, {15, 12});
    EXPECT_EQ(moved.tier, 3);
    EXPECT_EQ(shop.dishes.stored.size(), 5u);
    shop.map.RemoveObject({15, 12});
    EXPECT_TRUE(shop.dishes.stored.empty());
}

TEST(MapGrid, DoorsSwingForPeople) {
    TestMap shop;
    const Facility& door = *shop.map.cells.FacilityAt({12, 14});
    const std::vector<IntPoint> walker{CellCenter({11, 14})};
    Tick(shop, 5, walker);
    EXPECT_TRUE(door.swings.empty());  // nobody comes before opening time

    shop.words[StateWord::Phase] = Open;
    // The cell inside, just before the door, does not open it; somebody has to stand on the door.
    Tick(shop, 5, {CellCenter({11, 13})});
    EXPECT_TRUE(door.swings.empty());
    Tick(shop, 1, walker);
    // One tick with a walker is enough. The swing goes on without him up to 40 and has ended 40
    // ticks later.
    Tick(shop, 40);
    EXPECT_EQ(door.swings.at(0).open, 40);
    Tick(shop, 40);
    EXPECT_TRUE(door.swings.empty());
}

TEST(MapGrid, EntrancesKeepTheirPauseWhenTheStreetMoves) {
    TestMap shop;
    // This reference is used across the removal of the door, so the map has to update the list in
    // place.
    std::vector<AreaNode>& nodes = shop.map.AreaNodes();
    ASSERT_EQ(nodes.size(), 2u);
    EXPECT_EQ(nodes[0].area, (StreetEnd{{0, 16}, 1}));
    EXPECT_EQ(nodes[1].area, (StreetEnd{{24, 17}, 3}));
    EXPECT_EQ(nodes[0].exits, (std::vector<StreetEnd>{{{25, 16}, 1}}));
    // Steps along columns and rows: 11 - 0 across and 16 - 14 up make 13.
    EXPECT_EQ(nodes[0].order, 13);  // to the door cell 11, 14
    nodes[0].patience = 5;
    shop.map.RemoveObject({12, 14});
    // The entrances are worked out again when the door goes, and a pause that is running must not
    // start anew or end.
    EXPECT_EQ(nodes[0].patience, 5);
    Tick(shop);
    EXPECT_EQ(nodes[0].patience, 4);
    shop.words[StateWord::Crowd] = 1;
    Tick(shop);
    // With the crowd word set a tick takes two from the pause instead of one.
    EXPECT_EQ(nodes[0].patience, 2);
}

TEST(MapGrid, ThePlotBesideTheShopJoinsIt) {
    TestMap shop;
    shop.words[StateWord::Plots] = 2;
    CellTable& cells = shop.map.cells;
    EXPECT_TRUE(shop.map.IsUsable({20, 14}));
    EXPECT_FALSE(cells.IsCellTaken({18, 8}));
    shop.words[StateWord::Week] = 0;
    shop.words[StateWord::Ticks] = 4 * 14400;  // 4:00
    shop.map.ApplyDaylight();
    EXPECT_LT(cells.At({18, 8}).light, 255);
    shop.map.OpenArea(*cells.FacilityAt({20, 14}));
    EXPECT_EQ(shop.words[StateWord::Plots], 1);
    // The last column and row are part of the span, as the tests with <= below also assume.
    EXPECT_EQ(shop.map.CellSpan(), (MapGrid::Span{7, 5, 20, 14}));
    EXPECT_TRUE(cells.IsCellTaken({18, 8}));
    // Goes one cell beyond the span on each side, so a wall left outside would be noticed as well
    // as one left between the old room and the plot.
    for (int32_t column = 6; column <= 21; column++) {
        for (int32_t row = 4; row <= 15; row++) {
            const bool isInside = column >= 7 && column <= 20 && row >= 5 && row <= 14;
            const bool isBorder = column == 7 || column == 20 || row == 5 || row == 14;
            const bool isDoor = row == 14 && (column == 11 || column == 12);
            EXPECT_EQ(cells.GroupAt({column, row}) == FurnitureType::Wall,
                      isInside && isBorder && !isDoor)
                << column << ", " << row;
        }
    }
    EXPECT_EQ(cells.FrameAt({20, 14}), LaneShape::BottomRight);
    // The far corner of the plot can be walked to from the street, so the old wall between is
    // open.
    EXPECT_TRUE(shop.map.ways.FindPath({11, 16}).At({19, 6}).IsReached());
    // No second call of ApplyDaylight is needed: joining the shop lights the cell.
    EXPECT_EQ(cells.At({18, 8}).light, 255) << "as in the rest of the shop, also at night";
}

TEST(MapGrid, SomeTypesJoinTheirNeighbours) {
    TestMap shop;
    FurnitureType& tree = shop.records.Furniture(FurnitureType::FlagPole);
    // The type is changed before the first one is placed, so the frames are worked out with
    // joining on.
    tree.flags |= FurnitureType::Joins;
    tree.joinGroup = 1;
    const auto frame = [&](CellPos cell) { return shop.map.cells.FrameAt(cell); };
    for (const CellPos cell : {CellPos{14, 11}, {15, 11}, {14, 12}, {14, 10}, {13, 11}}) {
        shop.map.PlaceObject(tree.id, 0, cell, true);
    }
    // Bits stand for the sides without a neighbour, and the frame is their sum less one. With none
    // missing that would be -1, which becomes the last frame, 15.
    EXPECT_EQ(frame({14, 11}), 15);               // neighbours on all sides
    // The left side is worth 8 and is the one that is joined, so 1 + 2 + 4 - 1 = 6 is left.
    EXPECT_EQ(frame({15, 11}), (1 | 2 | 4) - 1);  // only on its left
    shop.map.RemoveObject({14, 11});
    // The pole is alone now: 1 + 2 + 4 + 8 - 1 = 14. Its frame changed because its neighbour went,
    // not because it was placed again.
    EXPECT_EQ(frame({15, 11}), 14);
}

TEST(MapBuckets, FindWhatIsDrawnInAView) {
    TestMap shop;
    // The bounds are relative to the pixel of the cell: 60 pixels wide for each cell of width, and
    // from 30 above to 30 below. The ground is given no extent.
    const auto bounds = [](const FurnitureType& type, int32_t) {
        return type.id == FurnitureType::Ground ? IntRect::Null()
                                                : IntRect{0, -30, 60 * type.width, 60};
    };
    // Made before the fountain comes, so the buckets have to follow later changes of the map.
    MapBuckets buckets(shop.map, shop.records, bounds);
    const auto finds = [&](CellPos cell, IntRect view) {
        return std::ranges::count(buckets.Find(view), cell);
    };
    const IntPoint seat = CellToPixel({11, 9});
    EXPECT_EQ(finds({11, 9}, {seat.x, seat.y, 60, 30}), 1);
    EXPECT_EQ(finds({11, 9}, {seat.x + 200, seat.y, 60, 30}), 0);
    // A view over everything meets many buckets, but the cell must still be listed once.
    EXPECT_EQ(finds({11, 9}, {-9999, -9999, 99999, 99999}), 1);

    // A large thing is found by its lowest cell, also after it has come or gone.
    const CellPos anchor{15, 12};
    const IntPoint corner = CellToPixel(anchor);
    // 100 pixels to the right is outside a single cell of 60, but inside the fountain with 2 * 60
    // = 120.
    const IntRect right{corner.x + 100, corner.y, 10, 10};
    EXPECT_EQ(finds(anchor, right), 0);
    shop.map.PlaceObject(FurnitureType::Fountain, 0, anchor, true);
    EXPECT_EQ(finds(anchor, right), 1);
    shop.map.RemoveObject(anchor);
    EXPECT_EQ(finds(anchor, right), 0);
}

TEST(MapGrid, DaylightStaysOutside) {
    TestMap shop;
    const std::vector<std::pair<int32_t, int32_t>> lights{
        {4, 128}, {7, 191}, {12, 255}, {18, 213}, {20, 128}};
    for (const auto& [hour, light] : lights) {
        // The word counts quarters of a day here, and the ticks run within one. For 20 hours that
        // is quarter 3 and 2 * 14400 = 28800 ticks.
        shop.words[StateWord::Week] = hour / 6;
        shop.words[StateWord::Ticks] = hour % 6 * 14400;
        shop.map.ApplyDaylight();
        EXPECT_EQ(shop.map.cells.At({11, 16}).light, light) << hour;
        // The same call changes the street but leaves the room at full light while the shop is not
        // closed.
        EXPECT_EQ(shop.map.cells.At({11, 12}).light, 255) << hour;
    }
    // The clock still says 20 hours. The phase alone dims the room, and to 196, not to the 128 of
    // the street.
    shop.words[StateWord::Phase] = Closed;
    shop.map.ApplyDaylight();
    EXPECT_EQ(shop.map.cells.At({11, 12}).light, 196);
}

}  // namespace
}  // namespace heron
