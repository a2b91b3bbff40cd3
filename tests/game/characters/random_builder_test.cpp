/*
 * Lets a randomly acting builder change a running shop and checks the map right after the change,
 * before the next tick can follow a broken link. The first test has no people: Serve puts plates
 * into the stations and onto the lanes, so that there is something to break. The second plays
 * whole business days with guests and staff, where one tick must be enough to replace whatever
 * target the builder took away.
 */
#include "tests/game/characters/map/random_builder.h"

#include "tests/game/characters/map/map_soundness.h"
#include "tests/game/characters/test_floor.h"

namespace heron {
namespace {

// A cook who never tires: fills the stations and the lanes.
void Serve(TestMap& shop, const DishPtr& dish) {
    Lanes& lanes = shop.map.lanes;
    for (Facility* station : shop.map.FacilitiesOfGroup(FurnitureType::Station)) {
        if (station->CountPlates() == 0) {
            lanes.PutIntoStation(lanes.MakePlate(dish, Plate::New, Plate::HasFood), *station);
        }
        Facility* lane = lanes.CounterOf(*station);
        const Link<Plate>& waiting = station->slots[0];
        // A station that stands off the lanes has no counter, hence the null test. The gap is
        // looked for at the same position 6 where the plate is put down.
        if (lane != nullptr && waiting && lanes.IsGapFree(*lane, 6)) {
            lanes.PutOnLane(*waiting, *lane, 6);
        }
    }
}

TEST(RandomBuilder, LeavesNoLinksToWhatIsGone) {
    TestMap shop;
    RandomBuilder builder(shop.map, shop.keeper, 11);
    const DishPtr dish = shop.dishes.BuiltIn().front();
    for (int day = 0; day < 100; day++) {
        shop.words[StateWord::Phase] = Open;
        for (int tick = 0; tick < 400; tick++) {
            if (tick % 8 == 0) {
                builder.Act();
                // A fatal failure inside the helper only leaves the helper; the wrapper is what
                // ends the test here.
                ASSERT_NO_FATAL_FAILURE(ExpectSound(shop.map)) << day << ", " << tick;
            }
            Serve(shop, dish);
            shop.map.BeginTick();
            shop.map.lanes.Tick();
            shop.map.TickPieces({});
        }
        ASSERT_NO_FATAL_FAILURE(ExpectSoundLanes(shop.map));
        shop.words[StateWord::Phase] = Closed;
        shop.map.lanes.ClearForNight();
        ASSERT_TRUE(shop.map.lanes.Plates().empty());
        shop.dishes.leftOver.clear();
    }
    // A new map spans {7, 5, 16, 14}, so the run has extended the floor too; how far depends on
    // seed 11.
    EXPECT_EQ(shop.map.CellSpan(), (MapGrid::Span{3, 5, 20, 14}));
}

// Shops with guests and staff, rebuilt around them day and night.
class RebuiltShop : public testing::TestWithParam<int> {};

INSTANTIATE_TEST_SUITE_P(Seeds, RebuiltShop, testing::Range(1, 7));

TEST_P(RebuiltShop, LeavesNobodyStuck) {
    TestFloor shop(GetParam());
    RandomBuilder builder(shop.map, shop.keeper, GetParam() * 7);
    int disturbed = 0;
    for (int day = 0; day < 20; day++) {
        ASSERT_NE(shop.TickUntilPhase(Open), -1) << day;
        for (int tick = 0; shop.words[StateWord::Phase] != Closed; tick++) {
            ASSERT_LT(tick, 10000) << day;
            if (tick % 60 == 0) {
                builder.Act();
                builder.BuildMissing();
                ASSERT_NO_FATAL_FAILURE(ExpectSound(shop.map)) << day << ", " << tick;
                // Targets may be lost at this point. The count proves at the end that the builder
                // did get in the guests' way.
                for (const std::shared_ptr<Agent>& guest : shop.people.Guests()) {
                    disturbed += guest->nextTarget.IsLost() ? 1 : 0;
                }
            }
            shop.Tick();
            for (const std::shared_ptr<Agent>& person : shop.people.Persons()) {
                ASSERT_FALSE(person->target.IsLost() || person->nextTarget.IsLost() ||
                             person->seat.IsLost() || person->heldPlate.IsLost())
                    << day << ", " << tick;
            }
        }
    }
    EXPECT_EQ(shop.guestsRemoved, 0);
    EXPECT_GT(disturbed, 0);
}

}  // namespace
}  // namespace heron
