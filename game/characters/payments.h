#pragma once

#include "game/characters/agent.h"
#include "game/characters/shop.h"

namespace heron {

// An amount rises over the guest's head.
void ShowMoney(const Agent& guest, Shop& shop, int32_t amount);
// The same, and the money goes to the shop.
void Pay(Agent& guest, Shop& shop, int32_t amount, Account account);

// He has taken a plate off the lane, and pays for it at once: more for what he likes.
void PayForDish(Agent& guest, Shop& shop, const DishPtr& dish);

// What an amusement costs him: its fee, half as much again if he loves amusements, and never more
// than he has left.
int32_t FeeOf(const Agent& guest, Shop& shop, const Facility& piece);
void PayFee(Agent& guest, Shop& shop, const Facility& piece);

// Whoever liked it leaves something more at the reception.
void DecideTip(Agent& guest, Shop& shop);

// Points that a happy guest leaves. They are counted before the player knows of them.
void AddReputation(Agent& guest, Shop& shop, int32_t points);
// Whether he leaves any: chance, but never the same answer more than three times in a row.
bool LuckyRoll(Shop& shop);

}  // namespace heron
