/*
 * Fills a map of 99 by 99 cells with lanes and plates, then times its tick, its path finding and
 * changes to its furniture. The map is built once and shared by these measurements, so they run on
 * a full map, and the plates move on with each timed tick. At the end the tick and the ways are
 * timed again on the small test map, for comparison.
 */
#include "bench/bench.h"
#include "game/characters/map/lane_planner.h"
#include "game/data/furniture_type.h"
#include "tests/game/characters/map/test_map.h"

// The largest map that a game can have, full of lanes with plates: one tick of all that moves, and
// the ways over it.

using namespace heron;

namespace {

constexpr int32_t Side = 99;

// The cells run from 0 to 98. Only the size line follows Side; the walls, the floor and the other
// places are written out for 99 and must be changed along with it.
StartMap LargestMap() {
    const std::string side = std::to_string(Side);
    return StartMap::Parse(
        {"size\t" + side + "\t" + side, "stored\t0\t0\t98\t95", "in\t0\t97\t1", "out\t98\t97\t1",
         "fill\t10\t0\t1\t1\t97\t94", "ring\t6\t0\t0\t99\t96", "put\t18\t1\t50\t95"},
        *SourceTables());
}

const bench::Measurement largestMap("map", [] {
    TestShop shop;
    MapGrid map(shop.records, shop.dishes, shop.words, shop.events, shop.notices, shop.calendar,
                shop.random);
    map.Begin(LargestMap());
    LanePlanner planner(map, shop.records);
    // Lanes 9 by 6 with two free cells between them: rows 2 to 82 in steps of 8 and columns 2 to
    // 79 in steps of 11, which makes 11 by 8, or 88 lanes. The limits keep them inside the outer
    // ring.
    for (int32_t row = 2; row + 6 < 95; row += 8) {
        for (int32_t column = 2; column + 9 < 98; column += 11) {
            planner.Plan({column, row, 9, 6}, FurnitureType::PlainLane);
            planner.Commit();
        }
    }
    const DishPtr dish = shop.dishes.BuiltIn().front();
    for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
        // Testing for a lane in the condition gives other furniture no pass at all. Positions are
        // tried in steps of 8.
        for (int position = 0; piece->IsLane() && position < LaneShape::Length; position += 8) {
            // A plate already put down, perhaps on a neighbouring piece, can be too near.
            if (map.lanes.IsGapFree(*piece, position)) {
                map.lanes.PutOnLane(map.lanes.MakePlate(dish, Plate::New, Plate::HasFood), *piece,
                                    position);
            }
        }
    }
    bench::Print("lane pieces", static_cast<double>(map.PlacedObjects().size()), "");
    bench::Print("plates", static_cast<double>(map.lanes.Plates().size()), "");

    const std::vector<IntPoint> walkers{CellCenter({50, 95})};
    // The parts of a tick that concern the map alone, with one walker's position in place of
    // people.
    const double tick = bench::Time([&] {
        map.BeginTick();
        map.lanes.Tick();
        map.TickPieces(walkers);
        map.UpdateFacilityTiers();
    });
    bench::Print("tick", tick / 1e3, "us");
    bench::Print("all ways from the door", bench::Time([&] {
                                               map.ways.FindPath({50, 96});
                                           }) / 1e3,
                 "us");
    bench::Print("way to the far corner", bench::Time([&] {
                                              map.ways.FindRoute({50, 96}, {1, 1});
                                          }) / 1e3,
                 "us");
    // Both steps are timed together, because the bench must be gone before the next call can put
    // it on the same cell.
    const double build = bench::Time([&] {
        map.PlaceObject(FurnitureType::Bench, 0, {1, 1}, true);
        map.RemoveObject({1, 1});
    });
    bench::Print("a bench, put down and taken away", build / 1e3, "us");
    const double plan = bench::Time([&] {
        // Without Commit, only working out the lane is timed, and the next call plans the same one
        // again.
        planner.Plan({40, 40, 20, 20}, FurnitureType::FastLane);
    });
    bench::Print("a lane, planned", plan / 1e3, "us");

    TestMap first;
    bench::Print("first map: tick", bench::Time([&] {
                                        first.map.BeginTick();
                                        first.map.lanes.Tick();
                                        first.map.TickPieces(walkers);
                                        first.map.UpdateFacilityTiers();
                                    }) / 1e3,
                 "us");
    bench::Print("first map: all ways from the door", bench::Time([&] {
                                                          first.map.ways.FindPath({11, 16});
                                                      }) / 1e3,
                 "us");
    bench::Print("first map: way to the reception",
                 bench::Time([&] {
                     first.map.ways.FindRoute({11, 16}, {10, 12});
                 }) / 1e3,
                 "us");
});

}  // namespace
