#include "game/data/game_tables.h"

#include <algorithm>

namespace heron {

int GameTables::ShopLevelOf(int32_t rating) {
    const auto above = std::ranges::upper_bound(ShopLevels, rating, {}, &ShopLevel::lowestRating);
    return std::max(0, static_cast<int>(above - ShopLevels.begin()) - 1);
}

int GameTables::SizeTier(int32_t value) {
    constexpr std::array<int32_t, 6> Tiers = {0, 20, 60, 100, 140, 180};
    return std::max(0, IndexOfThreshold(Tiers, value));
}

const char* GameTables::DoingText(int activity, int action) {
    struct Doing {
        int action;
        const char* text;
    };
    static constexpr std::array<Doing, 9> Actions{{{25, "Waits for a plate"},
                                                   {27, "Stands in line"},
                                                   {31, "Takes a plate"},
                                                   {36, "Makes a dish"},
                                                   {37, "Fills the lane"},
                                                   {38, "Stores a dish"},
                                                   {39, "At the reception"},
                                                   {40, "Pays"},
                                                   {46, "Clears away"}}};
    static constexpr std::array<const char*, 9> Activities = {
        "On the way", "At home",   "At work", "Invents a dish", "Has fun", "At the lane",
        "Rests",      "Stands by", "Gone"};
    const auto found = std::ranges::find(Actions, action, &Doing::action);
    if (found != Actions.end()) {
        return found->text;
    }
    return activity >= 0 && activity < std::ssize(Activities)
               ? Activities[static_cast<size_t>(activity)]
               : "?";
}

}  // namespace heron
