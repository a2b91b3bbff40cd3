#pragma once

#include <cstdint>

namespace heron {

// Numbers that look like chance. One seed gives the same numbers on every machine, so a game can be
// played again from its seed. An object belongs to one thread.
class RandomSource {
  public:
    RandomSource();  // seeded with the time
    explicit RandomSource(int64_t seed);

    void SetSeed(int64_t seed);

    int32_t Next();  // 0 to 2147483647

    // 0 to n - 1. n = 0 gives Next() itself and n = -1 always 0; both use up a number too.
    int32_t NextInt(int32_t n);

  private:
    uint64_t state;
};

}  // namespace heron
