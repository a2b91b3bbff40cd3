#pragma once

#include <string>
#include <vector>

#include "tools/play/long_game.h"

namespace heron {

// Plays long games with each strategy, which takes some ten seconds, and tells where the tables do
// not keep their promises: who does nothing stays small, modest play survives its first year and
// grows, good play wins most late contests and the greatest one in time and still has something to
// save for, and every season of the first five years brings something new.
std::vector<std::string> CheckBalance(const GameFiles& files, int64_t seed);

}  // namespace heron
