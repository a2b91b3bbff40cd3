#pragma once

#include <vector>

#include "game/characters/shop.h"

namespace heron {

// The course of a contest, decided as soon as it begins; the show on the screen only tells it.
struct ContestStage {
    enum Mark : int32_t { Good = 0, Poor = 3, Excellent = 4 };

    // What a judge says of the shop's dish.
    struct Verdict {
        int32_t points = 0;  // 0 to 10
        Mark mark = Good;
        const char* comment = "";  // none about rivals
    };
    struct Entrant {
        CharacterId character = 0;
        DishPtr dish;
        std::vector<Verdict> verdicts;  // by judge
        int32_t total = 0;
        int32_t place = 0;  // 0 = the winner
    };

    std::vector<Entrant> entrants;  // the rivals, and last the shop

    const Entrant& Own() const { return entrants.back(); }
    const Entrant& Winner() const;

    // How good a dish is for a contest, in hundredths of a level. Each of its four values counts as
    // the contest weighs it.
    static int32_t QualityOf(const Dish& dish, const ContestRecord& contest);

    // None of its values is near what the contest asks for.
    static bool IsFarBelow(const Dish& dish, const ContestRecord& contest);

    // The shop wins when it is as good as the best rival.
    static ContestStage Judge(const Shop& shop, const ContestRecord& contest, CharacterId presenter,
                              const DishPtr& dish);
};

}  // namespace heron
