#pragma once

#include "game/characters/map/lane_planner.h"
#include "game/characters/map/placement_check.h"
#include "game/characters/shop.h"

namespace heron {

// What the player builds, moves and takes away, with what it costs. It is paid when it is put down.
// Each operation answers false, and changes nothing, when it is not possible or too dear.
class Building {
  public:
    explicit Building(Shop& allParts) : shop(allParts) {}

    static constexpr int32_t MovePrice = 5000;

    // Known to the player, with a piece left of what comes in pieces.
    bool CanBuild(int32_t type) const;

    bool Place(int32_t type, int32_t frame, CellPos cell);
    bool LayFloor(int32_t type, const IntRect& area);
    // With LanePlanner::TakeAway lanes are cleared, for nothing. A station whose lane has moved
    // turns to it, and follows it within the kitchen.
    bool LayLane(int32_t type, const IntRect& area);

    // Turning a thing where it stands is free.
    bool Move(Facility& piece, int32_t frame, CellPos cell);
    // Only what comes in pieces goes back in store; the price of all else is lost.
    bool TakeAway(Facility& piece);
    // For both: neither lanes nor land, nor what has to stay where it is.
    bool CanTakeAway(const Facility& piece) const;
    // Land that lies beside the shop becomes a part of it.
    bool OpenLand(Facility& plot);

  private:
    bool Pay(int32_t price);
    void BringStationsToLanes();
    void TidyFloors();

    Shop& shop;
};

}  // namespace heron
