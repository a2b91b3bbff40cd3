#include "game/screens/play/lane_plan.h"

#include <algorithm>
#include <cstdlib>

#include "framework/data/text/text_service.h"
#include "game/characters/map/lane_obstacle.h"
#include "game/data/furniture_type.h"
#include "game/screens/play/first_place.h"

namespace heron {

namespace {

bool IsInRoom(const CellTable& cells, CellPos cell) {
    return cells.IsCellTaken(cell) && cells.GroupAt(cell) != FurnitureType::Wall &&
           cells.TypeAt(cell) != FurnitureType::Door;
}

// The part of a rectangle that lies within the walls.
IntRect InRoom(const CellTable& cells, const IntRect& area) {
    CellPos from{area.Right(), area.Bottom()};
    CellPos to{area.x - 1, area.y - 1};
    for (const CellPos cell : CellsOf(area)) {
        if (IsInRoom(cells, cell)) {
            from = {std::min(from.column, cell.column), std::min(from.row, cell.row)};
            to = {std::max(to.column, cell.column), std::max(to.row, cell.row)};
        }
    }
    return {from.column, from.row, to.column - from.column + 1, to.row - from.row + 1};
}

}  // namespace

void LanePlan::Begin(CellPos cell) {
    corner = cell;
    PointAt(cell);
}

void LanePlan::Drop() {
    corner = {};
    PointAt({});
}

void LanePlan::PointAt(CellPos cursor) {
    changes.clear();
    obstacle.clear();
    if (!HasCorner()) {
        return;
    }
    const CellTable& cells = world.map.cells;
    area = InRoom(cells, {std::min(corner.column, cursor.column), std::min(corner.row, cursor.row),
                          std::abs(corner.column - cursor.column) + 1,
                          std::abs(corner.row - cursor.row) + 1});
    if (type != LanePlanner::TakeAway) {
        if (world.records.Furniture(type).group != FurnitureType::Lane) {
            return;
        }
        // Along a wall it grows away from it.
        const IntRect wide = LanePlanner::Widened(area);
        const IntRect free = InRoom(cells, wide);
        area = {wide.x - (wide.width - free.width), wide.y - (wide.height - free.height),
                wide.width, wide.height};
    }
    planner.Plan(area, type);
    if (planner.IsEmpty() || WantsOtherCorner()) {
        return;
    }
    for (const MapCell& cell : cells.All()) {
        const LanePlanner::Change change = planner.At(cell.pos);
        if (!(change == LanePlanner::Change{})) {
            changes.push_back({cell.pos, change});
        }
    }
    if (const Facility* piece = FindObstacle(world.map, planner)) {
        obstacle = TextService::GetText("In the way: {0}", piece->Record().name);
    }
}

const char* LanePlan::Obstacle() const {
    if (planner.ShutsSomethingIn()) {
        return "Guests could not reach everything.";
    }
    if (!obstacle.empty() || !planner.IsEmpty()) {
        return obstacle.empty() ? nullptr : obstacle.c_str();
    }
    // It would lie within the one that is there.
    return type == LanePlanner::TakeAway ? "Something stands here already."
                                         : "\"Remove\" makes lanes smaller.";
}

void LanePlan::Mark(MapMarks& marks, bool showsPlan) const {
    if (showsPlan) {
        marks.plan = changes;
    }
    if (const Facility* piece = obstacle.empty() ? nullptr : FindObstacle(world.map, planner)) {
        for (const CellPos cell : CellsOf(piece->Footprint())) {
            marks.cells.push_back({cell, MapMarks::Held});
        }
    }
}

namespace {

class LayTool : public BuildTool {
  public:
    LayTool(World& itsWorld, int32_t itsType)
        : BuildTool(itsWorld, PlayMode::Lay), type(itsType), lanes(itsWorld, itsType) {}

    bool HasHold() const override { return lanes.HasCorner(); }
    IntRect Plan() const override { return TakesHold() ? Area() : lanes.Area(); }
    bool Take(CellPos cell) override {
        if (HasHold() || !IsInRoom(world.map.cells, cell)) {
            return false;
        }
        PointAt(cell);
        return Select() == nullptr;
    }
    bool IsOver() const override { return !world.building.CanBuild(type); }

  protected:
    void OnMark(MapMarks& marks) const override {
        MarkCursor(marks, MapMarks::Cursor);
        Pulse(marks, MapMarks::Cursor);
        if (!HasHold()) {
            return;
        }
        marks.outline = {lanes.Area(), IsLane() ? Blue : Red};
        lanes.Mark(marks, ShowsPlan());
    }

    bool TakesHold() const override { return !HasHold() || WantsOtherCorner(); }
    void TakeHold() override {
        if (!HasHold()) {
            lanes.Begin(pointed);
        }
    }
    void OnLetGo() override { lanes.Drop(); }

    bool Change(World& shop) const override {
        return IsLane() ? shop.building.LayLane(type, lanes.Area())
                        : shop.building.LayFloor(type, lanes.Area());
    }
    void OnChanged() override { lanes.Drop(); }

    Offer Describe() const override {
        return WantsOtherCorner() ? Offer{LanePlan::OtherCorner} : Offer{Type().name, Price()};
    }

    const char* Obstacle() const override {
        const CellTable& cells = world.map.cells;
        if (!HasHold()) {
            return IsInRoom(cells, pointed)                       ? nullptr
                   : cells.TypeAt(pointed) == FurnitureType::Door ? TextOf(PlacementCheck::Doorway)
                                                                  : TextOf(PlacementCheck::Outside);
        }
        if (IsLane()) {
            return WantsOtherCorner() ? nullptr : lanes.Obstacle();
        }
        return Check().PlaceableCells(lanes.Area(), type).empty()
                   ? TextOf(Check().At(pointed, type, 0))
                   : nullptr;
    }

    // It may still grow, so it is not refused.
    News Judge(const News& news) const override {
        return !news.isBad && lanes.LacksRoomForCook() ? News{"No room for a cook.", true} : news;
    }

    std::vector<CellPos> Places(CellPos wish) const override {
        return IsLane() ? PlacesForLane(world.map, wish) : BuildTool::Places(wish);
    }
    void OnMoved() override { lanes.PointAt(pointed); }

  private:
    static constexpr Argb Blue = GetColorOfRGB(0, 0, 255);
    static constexpr Argb Red = GetColorOfRGB(255, 0, 0);

    const FurnitureType& Type() const { return world.records.Furniture(type); }
    bool IsLane() const { return Type().group == FurnitureType::Lane; }
    PlacementCheck Check() const { return {world.map, *world.keeper}; }
    int32_t Price() const {
        return !HasHold() ? Type().price
               : IsLane() ? lanes.Price()
                          : Check().PriceOfPlaceableCells(lanes.Area(), type);
    }
    bool WantsOtherCorner() const { return IsLane() && lanes.WantsOtherCorner(); }

    const int32_t type;
    LanePlan lanes;
};

}  // namespace

std::unique_ptr<BuildTool> MakeLayTool(World& world, int32_t type) {
    return std::make_unique<LayTool>(world, type);
}

}  // namespace heron
