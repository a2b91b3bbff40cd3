#pragma once

#include <string>
#include <vector>

#include "tools/play/long_game.h"

namespace heron {

// Plays long games with each strategy and several seeds, which takes half a minute, and tells where
// the tables do not keep their promises: who does nothing stays small, modest play survives its
// first year and grows, good play wins the greatest contest in time and still has something to save
// for, and every season of the first five years brings something new.
std::vector<std::string> CheckBalance(const GameFiles& files);

}  // namespace heron
