/*
 * Picks the paid facility a guest goes to next and the reception where he lines up. For a
 * facility, the finished pieces of a fitting type are gathered, cut down to those about as near as
 * the nearest, weighted by liking, fun and crowding, and one is drawn with the shop's random
 * numbers. The same gathering and cutting, started from each door instead of a guest, tells which
 * pieces lie near a door. Receptions are scored by steps and the length of the line instead.
 */
#include <algorithm>
#include <functional>
#include <iterator>

#include "framework/core/maths/weighted_pick.h"
#include "game/characters/guest.h"
#include "game/characters/people.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"

namespace heron {

namespace {

struct Candidate {
    Facility* piece;
    int32_t distance;
};

// Rides and songs are not for everybody.
bool IsFor(const CharacterRecord& record, const FurnitureType& type) {
    return !record.HasFlag(CharacterRecord::NoAmusements) || !type.amusement ||
           !type.amusement->isLively;
}

// What he has seen is kept by type id, so one seen piece rules out the others of its type. The fee
// must be below his wallet: with exactly the fee in it he is not drawn.
bool Attracts(const Agent& guest, const CharacterRecord& record, const FurnitureType& type) {
    return type.CostsGuests() && !guest.seenFlags.at(type.id) &&
           type.StatTotal(FurnitureType::Fee) < guest.wallet && IsFor(record, type);
}

int32_t WeightOf(const Agent& guest, Shop& shop, const Facility& piece, bool drawnByDrinks) {
    const FurnitureType& type = piece.Record();
    const int32_t look = guest.Record(shop.records).LookIndex();
    const int32_t liking = type.guestPercent.empty() ? 100 : type.guestPercent.at(look);
    // Liking 100 and Fun 10 give 100 * 150 / 100 = 150. One guest too many makes that 120, two or
    // more make it 45.
    int32_t weight = liking * (piece.Stat(FurnitureType::Fun) * 5 + 100) / 100;
    const int32_t tooMany = shop.people.CountWaiting(piece, -1, &guest) - piece.GuestCapacity();
    if (tooMany > 0) {
        weight = weight * (tooMany == 1 ? 80 : 30) / 100;
    }
    if (type.IsFor(Pastime::Sing) || (drawnByDrinks && type.IsFor(Pastime::BuyDrink))) {
        weight *= 2;
    }
    // Even a liking of 0 leaves a weight of 1, so every candidate stays in the draw.
    return std::max(1, weight);
}

// He only thinks about what is about as near as the nearest.
std::vector<Candidate> FindNear(Shop& shop, CellPos from, const std::vector<Facility*>& pieces) {
    if (pieces.empty()) {
        return {};
    }
    const PathNodes& nodes = shop.map.ways.FindPath(shop.map.cells.Clamp(from));
    std::vector<Candidate> candidates;
    for (Facility* piece : pieces) {
        // A piece without such a cell is left out, so the result can be empty although `pieces` is
        // not.
        const PathNode* beside = shop.map.ways.NearestRingCell(nodes, piece->anchor);
        if (beside) {
            candidates.push_back({piece, beside->cost / 10});
        }
    }
    std::ranges::stable_sort(candidates, {}, &Candidate::distance);
    size_t count = 0;
    for (const Candidate& candidate : candidates) {
        // Distances are cut to thirds before they are compared. With the nearest at 5, those up to
        // 8 are kept, 9 to 11 only while fewer than three are kept, and 12 ends the list.
        const int32_t further = candidate.distance / 3 - candidates[0].distance / 3;
        if (further > 2 || (further == 2 && count >= 3)) {
            break;
        }
        count++;
    }
    candidates.resize(count);
    return candidates;
}

template <class Test>
std::vector<Facility*> FindFinished(Shop& shop, Test test) {
    std::vector<Facility*> pieces;
    for (const std::shared_ptr<Facility>& piece : shop.map.PlacedObjects()) {
        if (piece->IsFinished() && std::invoke(test, piece->Record())) {
            pieces.push_back(piece.get());
        }
    }
    std::ranges::stable_sort(pieces, {}, &Facility::type);
    return pieces;
}

}  // namespace

Facility* ChooseNextFacility(Agent& guest, Shop& shop, bool drawnByDrinks) {
    const CharacterRecord& record = guest.Record(shop.records);
    const std::vector<Facility*> pieces = FindFinished(
        shop, [&](const FurnitureType& type) { return Attracts(guest, record, type); });
    const std::vector<Candidate> candidates = FindNear(shop, guest.Cell(), pieces);
    std::vector<int32_t> weights;
    for (const Candidate& candidate : candidates) {
        weights.push_back(WeightOf(guest, shop, *candidate.piece, drawnByDrinks));
    }
    const int choice = WeightedPick(shop.random, weights);
    // Weights and candidates share their index, so neither may be reordered alone.
    return choice < 0 ? nullptr : candidates[static_cast<size_t>(choice)].piece;
}

std::vector<const Facility*> FindNearDoors(Shop& shop) {
    const std::vector<Facility*> pieces = FindFinished(shop, &FurnitureType::CostsGuests);
    std::vector<const Facility*> near;
    for (const Facility* door : shop.map.FacilitiesOfKind(FurnitureType::Door)) {
        // A piece near two doors is listed twice.
        std::ranges::transform(FindNear(shop, door->anchor, pieces), std::back_inserter(near),
                               &Candidate::piece);
    }
    return near;
}

// Compares addresses, so `piece` must be the map's own object and not a copy.
bool IsNearDoor(Shop& shop, const Facility& piece) {
    return std::ranges::count(FindNearDoors(shop), &piece) > 0;
}

Facility* ChooseReception(Agent& guest, Shop& shop, Agent::LineMode mode, int longest) {
    constexpr int32_t StepsInTurn = 4;  // that he could go while one before him is served
    const auto countWaiting = [&](const Facility& reception) {
        return shop.people.CountWaiting(reception, mode, &guest);
    };
    std::vector<Facility*> receptions = shop.map.FacilitiesOfKind(FurnitureType::Reception);
    std::erase_if(receptions, [&](const Facility* reception) {
        return !reception->IsFinished() || countWaiting(*reception) >= longest;
    });
    return shop.people.FindBest(guest, receptions, [&](const Facility& reception, int32_t steps) {
        // Nobody waiting at 10 steps scores 10, two waiting at 3 steps score 11.
        return steps + StepsInTurn * countWaiting(reception);
    });
}

}  // namespace heron
