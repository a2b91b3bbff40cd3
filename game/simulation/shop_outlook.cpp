/*
 * Sums up what in a shop can be used, and compares two such sums to foretell what a change would
 * do. TrialShop takes a copy, finishes all building in it and keeps its outlook as `before`.
 * Foresee makes a change there, takes a second outlook and has the change undone, so that the same
 * copy and the same `before` serve for the next trial.
 */
#include "game/simulation/shop_outlook.h"

#include <algorithm>
#include <set>

#include "game/characters/guest.h"
#include "game/data/furniture_type.h"
#include "game/simulation/world.h"

namespace heron {

namespace {

// Cooks come up at their stations by themselves, but plates need a lane that moves.
bool HasLane(const MapGrid& map, const Facility& station) {
    const Facility* lane = map.lanes.CounterOf(station);
    return lane != nullptr && map.lanes.Length(*lane) > 0;
}

// In a copy: there nobody waits for it.
void FinishBuilding(MapGrid& map) {
    // A piece with 300 ticks to go is cut to 1 and one with 0 keeps it, so the single tick below
    // is enough for all of them.
    for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
        piece->buildTicks = std::min(piece->buildTicks, 1);
    }
    map.TickPieces({});
}

template <class T>
bool IsIn(const std::vector<T>& pieces, const T& piece) {
    return std::ranges::find(pieces, piece) != pieces.end();
}

// Compares by value: a piece that has been moved differs in its anchor and so counts as another
// one.
template <class T>
std::vector<T> Without(std::vector<T> pieces, const std::vector<T>& others) {
    std::erase_if(pieces, [&](const auto& piece) { return IsIn(others, piece); });
    return pieces;
}

}  // namespace

// Expects the building to be finished already; it only looks at the shop as it stands.
ShopOutlook ShopOutlook::Of(World& shop) {
    MapGrid& map = shop.map;
    ShopOutlook outlook;
    outlook.fame = shop.rating.ComputeRating();
    const std::vector<Facility*> stations = map.FacilitiesOfGroup(FurnitureType::Station);
    outlook.pieces = stations.size() + map.FacilitiesWithFlag(FurnitureType::Reachable).size();
    std::set<int32_t> chainsWithCook;
    for (const Facility* station : stations) {
        const Agent* worker = station->worker.Get();
        // Frame and worker are part of the comparison, so a station that stays in place but
        // changes either one counts as gone and new.
        outlook.stations.push_back({{station->type, station->anchor},
                                    station->frame,
                                    worker != nullptr ? worker->looks : CharacterId()});
        if (HasLane(map, *station)) {
            // What counts is a station at the lane, even when no worker is there. HasLane has made
            // sure that CounterOf is not null.
            chainsWithCook.insert(map.lanes.CounterOf(*station)->counter->chain);
        } else {
            outlook.useless.push_back({station->type, station->anchor});
        }
    }
    size_t receptions = map.FacilitiesOfKind(FurnitureType::Reception).size();
    for (const Facility* piece : map.Unreachable()) {
        if (piece->IsLane()) {
            outlook.farStools.push_back(piece->anchor);
        } else {
            const bool isReception = piece->type == FurnitureType::Reception;  // the worst of all
            // Put in front because BackInUse names the first piece it finds, and a reception
            // should be named before others.
            outlook.useless.insert(isReception ? outlook.useless.begin() : outlook.useless.end(),
                                   {piece->type, piece->anchor});
            receptions -= isReception ? 1 : 0;
        }
    }
    for (const Facility* lane : map.FacilitiesOfGroup(FurnitureType::Lane)) {
        if (lane->HasSeat()) {
            outlook.stools.push_back(lane->anchor);
            outlook.idleStools += chainsWithCook.contains(lane->counter->chain) ? 0 : 1;
        }
    }
    // The pieces that people from the street do go to; what costs guests and isn't among them is
    // passed by.
    const std::vector<const Facility*> near = FindNearDoors(shop.shop);
    for (const std::shared_ptr<Facility>& piece : map.PlacedObjects()) {
        if (piece->Record().CostsGuests() && std::ranges::count(near, piece.get()) == 0) {
            outlook.passedBy.push_back({piece->type, piece->anchor});
        }
    }
    const size_t reached = outlook.stools.size() - outlook.farStools.size();
    // With 8 stools, 2 of them out of reach, there are 6 seats, but none at all when no reception
    // can be reached.
    outlook.seats = receptions > 0 ? static_cast<int32_t>(reached) : 0;
    return outlook;
}

std::vector<ShopOutlook::Piece> ShopChange::NewlyUseless() const {
    return Without(after.useless, before.useless);
}

std::vector<ShopOutlook::Piece> ShopChange::NewlyPassedBy() const {
    return Without(after.passedBy, before.passedBy);
}

std::vector<CellPos> ShopChange::NewlyFarStools() const {
    return Without(after.farStools, before.farStools);
}

std::vector<ShopOutlook::Station> ShopChange::GoneStations() const {
    return Without(before.stations, after.stations);
}

std::vector<ShopOutlook::Station> ShopChange::NewStations() const {
    return Without(after.stations, before.stations);
}

std::optional<ShopOutlook::Piece> ShopChange::BackInUse() const {
    // The first piece that was useless and no longer is at that place.
    const auto found = std::ranges::find_if(
        before.useless, [&](const auto& piece) { return !IsIn(after.useless, piece); });
    // Missing from the list is not enough. A piece taken away makes the count of pieces smaller,
    // and one moved to another useless place leaves the list as long as it was.
    const bool isUsed =
        after.pieces >= before.pieces && after.useless.size() < before.useless.size();
    return isUsed && found != before.useless.end() ? std::optional(*found) : std::nullopt;
}

TrialShop::TrialShop(World& original) : shop(original.Copy()), revision(original.map.Revision()) {
    // So much that no change is refused in the copy for want of money.
    constexpr int64_t Plenty = 1'000'000'000'000;
    shop->accounts.AddMoney(Plenty, Account::Other);
    FinishBuilding(shop->map);
    // Taken after the building is finished, as the second outlook in Foresee is; otherwise pieces
    // still being built would look like an effect of the change.
    before = ShopOutlook::Of(*shop);
}

TrialShop::~TrialShop() = default;

std::optional<ShopChange> TrialShop::Foresee(const Act& change, const Act& takeBack) {
    if (!change(*shop)) {
        return std::nullopt;
    }
    FinishBuilding(shop->map);
    const ShopChange found{before, ShopOutlook::Of(*shop)};
    // Only after the outlook has been taken. When the change can't be undone, the copy no longer
    // matches `before`.
    isSpent = !takeBack(*shop);
    return found;
}

bool TrialShop::IsHopeless(const FurnitureType& type, const IntRect& area) const {
    MapGrid& map = shop->map;
    // One search from the thing itself answers for all entrances; any one that it reaches will do.
    const PathNodes& ways = map.ways.FindPath({area.x, area.y});
    const bool isReached = std::ranges::any_of(map.AreaNodes(), [&](const AreaNode& entrance) {
        return ways.At(entrance.area.cell).IsReached();
    });
    // Being out of reach matters only for a type that has to be reached, but shutting something
    // else off rules out every type.
    return (type.HasFlag(FurnitureType::Reachable) && !isReached) || map.ShutsOff(area);
}

bool TrialShop::IsStillLike(const World& original) const {
    return !isSpent && revision == original.map.Revision();
}

}  // namespace heron
