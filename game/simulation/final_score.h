#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "game/characters/shop.h"

namespace heron {

// What the fifteen years were worth.
struct FinalScore {
    enum Row {
        Money,
        Points,
        ContestsWon,
        OwnDishes,
        Campaigns,
        Sum,  // of the rows before
        BestThing,
        BestDish,
        GuestsKnown,
        GuestsServed,
        Total,  // of all
        RowCount
    };

    std::array<int64_t, RowCount> values{};  // as counted
    std::array<int64_t, RowCount> scores{};  // and what they are worth
    int32_t bestThing = -1;                  // furniture type; -1: the shop has none
    DishPtr bestDish;                        // whatever the season; none: the menu is empty
    std::string shopTitle;                   // "Diner"

    static FinalScore Compute(const Shop& shop);

    // Keeps the score for all later games, with what this one has found. True when it is the best
    // ever.
    bool Keep(Shop& shop, SaveIndex& index) const;
    // Lets people talk about it, when the player has read it.
    void Announce(EventLog& events, const SaveIndex& index, bool isRecord) const;
};

}  // namespace heron
