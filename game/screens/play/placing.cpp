// Things that the player puts down, and things that stand already and are to stand elsewhere.

#include <algorithm>
#include <utility>

#include "framework/data/text/text_service.h"
#include "game/data/furniture_type.h"
#include "game/data/record_keeper.h"
#include "game/screens/play/build_tool.h"
#include "game/screens/play/lane_plan.h"

namespace heron {

namespace {

IntRect FootprintOf(const FurnitureType& type, int32_t direction, CellPos anchor) {
    const int32_t width = type.FootprintWidth(direction);
    const int32_t depth = type.FootprintDepth(direction);
    return {anchor.column - width + 1, anchor.row - depth + 1, width, depth};
}

int32_t UsualDirection(const FurnitureType& type) {
    return type.facings.empty() ? 0 : type.facings[static_cast<size_t>(type.defaultFacing)].frame;
}

int32_t NextDirection(const FurnitureType& type, int32_t direction) {
    const auto& facings = type.facings;
    const auto now = std::ranges::find(facings, direction, &FurnitureType::Facing::frame);
    const auto next = now == facings.end() ? now : now + 1;
    return next == facings.end() ? facings.front().frame : next->frame;
}

// Doors go into walls, where nobody sees at once that there is room for them.
void MarkWallsForDoor(MapMarks& marks, const World& world, int32_t direction,
                      const Facility* held = nullptr) {
    const PlacementCheck check(world.map, *world.keeper);
    for (const MapCell& cell : world.map.cells.All()) {
        if (cell.type == FurnitureType::OuterWall &&
            check.At(cell.pos, FurnitureType::Door, direction, held) == PlacementCheck::None) {
            marks.cells.push_back({cell.pos, MapMarks::Allowed});
        }
    }
}

// --- New things ---

class PlaceTool : public BuildTool {
  public:
    PlaceTool(World& itsWorld, int32_t itsType)
        : BuildTool(itsWorld, PlayMode::Place), type(itsType), direction(UsualDirection(Type())) {}

    const char* Select() override {
        if (const char* refusal = Refusal()) {
            justBuilt = start = {};  // from now on the offer tells it, too
            return refusal;
        }
        if (!warning.empty() && !std::exchange(isWarned, true)) {
            return warning.c_str();
        }
        if (world.building.Place(type, direction, pointed)) {
            justBuilt = pointed;
            warning.clear();
        }
        return nullptr;
    }

    bool CanTurn() const override { return Type().facings.size() > 1; }
    void Turn() override {
        direction = NextDirection(Type(), direction);
        isTurned = true;
        ShowPlan();
    }
    bool IsOver() const override { return !world.building.CanBuild(type); }

    bool IsHeldAt(CellPos cell) const override {
        return Holds(FootprintOf(Type(), direction, pointed), cell);
    }

    Offer GetOffer() const override {
        const char* refusal = justBuilt == pointed ? nullptr
                              : start == pointed   ? CheckMoney(Type().price)
                                                   : Refusal();
        if (!warning.empty()) {
            return {isWarned ? "Build it all the same?" : warning, Type().price, refusal, true};
        }
        return {Type().name, Type().price, refusal};
    }

    void Mark(MapMarks& marks) const override {
        if (type == FurnitureType::Door) {
            MarkWallsForDoor(marks, world, direction);
        }
        Pulse(marks, MapMarks::Cursor);
        if (!ShowsPlan()) {
            MarkCursor(marks, MapMarks::Cursor);
        } else if (!(justBuilt == pointed)) {
            marks.preview = {type, direction, pointed};
        }
        if (Type().HasFlag(FurnitureType::Counted)) {
            const IntPoint corner = CellToPixel(pointed);
            marks.count = {Type().spareCount, {corner.x + 71, corner.y - 14}};
        }
    }

  protected:
    // A thing turns to the lane beside it by itself, until the player has turned it.
    void OnMoved() override {
        start = isAtStart ? pointed : CellPos{};
        isAtStart = false;
        justBuilt = {};
        isWarned = false;
        warning = SeatWarning();
        if (isTurned || !Type().HasFlag(FurnitureType::FacesLane) ||
            Problem() != PlacementCheck::None) {
            return;
        }
        const int32_t facing = PlacementCheck(world.map, *world.keeper).FacingBesideLane(pointed);
        direction = facing == -1 ? direction : facing;
    }

  private:
    const FurnitureType& Type() const { return world.records.Furniture(type); }
    PlacementCheck::Problem Problem() const {
        return PlacementCheck(world.map, *world.keeper).At(pointed, type, direction);
    }
    const char* Refusal() const {
        const char* problem = TextOf(Problem());
        return problem != nullptr ? problem : CheckMoney(Type().price);
    }

    std::string SeatWarning() const {
        if (type == FurnitureType::Door || Problem() != PlacementCheck::None) {
            return {};
        }
        const size_t left =
            world.map.ReachableSeats(FootprintOf(Type(), direction, pointed)).size();
        const size_t lost = world.map.ReachableSeats().size() - left;
        return lost == 0 ? ""
                         : TextService::GetTextInt("Seats lost: {0}", static_cast<int64_t>(lost));
    }

    const int32_t type;
    int32_t direction;
    bool isTurned = false;
    bool isAtStart = true;
    CellPos start;        // not of his choice, so what is in the way there is not told yet
    CellPos justBuilt;    // what stands there now is not covered by the next one
    std::string warning;  // of what is lost here; he is asked twice
    bool isWarned = false;
};

// --- Things that stand ---

class MoveTool : public BuildTool {
  public:
    explicit MoveTool(World& itsWorld) : BuildTool(itsWorld, PlayMode::Move) {}

    const char* Select() override {
        if (const char* refusal = Refusal()) {
            return refusal;
        }
        if (!held) {
            TakeHold();
            return nullptr;
        }
        const size_t seats = world.map.ReachableSeats().size();
        const bool isOld = Target() == held->anchor && direction == held->direction;
        if (isOld || world.building.Move(*held, direction, Target())) {
            held = nullptr;
            TellSeatsLost(seats);
        }
        return nullptr;
    }

    bool WantsThing() const override { return !held; }
    bool CanTurn() const override { return held && held->Record().facings.size() > 1; }
    void Turn() override {
        direction = NextDirection(held->Record(), direction);
        ShowPlan();
    }

    bool IsHeldAt(CellPos cell) const override {
        return held ? Holds(FootprintOf(held->Record(), direction, Target()), cell)
                    : BuildTool::IsHeldAt(cell);
    }

    Offer GetOffer() const override {
        if (held) {
            return Offer{held->Record().name, Price(), Refusal()};
        }
        const Facility* piece = PieceHere();
        return piece ? Offer{piece->Record().name, Building::MovePrice, Refusal()}
                     : Offer{"Move", {}, Refusal()};
    }

    void Mark(MapMarks& marks) const override {
        if (!held) {
            MarkCursor(marks, MapMarks::Cursor);
            marks.changeTag = PieceHere() != nullptr ? pointed : CellPos{};
            return;
        }
        if (held->type == FurnitureType::Door) {
            MarkWallsForDoor(marks, world, direction, held.Get());
        }
        for (const CellPos cell : CellsOf(held->Footprint())) {
            marks.cells.push_back({cell, MapMarks::Held});
        }
        Pulse(marks, MapMarks::Cursor);
        if (ShowsPlan()) {
            const Agent* worker = held->worker.Get();
            marks.preview = {held->type, direction, Target(),
                             worker ? worker->typeIndex : CharacterId()};
        } else {
            MarkCursor(marks, MapMarks::Cursor);
        }
    }

  private:
    const char* Refusal() const {
        if (held) {
            const char* problem = TextOf(Problem());
            return problem != nullptr ? problem : CheckMoney(Price());
        }
        if (PieceHere() != nullptr) {
            return CheckMoney(Building::MovePrice);
        }
        const Facility* stays = world.map.cells.FacilityAt(pointed);
        return stays != nullptr && stays->IsLane() ? "Lanes cannot be moved." : WhyItStays();
    }

    void TakeHold() {
        if (Facility* piece = PieceHere()) {
            held = piece;
            direction = piece->direction;
            grip = pointed.StepsTo(piece->anchor);
            ShowPlan();
        }
    }

    Facility* PieceHere() const {
        Facility* piece = world.map.cells.FacilityAt(pointed);
        return piece != nullptr && world.building.CanTakeAway(*piece) ? piece : nullptr;
    }
    CellPos Target() const { return pointed.Moved(grip); }  // of its lowest cell
    int64_t Price() const { return Target() == held->anchor ? 0 : Building::MovePrice; }
    PlacementCheck::Problem Problem() const {
        return PlacementCheck(world.map, *world.keeper)
            .At(Target(), held->type, direction, held.Get());
    }

    Link<Facility> held;
    IntPoint grip;  // cells from where it was taken hold of
    int32_t direction = 0;
};

}  // namespace

std::unique_ptr<BuildTool> BuildTool::ForType(World& world, int32_t type) {
    if (world.records.Furniture(type).HasFlag(FurnitureType::Area)) {
        return MakeLayTool(world, type);
    }
    return std::make_unique<PlaceTool>(world, type);
}

std::unique_ptr<BuildTool> BuildTool::ForMoving(World& world) {
    return std::make_unique<MoveTool>(world);
}

}  // namespace heron
