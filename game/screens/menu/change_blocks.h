#pragma once

#include "game/screens/menu/menus.h"

namespace heron {

// What has become of an ingredient and the dishes with it, or of a type of furniture, in the words
// of the menu that lists changes.
std::vector<ChangeBlock> BlocksOf(const World& world, const IngredientChange& change);
std::vector<ChangeBlock> BlocksOf(const World& world, const FurnitureType& type,
                                  const Market::ThingUse& use);

// One of the GameTables::ThingValues, as the player reads it. A fee in hundreds has one decimal
// or two, else small gains would be lost.
std::string ThingValueText(const World& world, size_t stat, int32_t value);

}  // namespace heron
