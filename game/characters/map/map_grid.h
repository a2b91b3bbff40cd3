#pragma once

#include <functional>

#include "framework/core/maths/random_source.h"
#include "game/characters/map/facility_list.h"
#include "game/characters/map/lanes.h"
#include "game/characters/map/path_search.h"
#include "game/characters/map/start_map.h"
#include "game/data/event_log.h"
#include "game/data/game_calendar.h"
#include "game/data/saved_section.h"

namespace heron {

class Notices;

// The map of the shop and its street: what stands where, the lanes with their plates, the ways
// between, the places where guests come in. It knows no people.
//
// A piece that is taken away, or built over, is gone at once, and links to it are lost: whoever
// walked to it or sat at it finds that out with Link::IsLost before he acts next. A lane piece may
// also stop serving without going (Facility::IsServing). A piece that is moved comes back as a new
// one that keeps its worker.
class MapGrid {
  public:
    MapGrid(RecordTables& allRecords, Dishes& allDishes, StateWords& stateWords, EventLog& eventLog,
            Notices& shopNotices, GameCalendar& gameCalendar, RandomSource& randomSource);

    CellTable cells;
    PathSearch ways;
    Lanes lanes;

    // A new map. Without `everything` the land that a save holds stays bare, for the save to fill.
    void Begin(const StartMap& start, bool everything = true);

    // All pieces in the order in which they were built, or those of one kind, group or flag.
    const std::vector<std::shared_ptr<Facility>>& PlacedObjects() const { return pieces.All(); }
    std::vector<Facility*> FacilitiesOfKind(int32_t type) const { return pieces.OfKind(type); }
    std::vector<Facility*> FacilitiesOfGroup(int32_t group) const { return pieces.OfGroup(group); }
    std::vector<Facility*> FacilitiesWithFlag(int32_t flags) const {
        return pieces.WithFlag(flags);
    }

    // Where somebody stands who waits for a piece, in pixels of the map; place 0 is where he is
    // served. At a reception those who ask for a seat (mode 2) stand beside those who pay.
    IntPoint LineSpot(const Facility& piece, int mode, int place) const;

    // Puts something down with its lowest cell on `anchor`. What stands there goes, but a floor is
    // laid below it. Null for floors and walls, which become part of their cell; anything else has
    // to be built first, unless it is to stand there `atOnce`. Whether it may is a question for
    // PlacementCheck; std::out_of_range beyond the edge of the map.
    Facility* PlaceObject(int32_t type, int32_t frame, CellPos anchor, bool atOnce = false);

    // Takes away what stands on a cell, the whole piece. Its floors come back, and behind a door
    // the wall; `pave` puts paving on cells that would be bare.
    void RemoveObject(CellPos cell, bool pave = false);

    // Changes the floor of a cell, and leaves alone what stands on it.
    void LayFloor(CellPos cell, int32_t type);

    // The floors under what stands on a cell, of which the first one shows, and comes back when the
    // cell is cleared. std::out_of_range for a place that the list does not have.
    void InsertAttachment(CellPos cell, size_t place, MapCell::Attachment floor);
    void RemoveAttachment(CellPos cell, size_t place);

    // Whether the player can move away what is on a cell: not a floor, a wall, a plot without a
    // fence beside it, nor the test kitchen while somebody works there.
    bool IsUsable(CellPos cell) const;
    bool isInventing = false;  // somebody does; whoever runs the test kitchen says so

    // Moves or turns a piece; whatever it holds besides plates and guests moves along.
    Facility& MoveObject(Facility& piece, int32_t frame, CellPos anchor);

    // Plots of land that the player may open, see StateWord::Plots.
    void GiveLand(int32_t plots);
    // Makes a plot part of the shop: the walls move outwards round it. It uses up one of those.
    void OpenArea(Facility& plot);

    // Many changes at once: the map is put in order after the last of them.
    void ChangeMany(const std::function<void()>& changes);

    // The box of cells that the walls enclose, walls included.
    struct Span {
        int32_t minColumn = 0;
        int32_t minRow = 0;
        int32_t maxColumn = -1;
        int32_t maxRow = -1;

        bool Holds(CellPos cell) const {
            return cell.column >= minColumn && cell.column <= maxColumn && cell.row >= minRow &&
                   cell.row <= maxRow;
        }
        bool operator==(const Span&) const = default;
    };
    const Span& CellSpan() const { return cellSpan; }
    const IntRect& ViewRect() const { return viewRect; }  // what is drawn, in pixels of the map

    // Changes with everything that a picture of the map would show differently.
    int32_t Revision() const { return revision; }

    // Where guests come in, and where they leave.
    std::vector<AreaNode>& AreaNodes() { return areaNodes; }
    const std::vector<StreetEnd>& Exits() const { return exits; }

    int32_t StoragePlaces() const;  // for dishes, in the finished cold stores
    int32_t CountSeats() const;

    // What guests come for, seats and finished things, but find no way to from the street, as if
    // something stood on the `closed` cells; and doors that lead nowhere.
    std::vector<Facility*> Unreachable(const IntRect& closed = {});
    // Whether something on these cells would add to that.
    bool ShutsOff(const IntRect& area) { return Unreachable(area).size() > Unreachable().size(); }

    int32_t SumForKind(int32_t group) const;  // places at all pieces of a group

    // What a tick of the shop does with the map, in this order; Lanes::Tick comes before the
    // pieces. Doors swing for the people who walk through them, given in pixels of the map.
    void BeginTick();
    void StepStreet();
    void RemindOfWorkers();
    void TickPieces(std::span<const IntPoint> walkers);
    void UpdateFacilityTiers();

    // Pieces that have come into use since the last call, also by being moved. Stations among them
    // that have no worker need one.
    std::vector<Facility*> TakeFinished();

    // What the clock does with the map: new looks each month, daylight, and twice a week a sign
    // over what nobody can get to, one for all seats of a lane that are cut off together.
    void UpdateSeason();
    void ApplyDaylight();
    void MarkUnreachable();

    // Now and then somebody small passes outside the shop. The map only says when: ticks until the
    // next one may come, and in the first number how many have come. The screens show who it is,
    // where the player looks. So a shop goes the same way whether somebody looks or not.
    int32_t passerCountdown = 0;
    std::vector<int32_t> passersBy;
    int32_t PassersBy() const { return passersBy.empty() ? 0 : passersBy.front(); }

    // The map's section is read into a map that has just begun without `everything`, after the
    // people: it names them through these fields. Workers count among all people, guests among the
    // guests. A save names a piece by its place in PlacedObjects.
    std::vector<SavedSection> Sections();
    PersonField workerField;
    PersonField guestField;

  private:
    struct Changes {
        bool lanes = false;  // or stations
        bool walls = false;  // or doors or plots

        void Note(const FurnitureType& type);
    };

    std::vector<Facility*> Seats() const;
    bool IsReached(const Facility& piece, const PathNodes& ways) const;  // by those who come there
    void Setup();
    void CarryOut(const StartMap::Order& order);
    bool IsStored(const IntRect& area) const;
    void PutFloorBack(MapCell& cell);
    void RefreshOverlay(MapCell& cell) const;
    void Cover(Facility& piece);
    void TakeOff(Facility& piece, bool pave);
    void TrimStore() const;
    void Finish(Facility& piece);
    void TickPiece(Facility& piece, std::span<const IntPoint> walkers);
    void SwingDoor(Facility& door, std::span<const IntPoint> walkers) const;
    void UpdateSeason(Facility& piece) const;
    static int32_t LightAt(int32_t clockTime);
    void RefreshRect(const IntRect& area, const Changes& changes);
    void RefreshJoins(const IntRect& area);
    void Join(CellPos cell, int32_t& type, int32_t& frame) const;
    void MarkChanged();
    void RefreshSeat(Facility& piece) const;
    void RefreshPlot();
    void RefreshStreet();
    void MapFields(FieldStream& fields);
    void PassingFields(FieldStream& fields);
    void CellFields(FieldStream& fields, MapCell& cell) const;
    void PieceFields(FieldStream& fields, std::shared_ptr<Facility>& piece);
    std::shared_ptr<Facility> LoadPiece(int32_t type, int32_t frame, CellPos corner) const;
    void CounterFields(FieldStream& fields, Facility& piece);
    void SlotFields(FieldStream& fields, Facility& piece);

    RecordTables& records;
    Dishes& dishes;
    StateWords& words;
    EventLog& events;
    Notices& notices;
    GameCalendar& calendar;
    RandomSource& random;

    FacilityList pieces;
    std::vector<Link<Facility>> finished;
    Span cellSpan;
    IntRect viewRect;
    IntRect storedArea;
    std::vector<StreetEnd> streetEntrances;  // as the map's table has them
    std::vector<StreetEnd> streetExits;
    std::vector<AreaNode> areaNodes;
    std::vector<StreetEnd> exits;
    bool loading = false;  // changes come in bulk
    int32_t revision = 0;
};

}  // namespace heron
