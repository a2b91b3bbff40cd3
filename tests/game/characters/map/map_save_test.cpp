/*
 * Takes a busy shop through its saved form and back, then does the same with damaged bytes.
 * Furnish fills the shop, Save writes three separate blocks and Load reads them into a fresh one.
 * The tests compare saved bytes rather than objects: loading and saving again must give the same
 * blocks, and both shops must still save alike after many ticks.
 */
#include <gtest/gtest.h>

#include "framework/data/codec/data_format_exception.h"
#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

constexpr int32_t Meal = Plate::HasFood | Plate::IsPlate;

struct SavedMap {
    Bytes dishes;
    Bytes map;
    Bytes ambient;
};

// BeginSave goes before all three blocks, and the dishes are written last although Load reads them
// first. The numbers 8, 10 and 27 must be the same in both functions.
SavedMap Save(TestMap& shop) {
    shop.dishes.BeginSave();
    SavedMap saved;
    saved.map = shop.Save(shop.map, 8);
    saved.ambient = shop.Save(shop.map, 10);
    saved.dishes = shop.Save(shop.dishes, 27);
    return saved;
}

void Load(TestMap& shop, const SavedMap& saved) {
    shop.map.Begin(SourceMap(), false);
    shop.Load(shop.dishes, 27, saved.dishes);
    shop.Load(shop.map, 8, saved.map);
    shop.Load(shop.map, 10, saved.ambient);
}

// A shop in which something of everything is going on.
void Furnish(TestMap& shop) {
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 12});  // being built
    shop.map.PlaceObject(FurnitureType::SnackCart, 0, {15, 9}, true);
    shop.map.PlaceObject(FurnitureType::RoomFloor, 1, {8, 12});
    const DishPtr dish = shop.dishes.BuiltIn().front();
    Lanes& lanes = shop.map.lanes;
    // These two plates share one lane piece at different positions. With the one put into the
    // station they make the three plates that are counted after loading.
    for (const int position : {2, 9}) {
        lanes.PutOnLane(lanes.MakePlate(dish, Plate::New, Meal),
                        *shop.map.cells.FacilityAt({10, 7}), position);
    }
    Facility& station = *shop.map.FacilitiesOfKind(FurnitureType::KitchenStation).front();
    lanes.PutIntoStation(lanes.MakePlate(dish, Plate::FromStore, Meal), station);
    shop.words[StateWord::Phase] = Open;
    const std::vector<IntPoint> walkers{CellCenter({11, 14})};
    shop.map.TickPieces(walkers);
    shop.map.passersBy = {3, 0, 7};
}

TEST(MapSave, LoadsWhatWasSaved) {
    TestMap shop;
    Furnish(shop);
    const SavedMap saved = Save(shop);

    TestMap other;
    Load(other, saved);
    const SavedMap again = Save(other);
    EXPECT_EQ(again.map, saved.map);
    EXPECT_EQ(again.ambient, saved.ambient);
    EXPECT_EQ(again.dishes, saved.dishes);

    // The loaded shop goes on as the first one does.
    other.words = shop.words;
    // The words are not among the three blocks, so they were copied by hand; Furnish had set the
    // phase there. Both shops then get the same calls in the same order.
    for (int i = 0; i < 500; i++) {
        for (TestMap* each : {&shop, &other}) {
            each->map.BeginTick();
            each->map.lanes.Tick();
            each->map.TickPieces({});
        }
    }
    EXPECT_EQ(Save(other).map, Save(shop).map);
    EXPECT_EQ(other.map.lanes.Plates().size(), 3u);
    // The fountain was saved while still being built, so this holds only if building goes on after
    // loading.
    EXPECT_TRUE(other.map.cells.FacilityAt({15, 12})->IsFinished());
    EXPECT_EQ(other.map.CellSpan(), shop.map.CellSpan());
}

TEST(MapSave, DamageIsRefusedOrPlayedOn) {
    TestMap good;
    Furnish(good);
    const SavedMap saved = Save(good);
    RandomSource random(7);
    int refused = 0;
    for (int round = 0; round < 300; round++) {
        SavedMap damaged = saved;
        // The loop includes zero, so a draw of 2 changes three bytes and a draw of 0 still changes
        // one.
        for (int i = random.NextInt(3); i >= 0; i--) {
            const int32_t place = random.NextInt(static_cast<int32_t>(damaged.map.size()));
            damaged.map[static_cast<size_t>(place)] = static_cast<uint8_t>(random.NextInt(256));
        }
        TestMap shop;
        try {
            Load(shop, damaged);
        } catch (const std::runtime_error&) {
            refused++;
        }
        // This runs after a refused load too, on whatever the load left behind. It stands outside
        // the try block, so an exception thrown here fails the test.
        for (int i = 0; i < 50; i++) {
            shop.map.BeginTick();
            shop.map.lanes.Tick();
            shop.map.TickPieces({});
        }
    }
    // Keeps the test from passing with a loader that takes whatever it is given.
    EXPECT_GT(refused, 50);
}

}  // namespace
}  // namespace heron
