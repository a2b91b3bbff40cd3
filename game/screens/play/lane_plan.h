#pragma once

#include "game/screens/play/build_tool.h"

namespace heron {

// The rectangle of cells between a corner that stands and the cursor, as far as it lies within the
// walls, with the lanes that would come or go there.
class LanePlan {
  public:
    // For the type of a lane, or LanePlanner::TakeAway. A floor only needs the area.
    LanePlan(World& itsWorld, int32_t itsType) : world(itsWorld), type(itsType) {}

    bool HasCorner() const { return corner.IsSet(); }
    CellPos Corner() const { return corner; }
    void Begin(CellPos cell);
    void PointAt(CellPos cursor);  // without a corner nothing is planned
    void Drop();
    // A single cell means no lane yet. Then the player reads what to do next.
    bool WantsOtherCorner() const { return HasCorner() && area.width * area.height == 1; }
    static constexpr const char* OtherCorner = "Now choose the opposite corner.";

    const IntRect& Area() const { return area; }
    int32_t Price() const { return planner.Price(); }
    const char* Obstacle() const;  // in words for the player; nullptr: there is none
    bool LacksRoomForCook() const { return HasCorner() && planner.LacksRoomForCook(); }

    // `showsPlan`: at this moment. An obstacle is marked all the time.
    void Mark(MapMarks& marks, bool showsPlan) const;

  private:
    World& world;
    const int32_t type;
    CellPos corner;
    IntRect area;
    LanePlanner planner{world.map, world.records};
    std::vector<MapMarks::PlannedCell> changes;
    std::string obstacle;
};

// Lays a floor or a lane from corner to corner.
std::unique_ptr<BuildTool> MakeLayTool(World& world, int32_t type);

}  // namespace heron
