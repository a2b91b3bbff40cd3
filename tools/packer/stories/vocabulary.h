#pragma once

#include <string>

#include "game/data/script.h"
#include "tools/packer/stories/names.h"

namespace heron {

// The phrases in which writers say when something may happen, and what then happens. Both throw
// std::invalid_argument for what nobody understands, and tell what was probably meant.
Script ReadCondition(const std::string& phrase, const Names& names);
std::vector<int32_t> ReadCommand(const std::string& phrase, const Names& names);

// Adds what the phrases name and no table holds: months, seasons, parts of the game, the marks of
// the stories, pictures, and what the game calls.
void AddFixedNames(Names& names);
void AddGameCalls(Names& names);

}  // namespace heron
