#pragma once

#include "game/characters/shop.h"

namespace heron {

// One reception serves one guest after the other. Where many stand in line beside free seats, a
// second one helps, and Juno says so.
void WatchReceptions(Shop& shop);

}  // namespace heron
