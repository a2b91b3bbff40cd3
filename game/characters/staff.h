#pragma once

#include "game/characters/agent.h"
#include "game/characters/shop.h"

namespace heron {

// The business day of the staff. They do not walk through the shop: they rise out of the floor at
// their place and sink into it again. Cooks make what guests have ordered, what lies in the cold
// store, or what they think will sell, and put it on the lane; they rest when they are tired.

// What comes next when he has nothing to do. False: he leaves the map for good.
bool DecideStaff(Agent& employee, Shop& shop);

// He appears at a piece and works there.
void TakeWorkplace(Agent& employee, Shop& shop, Facility& piece);

// He clears his place and goes home, at once with `clear`, else after what he does now.
void FinishShift(Agent& employee, Shop& shop, bool clear);

// How good a cook's station is by who stands there: half of his speed while he works or rests, and
// more at a fast one. Nothing without anybody who cooks.
int32_t ValueOfStation(const Facility& station, const RecordTables& records);

// How full a lane may be before its cooks stand by, in percent.
int32_t StaffInterval(Shop& shop, const Facility* lane);

}  // namespace heron
