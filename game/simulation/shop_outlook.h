#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/characters/map/cell_pos.h"
#include "game/data/record_id.h"

namespace heron {

class World;
struct FurnitureType;

// What works in a shop as soon as all that is being built there stands.
struct ShopOutlook {
    static ShopOutlook Of(World& shop);

    int32_t seats = 0;  // to which guests get, once a reception has let them in
    int32_t fame = 0;

    // What is there to be used, and what of it nobody can use where it stands.
    struct Piece {
        int32_t type = 0;
        CellPos anchor;

        bool operator==(const Piece&) const = default;
    };
    size_t pieces = 0;
    std::vector<Piece> useless;
    std::vector<Piece> passedBy;  // by people from the street, who take what is nearer to a door

    // Where cooks work, and who does.
    struct Station {
        Piece piece;
        int32_t frame = 0;
        CharacterId looks;

        bool operator==(const Station&) const = default;
    };
    std::vector<Station> stations;

    std::vector<CellPos> stools;     // the lane pieces that have a seat, reached or not
    std::vector<CellPos> farStools;  // of them, those to which no guest gets
    int32_t idleStools = 0;          // of them, those on lanes without a cook's station
};

// What something that is done to a shop changes about that.
struct ShopChange {
    ShopOutlook before;
    ShopOutlook after;

    int32_t Seats() const { return after.seats - before.seats; }
    int32_t Fame() const { return after.fame - before.fame; }
    int32_t IdleStools() const { return after.idleStools - before.idleStools; }
    std::vector<ShopOutlook::Piece> NewlyUseless() const;
    std::vector<ShopOutlook::Piece> NewlyPassedBy() const;
    std::vector<CellPos> NewlyFarStools() const;
    // Stations that follow their lane are gone from one place and new at another.
    std::vector<ShopOutlook::Station> GoneStations() const;
    std::vector<ShopOutlook::Station> NewStations() const;
    // One that can be used again; none when it has only been taken away.
    std::optional<ShopOutlook::Piece> BackInUse() const;
};

// A copy of a shop, in which one thing after the other is tried, and so by the rules that would do
// it there. Money is no matter.
class TrialShop {
  public:
    explicit TrialShop(World& original);
    ~TrialShop();

    // None when the rules refuse the change. Afterwards `takeBack` makes the shop as it was; where
    // it can't, the copy is spent.
    using Act = std::function<bool(World&)>;
    std::optional<ShopChange> Foresee(const Act& change, const Act& takeBack);

    // A thing on these cells would be out of reach, or something else because of it. This is found
    // out much sooner than all that it changes.
    bool IsHopeless(const FurnitureType& type, const IntRect& area) const;

    // Nothing was built there since, and the copy is not spent.
    bool IsStillLike(const World& original) const;

  private:
    const std::unique_ptr<World> shop;
    const int32_t revision;  // of the original's map
    bool isSpent = false;
    ShopOutlook before;
};

}  // namespace heron
