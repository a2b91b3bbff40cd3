#pragma once

#include <iosfwd>

#include "game/simulation/world.h"

namespace heron {

// Writes down what a player reads in the window that is asked for, with its date. Windows without
// a text of the tables are left out.
void TellStory(std::ostream& out, const World& world, const Notices::Request& request);

}  // namespace heron
