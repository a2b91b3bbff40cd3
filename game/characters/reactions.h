#pragma once

#include "game/characters/agent.h"
#include "game/characters/shop.h"

namespace heron {

// How a guest likes a dish: 0 never takes it, to 6.
int32_t LikingOf(const Agent& guest, Shop& shop, const Dish& dish);

// What a pleased guest says about an amusement.
Balloon ReactionIcon(const Facility& piece);

// Whoever likes an amusement or what he eats may say so. It is the less likely the fuller the shop
// is, and makes him loyal.
void ReactToFacility(Agent& guest, Shop& shop, const Facility& piece);
void RollTasteBalloon(Agent& guest, Shop& shop, const DishPtr& dish);

// He has eaten it: what the dish does for his loyalty, and what its price does for his spending.
void TasteDish(Agent& guest, Shop& shop, const DishPtr& dish);

}  // namespace heron
