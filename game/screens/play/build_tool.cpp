#include "game/screens/play/build_tool.h"

#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/shop_text.h"

namespace heron {

void BuildTool::PointAt(CellPos cell) {
    constexpr int Steps = MapMarks::Pulse::Steps;
    blink = (blink + 1) % Steps;
    pulse = (pulse + 1) % Steps;
    const CellPos nearest = world.map.cells.Clamp(cell);
    if (!(nearest == pointed)) {
        isChosen = pointed.IsSet();
        heardDoubt.clear();
        pointed = nearest;
        ShowPlan();
        OnMoved();
    }
}

const char* BuildTool::Select() {
    isChosen = true;
    if (const char* refusal = Refusal()) {
        return refusal;
    }
    if (const std::string doubt = Doubt(); !doubt.empty() && doubt != heardDoubt) {
        heardDoubt = doubt;
        return nullptr;
    }
    Do();
    heardDoubt.clear();
    isChosen = false;
    return nullptr;
}

BuildTool::Offer BuildTool::GetOffer() const {
    Offer offer = Describe();
    offer.refusal = Refusal();
    if (const std::string doubt = Doubt(); !doubt.empty()) {
        offer.name = doubt == heardDoubt ? "Sure? Touch again." : doubt;
        offer.isDoubtful = true;
    }
    return offer;
}

// What stands where he has not chosen to build is no news.
const char* BuildTool::Refusal() const {
    const char* obstacle = isChosen ? Obstacle() : nullptr;
    const bool isTooDear = !world.accounts.CanAfford(Describe().price.value_or(0));
    return obstacle == nullptr && isTooDear ? "There is not enough money." : obstacle;
}

const char* BuildTool::TextOf(PlacementCheck::Problem problem) {
    switch (problem) {
        case PlacementCheck::None:
            return nullptr;
        case PlacementCheck::Outside:
            return "That is outside the shop.";
        case PlacementCheck::Occupied:
            return "Something stands here already.";
        case PlacementCheck::Walled:
            return "A wall is in the way.";
        case PlacementCheck::NeedsKitchen:
            return "It has to stand inside a lane.";
        case PlacementCheck::Fenced:
            return "A fence is in the way.";
        case PlacementCheck::NeedsWall:
            return "A door goes into a wall on the street.";
        case PlacementCheck::Across:
            return "Turn it along the wall.";
        default:
            return "It does not fit here.";
    }
}

const char* BuildTool::WhyItStays() const {
    const bool isKitchen = world.map.cells.TypeAt(pointed) == FurnitureType::TestKitchen;
    return isKitchen && world.map.isInventing ? "A new dish is being made here." : nullptr;
}

void BuildTool::TellSeats(size_t before) const {
    const size_t now = world.map.ReachableSeats().size();
    if (now != before) {
        world.notices.ShowFloatingText(
            Notices::General, now > before
                                  ? PackText("{0} more seats.", {std::to_string(now - before)})
                                  : PackText("Seats lost: {0}", {std::to_string(before - now)}));
    }
}

void BuildTool::MarkCursor(MapMarks& marks, MapMarks::Diamond diamond) const {
    for (const CellPos cell : CellsOf(Area())) {
        marks.cells.push_back({cell, diamond});
    }
}

void BuildTool::Pulse(MapMarks& marks, MapMarks::Diamond diamond) const {
    marks.pulse = {{pointed, diamond}, pulse};
}

}  // namespace heron
