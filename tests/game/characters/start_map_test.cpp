/*
 * Pins down the start map and the path costs on it with exact numbers, so an edit to the map data
 * or to the step costs shows here first. Cells are given as column, then row.
 */
#include <gtest/gtest.h>

#include "framework/data/codec/data_format_exception.h"
#include "tests/game/characters/test_map.h"

namespace heron {
namespace {

TEST(StartMap, GivesTheDrawnAreaAndTheStreet) {
    const TestMap shop;
    const MapGrid& map = shop.map;
    EXPECT_EQ(map.CellSpan(), (MapGrid::Span{7, 5, 16, 14}));
    EXPECT_EQ(map.ViewRect(), (IntRect{-300, 105, 780, 420}));
    EXPECT_EQ(map.Exits(), (std::vector<StreetEnd>{{{19, 16}, 1}, {{7, 17}, 3}}));
}

TEST(PathSearch, FindsWaysThroughTheDoor) {
    TestMap shop;
    const PathNodes& nodes = shop.map.ways.FindPath({11, 16});
    const std::vector<std::pair<CellPos, int32_t>> costs{
        {{12, 14}, 30}, {{11, 12}, 40}, {{10, 12}, 50}, {{11, 9}, 70}, {{11, 7}, 170}};
    for (const auto& [cell, cost] : costs) {
        EXPECT_EQ(nodes.At(cell).cost, cost) << cell.column << ", " << cell.row;
    }
    // A cell between two reached ones, {11, 9} and {11, 7}, can still be closed to walkers.
    EXPECT_FALSE(nodes.IsReached({11, 8}));

    const PathSearch::Route route = shop.map.ways.FindRoute({11, 16}, {10, 12});
    // The cell asked for would cost 50; the route stops one column beside it at 40.
    EXPECT_EQ(route.goal, (CellPos{11, 12}));
    EXPECT_EQ(route.nodes.At(route.goal).cost, 40);
}

}  // namespace
}  // namespace heron
