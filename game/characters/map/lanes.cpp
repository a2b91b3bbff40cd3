/*
 * Owns the plates, sorts the lane pieces into chains and moves the plates of closed chains one
 * step per Tick. Where a plate is gets recorded twice, in the plate's own link and in the list or
 * slot of the piece, so PutOnLane, PutIntoStation, TakeOff and Tick keep both in step. The plates
 * of a lane piece stay sorted by position, which the gap and movement code relies on. After a
 * change of lane pieces FindChains has to run first, then ResetFacilityLinks, which walks the
 * chains it found.
 */
#include "game/characters/map/lanes.h"

#include <algorithm>

#include "game/data/furniture_type.h"

namespace heron {

Lanes::Lanes(CellTable& mapCells, Dishes& allDishes, StateWords& stateWords)
    : cells(mapCells), dishes(allDishes), words(stateWords) {}

// Goes by the plate's state, so plates on a row that stands still count too.
int Lanes::CountOnLoops(const Dish& dish) const {
    return static_cast<int>(std::ranges::count_if(plates, [&](const std::shared_ptr<Plate>& plate) {
        return plate->state == Plate::Riding && plate->dish.get() == &dish;
    }));
}

void Lanes::Reset() {
    chains.clear();
    plates.clear();
}

// The plate is on no piece yet. The list holds it, so the reference is good until Remove or
// Discard.
Plate& Lanes::MakePlate(const DishPtr& dish, Plate::State state, int32_t marks) {
    const auto plate = std::make_shared<Plate>();
    plate->dish = dish;
    plate->state = state;
    plate->marks = marks | (dishes.IsMarked(dish) ? Plate::OnStand : 0);
    plates.push_back(plate);
    return *plate;
}

bool Lanes::PutIntoStation(Plate& plate, Facility& station) {
    // The slot is sought before the plate is taken off, so a full station leaves it where it was.
    // TakeOff only blanks slots and never shortens the list, which keeps `slot` valid.
    const auto slot =
        std::ranges::find_if(station.slots, [](const Link<Plate>& other) { return !other; });
    if (slot == station.slots.end()) {
        return false;
    }
    TakeOff(plate);
    *slot = &plate;
    plate.piece = &station;
    return true;
}

bool Lanes::IsGapFree(const Facility& piece, int position, std::span<const Claim> claims) const {
    // Each piece with what has to be added to positions on it to count them from this one.
    struct Stretch {
        const Facility* piece;
        int offset;
    };
    // Plates on the neighbours can be too near as well. For position 1, a plate two steps before
    // the end of the previous piece counts as -2, which is 3 away and less than PlateGap. Outside
    // a loop both neighbours are null and only the piece itself is searched.
    const std::array<Stretch, 3> stretches{
        {{&piece, 0}, {Previous(piece), -LaneShape::Length}, {Next(piece), LaneShape::Length}}};
    // A distance of exactly PlateGap is enough.
    const auto isFar = [&](int other) { return MathUtil::Abs(other - position) >= PlateGap; };
    for (const Stretch& stretch : stretches) {
        if (stretch.piece == nullptr) {
            continue;
        }
        for (const Link<Plate>& plate : stretch.piece->counter->plates) {
            if (!isFar(plate->position + stretch.offset)) {
                return false;
            }
        }
        for (const Claim& claim : claims) {
            if (claim.cell == stretch.piece->anchor && !isFar(claim.position + stretch.offset)) {
                return false;
            }
        }
    }
    return true;
}

// Works because the plates are sorted: the next one on the way is the next in the list, or the
// first of the following piece. For a plate two steps before the end, one at 3 on the next piece
// is 5 away and no break; one at 4 is 6 away and is.
bool Lanes::IsRouteBreakAt(const Facility& piece, size_t number) const {
    const std::vector<Link<Plate>>& here = piece.counter.value().plates;
    const int position = here.at(number)->position;
    if (number + 1 < here.size()) {
        return here[number + 1]->position - position > PlateGap;
    }
    const Facility* next = Next(piece);
    return next == nullptr || next->counter->plates.empty() ||
           next->counter->plates.front()->position + LaneShape::Length - position > PlateGap;
}

void Lanes::PutOnLane(Plate& plate, Facility& piece, int position) {
    // First of all, since the plate may already ride on this very piece, and erasing it later
    // would spoil `place`. Whether there is room is not checked here; IsGapFree answers that.
    TakeOff(plate);
    std::vector<Link<Plate>>& riding = piece.counter.value().plates;
    const auto place = std::ranges::find_if(
        riding, [&](const Link<Plate>& other) { return other->position >= position; });
    riding.insert(place, &plate);
    plate.piece = &piece;
    plate.position = position;
    plate.state = Plate::Riding;
}

void Lanes::TakeOff(Plate& plate) {
    Facility* piece = plate.piece.Get();
    plate.piece = nullptr;
    if (piece == nullptr) {
        return;
    }
    if (piece->IsLane()) {
        std::erase(piece->counter->plates, &plate);
    }
    // The slot stays and becomes empty, so a station keeps its number of places.
    std::ranges::replace(piece->slots, Link<Plate>(&plate), Link<Plate>());
}

void Lanes::Discard(Plate& plate) {
    Discard(plate, words[StateWord::Phase] == Closing);
}

void Lanes::Discard(Plate& plate, bool keepDish) {
    plate.state = Plate::Discarded;
    words[StateWord::PlatesThrown]++;
    // Has to come before Remove, which may destroy the plate along with its link to the dish.
    if (keepDish && plate.Has(Plate::HasFood)) {
        dishes.leftOver.push_back(plate.dish);
    }
    Remove(plate);
}

void Lanes::DiscardAll(const Facility& piece) {
    DiscardAll(piece, words[StateWord::Phase] == Closing);
}

void Lanes::DiscardAll(const Facility& piece, bool keepDishes) {
    // A copy, because each Discard takes its plate out of the list that would otherwise be walked.
    const std::vector<Link<Plate>> here = piece.IsLane() ? piece.counter->plates : piece.slots;
    for (const Link<Plate>& plate : here) {
        if (plate) {
            Discard(*plate, keepDishes);
        }
    }
}

// Dishes are kept in the order of their places on the map, which is the same in a loaded game.
void Lanes::ClearForNight() {
    // Plates in somebody's hand have no piece and are left alone.
    std::vector<const Facility*> pieces;
    for (const std::shared_ptr<Plate>& plate : plates) {
        if (plate->piece) {
            pieces.push_back(plate->piece.Get());
        }
    }
    // A piece is listed once for each of its plates. Sorting by place brings these entries
    // together for unique to drop, and does not depend on addresses.
    std::ranges::sort(pieces, {}, [](const Facility* piece) {
        return std::pair(piece->anchor.row, piece->anchor.column);
    });
    const auto [end, last] = std::ranges::unique(pieces);
    pieces.erase(end, last);
    for (const Facility* piece : pieces) {
        DiscardAll(*piece, true);
    }
}

void Lanes::Remove(Plate& plate) {
    // Before the erase, after which the plate may no longer exist. Callers must not touch it
    // afterwards either.
    TakeOff(plate);
    std::erase_if(plates,
                  [&](const std::shared_ptr<Plate>& other) { return other.get() == &plate; });
}

// Null for a piece in no chain and for one in an open row. The neighbours, the length and the fill
// all go through here, so they treat a row as having no loop.
const Lanes::Chain* Lanes::LoopOf(const Facility& piece) const {
    const int32_t number = piece.counter.value().chain;
    const Chain* chain = number == -1 ? nullptr : &chains.at(static_cast<size_t>(number));
    return chain != nullptr && chain->isClosed ? chain : nullptr;
}

Facility* Lanes::Neighbour(const Facility& piece, int step) const {
    const Chain* loop = LoopOf(piece);
    if (loop == nullptr) {
        return nullptr;
    }
    const size_t count = loop->pieces.size();
    // Adding the count before the remainder lets a step of -1 wrap: in a loop of 8, place 0 gives
    // 7.
    return loop->pieces[(static_cast<size_t>(piece.counter->place + step) + count) % count].Get();
}

int Lanes::Length(const Facility& piece) const {
    const Chain* loop = LoopOf(piece);
    return loop == nullptr ? 0 : static_cast<int>(loop->pieces.size());
}

int Lanes::ChainFill(const Facility& piece) const {
    const Chain* loop = LoopOf(piece);
    if (loop == nullptr) {
        return 0;
    }
    size_t count = 0;
    for (const Link<Facility>& other : loop->pieces) {
        count += other->counter->plates.size();
    }
    // Multiplied before dividing, and rounded down. If the loop has room for 24 plates, 6 give 600
    // / 24 = 25 and 7 give 29.
    return static_cast<int>(count) * 100 / (Length(piece) * LaneShape::Length / PlateGap);
}

int Lanes::CountOnLoop(const Facility& piece, const DishPtr& dish) const {
    const Chain* loop = LoopOf(piece);
    int count = 0;
    if (loop != nullptr) {
        for (const Link<Facility>& other : loop->pieces) {
            for (const Link<Plate>& plate : other->counter->plates) {
                count += plate->dish == dish ? 1 : 0;
            }
        }
    }
    return count;
}

Facility* Lanes::CounterOf(const Facility& station) const {
    return CounterBefore(station.anchor, station.Facing());
}

Facility* Lanes::CounterBefore(CellPos station, int facing) const {
    Facility* piece = cells.FacilityAt(station.Neighbour(facing));
    return piece != nullptr && piece->IsLane() ? piece : nullptr;
}

// The plate must be on a lane piece; one in a hand has no piece to start from.
IntPoint Lanes::PointOf(const Plate& plate) {
    const Facility& piece = *plate.piece;
    const IntPoint corner = CellToPixel(piece.anchor);
    const IntPoint point = LaneShape::PlatePoint(piece.frame, plate.position);
    return {corner.x + point.x, corner.y + point.y};
}

void Lanes::BeginBusinessDay() {
    words[StateWord::PlatesThrown] = 0;
}

void Lanes::Tick() {
    for (const Chain& chain : chains) {
        if (!chain.isClosed) {
            continue;
        }
        // The plate that leaves one piece enters the next, which has moved its own by then.
        Plate* entering = nullptr;
        const auto enter = [&](Facility& piece) {
            if (entering != nullptr) {
                entering->position = 0;
                entering->piece = &piece;
                std::vector<Link<Plate>>& riding = piece.counter->plates;
                riding.insert(riding.begin(), entering);
            }
        };
        for (const Link<Facility>& piece : chain.pieces) {
            std::vector<Link<Plate>>& riding = piece->counter->plates;
            for (const Link<Plate>& plate : riding) {
                plate->position++;
            }
            Plate* leaving = nullptr;
            // The last plate is the foremost, and as plates keep their distance and move a single
            // step, no more than one can leave a piece per tick.
            if (!riding.empty() && riding.back()->position >= LaneShape::Length) {
                leaving = riding.back().Get();
                riding.pop_back();
            }
            // The plate from the piece before enters only after this piece's own have moved, so it
            // is not moved twice. It goes to the front of the list, which keeps the order.
            enter(*piece);
            entering = leaving;
        }
        // What left the last piece closes the circle; the first piece had moved before anything
        // could enter it.
        enter(*chain.pieces.front());
    }
}

// The piece into which plates go from this one, if the two fit together.
Facility* Lanes::Follower(const Facility& piece) const {
    // Both sides must agree. A piece that merely points at the side of another lane has no
    // follower.
    Facility* next = cells.FacilityAt(piece.anchor.Moved(LaneShape::Next(piece.frame)));
    return next != nullptr && next->IsLane() &&
                   next->anchor.Moved(LaneShape::Previous(next->frame)) == piece.anchor
               ? next
               : nullptr;
}

void Lanes::FindChains(std::span<const std::shared_ptr<Facility>> pieces) {
    chains.clear();
    for (const std::shared_ptr<Facility>& piece : pieces) {
        if (piece->IsLane()) {
            piece->counter->chain = -1;
        }
    }
    for (const std::shared_ptr<Facility>& first : pieces) {
        if (!first->IsLane() || first->counter->chain != -1) {
            continue;
        }
        Chain chain;
        Facility* piece = first.get();
        // Stops at a dead end or at a piece that has a number already. An open row can come out in
        // parts: if the list starts with the middle of A, B, C, then B and C form one chain and A
        // another. Neither is closed, so nothing moves on them.
        while (piece != nullptr && piece->counter->chain == -1) {
            // The index that this chain will have once it is added below.
            piece->counter->chain = static_cast<int32_t>(chains.size());
            piece->counter->place = static_cast<int32_t>(chain.pieces.size());
            chain.pieces.emplace_back(piece);
            piece = Follower(*piece);
        }
        chain.isClosed = piece == first.get();
        chains.push_back(chain);
    }
}

void Lanes::ResetFacilityLinks(std::span<const std::shared_ptr<Facility>> pieces) {
    for (const std::shared_ptr<Facility>& piece : pieces) {
        if (piece->IsLane()) {
            // Stays -1 where no station is reached: in loops without one, and in open rows except
            // right before a station.
            piece->counter->sinceStation = -1;
        }
    }
    for (const std::shared_ptr<Facility>& station : pieces) {
        if (station->IsStation()) {
            Facility* piece = CounterOf(*station);
            if (piece != nullptr) {
                piece->counter->sinceStation = 0;
            }
        }
    }
    for (const Chain& chain : chains) {
        const std::vector<Link<Facility>>& loop = chain.pieces;
        const auto first = std::ranges::find_if(
            loop, [](const Link<Facility>& piece) { return piece->counter->sinceStation == 0; });
        if (!chain.isClosed || first == loop.end()) {
            continue;
        }
        // The count starts at a piece with a station, so that it is right across the end of the
        // list too. With stations at places 1 and 4 of 6, places 1 to 5 get 0, 1, 2, 0, 1 and
        // place 0 gets 2.
        int32_t count = 0;
        for (size_t i = 0; i < loop.size(); i++) {
            const size_t offset = static_cast<size_t>(first - loop.begin());
            Counter& counter = *loop[(offset + i) % loop.size()]->counter;
            count = counter.sinceStation == 0 ? 0 : count + 1;
            counter.sinceStation = count;
        }
    }
}

}  // namespace heron
