#include "bench/bench.h"
#include "tests/game/simulation/test_world.h"

// The fifteen years of a shop that nobody looks after, from the first morning to the final score.

using namespace heron;

namespace {

const bench::Measurement years("years", [] {
    using Clock = std::chrono::steady_clock;
    TestWorld world;
    const Clock::time_point start = Clock::now();
    int ticks = 0;
    for (; world.words[StateWord::Finished] == 0; ticks++) {
        world.Tick();
    }
    const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
    bench::Print("fifteen years", seconds, "s");
    bench::Print("one tick", seconds * 1e6 / ticks, "us");
});

}  // namespace
