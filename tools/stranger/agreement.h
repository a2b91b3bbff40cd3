#pragma once

#include <string>
#include <vector>

#include "tools/play/long_game.h"

namespace heron {

// Compares the years of somebody who plays by touch with games in which the same strategy calls the
// rules, and tells what does not agree.
//
// Touches take time, so chance falls otherwise than in any game without them: a lost contest puts a
// shop a year behind, a lucky dish a year ahead. Therefore his numbers have to lie where those of
// games with several seeds lie in that year and those beside it, or little outside.
std::vector<std::string> CompareYears(const std::vector<YearReport>& touched,
                                      const GameFiles& files, const Strategy& strategy);

}  // namespace heron
