/*
 * Times a shop's tick with 10, 50 and 200 guests on a large map built from text lines.
 * CrowdedFloor opens the shop and plays it in, then replaces guests who have left before each
 * tick, so the load stays the same while time is measured. The floor is not reset between rounds;
 * they carry on from each other.
 */
#include "bench/bench.h"
#include "game/data/furniture_type.h"
#include "tests/game/characters/test_floor.h"

// One tick of an open shop by how many guests are in it, on a map as large as maps can be.

using namespace heron;

namespace {

// A hall of four receptions and many lanes, each with a cook.
StartMap LargestMap() {
    std::vector<std::string> lines{"size\t99\t99",
                                   "stored\t20\t20\t79\t79",
                                   "in\t50\t76\t1",
                                   "in\t50\t77\t3",
                                   "out\t50\t76\t1",
                                   "out\t50\t77\t3",
                                   "fill\t10\t0\t30\t30\t44\t44",
                                   "ring\t6\t29\t29\t46\t46"};
    const auto add = [&](const std::string& order, std::initializer_list<int> numbers) {
        std::string line = order;
        for (const int number : numbers) {
            line += '\t' + std::to_string(number);
        }
        lines.push_back(line);
    };
    // Four columns by five rows make twenty lanes. The ring at 34, 32 is 5 wide and 3 high, and
    // its station at 36, 33 stands in the middle.
    for (const int column : {34, 44, 54, 64}) {
        add("put", {FurnitureType::Door, 1, column, 74});
        add("put", {FurnitureType::Reception, 1, column - 2, 71});
        for (const int row : {32, 40, 48, 56, 64}) {
            add("ring", {FurnitureType::PlainLane, column, row, 5, 3});
            add("put", {FurnitureType::KitchenStation, 0, column + 2, row + 1});
        }
    }
    return StartMap::Parse(lines, *SourceTables());
}

struct CrowdedFloor : TestFloor {
    int guests;

    explicit CrowdedFloor(int guestCount) : guests(guestCount) {
        map.Begin(LargestMap());
        OpenShop();
        // The first tick brings in all guests at once. The many ticks after it spread them over
        // the stages of a visit before anything is timed.
        for (int i = 0; i < 5000; i++) {
            TickWithGuests();
        }
    }

    // Always as many guests, and it never becomes evening.
    void TickWithGuests() {
        while (people.Guests().size() < static_cast<size_t>(guests)) {
            SpawnWalkIn().guestMode = 1;
        }
        // Set before each tick, so the date stays the same however many rounds are timed.
        words[StateWord::Month] = 6;
        words[StateWord::Week] = 2;
        Tick();
    }
};

const bench::Measurement floorTick("floor", [] {
    constexpr double PlayTicksPerSecond = 20;
    for (const int guests : {10, 50, 200}) {
        CrowdedFloor floor(guests);
        // Long enough for many whole visits.
        constexpr int Ticks = 4000;
        const double time = bench::Time([&] {
                                for (int i = 0; i < Ticks; i++) {
                                    floor.TickWithGuests();
                                }
                            }) /
                            Ticks;
        const std::string name = std::to_string(guests) + " guests";
        bench::Print(("tick with " + name).c_str(), time / 1000, "us");
        // At 50,000 ns a tick, 20,000 ticks fit into a second, which is 1000 times the 20 of
        // normal play.
        bench::Print(("play with " + name).c_str(), 1e9 / time / PlayTicksPerSecond,
                     "times as fast");
    }
});

}  // namespace
