/*
 * Asks the placement check about many pieces and cells of the test shop and compares the problem
 * it names. The first test goes through a table of cases, the second moves a piece over its own
 * cells, and the third asks which way a thing beside a lane should face. At judges a piece by its
 * type, direction and anchor cell without placing it.
 */
#include <gtest/gtest.h>

#include "game/characters/map/placement_check.h"
#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

using Problem = PlacementCheck::Problem;

TEST(PlacementCheck, SaysWhatIsInTheWay) {
    TestMap shop;
    // The check is made before the bench is placed and must still see it, so it has to look at the
    // live map.
    const PlacementCheck check(shop.map, shop.keeper);
    shop.map.PlaceObject(FurnitureType::Bench, 2, {14, 12}, true);
    struct Case {
        int32_t type;
        int32_t direction;
        CellPos cell;
        Problem problem;
    };
    // The answer depends on the type as well as the cell: at {12, 14} a bench is in the doorway,
    // while a second door finds the place occupied. The bench at {14, 12} stops a fountain at {15,
    // 12} but not one a row higher.
    const std::vector<Case> cases{
        {FurnitureType::Bench, 0, {8, 12}, Problem::None},
        {FurnitureType::Bench, 0, {11, 16}, Problem::Outside},   // the street
        {FurnitureType::Bench, 0, {14, 12}, Problem::Occupied},  // a bench
        {FurnitureType::Reception, 0, {14, 12}, Problem::Occupied},
        {FurnitureType::Reception, 0, {16, 12}, Problem::Walled},
        {FurnitureType::Bench, 0, {99, -1}, Problem::Outside},
        {FurnitureType::Bench, 0, {12, 14}, Problem::Doorway},
        {FurnitureType::Fountain, 0, {12, 15}, Problem::Doorway},
        {FurnitureType::Door, 1, {12, 14}, Problem::Occupied},
        {FurnitureType::Fountain, 0, {15, 12}, Problem::Occupied},
        {FurnitureType::Fountain, 0, {15, 11}, Problem::None},
        {FurnitureType::Fountain, 0, {8, 8}, Problem::Walled},  // reaches into the wall
        {FurnitureType::KitchenStation, 0, {12, 8}, Problem::None},
        {FurnitureType::KitchenStation, 0, {8, 12}, Problem::NeedsKitchen},
        {FurnitureType::FastStation, 0, {11, 8}, Problem::Occupied},  // a station
        {FurnitureType::Door, 1, {14, 14}, Problem::None},
        {FurnitureType::Door, 0, {14, 14}, Problem::Across},
        {FurnitureType::Door, 1, {8, 5}, Problem::NeedsWall},  // a back wall
        {FurnitureType::Door, 1, {14, 11}, Problem::NeedsWall},
        {FurnitureType::Door, 0, {16, 9}, Problem::Fenced},
        {FurnitureType::KitchenFloor, 0, {14, 12}, Problem::None},  // below the bench
        {FurnitureType::RoomFloor, 0, {8, 12}, Problem::Occupied},
    };
    for (const Case& each : cases) {
        // A failure prints the type and the cell but not the direction, and the remaining cases
        // still run.
        EXPECT_EQ(check.At(each.cell, each.type, each.direction), each.problem)
            << each.type << " at " << each.cell.column << ", " << each.cell.row;
    }
    EXPECT_EQ(check.AtCell({8, 6}, FurnitureType::Fountain, 0), Problem::None);
    // The area is given as column, row, width and height, so this covers three cells of row 11.
    EXPECT_EQ(check.PriceOfPlaceableCells({8, 11, 3, 1}, FurnitureType::KitchenFloor), 0);
}

TEST(PlacementCheck, AThingIsNotInItsOwnWay) {
    TestMap shop;
    const PlacementCheck check(shop.map, shop.keeper);
    const Facility& fountain = *shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 11}, true);
    EXPECT_EQ(check.At({15, 12}, FurnitureType::Fountain, 0), Problem::Occupied);
    // Moved down by one row the fountain would overlap its old place. That counts as occupied
    // unless the piece itself is passed along; walls stay in the way even then.
    EXPECT_EQ(check.At({15, 12}, FurnitureType::Fountain, 0, &fountain), Problem::None);
    EXPECT_EQ(check.At({16, 12}, FurnitureType::Fountain, 0, &fountain), Problem::Walled);
}

TEST(PlacementCheck, ThingsTurnTheirBackToOneLane) {
    const TestMap shop;
    const PlacementCheck check(shop.map, shop.keeper);
    // The four cells lie above, right of, below and left of the lane, and the answer is the side
    // pointing away from it. Where no single side fits it is -1.
    EXPECT_EQ(check.FacingBesideLane({11, 6}), 0);
    EXPECT_EQ(check.FacingBesideLane({14, 7}), 1);
    EXPECT_EQ(check.FacingBesideLane({13, 10}), 2);
    EXPECT_EQ(check.FacingBesideLane({8, 8}), 3);
    EXPECT_EQ(check.FacingBesideLane({11, 8}), -1);  // inside
    EXPECT_EQ(check.FacingBesideLane({8, 12}), -1);
}

}  // namespace
}  // namespace heron
