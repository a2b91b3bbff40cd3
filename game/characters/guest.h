#pragma once

#include "game/characters/agent.h"
#include "game/characters/shop.h"

namespace heron {

// The visit of a guest, from street to street: he turns in at the door, asks for a seat at the
// reception, eats at the lane, pays and leaves. Or he comes for an amusement, and leaves again or
// grows hungry there.

// What comes next when he has nothing to do.
void DecideGuest(Agent& guest, Shop& shop);

// He has walked into another cell: he may open a door, or decide to turn in at one that he passes.
void EnterCell(Agent& guest, Shop& shop, CellPos before);

// He has arrived at a piece and takes his place there, or finds that there is none: then he leaves.
void StartStay(Agent& guest, Shop& shop);

// He sits and looks at the lane: waits for a plate that he likes, orders, fetches money, goes.
// False when he does not sit.
bool ActAtCounter(Agent& guest, Shop& shop);

// The lane pieces on which a plate can be that comes to him soon: his own and the two before it.
// None while the lane stands still.
std::vector<const Facility*> PiecesInReach(const Agent& guest, Shop& shop);
// On his own piece he can choose plates up to this position, and lifts them off from there on.
constexpr int32_t MiddleOfSeat = LaneShape::Length / 2;

// He has done with the restaurant and goes to pay; whoever has eaten nothing leaves.
void GoToBestExit(Agent& guest, Shop& shop);

// What he chooses from the finished pieces on the map; null when there is none for him.
Facility* ChooseNextFacility(Agent& guest, Shop& shop, bool drawnByDrinks = false);
// What people who come in by a door think of: of all that they would pay for, only what is about as
// near as the nearest.
std::vector<const Facility*> FindNearDoors(Shop& shop);
bool IsNearDoor(Shop& shop, const Facility& piece);
// The reception with the shortest way and line, null when none can be reached. Guests turn away
// from lines of `longest` people.
Facility* ChooseReception(Agent& guest, Shop& shop, Agent::LineMode mode, int longest);

}  // namespace heron
