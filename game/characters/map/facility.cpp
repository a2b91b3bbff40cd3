/*
 * Works out where a piece lies, how people reach and use it, and what it shows, mostly from the
 * record of its type and its current frame. Cells are counted from the anchor, the lowest cell,
 * and pixel offsets from that cell's left top corner. The constructor gives lanes and cooks'
 * stations their extra parts; changing the type later does not by itself add or remove them.
 */
#include "game/characters/map/facility.h"

#include <algorithm>

#include "game/data/furniture_type.h"

namespace heron {

IntRect FootprintOf(const FurnitureType& type, int32_t frame, CellPos anchor) {
    const int width = type.FootprintWidth(frame);
    const int depth = type.FootprintDepth(frame);
    // The area reaches left and up from the anchor: at column 5, row 7 with width 2 and depth 3 it
    // covers columns 4 to 5 and rows 5 to 7.
    return {anchor.column - width + 1, anchor.row - depth + 1, width, depth};
}

std::vector<CellPos> FrontOf(const FurnitureType& type, int32_t frame, CellPos anchor) {
    std::vector<CellPos> front;
    const IntLists* sides = type.SideCosts(frame);
    const IntRect area = FootprintOf(type, frame, anchor);
    // The side lists follow the order of CellsOf, so i must advance with each cell. Cells found
    // here may lie outside the map; a type without side costs has no front.
    for (size_t i = 0; const CellPos cell : CellsOf(area)) {
        for (int side = 0; sides != nullptr && side < Direction::Count; ++side) {
            const CellPos next = cell.Neighbour(side);
            if (sides->at(i).at(static_cast<size_t>(side)) >= 0 && !Holds(area, next)) {
                front.push_back(next);
            }
        }
        ++i;
    }
    return front;
}

Facility::Facility(const RecordTables& allRecords, int32_t typeNumber, int32_t newFrame,
                   CellPos newAnchor)
    : type(typeNumber), frame(newFrame), anchor(newAnchor), records(allRecords) {
    const FurnitureType& record = Record();
    if (record.group == FurnitureType::Lane) {
        counter.emplace();
    } else if (record.group == FurnitureType::Station) {
        // One slot for each unit of capacity, all empty at first.
        slots.resize(static_cast<size_t>(record.capacity));
    }
}

bool Facility::IsStation() const {
    return Record().group == FurnitureType::Station;
}

IntPoint Facility::Center() const {
    const IntRect area = Footprint();
    const IntPoint first = CellCenter({area.x, area.y});
    const IntPoint last = CellCenter(anchor);
    // Halfway between the first and the last cell is the middle of the whole rectangle.
    return {(first.x + last.x) / 2, (first.y + last.y) / 2};
}

int Facility::Facing() const {
    return Record().FacingOfFrame(frame);
}

const std::vector<Place>& Facility::Places() const {
    return Record().Places(frame);
}

IntPoint Facility::PlacePoint(int place) const {
    const Place& spot = Places().at(static_cast<size_t>(place));
    const IntPoint corner = CellToPixel(anchor);
    return {corner.x + spot.x, corner.y + spot.y};
}

int Facility::FindPlace(int group, int skip) const {
    const std::vector<Place>& places = Places();
    for (size_t i = 0; i < places.size(); i++) {
        // The skip is only used up by places of the right group, so skip 1 finds the second of
        // them.
        if (places[i].group == group && skip-- == 0) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

int Facility::GuestCapacity() const {
    const auto places = std::ranges::count(Places(), 0, &Place::group);
    // Places of group 0 can raise the number above the record's capacity, but never lower it.
    return std::max(Record().capacity, static_cast<int32_t>(places));
}

IntPoint Facility::SeatPoint() const {
    // Does not look at whether there is a seat; ask HasSeat first.
    const IntPoint corner = CellToPixel(anchor);
    return {corner.x + seat.point.x, corner.y + seat.point.y};
}

int32_t Facility::Stat(int stat) const {
    return Record().StatTotal(static_cast<FurnitureType::Stat>(stat));
}

int32_t Facility::HeldValue() const {
    return IsFinished() ? Stat(FurnitureType::Quality) : 0;
}

void Facility::StartMark(Balloon icon, int32_t ticks, bool first) {
    for (Mark* mark : {&markA, &markB}) {
        // Marks that have run out are emptied here, since IsBusy looks only at the icon. A mark
        // still running in the chosen place is replaced.
        if (mark->IsOver()) {
            *mark = {};
        }
    }
    (first ? markA : markB) = {icon, 0, ticks};
}

int Facility::CountPlates() const {
    return static_cast<int>(
        std::ranges::count_if(slots, [](const Link<Plate>& plate) { return bool(plate); }));
}

int Facility::JointShape(const std::array<int, Direction::Count>& neighbours) {
    const auto [up, right, down, left] = neighbours;
    // Up with down and right with left are judged as pairs: a pair is not apart when its first
    // number is 0 or its second is one higher. In the order up, right, down, left, 3, 0, 5, 0
    // gives 3, while 1, 1, 0, 0 gives 1 and 3, 3, 0, 0 gives 0.
    const bool isApart = up != 0 && down != up + 1;
    const bool isFar = down == up + 2;
    if (right == 0 || left == right + 1) {
        return !isApart ? 4 : up == 1 || isFar ? 3 : 2;
    }
    const bool ends = right == 1 || left == right + 2;
    if (!isApart) {
        return ends ? 3 : 2;
    }
    return ends && (up == 1 || isFar) ? 1 : 0;
}

bool Facility::IsBusy() const {
    return !IsFinished() || markA.icon || markB.icon || !swings.empty() ||
           type == FurnitureType::Door || (type == FurnitureType::FestiveLights && frame != 0);
}

}  // namespace heron
