/*
 * Starts a map from its table, carries out many changes as one, and answers what depends on the
 * map as a whole: storage, seats, what guests cannot reach and where they wait in line. Begin
 * empties the old state and runs the orders of the table through ChangeMany, which holds back the
 * refresh after each change and ends with one Setup. Unreachable searches ways from the entrances
 * and strikes out what they reach. LineSpot turns a place in a line into a point on the map.
 */
#include "game/characters/map/map_grid.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include "framework/core/values/direction.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"

namespace heron {

namespace {

constexpr int StepInLine = 14;  // pixels across the screen; nearer they hide each other's faces

// Goes half as far down as across: with steps of 1, 14 pixels across go with 7 down.
IntPoint Moved(IntPoint point, int direction, int across) {
    const IntPoint step = Direction::ScreenSteps[static_cast<size_t>(direction)];
    return {point.x + step.x * across, point.y + step.y * across / 2};
}

// How many stand in a row from there on, up to the next thing or wall. Where two receptions look at
// each other, each has half of the way between them.
int PlacesInRow(const CellTable& cells, const Facility& piece, IntPoint first, int direction) {
    int places = 0;
    for (;; places++) {
        const CellPos cell = PixelToCell(Moved(first, direction, places * StepInLine));
        const Facility* other = cells.FacilityAt(cell);
        if (other != nullptr && other != &piece) {
            // With 7 free places between two such receptions each gets 3, and the middle one stays
            // empty.
            const bool isShared = piece.type == FurnitureType::Reception &&
                                  other->type == piece.type &&
                                  other->frame == Opposite(piece.frame);
            return std::max(1, isShared ? places / 2 : places);
        }
        if (!cells.IsCellInMap(cell) || cells.GroupAt(cell) == FurnitureType::Wall) {
            return std::max(1, places);
        }
    }
}

}  // namespace

MapGrid::MapGrid(RecordTables& allRecords, Dishes& allDishes, StateWords& stateWords,
                 EventLog& eventLog, Notices& shopNotices, GameCalendar& gameCalendar,
                 RandomSource& randomSource)
    : cells(allRecords),
      ways(cells),
      lanes(cells, allDishes, stateWords),
      records(allRecords),
      dishes(allDishes),
      words(stateWords),
      events(eventLog),
      notices(shopNotices),
      calendar(gameCalendar),
      random(randomSource) {
    // Stands in until the fields are set from outside: the number still takes its place in the
    // stream, but no person is linked.
    const PersonField nobody = [](FieldStream& fields, Link<Agent>& person) {
        int32_t number = -1;
        fields.Int16(number);
        person = nullptr;
    };
    workerField = nobody;
    guestField = nobody;
}

void MapGrid::Begin(const StartMap& start, bool everything) {
    lanes.Reset();
    pieces.Clear();
    finished.clear();
    areaNodes.clear();
    passerCountdown = 0;
    passersBy.clear();
    cells.Resize(start.columns, start.rows);
    // Has to be set before the orders are gone through, because IsStored compares with it.
    storedArea = start.stored;
    streetEntrances = start.entrances;
    streetExits = start.exits;
    ChangeMany([&] {
        for (const StartMap::Order& order : start.orders) {
            // Floors are laid on stored land too; only things and rings that lie wholly inside it
            // are left out.
            if (everything || order.what == StartMap::Floor || !IsStored(order.area)) {
                CarryOut(order);
            }
        }
        // A loaded map has those that no save holds first, and people name pieces by their place.
        pieces.MoveForward([&](const Facility& piece) { return !IsStored(piece.Footprint()); });
    });
}

bool MapGrid::IsStored(const IntRect& area) const {
    // True only if the area lies wholly inside: with stored columns 10 to 19, one from 18 to 21
    // shares just two columns and does not count.
    return Shared(area, storedArea) == area;
}

void MapGrid::CarryOut(const StartMap::Order& order) {
    const IntRect& area = order.area;
    const auto put = [&](int32_t frame, CellPos cell) {
        FurnitureType& type = records.Furniture(order.type);
        // Things that are counted come out of the spare ones, but never below 0.
        type.spareCount -= type.HasFlag(FurnitureType::Counted) && type.spareCount > 0 ? 1 : 0;
        PlaceObject(order.type, frame, cell, true);
    };
    if (order.what == StartMap::Piece) {
        put(order.frame, {area.x, area.y});
        return;
    }
    if (order.what == StartMap::Floor) {
        for (const CellPos pos : CellsOf(area)) {
            put(order.frame, pos);
        }
        return;
    }
    // A ring, as its shapes lead round it from the left top.
    CellPos cell{area.x, area.y};
    int32_t shape = LaneShape::TopLeft;
    // The test has to come last, as the walk starts on the very cell where it ends. Each shape is
    // chosen by where the cell lies on the border, so a ring of 3 by 3 puts down 8 cells and
    // leaves the middle alone.
    do {
        put(shape, cell);
        cell = cell.Moved(LaneShape::Next(shape));
        const bool isLeft = cell.column == area.x;
        const bool isRight = cell.column == area.Right() - 1;
        if (cell.row == area.y) {
            shape = isLeft ? LaneShape::TopLeft : isRight ? LaneShape::TopRight : LaneShape::Top;
        } else if (cell.row == area.Bottom() - 1) {
            shape = isLeft    ? LaneShape::BottomLeft
                    : isRight ? LaneShape::BottomRight
                              : LaneShape::Bottom;
        } else {
            shape = isLeft ? LaneShape::Left : LaneShape::Right;
        }
    } while (!(cell == CellPos{area.x, area.y}));
}

void MapGrid::ChangeMany(const std::function<void()>& changes) {
    loading = true;
    try {
        changes();
    } catch (...) {
        // What was done before the failure stays on the map, so it has to be put in order here as
        // well before the exception goes on.
        loading = false;
        Setup();
        throw;
    }
    loading = false;
    Setup();
}

// Does for all cells what RefreshRect does for a few. Overlays come before the joins, which read
// those of the neighbours and then set their frames.
void MapGrid::Setup() {
    for (MapCell& cell : cells.All()) {
        cells.Prepare(cell);
        RefreshOverlay(cell);
    }
    RefreshJoins({0, 0, cells.Columns(), cells.Rows()});
    RefreshPlot();
    lanes.FindChains(pieces.All());
    if (words[StateWord::LinkRefresh] == 0) {  // else it follows with the next tick
        lanes.ResetFacilityLinks(pieces.All());
    }
    MarkChanged();
}

void MapGrid::MarkChanged() {
    // The number wraps round, so compare it only for being different, not for being greater.
    revision = WrapAdd(revision, 1);
    notices.RequestMapRedraw();
}

int32_t MapGrid::StoragePlaces() const {
    int32_t places = 0;
    for (const Facility* store : FacilitiesOfKind(FurnitureType::ColdStore)) {
        places += store->IsFinished() ? store->Record().capacity : 0;
    }
    return places;
}

std::vector<Facility*> MapGrid::Seats() const {
    std::vector<Facility*> seats = FacilitiesOfGroup(FurnitureType::Lane);
    std::erase_if(seats, [](const Facility* lane) { return !lane->HasSeat(); });
    return seats;
}

int32_t MapGrid::CountSeats() const {
    return static_cast<int32_t>(Seats().size());
}

// Starts with everything guests want and removes what each search reaches. An entrance that the
// last search got to is skipped, as a search from there would find the same. Without entrances
// everything is left.
std::vector<Facility*> MapGrid::Unreachable(const IntRect& closed) {
    std::vector<Facility*> left = Seats();
    std::ranges::copy_if(FacilitiesWithFlag(FurnitureType::Reachable), std::back_inserter(left),
                         &Facility::IsFinished);
    const PathNodes* nodes = nullptr;
    for (const AreaNode& entrance : areaNodes) {
        // Entrances between which there is a way lead to the same places.
        if (left.empty() || (nodes != nullptr && nodes->At(entrance.area.cell).IsReached())) {
            continue;
        }
        nodes = &ways.FindPath(entrance.area.cell, std::numeric_limits<int>::max(), closed);
        std::erase_if(left, [&](const Facility* piece) { return IsReached(*piece, *nodes); });
    }
    return left;
}

bool MapGrid::IsReached(const Facility& piece, const PathNodes& nodes) const {
    if (piece.IsLane()) {  // also while it is being built
        // The cell where the guest would sit, the same that RefreshSeat looks at.
        return nodes.At(piece.anchor.Neighbour(Opposite(piece.SeatFacing()))).IsReached();
    }
    if (piece.type != FurnitureType::Door) {
        return ways.NearestRingCell(nodes, piece.anchor) != nullptr;
    }
    const int inward = Opposite(piece.Facing());
    bool leadsIn = false;
    for (const CellPos part : CellsOf(piece.Footprint())) {
        // It is enough if one cell of the door is reached and can be left towards the inside.
        leadsIn = leadsIn || (nodes.At(part).IsReached() && cells.At(part).IsOpen(inward));
    }
    return leadsIn;
}

int32_t MapGrid::SumForKind(int32_t group) const {
    size_t places = 0;
    for (const Facility* piece : FacilitiesOfGroup(group)) {
        places += piece->Places().size();
    }
    return static_cast<int32_t>(places);
}

IntPoint MapGrid::LineSpot(const Facility& piece, int mode, int place) const {
    const bool isReception = piece.type == FurnitureType::Reception;
    const int number =
        piece.FindPlace(isReception && mode == 0 ? Place::ForPaying : Place::ForGuests);
    IntPoint point = piece.IsLane() ? piece.SeatPoint() : piece.PlacePoint(std::max(number, 0));
    int direction = piece.Places()[static_cast<size_t>(std::max(number, 0))].lineDirection;
    if (direction < 0) {
        const CellPos cell = PixelToCell(point);
        // Counts down so that the lowest open side wins: with 1 and 3 open it is 1.
        for (int side = Direction::Count - 1; side >= 0 && cells.IsCellInMap(cell); side--) {
            direction = cells.At(cell).IsOpen(side) ? side : direction;
        }
    }
    if (direction < 0) {
        return point;  // nobody can get there
    }
    // A quarter turn to one side or the other. For direction 2, mode 2 gives side 3 and the other
    // modes side 1, so the two lines at a reception lie apart.
    const int aside = (direction + (mode == 2 ? 1 : 3)) % Direction::Count;
    if (isReception) {
        point = Moved(point, aside, 8);  // who asks and who pays stand beside each other
    } else if (place == 0) {
        return point;
    } else {  // the others wait behind him, and not on a large thing
        // Place 0 is already served, so the line counts from the next one. Behind a wide piece it
        // starts 28 pixels away instead of 14.
        place--;
        point = Moved(point, direction, (piece.Record().width > 1 ? 2 : 1) * StepInLine);
    }
    // The rest of a long line turns back beside it, and so on.
    const int length = PlacesInRow(cells, piece, point, direction);
    const int row = place / length;
    // Odd rows run backwards. With a length of 5, place 4 ends the first row and place 5 becomes 4
    // in row 1, right beside it; place 7 becomes 2.
    place = row % 2 == 0 ? place % length : length - 1 - place % length;
    return Moved(Moved(point, aside, row * StepInLine), direction, place * StepInLine);
}

}  // namespace heron
