#pragma once

#include <algorithm>
#include <chrono>

namespace bench {

// A measurement registers itself as a static object of its file:
//
//     const bench::Measurement device("device", [] { bench::Print("fill", bench::Time(Fill), "ns");
//     });
//
// `bench` runs all of them in the order of their names, `bench WORD` those whose name holds the
// word.
class Measurement {
  public:
    Measurement(const char* name, void (*run)());
};

// Writes one line: what was measured, the figure, its unit.
void Print(const char* what, double value, const char* unit);

// Nanoseconds of one call: the best of several rounds, each long enough for the clock. What else
// the machine does can only make a round slower.
template <class Work>
double Time(Work work) {
    using Clock = std::chrono::steady_clock;
    const auto measure = [&](int calls) {
        const Clock::time_point start = Clock::now();
        for (int i = 0; i < calls; i++) {
            work();
        }
        return std::chrono::duration<double, std::nano>(Clock::now() - start).count();
    };
    constexpr double RoundTime = 2e6;
    constexpr int Rounds = 15;
    int calls = 1;
    while (measure(calls) < RoundTime) {
        calls *= 2;
    }
    double best = measure(calls);
    for (int round = 1; round < Rounds; round++) {
        best = std::min(best, measure(calls));
    }
    return best / calls;
}

}  // namespace bench
