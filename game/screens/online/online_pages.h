#pragma once

#include "game/screens/menu/menu_screen.h"

namespace heron {

// The pages of the online part, ready to be opened. Without a server they are messages that say so.

// For the title, where no game runs: sends saved games to the player's other machine, and receives
// them there.
MenuPtr MakeSaveTransfer(const ScreenContext& context);

}  // namespace heron
