#pragma once

#include "game/screens/play/build_tool.h"

namespace heron {

// The rectangle of cells between a corner that stands and the cursor, with the lanes that would
// come or go there.
class LanePlan {
  public:
    explicit LanePlan(World& itsWorld) : world(itsWorld) {}

    bool HasCorner() const { return corner.IsSet(); }
    void SetCorner(CellPos cell) { corner = cell; }
    void Drop();

    // For the type of a lane, or LanePlanner::TakeAway. A floor only needs the area.
    void Plan(CellPos cursor, int32_t type);
    const IntRect& Area() const { return area; }
    bool CanBeBuilt() const;
    const LanePlanner& Planner() const { return planner; }
    int32_t Price() const { return planner.Price(); }
    const char* Obstacle() const;  // in words for the player; nullptr: there is none

    // `showsPlan`: at this moment. An obstacle is marked all the time.
    void Mark(MapMarks& marks, bool showsPlan) const;

  private:
    World& world;
    CellPos corner;
    IntRect area;
    LanePlanner planner{world.map, world.records};
    std::vector<MapMarks::PlannedCell> changes;
    std::string obstacle;
};

IntRect AreaBetween(CellPos one, CellPos other);

// Lays a floor or a lane from corner to corner.
std::unique_ptr<BuildTool> MakeLayTool(World& world, int32_t type);

}  // namespace heron
