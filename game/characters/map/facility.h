#pragma once

#include <optional>
#include <vector>

#include "game/characters/map/cell_area.h"
#include "game/characters/map/counter.h"
#include "game/data/balloon.h"
#include "game/data/record_tables.h"

namespace heron {

struct Place;

// The cells of a piece of this type and frame that has `anchor` as its lowest one.
IntRect FootprintOf(const FurnitureType& type, int32_t frame, CellPos anchor);
// And beside it the cells from which people get to it.
std::vector<CellPos> FrontOf(const FurnitureType& type, int32_t frame, CellPos anchor);

// A piece that stands on the map: furniture, a lane segment, a door, a plot of land. MapGrid owns
// all pieces, places them and takes them away; everybody else keeps a Link.
//
// Who uses a piece is not kept here: ask the people. Only the worker is, since an employee stays
// with his station when it is moved.
class Facility : public std::enable_shared_from_this<Facility> {
  public:
    Facility(const RecordTables& allRecords, int32_t typeNumber, int32_t newFrame,
             CellPos newAnchor);

    int32_t type;            // its number
    int32_t frame;           // which picture: how it is turned, a lane's LaneShape, a tree's season
    CellPos anchor;          // its lowest cell, with the largest column and row
    int32_t buildTicks = 0;  // above 0 it is being built, and closed to everybody
    int32_t tier = 0;        // how good it was when somebody last looked, see GameTables::SizeTier
    int32_t variant = 0;     // of its picture
    Link<Agent> worker;      // the employee whose station this is, or none

    const FurnitureType& Record() const { return records.Furniture(type); }
    bool IsFinished() const { return buildTicks <= 0; }
    bool IsLane() const { return counter.has_value(); }
    bool IsStation() const;  // of a cook

    IntRect Footprint() const { return FootprintOf(Record(), frame, anchor); }
    bool Covers(CellPos cell) const { return Holds(Footprint(), cell); }
    IntPoint Center() const;  // of its cells, in pixels of the map
    int Facing() const;       // where it looks; a door looks out of the shop

    // Where people stand or sit at it; a place is named by its number. A lane piece has none: its
    // guest sits at SeatPoint.
    const std::vector<Place>& Places() const;
    IntPoint PlacePoint(int place) const;          // pixels of the map
    int FindPlace(int group, int skip = 0) const;  // of Place::Group; -1 = none
    int GuestCapacity() const;                     // how many can use it at once

    // A lane piece has a seat while there is floor of the shop on its outer side, and serves there
    // as soon as it is finished.
    bool HasSeat() const { return seat.exists; }
    bool IsServing() const { return HasSeat() && IsFinished(); }
    int SeatFacing() const { return seat.facing; }  // of its guest
    IntPoint SeatPoint() const;                     // pixels of the map

    // How good it is for guests, with what goods added to its type; see FurnitureType::Stat.
    int32_t Stat(int stat) const;
    int32_t HeldValue() const;

    // A sign over it for so many ticks. The first one hides the second.
    struct Mark {
        std::optional<Balloon> icon{};
        int32_t elapsed = 0;
        int32_t duration = 0;

        bool IsOver() const { return !icon || elapsed >= duration; }
    };
    void StartMark(Balloon icon, int32_t ticks, bool first);
    Mark markA;
    Mark markB;

    // An opening or closing door, else none.
    struct Swing {
        int32_t open = 0;    // up to 40
        int32_t change = 1;  // a tick
    };
    std::vector<Swing> swings;

    std::vector<std::vector<int32_t>> items;  // numbers that people leave at its places

    std::optional<Counter> counter;  // of a lane piece
    std::vector<Link<Plate>> slots;  // of a cook's station: a plate or none in each
    int CountPlates() const;         // in its slots

    // How a piece joins what lies round it, 0 to 4, by the numbers of its neighbours in the order
    // of the directions. 0 is alone; a neighbour one or two above its opposite continues it.
    static int JointShape(const std::array<int, Direction::Count>& neighbours);

    // True while something about it changes with each tick.
    bool IsBusy() const;

  private:
    friend class MapGrid;

    struct Seat {
        bool exists = false;
        int32_t facing = -1;
        IntPoint point{};  // from the left top of the cell
    };

    const RecordTables& records;
    Seat seat;
};

}  // namespace heron
