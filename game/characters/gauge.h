#pragma once

#include <cstdint>

namespace heron {

class Agent;
struct Shop;

// How a change of a guest's loyalty or spending is shown over his head. His record has the new
// points at once, the gauge follows in steps; when it is full, the record's level rises.
struct Gauge {
    int32_t points = 0;  // as shown
    int32_t need = 0;    // for the next level
    int32_t rest = 0;    // still to be added
    int32_t ticks = 0;   // since the change, 0 = at rest
};

// Loyalty makes a guest patient and brings people to the shop. Spending lets him bring more money.
void ChangeMood(Agent& guest, Shop& shop, int32_t points);
void RaiseMeter(Agent& guest, Shop& shop, int32_t points);

void StepGauges(Agent& guest, Shop& shop);  // once a tick

}  // namespace heron
