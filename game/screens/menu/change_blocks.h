#pragma once

#include "game/screens/menu/menus.h"

namespace heron {

// What has become of an ingredient and the dishes with it, or of a type of furniture, in the words
// of the menu that lists changes.
std::vector<ChangeBlock> BlocksOf(const World& world, const IngredientChange& change);
std::vector<ChangeBlock> BlocksOf(const FurnitureType& type, const Market::UseOnFurniture& use);

}  // namespace heron
