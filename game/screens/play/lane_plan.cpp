#include "game/screens/play/lane_plan.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "framework/data/text/text_service.h"
#include "game/characters/map/lane_obstacle.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/shop_text.h"

namespace heron {

IntRect AreaBetween(CellPos one, CellPos other) {
    return {std::min(one.column, other.column), std::min(one.row, other.row),
            std::abs(one.column - other.column) + 1, std::abs(one.row - other.row) + 1};
}

void LanePlan::Drop() {
    corner = {};
    area = {};
    changes.clear();
    obstacle.clear();
}

void LanePlan::Plan(CellPos cursor, int32_t type) {
    area = AreaBetween(corner, cursor);
    changes.clear();
    obstacle.clear();
    if (type != LanePlanner::TakeAway &&
        world.records.Furniture(type).group != FurnitureType::Lane) {
        return;
    }
    area = type == LanePlanner::TakeAway ? area : LanePlanner::Widened(area);
    planner.Plan(area, type);
    if (planner.IsEmpty()) {
        return;
    }
    for (const MapCell& cell : world.map.cells.All()) {
        const LanePlanner::Change change = planner.At(cell.pos);
        if (!(change == LanePlanner::Change{})) {
            changes.push_back({cell.pos, change});
        }
    }
    if (const Facility* piece = FindObstacle(world.map, planner)) {
        obstacle = TextService::GetText("{0} is in the way.", piece->Record().name);
    }
}

bool LanePlan::CanBeBuilt() const {
    return !planner.IsEmpty() && !planner.ShutsSomethingIn() && obstacle.empty();
}

const char* LanePlan::Obstacle() const {
    return obstacle.empty() ? nullptr : obstacle.c_str();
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
        : BuildTool(itsWorld, PlayMode::Lay), type(itsType), lanes(itsWorld) {}

    const char* Select() override {
        if (!HasCorner()) {
            lanes.SetCorner(pointed);
            OnMoved();
            return nullptr;
        }
        if (WantsOtherCorner()) {
            return OtherCorner;
        }
        if (const char* refusal = Refusal()) {
            return refusal;
        }
        const bool isUseless = IsUseless();
        if (isUseless && !std::exchange(isWarned, true)) {
            return NoRoomForCook;
        }
        const int32_t seats = world.map.CountSeats();
        const size_t reachable = world.map.ReachableSeats().size();
        const bool isDone = IsLane() ? world.building.LayLane(type, lanes.Area())
                                     : world.building.LayFloor(type, lanes.Area());
        if (isDone) {
            lanes.Drop();
            TellSeats(world.map.CountSeats() - seats);
            TellSeatsLost(reachable);
            if (isUseless) {
                world.notices.ShowFloatingText(Notices::General, NoRoomForCook);
            }
        }
        return nullptr;
    }

    bool HasCorner() const override { return lanes.HasCorner(); }
    void DropCorner() override { lanes.Drop(); }
    bool IsOver() const override { return !world.building.CanBuild(type); }

    Offer GetOffer() const override {
        if (!HasCorner()) {
            return {Type().name, Type().price};
        }
        if (WantsOtherCorner()) {
            return {OtherCorner};
        }
        if (IsUseless()) {
            return {isWarned ? "Lay it all the same?" : NoRoomForCook, Price(), Refusal(), true};
        }
        return {Type().name, Price(), Refusal()};
    }

    void Mark(MapMarks& marks) const override {
        MarkCursor(marks, MapMarks::Cursor);
        Pulse(marks, MapMarks::Cursor);
        if (!HasCorner()) {
            return;
        }
        marks.outline = {lanes.Area(), IsLane() ? Blue : Red};
        lanes.Mark(marks, ShowsPlan());
    }

  protected:
    void OnMoved() override {
        isWarned = false;
        if (HasCorner()) {
            lanes.Plan(pointed, type);
        }
    }

  private:
    static constexpr Argb Blue = GetColorOfRGB(0, 0, 255);
    static constexpr Argb Red = GetColorOfRGB(255, 0, 0);
    static constexpr const char* NoRoomForCook = "No room for a cook.";
    static constexpr const char* OtherCorner = "Now choose the opposite corner.";

    const FurnitureType& Type() const { return world.records.Furniture(type); }
    bool IsLane() const { return Type().group == FurnitureType::Lane; }
    PlacementCheck Check() const { return {world.map, *world.keeper}; }
    int32_t Price() const {
        return IsLane() ? lanes.Price() : Check().PriceOfPlaceableCells(lanes.Area(), type);
    }
    // A single cell gives no lane yet.
    bool WantsOtherCorner() const {
        return IsLane() && lanes.Area().width * lanes.Area().height == 1;
    }
    bool IsPossible() const {
        return IsLane() ? lanes.CanBeBuilt() : !Check().PlaceableCells(lanes.Area(), type).empty();
    }
    // It may still grow, so it is not refused; but he is asked twice.
    bool IsUseless() const { return IsLane() && lanes.Planner().LacksRoomForCook(); }

    const char* Refusal() const { return IsPossible() ? CheckMoney(Price()) : WhyNot(); }
    const char* WhyNot() const {
        if (!IsLane()) {
            return TextOf(Check().At(pointed, type, 0));
        }
        const IntRect& area = lanes.Area();
        if (lanes.Planner().ShutsSomethingIn()) {
            return "Guests could not reach everything.";
        }
        if (const char* obstacle = lanes.Obstacle()) {
            return obstacle;
        }
        bool isInShop = false;
        for (const CellPos cell : CellsOf(area)) {
            isInShop = isInShop || world.map.cells.IsCellTaken(cell);
        }
        return TextOf(isInShop ? PlacementCheck::Occupied : PlacementCheck::Outside);
    }

    void TellSeats(int32_t more) {
        if (more > 0) {
            world.notices.ShowFloatingText(Notices::General,
                                           PackText("{0} more seats.", {std::to_string(more)}));
        }
    }

    const int32_t type;
    LanePlan lanes;
    bool isWarned = false;  // that this one is useless
};

}  // namespace

std::unique_ptr<BuildTool> MakeLayTool(World& world, int32_t type) {
    return std::make_unique<LayTool>(world, type);
}

}  // namespace heron
