#pragma once

#include "game/characters/shop.h"

namespace heron {

// The shop's level among GameTables::ShopLevels, 0 to 5, as the town knows it. Fame alone brings no
// better title: the mayor does, some hours later.
int KnownShopLevel(const Shop& shop);

}  // namespace heron
