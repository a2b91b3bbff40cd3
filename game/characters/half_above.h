#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "game/data/furniture_type.h"

namespace heron {

// What lies above the limit counts half. Many of the shop's figures level off like this.
constexpr int32_t HalfAbove(int32_t value, int32_t limit) {
    return value > limit ? (value - limit) / 2 + limit : value;
}

// How far points lead up a ladder, in percent of its steps: 250 is two and a half. `costOf` tells
// what a step takes. It begins on step `first`, and ends before `end`.
template <class CostOf>
constexpr int32_t PercentOfSteps(int32_t points, const CostOf& costOf, int32_t first = 0,
                                 int32_t end = std::numeric_limits<int32_t>::max()) {
    int32_t percent = 0;
    for (int32_t step = first; points > 0 && step < end; step++) {
        const int32_t cost = costOf(step);
        percent += std::min(points, cost) * 100 / cost;
        points -= cost;
    }
    return percent;
}

// Comes nearer to a cap in three steps, each from a quarter of the value farther on.
constexpr int32_t NearCap(int32_t value, int32_t cap) {
    int32_t reached = cap;
    for (int32_t step = value, i = 0; i < 3; i++, step += value / 4) {
        reached = step < reached ? step + (reached - step) / 2 : reached;
    }
    return reached;
}

// How good a thing may still become. `total` is what there is to reach, `scale` the same for one of
// its values.
struct ValueCurve {
    int32_t total = 0;
    int32_t scale = 0;

    constexpr int32_t Plain(int32_t base) const { return NearCap(base, total); }
    constexpr int32_t ToTens(int32_t base) const { return NearCap(base, total * 20) / 10 * 10; }
    // Fees come in tens.
    int32_t ForItem(const FurnitureType& type, FurnitureType::Stat stat) const {
        const int32_t base = type.StatTotal(stat);
        return stat == FurnitureType::Fee ? NearCap(base, scale * 20) / 10 * 10
                                          : NearCap(base, scale);
    }
};

}  // namespace heron
