#include "game/screens/play/build_tool.h"

#include <algorithm>
#include <utility>

#include "framework/data/text/text_service.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/shop_text.h"
#include "game/screens/play/first_place.h"

namespace heron {

namespace {

// The same is a notice when it is done.
std::string Shown(const std::string& notice) {
    return FillText(notice, [](std::string_view part) { return TextService::Lookup(part); });
}

std::string WithNumber(std::string_view text, int32_t number) {
    return PackText(text, {std::to_string(number)});
}

CellPos LowestOf(const IntRect& area) {
    return {area.Right() - 1, area.Bottom() - 1};
}

// What something new does to the seats that were there.
const char* HarmToSeats(const ShopChange& change) {
    const auto isAmong = [](const std::vector<CellPos>& cells) {
        return [&cells](CellPos cell) { return std::ranges::count(cells, cell) > 0; };
    };
    const bool isInTheWay =
        std::ranges::any_of(change.NewlyFarStools(), isAmong(change.before.stools));
    return isInTheWay ? "Way to seats blocked: {0}" : "Takes up seats: {0}";
}

}  // namespace

void BuildTool::Begin(CellPos wish) {
    std::optional<CellPos> possible;
    for (const CellPos cell : WantsThing() ? std::vector<CellPos>() : Places(wish)) {
        GoTo(cell);
        if (Obstacle() != nullptr || (possible && IsHopeless(*trial))) {
            continue;
        }
        FindSide();
        if (Doubt().empty()) {
            return;
        }
        possible = possible.value_or(cell);
    }
    PointAt(possible.value_or(wish));
}

std::vector<CellPos> BuildTool::Places(CellPos wish) const {
    return PlacesNear(world.map, wish);
}

void BuildTool::PointAt(CellPos cell) {
    constexpr int Steps = MapMarks::Pulse::Steps;
    blink = (blink + 1) % Steps;
    pulse = (pulse + 1) % Steps;
    const CellPos nearest = world.map.cells.Clamp(cell);
    if (!(nearest == pointed)) {
        GoTo(nearest);
        FindSide();
    }
}

void BuildTool::GoTo(CellPos cell) {
    isChosen = pointed.IsSet() || !WantsThing();
    heardDoubt.clear();
    pointed = cell;
    ShowPlan();
    OnMoved();
}

void BuildTool::FindSide() {
    LookAhead();
    for (size_t i = 0; i < Sides() && IsUselessHere(); ++i) {
        TurnToNextSide();
        LookAhead();
    }
}

void BuildTool::Turn() {
    if (!CanTurn()) {
        return;
    }
    TurnToNextSide();
    turnedTo = frame;
    ShowPlan();
    LookAhead();
}

void BuildTool::LetGo() {
    OnLetGo();
    isChosen = false;
    LookAhead();
}

const char* BuildTool::Select() {
    const bool wasChosen = std::exchange(isChosen, true);
    if (const char* refusal = Refusal()) {
        return refusal;
    }
    if (!wasChosen && MeansLand()) {
        return nullptr;  // he may rather want another field
    }
    if (const std::string doubt = Doubt(); !doubt.empty() && doubt != heardDoubt) {
        heardDoubt = doubt;
        return nullptr;
    }
    if (TakesHold()) {
        TakeHold();
    } else if (const News news = Judge(Foretell()); Change(world)) {
        world.isSaveDue = true;
        OnChanged();
        if (!news.text.empty()) {
            world.notices.ShowFloatingText(Notices::General, news.text);
        }
    }
    heardDoubt.clear();
    isChosen = false;
    LookAhead();
    return nullptr;
}

BuildTool::Offer BuildTool::GetOffer(bool isTouched) const {
    Offer offer = Describe();
    offer.refusal = Refusal();
    if (const std::string doubt = Doubt(); !doubt.empty()) {
        offer.name = doubt;
        offer.isDoubtful = true;
        offer.isHeard = doubt == heardDoubt;
    } else if (const News news = Judge(Foretell()); !news.text.empty()) {
        offer.name = Tell(news);
    } else if (!isChosen && IsTooDear()) {
        offer.name = "No money for another one.";
    }
    if (offer.isHeard) {
        offer.question = HasBothCorners() ? "Sure? Touch the mark."
                         : LosesPrice()   ? "No money back. Sure? Touch again."
                                          : "Sure? Touch again.";
    } else if (isChosen && !offer.refusal &&
               (MeansLand() || (isTouched && !WantsThing() && !TakesHold()))) {
        offer.question = "Here? Touch again.";
    }
    return offer;
}

BuildTool::News BuildTool::Foretell() const {
    if (!outlook) {
        return {};
    }
    const News worst = FindHarm();
    return worst.text.empty() ? FindGain() : worst;
}

// The worst first: cooks and receptions that serve nobody any more, then seats, then the rest.
BuildTool::News BuildTool::FindHarm() const {
    const std::vector<ShopOutlook::Piece> useless = outlook->NewlyUseless();
    const auto isStation = [this](const ShopOutlook::Piece& piece) {
        return world.records.Furniture(piece.type).group == FurnitureType::Station;
    };
    const bool isThis = !useless.empty() && useless.front().anchor == LowestOf(Area());
    // A new lane gets its cook later.
    const bool hadCook = mode != PlayMode::Lay || std::ranges::any_of(useless, isStation);
    if (outlook->IdleStools() > 0 && hadCook && !isThis) {
        return {WithNumber("Seats without a cook: {0}", outlook->IdleStools()), true};
    }
    const bool stopsService =
        !useless.empty() &&
        (useless.front().type == FurnitureType::Reception || isStation(useless.front()));
    const bool hasSeats = outlook->after.stools.size() > outlook->after.farStools.size();
    if (outlook->Seats() < 0 && !(stopsService && hasSeats)) {
        const char* loss = mode == PlayMode::Clear ? "Seats lost: {0}" : HarmToSeats(*outlook);
        return {WithNumber(loss, -outlook->Seats()), true};
    }
    if (useless.size() > 1 && !stopsService) {
        return {WithNumber("Things out of use: {0}", static_cast<int32_t>(useless.size())), true};
    }
    if (!useless.empty()) {
        const FurnitureType& type = world.records.Furniture(useless.front().type);
        const char* why = isStation(useless.front()) ? "Faces no lane: {0}"
                          : isThis && IsFrontBlocked(world.map.cells, type, LowestOf(Area()))
                              ? "Front blocked: {0}"
                              : "Out of reach: {0}";
        return {PackText(why, {type.name}), true};
    }
    // What stands already may be passed by for what comes now; that is no mistake.
    for (const ShopOutlook::Piece& piece : outlook->NewlyPassedBy()) {
        if (Holds(Area(), piece.anchor)) {
            return {
                PackText("Too far from a door: {0}", {world.records.Furniture(piece.type).name}),
                true};
        }
    }
    if (const size_t far = outlook->NewlyFarStools().size(); far > 0) {
        return {WithNumber("Seats out of reach: {0}", static_cast<int32_t>(far)), true};
    }
    const bool givesWay = mode == PlayMode::Clear && outlook->Seats() > 0;  // this is why it goes
    return outlook->Fame() < 0 && !givesWay
               ? News{WithNumber("Fame lost: {0}", -outlook->Fame()), true}
               : News{};
}

BuildTool::News BuildTool::FindGain() const {
    if (outlook->IdleStools() > 0) {
        return {WithNumber("Seats without a cook: {0}", outlook->IdleStools())};
    }
    if (const int32_t seats = outlook->Seats(); seats > 0) {
        return {seats == 1 ? "One more seat." : WithNumber("{0} more seats.", seats)};
    }
    if (const std::optional<ShopOutlook::Piece> piece = outlook->BackInUse()) {
        return {PackText("Back in use: {0}", {world.records.Furniture(piece->type).name})};
    }
    const int32_t fame = outlook->Fame();
    const char* text = EarnsLater() ? "{0}, soon fame +{1}" : "{0}, fame +{1}";
    return {fame == 0 ? "" : PackText(text, {Describe().name, std::to_string(fame)})};
}

std::string BuildTool::Doubt() const {
    const News news = Judge(Foretell());
    return news.isBad || LosesPrice() ? Tell(news) : "";
}

std::string BuildTool::Tell(const News& news) const {
    return news.text.empty() ? Describe().name : WithSubject(Shown(news.text));
}

// What stands where he has not chosen to build is no news, nor is what he has just built.
const char* BuildTool::Refusal() const {
    if (!isChosen) {
        return nullptr;
    }
    const char* obstacle = Obstacle();
    return obstacle == nullptr && IsTooDear() ? "There is not enough money." : obstacle;
}

bool BuildTool::MeansLand() const {
    return mode == PlayMode::Clear && !HasHold() && world.map.IsUsable(pointed) &&
           world.map.cells.TypeAt(pointed) == FurnitureType::Plot;
}

// To take hold of something is free.
bool BuildTool::IsTooDear() const {
    return !TakesHold() && !world.accounts.CanAfford(Describe().price.value_or(0));
}

// Also what is too dear: he may be saving for it.
void BuildTool::LookAhead() {
    outlook.reset();
    if (TakesHold() || Obstacle() != nullptr) {
        return;
    }
    if (!trial || !trial->IsStillLike(world)) {
        trial = std::make_unique<TrialShop>(world);
    }
    outlook = trial->Foresee([this](World& shop) { return Change(shop); },
                             [this](World& shop) { return TakeBack(shop); });
}

bool BuildTool::EndsService() const {
    const auto serves = [](const ShopOutlook& shop) {
        return shop.seats > 0 && static_cast<size_t>(shop.idleStools) < shop.stools.size();
    };
    return outlook && serves(outlook->before) && !serves(outlook->after);
}

bool BuildTool::IsUselessHere() const {
    const auto isAmong = [this](const std::vector<ShopOutlook::Piece>& pieces) {
        return std::ranges::count(pieces, LowestOf(Area()), &ShopOutlook::Piece::anchor) > 0;
    };
    return !outlook || isAmong(outlook->NewlyUseless()) || isAmong(outlook->NewlyPassedBy());
}

const char* BuildTool::TextOf(PlacementCheck::Problem problem) const {
    switch (problem) {
        case PlacementCheck::None:
            return nullptr;
        case PlacementCheck::Outside:
            return "That is outside the shop.";
        case PlacementCheck::Occupied:
            return "Something stands here already.";
        case PlacementCheck::Walled:  // on its outer side its cell is grass
            return world.map.cells.GroupAt(pointed) == FurnitureType::Wall
                       ? TextOf(PlacementCheck::Outside)
                       : "A wall is in the way.";
        case PlacementCheck::NeedsKitchen:
            return "It has to stand inside a lane.";
        case PlacementCheck::Fenced:
            return "A fence is in the way.";
        case PlacementCheck::NeedsWall:
            return "A door takes two pieces of wall on the street.";
        case PlacementCheck::Across:
            return "Turn it along the wall.";
        case PlacementCheck::Doorway:
            return "Guests come in here.";
        default:
            return "It does not fit here.";
    }
}

const char* BuildTool::WhyItStays() const {
    const bool isKitchen = world.map.cells.TypeAt(pointed) == FurnitureType::TestKitchen;
    return isKitchen && world.map.isInventing ? "A new dish is being made here." : nullptr;
}

void BuildTool::Mark(MapMarks& marks) const {
    OnMark(marks);
    if (!outlook) {
        return;
    }
    if (ShowsPlan()) {
        marks.stools = outlook->after.stools;
    }
    if (!marks.plan.empty()) {  // a lane, to which stations may go along
        for (const ShopOutlook::Station& station : outlook->GoneStations()) {
            marks.plan.push_back({station.piece.anchor, {.isCleared = true}});
        }
        for (const auto& [piece, turned, looks] : outlook->NewStations()) {
            marks.stations.push_back({piece.type, turned, piece.anchor, looks});
        }
    }
    for (const ShopOutlook::Piece& piece : outlook->NewlyUseless()) {
        marks.cells.push_back({piece.anchor, MapMarks::Held});
    }
    for (const CellPos stool : outlook->NewlyFarStools()) {
        marks.cells.push_back({stool, MapMarks::Held});
    }
    if (outlook->Seats() < 0 && mode != PlayMode::Clear) {
        MarkCursor(marks, MapMarks::Held);  // this is why; what is to go is marked already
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
