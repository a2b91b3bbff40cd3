#pragma once

#include <iosfwd>

#include "game/simulation/game_files.h"
#include "tools/play/strategy.h"
#include "tools/play/year_report.h"

namespace heron {

// Plays the shop of one seed to its end.
struct LongGame {
    std::vector<YearReport> years;
    int64_t score = 0;
    int64_t lowestMoney = 0;  // in the first year
    Bytes save;               // at the end
    int64_t ticks = 0;
    std::string log;  // what the game complained about
};

// With `story` all that a player reads meanwhile is written there.
LongGame PlayGame(const GameFiles& files, const Strategy& strategy, int64_t seed,
                  std::ostream* story = nullptr);

}  // namespace heron
