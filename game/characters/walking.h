#pragma once

#include "game/characters/agent.h"
#include "game/characters/shop.h"

namespace heron {

// Sends somebody to a piece, where he stands in line until a place is free. He arrives in activity
// AtFacility. Patience counts the ticks that he stands in line, -1 = for ever. Without a way he
// leaves instead.
void GoToCell(Agent& person, Shop& shop, Agent::LineMode mode, Facility& piece,
              int32_t patience = -1);
// The same for somebody who will start from another cell.
void GoToCellFrom(Agent& person, Shop& shop, Agent::LineMode mode, Facility& piece,
                  int32_t patience, CellPos from);

// Gives up whatever he does and has, walks out at the nearest door, along the street and off the
// map.
void Leave(Agent& person, Shop& shop);

// Gives back his place at the target, or his place in the line before it.
void ReleaseActivity(Agent& person, Shop& shop);

}  // namespace heron
