/*
 * Follows plates from their making to their end on the small loop of the test map, twelve pieces
 * at columns 9 to 13 and rows 7 to 9. Lanes makes the plates and keeps them in one list; a plate
 * then rides on a piece at a position from 0 to 14 or waits in a station. Tick moves the riding
 * plates by one position, but only while their loop is closed. The tests hold plates by links,
 * which show when a plate has gone, be it thrown away or removed together with what it stood on.
 */
#include <gtest/gtest.h>

#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

constexpr int32_t Meal = Plate::HasFood | Plate::IsPlate;

struct LaneShop : TestMap {
    Lanes& lanes = map.lanes;
    DishPtr dish = dishes.Find(-1);

    // The cell must hold a thing, as the result is not checked for null.
    Facility& At(int column, int row) { return *map.cells.FacilityAt({column, row}); }
    // Does not ask for a free gap first; a test that cares about the distance calls IsGapFree
    // itself.
    Plate& Put(Facility& piece, int position) {
        Plate& plate = lanes.MakePlate(dish, Plate::New, Meal);
        lanes.PutOnLane(plate, piece, position);
        return plate;
    }
};

TEST(Lanes, PlatesRideRoundTheLoop) {
    LaneShop shop;
    const Link<Plate> plate = &shop.Put(shop.At(11, 7), 6);
    EXPECT_EQ(shop.lanes.Length(shop.At(11, 7)), 12);

    shop.lanes.Tick();
    EXPECT_EQ(plate->position, 7);
    // The last terms are the seven positions along the piece, two pixels to the right and one down
    // for each.
    EXPECT_EQ(Lanes::PointOf(*plate), (IntPoint{120 + 15 + 14, 270 + 1 + 7}));

    // Clockwise on the screen: the next piece lies to the lower right.
    for (int i = 0; i < 8; i++) {
        shop.lanes.Tick();
    }
    EXPECT_EQ(plate->piece, &shop.At(12, 7));
    EXPECT_EQ(plate->position, 0);
    EXPECT_TRUE(shop.At(11, 7).counter->plates.empty());

    // Once round: 12 pieces of 15 positions are 180 ticks.
    for (int i = 0; i < 180; i++) {
        shop.lanes.Tick();
    }
    EXPECT_EQ(plate->piece, &shop.At(12, 7));
    EXPECT_EQ(plate->position, 0);
}

TEST(Lanes, PlatesKeepTheirDistance) {
    LaneShop shop;
    Facility& piece = shop.At(11, 7);
    shop.Put(piece, 6);
    // Plates need five positions between them. From 6 that allows 1 and 11, while 2 and 10 are
    // just four away.
    const std::vector<std::pair<int, bool>> gaps{{0, true},  {1, true},   {2, false},
                                                 {6, false}, {10, false}, {11, true}};
    for (const auto& [position, isFree] : gaps) {
        EXPECT_EQ(shop.lanes.IsGapFree(piece, position), isFree) << position;
    }

    // Plates on the neighbouring pieces and claims of others count as well.
    shop.Put(shop.At(10, 7), 12);
    // Position 12 on the piece before counts as 12 - 15 = -3 here, four away from 1.
    EXPECT_FALSE(shop.lanes.IsGapFree(piece, 1));
    const std::vector<Lanes::Claim> claims{{{12, 7}, 1}};
    EXPECT_TRUE(shop.lanes.IsGapFree(piece, 11));
    // The claim on the next piece counts as 15 + 1 = 16, four away from 12. The plate at 6 would
    // not be in the way, so the claim alone decides.
    EXPECT_FALSE(shop.lanes.IsGapFree(piece, 12, claims));

    // A loop holds three a piece.
    for (const std::shared_ptr<Facility>& other : shop.map.PlacedObjects()) {
        for (int position = 0; other->IsLane() && position < LaneShape::Length; position++) {
            if (shop.lanes.IsGapFree(*other, position)) {
                shop.Put(*other, position);
            }
        }
    }
    const auto plates = static_cast<int>(shop.lanes.Plates().size());
    // The full 36 cannot be reached: the plates at -3 and 6 are nine apart, and a third one
    // between them would need ten. Hence a range, not an exact number.
    EXPECT_GT(plates, 28);
    EXPECT_LE(plates, 36);
    EXPECT_EQ(shop.lanes.ChainFill(piece), plates * 100 / 36);
    for (int i = 0; i < 500; i++) {
        shop.lanes.Tick();
    }
    for (const std::shared_ptr<Plate>& plate : shop.lanes.Plates()) {
        Facility& below = *plate->piece;
        // A plate would block its own place, so it is lifted before the question and put back
        // afterwards, so that the next one meets a full loop again. Its position has to outlast
        // being taken off.
        shop.lanes.TakeOff(*plate);
        EXPECT_TRUE(shop.lanes.IsGapFree(below, plate->position));
        shop.lanes.PutOnLane(*plate, below, plate->position);
    }
}

TEST(Lanes, KnowWhereTheyAreInterrupted) {
    LaneShop shop;
    Facility& piece = shop.At(11, 7);
    for (const int position : {1, 6, 12}) {
        shop.Put(piece, position);
    }
    // The second argument counts the plates on the piece and is not a position. From 1 to 6 is the
    // least distance and no break; from 6 to 12 is one more and breaks the route.
    EXPECT_FALSE(shop.lanes.IsRouteBreakAt(piece, 0));
    EXPECT_TRUE(shop.lanes.IsRouteBreakAt(piece, 1));
    EXPECT_TRUE(shop.lanes.IsRouteBreakAt(piece, 2)) << "nothing on the next piece";
    shop.Put(shop.At(12, 7), 2);
    // 15 + 2 - 12 = 5, so the row now goes on across the edge of the piece.
    EXPECT_FALSE(shop.lanes.IsRouteBreakAt(piece, 2));
}

TEST(Lanes, AnOpenRowStandsStill) {
    LaneShop shop;
    const Link<Plate> plate = &shop.Put(shop.At(11, 7), 6);
    // Without this corner the loop is open. Its length is then 0, and the fill has to be 0 too
    // instead of a division by that length.
    shop.map.RemoveObject({13, 9});
    EXPECT_EQ(shop.lanes.Length(shop.At(11, 7)), 0);
    EXPECT_EQ(shop.lanes.ChainFill(shop.At(11, 7)), 0);
    shop.lanes.Tick();
    EXPECT_EQ(plate->position, 6);

    shop.map.PlaceObject(FurnitureType::PlainLane, LaneShape::BottomRight, {13, 9});
    shop.lanes.Tick();
    EXPECT_EQ(plate->position, 7);
}

TEST(Lanes, PlatesThatGoLeaveNoLinks) {
    LaneShop shop;
    Facility& station = *shop.map.FacilitiesOfKind(FurnitureType::KitchenStation).front();
    std::vector<Link<Plate>> waiting;
    for (int i = 0; i < 3; i++) {
        waiting.emplace_back(&shop.lanes.MakePlate(shop.dish, Plate::New, Meal));
        EXPECT_TRUE(shop.lanes.PutIntoStation(*waiting.back(), station));
    }
    const Link<Plate> tooMany = &shop.lanes.MakePlate(shop.dish, Plate::New, Meal);
    // A station takes three plates. The refused one is neither lost nor counted as thrown away, so
    // it can be put in once a place is free.
    EXPECT_FALSE(shop.lanes.PutIntoStation(*tooMany, station));
    EXPECT_EQ(station.CountPlates(), 3);

    shop.lanes.Discard(*waiting[1]);
    EXPECT_TRUE(waiting[1].IsLost());
    EXPECT_TRUE(shop.lanes.PutIntoStation(*tooMany, station));
    EXPECT_EQ(shop.words[StateWord::PlatesThrown], 1);

    // Plates go with what they stand on.
    const Link<Plate> riding = &shop.Put(shop.At(10, 7), 3);
    shop.map.RemoveObject(station.anchor);
    shop.map.RemoveObject({10, 7});
    EXPECT_TRUE(waiting[0].IsLost() && tooMany.IsLost() && riding.IsLost());
    // Also covers the plate in waiting[2], which is not asked for by its link.
    EXPECT_TRUE(shop.lanes.Plates().empty());
}

TEST(Lanes, DishesOfTheEveningAreKept) {
    LaneShop shop;
    shop.lanes.Discard(shop.Put(shop.At(10, 7), 3));
    EXPECT_TRUE(shop.dishes.leftOver.empty());

    shop.words[StateWord::Phase] = Closing;
    shop.lanes.Discard(shop.Put(shop.At(10, 7), 3));
    // Has no HasFood flag, so it is thrown away without being kept, and one dish is left over from
    // the two discarded here.
    shop.lanes.Discard(shop.lanes.MakePlate(shop.dish, Plate::New, Plate::IsPlate));  // raw
    EXPECT_EQ(shop.dishes.leftOver.size(), 1u);

    shop.words[StateWord::Phase] = Closed;
    shop.Put(shop.At(10, 7), 3);
    shop.Put(shop.At(11, 7), 3);
    shop.lanes.ClearForNight();
    // The one from closing time and the two that were still on the lane.
    EXPECT_EQ(shop.dishes.leftOver.size(), 3u);
    EXPECT_TRUE(shop.lanes.Plates().empty());
}

TEST(Lanes, CountTheWayFromTheStation) {
    LaneShop shop;
    const Facility& station = *shop.map.FacilitiesOfKind(FurnitureType::KitchenStation).front();
    EXPECT_EQ(shop.lanes.CounterOf(station), &shop.At(11, 7));
    EXPECT_EQ(shop.At(11, 7).counter->sinceStation, 0);
    EXPECT_EQ(shop.At(12, 7).counter->sinceStation, 1);
    // Counted in the direction of travel, so the piece just before the station is the farthest: 11
    // of 12.
    EXPECT_EQ(shop.At(10, 7).counter->sinceStation, 11);

    shop.map.RemoveObject(station.anchor);
    // The new count is read after the next tick has begun; -1 then means that no station feeds the
    // loop.
    shop.map.BeginTick();
    EXPECT_EQ(shop.At(12, 7).counter->sinceStation, -1);
}

}  // namespace
}  // namespace heron
