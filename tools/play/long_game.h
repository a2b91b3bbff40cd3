#pragma once

#include "game/simulation/game_files.h"
#include "tools/play/story.h"
#include "tools/play/strategy.h"
#include "tools/play/year_report.h"

namespace heron {

// Plays the shop of one seed to its end.
struct LongGame {
    std::vector<YearReport> years;
    int64_t score = 0;
    int64_t lowestMoney = 0;  // in the first year
    Bytes save;               // at the end
    SaveIndex index;          // with what it leaves to later games
    int64_t ticks = 0;
    std::string log;  // what the game complained about
};

// With `story` all that a player reads meanwhile is written there. A game of fewer than fifteen
// years stops at the beginning of a month. Earlier games may have left something to it.
constexpr int32_t WholeGame = 15 * 12;  // months
LongGame PlayGame(const GameFiles& files, const Strategy& strategy, int64_t seed,
                  Story* story = nullptr, int32_t months = WholeGame, const SaveIndex& before = {});

}  // namespace heron
