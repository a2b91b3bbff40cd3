/*
 * Turns a number into its step on an ascending list of thresholds, with 0 for anything below the
 * first.
 */
#include "game/data/game_tables.h"

#include <algorithm>

namespace heron {

int GameTables::ShopLevelOf(int32_t rating) {
    // A rating of 130 finds Restaurant, 3, as the first above it and gives 2.
    const auto above = std::ranges::upper_bound(ShopLevels, rating, {}, &ShopLevel::lowestRating);
    return std::max(0, static_cast<int>(above - ShopLevels.begin()) - 1);
}

int GameTables::SizeTier(int32_t value) {
    constexpr std::array<int32_t, 6> Tiers = {0, 20, 60, 100, 140, 180};
    return std::max(0, IndexOfThreshold(Tiers, value));
}

}  // namespace heron
