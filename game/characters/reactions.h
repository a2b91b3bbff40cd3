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

// He likes the shop the more for something dear, as TasteDish makes him bring more money for it.
void AwardMood(Agent& guest, Shop& shop, int32_t price);

// What something is worth to somebody: much of it impresses those who spend little less and less.
int32_t DiminishedValue(const CharacterRecord& guest, int32_t value);

}  // namespace heron
