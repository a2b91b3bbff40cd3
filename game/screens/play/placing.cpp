// Things that the player puts down, and things that stand already and are to stand elsewhere.

#include <algorithm>

#include "framework/data/text/text_service.h"
#include "game/characters/map/facility.h"
#include "game/data/furniture_type.h"
#include "game/data/record_keeper.h"
#include "game/screens/play/build_tool.h"
#include "game/screens/play/first_place.h"
#include "game/screens/play/lane_plan.h"

namespace heron {

namespace {

int32_t UsualFrame(const FurnitureType& type) {
    return type.facings.empty() ? 0 : type.facings[static_cast<size_t>(type.defaultFacing)].frame;
}

int32_t NextFrame(const FurnitureType& type, int32_t frame) {
    const auto& facings = type.facings;
    const auto now = std::ranges::find(facings, frame, &FurnitureType::Facing::frame);
    const auto next = now == facings.end() ? now : now + 1;
    return next == facings.end() ? facings.front().frame : next->frame;
}

// The frame that looks to this side, or else the one before.
int32_t FrameOfSide(const FurnitureType& type, int32_t side, int32_t before) {
    const auto found = std::ranges::find(type.facings, side, &FurnitureType::Facing::facing);
    return found == type.facings.end() ? before : found->frame;
}

// Doors go into walls, where nobody sees at once that there is room for them.
void MarkWallsForDoor(MapMarks& marks, const World& world, const Facility* held = nullptr) {
    const PlacementCheck check(world.map, *world.keeper);
    for (const MapCell& cell : world.map.cells.All()) {
        const auto fits = [&](const FurnitureType::Facing& facing) {
            return check.At(cell.pos, FurnitureType::Door, facing.frame, held) ==
                   PlacementCheck::None;
        };
        if (cell.type == FurnitureType::OuterWall &&
            std::ranges::any_of(world.records.Furniture(FurnitureType::Door).facings, fits)) {
            marks.cells.push_back({cell.pos, MapMarks::Allowed});
        }
    }
}

// --- New things ---

class PlaceTool : public BuildTool {
  public:
    PlaceTool(World& itsWorld, int32_t itsType)
        : BuildTool(itsWorld, PlayMode::Place), type(itsType) {
        frame = UsualFrame(Type());
    }

    bool IsOver() const override { return !world.building.CanBuild(type); }

    IntRect Area() const override { return FootprintOf(Type(), frame, pointed); }

  protected:
    void OnMark(MapMarks& marks) const override {
        if (type == FurnitureType::Door) {
            MarkWallsForDoor(marks, world);
        }
        Pulse(marks, MapMarks::Cursor);
        const bool isBuilt = world.map.cells.TypeAt(pointed) == type;  // the next one would hide it
        if (ShowsPlan() && !isBuilt) {
            marks.preview = {type, frame, pointed};
        } else {
            MarkCursor(marks, MapMarks::Cursor);
        }
        if (Type().HasFlag(FurnitureType::Counted)) {
            const IntPoint corner = CellToPixel(pointed);
            marks.count = {Type().spareCount, {corner.x + 71, corner.y - 14}};
        }
    }

    Offer Describe() const override { return {Type().name, Type().price}; }
    const char* Obstacle() const override { return TextOf(Problem()); }
    bool Change(World& shop) const override { return shop.building.Place(type, frame, pointed); }
    bool TakeBack(World& shop) const override {
        shop.map.RemoveObject(pointed);
        shop.records.Furniture(type).spareCount = Type().spareCount;
        return true;
    }

    std::vector<CellPos> Places(CellPos wish) const override {
        if (type == FurnitureType::Reception) {
            return PlacesForReception(world.map, wish);
        }
        const bool needsWallOrLane =
            type == FurnitureType::Door || Type().group == FurnitureType::Station;
        return needsWallOrLane ? BuildTool::Places(wish) : PlacesForThing(world.map, Type(), wish);
    }

    bool IsHopeless(const TrialShop& shop) const override {
        return shop.IsHopeless(Type(), Area());
    }

    // A door turns along its wall. Until the player has turned it, a reception turns to where there
    // is room for a line, and any other thing its back to the lane beside it.
    void OnMoved() override {
        frame = turnedTo.value_or(UsualFrame(Type()));
        const PlacementCheck::Problem problem = Problem();
        const bool isFree = !turnedTo && problem == PlacementCheck::None;
        if (problem == PlacementCheck::Across) {
            TurnToNextSide();
        } else if (isFree && type == FurnitureType::Reception) {
            frame = FrameOfSide(Type(), SideForLine(world.map, pointed), frame);
        } else if (isFree && Type().HasFlag(FurnitureType::FacesLane)) {
            const int32_t toLane =
                PlacementCheck(world.map, *world.keeper).FacingBesideLane(pointed);
            frame = toLane == -1 ? frame : toLane;
        }
    }
    size_t Sides() const override { return Type().facings.size(); }
    // The town hall counts nothing that is still being built.
    News Judge(const News& news) const override {
        const bool isTooLate = world.businessDay.EndsWithin(Type().buildTicks);
        return isTooLate && !news.isBad ? News{"Ready after our last evening.", true} : news;
    }
    bool EarnsLater() const override {
        return Type().HasStats() && world.map.FacilitiesOfKind(type).empty();
    }
    void TurnToNextSide() override { frame = NextFrame(Type(), frame); }

  private:
    const FurnitureType& Type() const { return world.records.Furniture(type); }
    PlacementCheck::Problem Problem() const {
        return PlacementCheck(world.map, *world.keeper).At(pointed, type, frame);
    }

    const int32_t type;
};

// --- Things that stand ---

class MoveTool : public BuildTool {
  public:
    explicit MoveTool(World& itsWorld) : BuildTool(itsWorld, PlayMode::Move) {}

    bool WantsThing() const override { return !held; }
    bool TakesThings() const override { return !held || !(isCarried || turnedTo); }
    bool HasHold() const override { return bool{held}; }

    IntRect Area() const override {
        return held ? FootprintOf(held->Record(), frame, Target()) : BuildTool::Area();
    }

    // Also in place of another one that is still where it was.
    bool Take(CellPos cell) override {
        if (!TakesThings() || PieceAt(cell) == nullptr) {
            return false;
        }
        held = nullptr;
        PointAt(cell);
        return Select() == nullptr;
    }

  protected:
    void OnMark(MapMarks& marks) const override {
        if (!held) {
            MarkCursor(marks, MapMarks::Cursor);
            marks.changeTag = PieceHere() != nullptr ? pointed : CellPos{};
            return;
        }
        if (held->type == FurnitureType::Door) {
            MarkWallsForDoor(marks, world, held.Get());
        }
        for (const CellPos cell : CellsOf(held->Footprint())) {
            marks.cells.push_back({cell, MapMarks::Held});
        }
        Pulse(marks, MapMarks::Cursor);
        if (ShowsPlan()) {
            const Agent* worker = held->worker.Get();
            marks.preview = {held->type, frame, Target(), worker ? worker->looks : CharacterId()};
        } else {
            MarkCursor(marks, MapMarks::Cursor);
        }
    }

    bool TakesHold() const override { return !held; }
    void TakeHold() override {
        if (Facility* piece = PieceHere()) {
            held = piece;
            isCarried = false;
            turnedTo.reset();
            frame = piece->frame;
            grip = pointed.StepsTo(piece->anchor);
            ShowPlan();
        }
    }

    bool Change(World& shop) const override {
        Facility& piece = *shop.map.cells.FacilityAt(held->anchor);
        const bool isOld = Target() == piece.anchor && frame == piece.frame;
        return isOld || shop.building.Move(piece, frame, Target());
    }
    bool TakeBack(World& shop) const override {
        shop.map.MoveObject(*shop.map.cells.FacilityAt(Target()), held->frame, held->anchor);
        return true;
    }
    void OnChanged() override { held = nullptr; }
    void OnLetGo() override { held = nullptr; }

    Offer Describe() const override {
        const Facility* piece = held ? held.Get() : PieceHere();
        if (piece == nullptr) {
            return {"Touch what is to move."};
        }
        const std::string& name = piece->Record().name;
        return held ? Offer{name, Price()}
                    : Offer{TextService::GetText("Move: {0}", name), Building::MovePrice};
    }

    const char* Obstacle() const override {
        if (held) {
            return TextOf(Problem());
        }
        const Facility* stays = world.map.cells.FacilityAt(pointed);
        return stays != nullptr && stays->IsLane() ? "Lanes cannot be moved." : WhyItStays();
    }

    // Until the player has turned it, it looks where it did.
    void OnMoved() override {
        isCarried = true;
        if (!held) {
            return;
        }
        frame = turnedTo.value_or(held->frame);
        if (Problem() == PlacementCheck::Across) {
            TurnToNextSide();
        }
    }
    size_t Sides() const override { return held ? held->Record().facings.size() : 0; }
    void TurnToNextSide() override { frame = NextFrame(held->Record(), frame); }

  private:
    Facility* PieceAt(CellPos cell) const {
        Facility* piece = world.map.cells.FacilityAt(cell);
        return piece != nullptr && world.building.CanTakeAway(*piece) ? piece : nullptr;
    }
    Facility* PieceHere() const { return PieceAt(pointed); }
    CellPos Target() const { return pointed.Moved(grip); }  // of its lowest cell
    int64_t Price() const { return Target() == held->anchor ? 0 : Building::MovePrice; }
    PlacementCheck::Problem Problem() const {
        return PlacementCheck(world.map, *world.keeper).At(Target(), held->type, frame, held.Get());
    }

    Link<Facility> held;
    bool isCarried = false;  // it has moved since
    IntPoint grip;           // cells from where it was taken hold of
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
