/*
 * Writes the people of the map to a save and reads them back, with the same code for both
 * directions: fields pass through a FieldStream, and what only loading needs stands behind
 * IsLoading. Pointers go as numbers in lists, or as a cell and a number. People are read before
 * the map, so their links to pieces and to plates on pieces wait in lateLinks until FinishLoad
 * runs them, while orders, read after the map, look theirs up at once. The order of the field
 * calls is the format: moving, adding or dropping one shifts all that follows.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "framework/data/codec/data_format_exception.h"
#include "game/characters/action.h"
#include "game/characters/people.h"
#include "game/data/furniture_type.h"
#include "game/data/record_keeper.h"

namespace heron {

namespace {

using Range = FieldStream::Range;

constexpr Range Count{-1000000, 1000000, true};  // more than anything here ever counts
constexpr Range Byte{-1, 127};                   // a number in a list, or none

// With one overload for owners and one for links, NumberIn and At work on lists of either kind.
template <class T>
T* Raw(const std::shared_ptr<T>& thing) {
    return thing.get();
}
template <class T>
T* Raw(const Link<T>& thing) {
    return thing.Get();
}

// Gives -1 for null and for a thing that is not in the list. The test of thing matters although
// the search has run: a list of links may hold empty ones, and null would match the first of them.
template <class List, class T>
int32_t NumberIn(const List& list, const T* thing) {
    const auto found =
        std::ranges::find_if(list, [&](const auto& other) { return Raw(other) == thing; });
    return thing && found != list.end() ? static_cast<int32_t>(found - list.begin()) : -1;
}

// The reverse of NumberIn: a negative number gives null, one past the end throws. In a list of
// three, 0 to 2 are found and 3 is an error.
template <class List>
auto* At(const List& list, int32_t number) {
    if (number >= static_cast<int32_t>(list.size())) {
        throw DataFormatException("a person names something that is not there");
    }
    return number < 0 ? nullptr : Raw(list[static_cast<size_t>(number)]);
}

// The plates that ride on a lane piece or stand in a station.
const std::vector<Link<Plate>>& PlatesOf(const Facility& piece) {
    return piece.IsLane() ? piece.counter->plates : piece.slots;
}

// Only half of a gauge, because the format orders the two gauges of a person differently: mood has
// rest and ticks before this half, meter has them after it.
void GaugeTail(FieldStream& fields, Gauge& gauge) {
    fields.Int32(gauge.points, Count);
    fields.Int32(gauge.need, Count);
}

}  // namespace

// A plate is named by the piece on which it is, and its number there.
struct People::PlatePlace {
    CellPos cell;
    int32_t number = 0;

    PlatePlace() = default;
    // The plate has to be on a piece, as piece is followed without a test; both callers make sure
    // of that first.
    explicit PlatePlace(const Plate& plate)
        : cell(plate.piece->anchor), number(NumberIn(PlatesOf(*plate.piece), &plate)) {}

    void Fields(FieldStream& fields) {
        fields.Int16(cell.column, cell.row);
        fields.UInt8(number);
    }
    // Looks at the map as it is at the moment of the call, so while loading it works only once the
    // pieces and their plates have been read.
    Plate* Find(const MapGrid& map) const {
        const Facility* piece = map.cells.FacilityAt(cell);
        if (!piece) {
            throw DataFormatException("a plate on nothing");
        }
        return At(PlatesOf(*piece), number);
    }
};

// A plate in hand is on no piece that could name it, so its own fields are saved with the person.
// One on a piece is saved as its place only, and the link is found again later.
void People::HeldPlateField(FieldStream& fields, Link<Plate>& plate) {
    enum Kind { None, InHand, OnPiece };
    int32_t kind = !plate ? None : plate->piece ? OnPiece : InHand;
    fields.UInt8(kind, {None, OnPiece});
    if (kind == InHand) {
        if (fields.IsLoading()) {
            // Made at once and not through lateLinks, because its fields come next in the stream.
            plate = &shop.map.lanes.MakePlate(nullptr, Plate::New, 0);
        }
        plate->Fields(fields, shop.dishes, shop.map.guestField);
    } else if (kind == OnPiece) {
        PlatePlace place = plate ? PlatePlace(*plate) : PlatePlace();
        place.Fields(fields);
        if (fields.IsLoading()) {
            // The place is copied, but the link is captured by reference: the person must stay at
            // the same address until FinishLoad. The list of persons holds pointers, so it may
            // grow meanwhile.
            lateLinks.Add([this, place, &plate] { plate = place.Find(shop.map); });
        }
    }
}

// Saves a piece as its number among the placed objects, -1 for none and -2 for one that is gone
// without the person having noticed.
void People::PieceField(FieldStream& fields, Link<Facility>& piece) {
    constexpr int32_t Lost = -2;  // he has yet to notice
    int32_t number = piece.IsLost() ? Lost : NumberIn(shop.map.PlacedObjects(), piece.Get());
    fields.Int16(number, {Lost, std::numeric_limits<int16_t>::max()});
    if (!fields.IsLoading()) {
        return;
    }
    if (number == Lost) {
        // This piece dies at the end of the statement and leaves a link that has lost its target,
        // as it was when saved. A plain null would read as never having had one.
        piece = std::make_shared<Facility>(shop.records, FurnitureType::Door, 0, CellPos()).get();
        return;
    }
    lateLinks.Add([this, number, &piece] { piece = At(shop.map.PlacedObjects(), number); });
}

// The list is captured by reference and searched only when lateLinks runs, so it may still be
// filled after this call but has to outlive it.
void People::PersonField(FieldStream& fields, const List& list, Link<Agent>& person) {
    int32_t number = NumberIn(list, person.Get());
    fields.Int16(number, {-1, std::numeric_limits<int16_t>::max()});
    if (fields.IsLoading()) {
        lateLinks.Add([number, &list, &person] { person = At(list, number); });
    }
}

void People::ReservationFields(FieldStream& fields, Agent& person) {
    Agent::Reservation& place = person.reservation;
    fields.Int16(person.stayMode, {0, 1});
    // Removed itself is outside the range: a person in that state does not belong in a save.
    fields.UInt8(person.activity, {0, Agent::Removed - 1});
    fields.Int8(place.mode, {-1, Agent::ToAskForSeat});
    fields.Int8(place.cell.column, Byte);
    fields.Int8(place.cell.row, Byte);
    fields.Int16(place.type, {-1, std::numeric_limits<int16_t>::max()});
    fields.Int8(place.facing, {-1, Direction::Left});
    fields.Int8(place.linePos, Byte);
    fields.Int8(place.seatIndex, Byte);
    fields.Int8(place.slotIndex, Byte);
}

// A save has one flag for each kind of furniture known when it was made, so that number is read,
// whatever the records hold now.
void People::SeenFields(FieldStream& fields, Agent& person) const {
    person.seenFlags.resize(fields.IsLoading() ? shop.keeper.LoadedCounts().furniture
                                               : shop.records.furniture.size());
    for (size_t type = 0; type < person.seenFlags.size(); type++) {
        bool seen = person.seenFlags[type];
        fields.Bool(seen);
        person.seenFlags[type] = seen;
    }
    // Fits the flags to the present records. With 3 kinds in the save and 5 now, the two new ones
    // count as not seen; with fewer now, the surplus is dropped after it has been read.
    person.seenFlags.resize(shop.records.furniture.size());
}

void People::PersonFields(FieldStream& fields, Agent& person) {
    constexpr float Farthest = 100000;
    // Old saves have positions and speeds as whole ten-thousandths, so 25000 is read as 2.5.
    // Saving uses floats whatever this word says.
    const bool isOld = fields.IsLoading() && shop.words[StateWord::OldPositions] == 1;
    const auto position = [&](float& value) {
        if (isOld) {
            int32_t tenThousandths = 0;
            fields.Int32(tenThousandths);
            value = static_cast<float>(tenThousandths) / 10000;
        } else {
            fields.Float(value);
        }
        if (std::abs(value) > Farthest) {
            throw DataFormatException("a person far off the map");
        }
    };
    const auto counters = [&](auto&... values) { (fields.Int32(values, Count), ...); };
    int32_t unused = 0;

    // The highest int32 is left out, in step with the wrap of the next id in FinishLoad.
    fields.Int32(person.id, {0, std::numeric_limits<int32_t>::max() - 1});
    fields.Int16(person.typeIndex, {0, static_cast<int64_t>(shop.records.characters.size()) - 1});
    fields.UInt8(person.group, {Agent::Staff, Agent::Guest});
    position(person.posX);
    position(person.posY);
    fields.Int8(person.routeIndex, Byte);
    position(person.velX);
    position(person.velY);
    fields.UInt8(person.facing, {0, Direction::Left});
    fields.Int32(person.pose, {0, std::numeric_limits<int32_t>::max() / 2, true});
    fields.Int32(person.stateFlags, person.tag);
    counters(person.wanted, person.mood.rest, person.mood.ticks);
    GaugeTail(fields, person.mood);
    counters(person.idleSteps, person.servedCount);
    GaugeTail(fields, person.meter);
    counters(person.meter.rest, person.meter.ticks, person.guestMode, person.impatience,
             person.lastSale, person.salePending, person.phase, person.stamina, person.fullness,
             person.workTick);
    for (Link<Facility>* piece :
         {&person.target, &person.nextTarget, &person.seat, &person.seatPart}) {
        PieceField(fields, *piece);
    }
    // Queued after the links of the four pieces, since nextTarget is not known before its own
    // action has run.
    lateLinks.Add([&person] {
        if (person.nextTarget && !person.nextTarget->IsLane()) {
            throw DataFormatException("a guest with a seat that is none");
        }
    });
    ReservationFields(fields, person);
    fields.Int32(person.wallet, {0, std::numeric_limits<int32_t>::max() / 2, true});
    counters(person.tip, person.visitCount);
    fields.List(person.emptyPlates, [&](int32_t& colour) { fields.Int32(colour, {0, 7}); });
    HeldPlateField(fields, person.heldPlate);
    counters(person.effectTimer);

    // The dish takes two places in the format, and one link serves both.
    shop.dishes.LinkField(fields, person.currentDish);
    shop.dishes.LinkField(fields, person.currentDish);
    shop.dishes.LinkField(fields, person.order);
    counters(person.portionsLeft);
    shop.dishes.LinkField(fields, person.orderedDish);
    counters(person.timeUnit, person.patienceBonus);
    // Places that nothing here uses: saved as 0, and as -1 for none. Loading reads them only to
    // stay in step with the stream.
    fields.UInt8(unused, unused, unused);
    int32_t none = -1;
    fields.Int32(none);
    fields.UInt8(unused, unused);
    fields.List(person.bills, [&](Agent::Bill& bill) {
        // Prices are kept in tens, so 1285 goes as 128 and becomes 1280. The price is set when
        // saving too, so the bill in play agrees with the saved one.
        int32_t tens = bill.price / 10;
        shop.dishes.LinkField(fields, bill.dish);
        fields.UInt8(bill.liking);
        fields.Int16(tens, bill.loyaltyGain);
        bill.price = tens * 10;
    });
    fields.Int32(unused);
    counters(person.restDelay);
    fields.Int32(person.pace, {0, 2});
    fields.Bool(person.hasReacted);
    std::vector<std::array<int32_t, 4>> groups;  // old saves have some
    // Saved empty, as nothing fills the list but loading; what an old save has is read to get past
    // it and dropped.
    fields.List<uint8_t>(groups, [&](std::array<int32_t, 4>& group) {
        fields.Int16(group[0], group[1], group[2], group[3]);
    });
    SeenFields(fields, person);
    fields.List(person.actions, [&](Action& action) { action.Fields(fields); });
}

// Needs the guests, the staff and the map in place, because each link is resolved on the spot.
void People::OrderFields(FieldStream& fields, Order& order) {
    enum Kind { OnLane, InHand, InStation, Lost };
    const auto person = [&](const List& list, Link<Agent>& link) {
        int32_t number = NumberIn(list, link.Get());
        // With four cooks the range is -1 to 3, with none just -1. On saving, a link to somebody
        // who is not in the list becomes null here.
        fields.Int32(number, {-1, static_cast<int64_t>(list.size()) - 1});
        link = At(list, number);
    };
    person(Guests(), order.guest);
    person(Staff(), order.cook);
    bool hasPlate(order.plate);
    fields.Bool(hasPlate);
    if (!hasPlate) {
        return;
    }
    // Stays Lost when loading until the stream gives the kind. A plate of kind Lost has nothing
    // more in the save, and the loaded order is left without one.
    int32_t kind = Lost;
    PlatePlace place;
    Link<Agent> holder;
    if (order.plate && order.plate->piece) {
        kind = order.plate->piece->IsLane() ? OnLane : InStation;
        place = PlatePlace(*order.plate);
    } else if (order.plate) {
        // A plate without a piece may be in the hand of any employee, not just the cook of this
        // order, so the whole staff is searched.
        const auto found = std::ranges::find_if(
            Staff(), [&](const auto& cook) { return cook->heldPlate == order.plate; });
        kind = found == Staff().end() ? Lost : InHand;
        holder = found == Staff().end() ? nullptr : found->get();
    }
    fields.UInt8(kind, {OnLane, Lost});
    if (kind == InHand) {
        int32_t number = NumberIn(Staff(), holder.Get());
        fields.Int16(number, {0, static_cast<int64_t>(Staff().size()) - 1});
        // Works because HeldPlateField has made plates in hand while the persons were read.
        order.plate = At(Staff(), number)->heldPlate;
    } else if (kind != Lost) {
        place.Fields(fields);
        order.plate = place.Find(shop.map);
    }
}

std::vector<SavedSection> People::Sections() {
    return {{1,
             [this](FieldStream& fields) {
                 if (fields.IsLoading()) {
                     Reset();
                 }
                 fields.List(persons, [&](std::shared_ptr<Agent>& person) {
                     // Loading finds empty entries and makes the persons; saving keeps those that
                     // are there.
                     person = person ? person : std::make_shared<Agent>();
                     PersonFields(fields, *person);
                 });
                 if (fields.IsLoading()) {
                     for (const std::shared_ptr<Agent>& person : persons) {
                         GiveLooks(*person);
                         // Filled in the order of persons, which keeps the numbers valid by which
                         // orders name guests and staff.
                         byGroup.at(person->group).push_back(person);
                         person->RecordTrail();
                     }
                 }
             }},
            {3,
             [this](FieldStream& fields) {
                 fields.List(waitingForSeat, [&](Link<Agent>& guest) {
                     int32_t number = NumberIn(persons, guest.Get());
                     fields.Int32(number, {-1, static_cast<int64_t>(persons.size()) - 1});
                     guest = At(persons, number);
                 });
                 if (fields.IsLoading()) {  // who had left names nobody
                     std::erase_if(waitingForSeat, [](const auto& guest) { return !guest; });
                 }
             }},
            {21,
             [this](FieldStream& fields) {
                 fields.List<uint8_t>(orders, [&](Order& order) { OrderFields(fields, order); });
             }},
            {SavedSection::Passing, [this](FieldStream& fields) {
                 if (!fields.AtEnd()) {
                     fields.List(sparks, [&](Spark& spark) {
                         fields.Int32(spark.value, {0, DishValueCount - 1});
                         fields.Int32(spark.amount, {0, 1000000, true});
                     });
                 }
                 // Replaces the looks that GiveLooks chose in the first section. Older saves have
                 // none and keep those.
                 if (fields.Since(SaveForm::Dressed)) {
                     const auto last = static_cast<int64_t>(shop.records.characters.size()) - 1;
                     for (const std::shared_ptr<Agent>& person : persons) {
                         fields.Int16(person->looks, {0, last});
                     }
                 }
             }}};
}

void People::FinishLoad() {
    lateLinks.Run();
    // Cleared only now because PersonFields needs it while reading; the next save has floats.
    shop.words[StateWord::OldPositions] = 0;
    int32_t& next = shop.words[StateWord::NextPersonId];
    // Brings the next id into the range that PersonFields accepts: -5 becomes 0, and so does the
    // highest int32. An id that is already taken is then replaced.
    next = std::max(next, 0) % std::numeric_limits<int32_t>::max();
    if (FindPerson(next)) {
        FindNextId();
    }
}

}  // namespace heron
