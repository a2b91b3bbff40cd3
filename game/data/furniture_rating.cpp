/*
 * Works out what one more use of an item would make of a kind of furniture. The type stays as it
 * is: gains grow in a copy, and their change gives the grade.
 */
#include "game/data/furniture_rating.h"

#include <algorithm>

#include "game/data/furniture_type.h"

namespace heron {

FurnitureResult RateItem(const FurnitureType& type, const ItemRecord& item) {
    const int32_t uses = type.itemUses.counts.at(item.id);
    FurnitureResult result{type.statGains};
    for (const ItemRecord::Effect& effect : item.EffectsOnThing(type.id)) {
        int32_t amount = effect.amount;
        // Earlier uses wear the effect down, rounding toward zero each time: 10 becomes 7 after
        // one use and 5 after two.
        for (int32_t i = 0; i < uses && !item.HasFlag(ItemRecord::KeepsEffect); i++) {
            amount = amount * 75 / 100;
        }
        int32_t& gain = result.gains.at(effect.what);
        // A gain already above its limit is kept, not cut; losses have no lower limit.
        gain = std::min(gain + amount, std::max(gain, type.stats[effect.what][1]));
    }
    if (result.gains == type.statGains) {
        return result;
    }
    constexpr int32_t FeeOfPoint = 25;  // so much money counts like one point of fun or quality
    constexpr int32_t MostForBetter = 6;
    const auto change = [&](FurnitureType::Stat stat) {
        return result.gains[stat] - type.statGains[stat];
    };
    const int32_t sum = change(FurnitureType::Fun) + change(FurnitureType::Quality) +
                        change(FurnitureType::Fee) / FeeOfPoint;
    result.grade = sum < 0                ? ItemResult::Worse
                   : sum <= MostForBetter ? ItemResult::Better
                                          : ItemResult::MuchBetter;
    return result;
}

}  // namespace heron
