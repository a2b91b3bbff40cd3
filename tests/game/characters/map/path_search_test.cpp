/*
 * Pins down what the path search finds in the test shop: the cost of reaching a cell, the goal a
 * route ends at and the way that leads there. FindPath and FloodFrom spread from a start cell and
 * give nodes to look up, while FindRoute also picks a cell from which the target can be used. The
 * expected numbers depend on the layout of the test shop and change with it.
 */
#include <gtest/gtest.h>

#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

TEST(PathSearch, FindsWaysThroughTheDoor) {
    TestMap shop;
    const PathNodes& nodes = shop.map.ways.FindPath({11, 16});
    // A plain step costs 10, so {12, 14}, one column and two rows away, costs 30. The cell {11, 7}
    // is only nine rows up but costs 170, because the way has to go round.
    const std::vector<std::pair<CellPos, int32_t>> costs{
        {{12, 14}, 30}, {{11, 12}, 40}, {{10, 12}, 50}, {{11, 9}, 70}, {{11, 7}, 170}};
    for (const auto& [cell, cost] : costs) {
        EXPECT_EQ(nodes.At(cell).cost, cost) << cell.column << ", " << cell.row;
    }
    EXPECT_FALSE(nodes.At({11, 8}).IsReached());

    const PathSearch::Route route = shop.map.ways.FindRoute({11, 16}, {10, 12});
    // The goal is the cell beside the target, not the target itself, which would cost 50.
    EXPECT_EQ(route.goal, (CellPos{11, 12}));
    EXPECT_EQ(route.nodes.At(route.goal).cost, 40);
}

TEST(PathSearch, CountsStepsUpToALimit) {
    TestMap shop;
    const PathNodes& nodes = shop.map.ways.FindPath({5, 18}, 8);
    // Seven steps are within the limit of 8, the eighth is not.
    EXPECT_EQ(nodes.At({12, 18}).cost, 70);
    EXPECT_FALSE(nodes.At({13, 18}).IsReached());
    // Of two equal ways the one that begins upwards counts.
    EXPECT_EQ(nodes.At({6, 17}).previous, (CellPos{5, 17}));
    // The way holds both the start and the end.
    EXPECT_EQ(nodes.WayTo({6, 17}), (std::vector<CellPos>{{5, 18}, {5, 17}, {6, 17}}));

    EXPECT_THROW(nodes.At({26, 3}), std::out_of_range);
    // A start outside the map is no error but reaches nothing, whereas looking up a cell outside
    // throws.
    EXPECT_FALSE(shop.map.ways.FindPath({26, 3}).At({0, 4}).IsReached());
    EXPECT_FALSE(shop.map.ways.FindRoute({5, 18}, {5, 99}).goal.IsSet());
}

TEST(PathSearch, TwoBytesKeepACell) {
    TestMap shop;
    const PathNodes nodes = shop.map.ways.FindPath({11, 16});
    const Bytes bytes = nodes.EncodeNodes();
    PathNodes read = nodes;
    read.DecodeNodes(bytes);
    for (const MapCell& cell : shop.map.cells.All()) {
        const PathNode& node = nodes.At(cell.pos);
        EXPECT_EQ(read.At(cell.pos).previous, node.previous);
        // The cost of an unreached cell is not kept; it is read back as 1280.
        EXPECT_EQ(read.At(cell.pos).cost, node.IsReached() ? node.cost : 1280);
    }
    // Without its first two bytes the data is one cell short.
    EXPECT_THROW(read.DecodeNodes(ByteView(bytes).subspan(2)), std::invalid_argument);
}

TEST(PathSearch, TurnsCostALittle) {
    TestMap shop;
    PathSearch& ways = shop.map.ways;
    EXPECT_EQ(ways.FloodFrom({5, 18}).At({9, 18}).cost, 40);
    // Six steps cost 60 and the one turn adds 1. With no direction given the first step is free of
    // that, but who starts facing down pays it to go right, hence the 41 below.
    EXPECT_EQ(ways.FloodFrom({5, 18}).At({9, 20}).cost, 61);
    EXPECT_EQ(ways.FloodFrom({5, 18}, Direction::Down).At({9, 18}).cost, 41);
    // Who stands beside his goal is there.
    EXPECT_EQ(ways.FindRoute({11, 12}, {10, 12}).goal, (CellPos{11, 12}));
}

TEST(PathSearch, WhoIsBuiltInStepsOut) {
    TestMap shop;
    // Both searches must succeed, so the last check needs only one of them to fail.
    const auto isOut = [&] {
        return shop.map.ways.FindPath({14, 10}).At({8, 12}).IsReached() &&
               shop.map.ways.FindRoute({14, 10}, {10, 12}).goal.IsSet();
    };
    // Benches all round, each with its open side away from him.
    for (int side = 0; side < Direction::Count; side++) {
        shop.map.PlaceObject(FurnitureType::Bench, side, CellPos{14, 10}.Neighbour(side), true);
    }
    EXPECT_TRUE(isOut());
    for (int side = 0; side < Direction::Count; side++) {
        shop.map.PlaceObject(FurnitureType::NoteDesk, 0, CellPos{14, 10}.Neighbour(side), true);
    }
    EXPECT_FALSE(isOut());
}

TEST(PathSearch, TheSecondLayerIsForThoseWhoFindNoWay) {
    TestMap shop;
    for (IntLists& block : shop.records.Furniture(FurnitureType::Bench).sideCosts) {
        block[0] = {-1, -1, -1, -1, -1, 5, 3, -1};
    }
    shop.map.PlaceObject(FurnitureType::Bench, 2, {14, 11}, true);
    PathSearch& ways = shop.map.ways;
    EXPECT_FALSE(ways.FindRoute({11, 12}, {14, 11}).goal.IsSet());
    // The same route finds a goal once the last argument is true: the cell just below the bench.
    EXPECT_EQ(ways.FindRoute({11, 12}, {14, 11}, -1, true).goal, (CellPos{14, 12}));
    EXPECT_EQ(ways.NearestRingCell(ways.FindPath({11, 12}), {14, 11})->pos, (CellPos{14, 12}));
}

}  // namespace
}  // namespace heron
