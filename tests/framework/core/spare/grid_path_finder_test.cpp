#include "framework/core/spare/grid_path_finder.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "framework/core/values/direction.h"

namespace heron {
namespace {

std::string Text(const std::optional<GridPathFinder::Path>& path) {
    std::string text = path ? "" : "none";
    for (const IntPoint& cell : path.value_or(GridPathFinder::Path())) {
        text += std::to_string(cell.x) + std::to_string(cell.y) + " ";
    }
    return text;
}

TEST(GridPathFinder, FindsTheCheapestWayWithTheFewestTurns) {
    GridPathFinder finder;
    EXPECT_THROW(finder.FindPath({0, 0}, {1, 1}), std::logic_error);
    finder.SetCosts({{1, 1, 1, 1}, {1, -1, -1, 1}, {1, 1, 1, 1}});
    EXPECT_EQ(Text(finder.FindPath({1, 0}, {1, 0})), "10 ");
    EXPECT_EQ(Text(finder.FindPath({0, 0}, {3, 2})), "00 01 02 12 22 32 ");  // found last
    EXPECT_EQ(Text(finder.FindPath({0, 0}, {3, 2}, Direction::Right)), "00 10 20 30 31 32 ");
    EXPECT_EQ(Text(finder.FindPathToRect({1, 0}, {0, 2, 4, 1})), "10 00 01 02 ");
    EXPECT_THROW(finder.FindPath({4, 0}, {0, 0}), std::out_of_range);

    finder.SetCosts({{1, 9, 1}, {1, 1, 1}});
    EXPECT_EQ(Text(finder.FindPath({0, 0}, {2, 0})), "00 01 11 21 20 ");
    finder.SetCosts({{1, -1, 1}});
    EXPECT_EQ(Text(finder.FindPath({0, 0}, {2, 0})), "none");
}

// More cells wait at once than fit into any fixed list.
TEST(GridPathFinder, CrossesAWideField) {
    GridPathFinder finder;
    finder.SetCosts(std::vector(400, std::vector(400, 0)));
    EXPECT_EQ(finder.FindPath({200, 200}, {399, 0})->size(), 400u);
}

}  // namespace
}  // namespace heron
