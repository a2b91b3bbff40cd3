/*
 * Forecasts how a new dish will turn out and rates what an item would do to an ingredient. The
 * forecast turns the gap between needed and available ideas into a distance, picks a band by it
 * and interpolates the percentages within that band. The rating works on copies of the
 * ingredient's values and leaves the ingredient as it is.
 */
#include "game/data/ingredient_rating.h"

#include <algorithm>
#include <numeric>

#include "framework/core/maths/math_util.h"
#include "game/data/game_tables.h"

namespace heron {

namespace {

// How far `ideas` lies above or below what is needed, in hundredths of a step.
int32_t DistanceToNeed(int32_t need, int32_t ideas, bool inSeason) {
    int32_t below = 0;
    int32_t step = 0;
    for (int32_t threshold : GameTables::ForecastThresholds) {
        if (inSeason) {
            // The season lowers each threshold, the later ones by more: 70 at step 3 becomes 63 -
            // 20 - 15 = 28. The first two drop to 0.
            threshold = std::max(0, threshold * 90 / 100 - 20 - 5 * step);
        }
        if (ideas < threshold) {
            // With need 2 and 57 ideas out of season, 57 lies between 45 and 70: 48 + 100 - 100 =
            // 48. Exactly 45 gives 0, the need just met.
            return SafeDiv((ideas - below) * 100, threshold - below) - (need - step) * 100 - 100;
        }
        below = threshold;
        step++;
    }
    return (step - 1 - need) * 100;
}

// `whole` must be above 0. A part outside the range gives the nearer end.
int32_t Between(int32_t from, int32_t to, int32_t part, int32_t whole) {
    return from + (to - from) * std::clamp(part, 0, whole) / whole;
}

}  // namespace

DishForecast ForecastDish(int32_t need, int32_t ideas, bool inSeason) {
    const int32_t distance = DistanceToNeed(need, ideas, inSeason);
    // The last band can be reached only in season.
    const int32_t bands = static_cast<int32_t>(GameTables::Forecasts.size()) - (inSeason ? 0 : 1);
    int32_t band = 0;
    while (band < bands - 1 && distance >= GameTables::Forecasts[band].to) {
        band++;
    }
    const GameTables::Forecast& row = GameTables::Forecasts[band];
    const int32_t part = distance - row.from;
    const int32_t whole = row.to - row.from;
    // A distance of 48 falls into Fair, 0 to 100, and gives 79 to 89 percent.
    return {Between(row.lowest, row.lowestEnd, part, whole),
            Between(row.highest, row.highestEnd, part, whole), band};
}

ItemResult RateItem(const GrowthRecord& ingredient, const ItemRecord& item) {
    constexpr int32_t FirstStat = 3;
    constexpr int32_t FirstLiking = 8;
    const int32_t uses = ingredient.itemUses.counts.at(item.id);
    ItemResult result{ingredient.stats, ingredient.likings};
    for (const ItemRecord::Effect& effect : item.EffectsOn(ingredient.id)) {
        // Likings change only with the first use of an item on this ingredient.
        if (effect.what >= FirstLiking && effect.what < FirstLiking + LookCount && uses == 0) {
            int32_t& liking = result.likings[effect.what - FirstLiking];
            liking = std::clamp(liking + effect.amount, 0, 6);
        } else if (effect.what >= FirstStat && effect.what < FirstStat + DishValueCount) {
            int32_t amount = effect.amount;
            // Each earlier use takes a quarter off, rounded towards 0: 10 becomes 7, then 5.
            for (int32_t i = 0; i < uses && !item.HasFlag(ItemRecord::KeepsEffect); i++) {
                amount = amount * 75 / 100;
            }
            int32_t& stat = result.stats[effect.what - FirstStat];
            stat = std::max(0, stat + amount);
        }
    }

    // What goes far beyond the ingredient's soft cap counts half.
    for (int value = 0; value < DishValueCount; value++) {
        const int32_t before = ingredient.stats[value];
        const int32_t gain = result.stats[value] - before;
        if (gain > 0) {
            // With a value of 50, a cap of 40 and a gain of 40, 20 count in full and the other 20
            // half, which makes 80.
            const int32_t whole = std::max(0, ingredient.softCaps[value] - before + 30);
            result.stats[value] = before + (gain > whole ? whole + (gain - whole) / 2 : gain);
        }
    }

    const int32_t change = std::reduce(result.stats.begin(), result.stats.end()) -
                           std::reduce(ingredient.stats.begin(), ingredient.stats.end());
    // A changed liking alone leaves the sum at 0, which is graded Better.
    const bool same = result.stats == ingredient.stats && result.likings == ingredient.likings;
    result.grade = same           ? ItemResult::Nothing
                   : change <= -2 ? ItemResult::Worse
                   : change >= 4  ? ItemResult::MuchBetter
                                  : ItemResult::Better;
    return result;
}

}  // namespace heron
