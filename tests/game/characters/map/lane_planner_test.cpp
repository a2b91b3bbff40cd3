/*
 * Lays lanes in a bare shop and compares the map with small text pictures. Plan works out a change
 * that can be asked for its price, its cleared cells or whether it is empty, and Commit then puts
 * it on the map; Lay does both in one go. Planner and pictures work on the same map, so a later
 * step in a test builds on what the earlier ones left. The loops are counted as well, because a
 * picture shows the shape of the pieces but not whether they are linked into a closed chain.
 */
#include <gtest/gtest.h>

#include "game/characters/map/lane_planner.h"
#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

constexpr int32_t Lane = FurnitureType::PlainLane;
constexpr int32_t FastLane = FurnitureType::FastLane;

// A shop of 16 by 12 cells without a lane; its room begins at 1, 1.
struct EmptyShop : TestMap {
    // Made before the constructor's body begins the map, so the planner has to look at the map
    // when it plans, not when it is made.
    LanePlanner planner{map, records};

    EmptyShop() {
        // The ring of 18 by 14 cells leaves one cell of border on both sides of the room: 1 + 16 +
        // 1 across and 1 + 12 + 1 down.
        map.Begin(StartMap::Parse(
            {"size\t24\t24", "stored\t0\t0\t17\t13", "in\t11\t16\t1", "out\t11\t16\t1",
             "fill\t10\t0\t1\t1\t16\t12", "ring\t6\t0\t0\t18\t14"},
            *SourceTables()));
    }

    void Lay(IntRect area, int32_t type) {
        planner.Plan(area, type);
        planner.Commit();
    }

    // A part of the map: lanes by their shape, X for other things, k for the kitchen's floor.
    std::vector<std::string> Draw(IntRect area) const {
        std::vector<std::string> picture;
        for (int32_t row = area.y; row < area.Bottom(); row++) {
            std::string& line = picture.emplace_back();
            for (int32_t column = area.x; column < area.Right(); column++) {
                const CellPos cell{column, row};
                const Facility* piece = map.cells.FacilityAt(cell);
                if (piece == nullptr) {
                    line += map.cells.TypeAt(cell) == FurnitureType::KitchenFloor ? 'k' : '.';
                } else {
                    // The frame is the index into this string, so a loop of 3 by 3 reads 734, 2k1,
                    // 506. The inner corners need two digits, hence a and b for 10 and 11.
                    line += piece->IsLane() ? "0123456789ab"[piece->frame] : 'X';
                }
            }
        }
        return picture;
    }

    int CountLoops() const {
        int count = 0;
        for (const Lanes::Chain& chain : map.lanes.Chains()) {
            // Reported here, so that a test which compares just the number still learns of an open
            // chain.
            EXPECT_TRUE(chain.isClosed);
            count++;
        }
        return count;
    }
};

using Picture = std::vector<std::string>;

TEST(LanePlanner, RectanglesGrowTogether) {
    EmptyShop shop;
    shop.Lay({2, 2, 5, 3}, Lane);
    EXPECT_EQ(shop.Draw({2, 2, 5, 3}), (Picture{"73334", "2kkk1", "50006"}));
    // A new piece of the same shape would give the same picture. The link tells whether it is
    // still the old one.
    const Link<Facility> corner = shop.map.cells.FacilityAt({2, 2});
    shop.Lay({2, 4, 2, 2}, Lane);
    // The second block is columns 2 and 3, rows 4 and 5. The old corner at 2, 4 turns into a left
    // side, and 3, 4 becomes an inner corner where the outline bends.
    EXPECT_EQ(shop.Draw({2, 2, 5, 4}), (Picture{"73334", "2kkk1", "2a006", "56..."}));
    EXPECT_TRUE(corner);  // what fits stays, with all that is on it
    EXPECT_EQ(shop.CountLoops(), 1);
}

TEST(LanePlanner, TakingAwayClosesTheRest) {
    EmptyShop shop;
    shop.Lay({2, 2, 8, 6}, Lane);
    // Cutting a block out of the corner moves the outline inwards without making it shorter: 2 *
    // (8 + 6) - 4 = 24 pieces before and after.
    shop.Lay({7, 5, 3, 3}, LanePlanner::TakeAway);
    ASSERT_EQ(shop.CountLoops(), 1);
    EXPECT_EQ(shop.map.lanes.Chains()[0].pieces.size(), 24u);

    // Through the middle it falls apart, and what is too narrow for a loop goes.
    shop.Lay({4, 2, 3, 6}, LanePlanner::TakeAway);
    EXPECT_EQ(shop.Draw({2, 2, 8, 6}),
              (Picture{"74...734", "21...2k1", "21...506", "21......", "21......", "56......"}));
    // This takes column 2 alone. Column 3 is then one cell wide, which is too narrow, and goes as
    // well.
    shop.Lay({2, 2, 1, 6}, LanePlanner::TakeAway);
    shop.Lay({7, 2, 3, 3}, LanePlanner::TakeAway);
    EXPECT_EQ(shop.Draw({2, 2, 8, 6}), Picture(6, "........"));
    EXPECT_TRUE(shop.map.PlacedObjects().empty());
}

TEST(LanePlanner, ALaneOfAnotherTypeTakesItsCells) {
    EmptyShop shop;
    shop.Lay({2, 2, 6, 4}, Lane);
    // Columns 6 and 7 lie in both rectangles. The fast lane gets them, and the plain one closes
    // again over columns 2 to 5.
    shop.Lay({6, 2, 4, 4}, FastLane);
    EXPECT_EQ(shop.Draw({2, 2, 8, 4}), (Picture{"73347334", "2kk12kk1", "2kk12kk1", "50065006"}));
    EXPECT_EQ(shop.map.cells.TypeAt({5, 3}), Lane);
    EXPECT_EQ(shop.map.cells.TypeAt({6, 3}), FastLane);
    EXPECT_EQ(shop.CountLoops(), 2);
}

// Nobody has to clear what he wants to replace or to join.
TEST(LanePlanner, LanesAreLaidOverLanes) {
    EmptyShop shop;
    shop.Lay({2, 2, 4, 4}, Lane);
    shop.Lay({6, 2, 4, 4}, Lane);
    ASSERT_EQ(shop.CountLoops(), 2);
    // Columns 3 to 8 overlap both loops, so everything becomes one area of 8 by 4. Of the 24 old
    // pieces 20 lie on its outline; the four at columns 5 and 6, rows 3 and 4, give way to kitchen
    // floor.
    shop.planner.Plan({3, 2, 6, 4}, Lane);
    EXPECT_EQ(shop.planner.Price(), 0) << "pieces that only turn are paid for";
    shop.planner.Commit();
    EXPECT_EQ(shop.Draw({2, 2, 8, 4}), (Picture{"73333334", "2kkkkkk1", "2kkkkkk1", "50000006"}));
    EXPECT_EQ(shop.CountLoops(), 1);

    shop.planner.Plan({2, 2, 8, 4}, FastLane);
    // The outline has 2 * (8 + 4) - 4 = 20 pieces. Another type is paid for in full, even where
    // the shape stays the same.
    EXPECT_EQ(shop.planner.Price(), 20 * shop.records.Furniture(FastLane).price);
    shop.planner.Commit();
    EXPECT_EQ(shop.map.FacilitiesOfKind(Lane).size(), 0U);
    EXPECT_EQ(shop.map.FacilitiesOfKind(FastLane).size(), 20U);
}

TEST(LanePlanner, SomeRectanglesGiveNothing) {
    EmptyShop shop;
    shop.Lay({2, 2, 6, 5}, Lane);
    const std::vector<IntRect> nothing{{12, 3, 1, 1},    // too small
                                       {3, 3, 2, 2},     // inside a kitchen
                                       {2, 2, 6, 5},     // the lane that is there
                                       {-9, -9, 5, 5}};  // beyond the shop
    for (const IntRect& area : nothing) {
        // Nothing is committed in between, so a new plan has to replace the one before it.
        shop.planner.Plan(area, Lane);
        EXPECT_TRUE(shop.planner.IsEmpty()) << area.x << ", " << area.y;
    }
    // A single column is widened to two, the least that a loop needs, while the single cell above
    // was refused.
    shop.Lay({12, 3, 1, 3}, Lane);
    EXPECT_EQ(shop.Draw({12, 3, 2, 3}), (Picture{"74", "21", "56"}));
    // The room ends at column 16 and row 12, so 2 by 2 cells are left of the 5 by 5.
    shop.Lay({15, 11, 5, 5}, Lane);  // up to the wall
    EXPECT_EQ(shop.Draw({15, 11, 3, 3}), (Picture{"74.", "56.", "..."}));
}

TEST(LanePlanner, ThingsMakeWay) {
    EmptyShop shop;
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {4, 4}, true);
    shop.map.PlaceObject(FurnitureType::Bench, 0, {6, 5}, true);
    shop.map.PlaceObject(FurnitureType::TestKitchen, 0, {10, 4}, true);
    shop.map.isInventing = true;

    shop.planner.Plan({3, 4, 9, 4}, Lane);
    EXPECT_TRUE(shop.planner.At({4, 3}).isCleared);  // the fountain goes as a whole
    // The lane bends below the test kitchen: 6 pieces in row 4, 5 in row 5, 2 in row 6 and 9 in
    // row 7 make 22.
    EXPECT_EQ(shop.planner.Price(), 3000 * 22);
    shop.planner.Commit();
    // The bench is inside the loop and may stay. Cell 11, 4 beside the kitchen is left out, as a
    // strip one cell wide holds no loop.
    EXPECT_EQ(shop.Draw({3, 3, 9, 5}),
              (Picture{"......XX.", "733334XX.", "2kkXk9334", "2kkkkkkk1", "500000006"}));
    EXPECT_EQ(shop.map.cells.FloorAt({6, 5}), FurnitureType::KitchenFloor);  // below the bench

    // Stations keep their floor when the lane round them goes.
    shop.map.PlaceObject(FurnitureType::KitchenStation, 0, {5, 6}, true);
    shop.Lay({3, 4, 9, 4}, LanePlanner::TakeAway);
    EXPECT_EQ(shop.map.cells.FloorAt({5, 6}), FurnitureType::KitchenFloor);
    EXPECT_EQ(shop.map.cells.FloorAt({6, 5}), FurnitureType::RoomFloor);
    EXPECT_EQ(shop.map.cells.TypeAt({5, 5}), FurnitureType::RoomFloor);
}

}  // namespace
}  // namespace heron
