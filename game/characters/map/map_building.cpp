/*
 * Puts things on the map, takes them off and moves them, and then brings the cells round the spot
 * back in order. PlaceObject and TakeOff write to the cells and the list of pieces and gather in a
 * Changes what kinds of thing came or went. RefreshRect takes that and redoes frames, seats, walls
 * and lane chains only as far as needed. During bulk changes it does nothing, and Setup puts the
 * whole map in order afterwards. Floors under a piece wait in the cell's attachments, of which the
 * first one shows and comes back first.
 */
#include <algorithm>
#include <stdexcept>

#include "game/characters/map/map_grid.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

constexpr int32_t BareVariant = 0;
constexpr int32_t PlainVariant = 10;  // of a room floor below pieces with FurnitureType::PlainFloor

}  // namespace

// Flags are only ever added, so one Changes can take in both what goes and what comes. A door
// counts as both, since it breaks a wall and matters to the lanes.
void MapGrid::Changes::Note(const FurnitureType& type) {
    lanes = lanes || type.group == FurnitureType::Lane || type.group == FurnitureType::Station ||
            type.id == FurnitureType::Door;
    walls = walls || type.group == FurnitureType::Wall || type.id == FurnitureType::Door ||
            type.id == FurnitureType::Plot;
}

// A Facility is made even for a floor or a wall, because its record and footprint are needed for
// the checks. For those it is dropped again on return.
Facility* MapGrid::PlaceObject(int32_t type, int32_t frame, CellPos anchor, bool atOnce) {
    const auto piece = std::make_shared<Facility>(records, type, frame, anchor);
    const FurnitureType& record = piece->Record();
    const IntRect area = piece->Footprint();
    // The footprint reaches from the anchor towards lower columns and rows, so a valid anchor and
    // a corner not below 0 keep all of it on the map. This comes before the first change, so a
    // throw leaves the map as it was.
    if (!cells.IsCellInMap(anchor) || area.x < 0 || area.y < 0) {
        throw std::out_of_range(record.name + " does not fit on the map there");
    }
    // Without this way out the loop below would take off the piece that stands on the floor.
    if (record.group == FurnitureType::Floor && cells.FacilityAt(anchor) != nullptr) {
        LayFloor(anchor, type);
        return nullptr;
    }
    Changes changes;
    changes.Note(record);
    for (const CellPos pos : CellsOf(area)) {
        // Noted before TakeOff, which gives the cell another type. TakeOff also clears the link in
        // all cells of the old piece, so a piece under several of these cells is taken off just
        // once.
        changes.Note(cells.RecordAt(pos));
        Facility* old = cells.FacilityAt(pos);
        if (old != nullptr) {
            TakeOff(*old, false);
        }
    }

    if (!record.HasFlag(FurnitureType::Facility)) {
        MapCell& cell = cells.At(anchor);
        cell.type = type;
        cell.frame = frame;
        RefreshRect(area, changes);
        return nullptr;
    }
    // From here the list shares ownership of the piece, and the plain pointer returned at the end
    // relies on that.
    pieces.Add(piece);
    Cover(*piece);
    piece->buildTicks = atOnce ? 0 : record.buildTicks;
    if (piece->IsFinished()) {
        Finish(*piece);
    }
    // TakeOff does not cut the dishes itself. They are cut only now, when a finished new store
    // already counts, so moving a full cold store loses none of them.
    TrimStore();
    RefreshRect(area, changes);
    return piece.get();
}

// The cells below a piece keep their floor for later.
void MapGrid::Cover(Facility& piece) {
    const IntRect area = piece.Footprint();
    for (const CellPos pos : CellsOf(area)) {
        MapCell& cell = cells.At(pos);
        // A type without this flag is not kept: it is overwritten below and does not come back.
        if (records.Furniture(cell.type).HasFlag(FurnitureType::FloorLayer)) {
            cell.attachments.push_back({cell.type, cell.frame});
        }
        cell.type = FurnitureType::Ground;
        cell.frame = 0;
        cell.facility = &piece;
        // Has to follow the link to the piece, because the overlay depends on the record of what
        // stands on the cell.
        RefreshOverlay(cell);
    }
}

// Lifts the top layer off a cell. With attachments A and B, A becomes the cell's own type and B
// the overlay; with none the cell is bare ground. It works for walls and floors without a piece
// too, whose type is simply replaced.
void MapGrid::PutFloorBack(MapCell& cell) {
    cell.facility = nullptr;
    cell.type = FurnitureType::Ground;
    cell.frame = 0;
    if (!cell.attachments.empty()) {
        cell.type = cell.attachments.front().type;
        cell.frame = cell.attachments.front().variant;
        cell.attachments.erase(cell.attachments.begin());
    }
    RefreshOverlay(cell);
}

void MapGrid::RefreshOverlay(MapCell& cell) const {
    cell.overlayType = -1;
    cell.overlayVariant = BareVariant;
    if (cell.attachments.empty()) {
        return;
    }
    cell.overlayType = cell.attachments.front().type;
    cell.overlayVariant = cell.attachments.front().variant;
    // Only the overlay gets the plain look. The attachment keeps variant 0, so the floor has its
    // usual look again once the piece is gone.
    if (cell.overlayType == FurnitureType::RoomFloor && cell.overlayVariant == BareVariant &&
        cells.RecordAt(cell.pos).HasFlag(FurnitureType::PlainFloor)) {
        cell.overlayVariant = PlainVariant;
    }
}

void MapGrid::RemoveObject(CellPos pos, bool pave) {
    Facility* piece = cells.FacilityAt(pos);
    if (piece != nullptr) {
        TakeOff(*piece, pave);
        TrimStore();
        return;
    }
    MapCell& cell = cells.At(pos);
    Changes changes;
    // The type has to be noted while it is still there, as PutFloorBack replaces it.
    changes.Note(records.Furniture(cell.type));
    PutFloorBack(cell);
    // A floor that came back from the attachments stays; only bare ground is paved.
    if (pave && cell.type == FurnitureType::Ground) {
        cell.type = FurnitureType::Paving;
    }
    RefreshRect({pos.column, pos.row, 1, 1}, changes);
}

// A cell that is itself a floor changes its type. Otherwise the first floor among the attachments
// is replaced in its place, so the order of layers stays, and if there is none the new one goes to
// the end.
void MapGrid::LayFloor(CellPos pos, int32_t type) {
    MapCell& cell = cells.At(pos);
    const auto isFloor = [&](const MapCell::Attachment& layer) {
        return records.Furniture(layer.type).group == FurnitureType::Floor;
    };
    const auto layer = std::ranges::find_if(cell.attachments, isFloor);
    if (cells.GroupAt(pos) == FurnitureType::Floor) {
        cell.type = type;
        cell.frame = 0;
    } else if (layer != cell.attachments.end()) {
        *layer = {type, 0};
    } else {
        cell.attachments.push_back({type, 0});
    }
    RefreshOverlay(cell);
    RefreshRect({pos.column, pos.row, 1, 1}, {});
}

void MapGrid::InsertAttachment(CellPos pos, size_t place, MapCell::Attachment floor) {
    MapCell& cell = cells.At(pos);
    // A place equal to the size is allowed and appends: with two floors, 0 to 2 are valid. Place 0
    // makes the new floor the one that shows.
    if (place > cell.attachments.size()) {
        throw std::out_of_range("a floor between others that are not there");
    }
    cell.attachments.insert(cell.attachments.begin() + static_cast<ptrdiff_t>(place), floor);
    RefreshOverlay(cell);
    RefreshRect({pos.column, pos.row, 1, 1}, {});
}

void MapGrid::RemoveAttachment(CellPos pos, size_t place) {
    MapCell& cell = cells.At(pos);
    // Here the place has to exist, so with two floors only 0 and 1 are valid.
    if (place >= cell.attachments.size()) {
        throw std::out_of_range("there is no such floor");
    }
    cell.attachments.erase(cell.attachments.begin() + static_cast<ptrdiff_t>(place));
    RefreshOverlay(cell);
    RefreshRect({pos.column, pos.row, 1, 1}, {});
}

bool MapGrid::IsUsable(CellPos pos) const {
    const int32_t type = cells.TypeAt(pos);
    if (type == -1 || !records.Furniture(type).HasFlag(FurnitureType::Movable)) {
        return false;
    }
    if (type == FurnitureType::TestKitchen) {
        return !isInventing;
    }
    if (type != FurnitureType::Plot) {
        return true;
    }
    const IntRect area = cells.FootprintAt(pos);
    int walls = 0;
    for (const CellPos part : CellsOf(area)) {
        for (int side = 0; side < Direction::Count; side++) {
            const CellPos next = part.Neighbour(side);
            // Counts sides, not wall cells, and skips those that lead to another cell of the plot.
            // A wall that touches the plot on a single side gives 1, which is not enough; one that
            // runs along two of its cells gives 2.
            walls += !Holds(area, next) && cells.GroupAt(next) == FurnitureType::Wall ? 1 : 0;
        }
    }
    return walls > 1;
}

void MapGrid::TakeOff(Facility& piece, bool pave) {
    // Area, type and frame are copied because Remove may drop the last owner of the piece. A
    // caller that needs it afterwards has to hold a shared pointer, as MoveObject does.
    const IntRect area = piece.Footprint();
    const int32_t type = piece.type;
    const int32_t frame = piece.frame;
    Changes changes;
    changes.Note(piece.Record());
    lanes.DiscardAll(piece);
    pieces.Remove(piece);
    for (const CellPos pos : CellsOf(area)) {
        MapCell& cell = cells.At(pos);
        PutFloorBack(cell);
        if (type == FurnitureType::Door) {  // the wall that it stood on
            cell.type = FurnitureType::OuterWall;
            // Doors and walls number their two directions the other way round: a door of frame 0
            // leaves a wall of frame 1, and the reverse.
            cell.frame = 1 - frame;
        } else if (pave && cell.type == FurnitureType::Ground) {
            cell.type = FurnitureType::Paving;
        }
    }
    RefreshRect(area, changes);
}

Facility& MapGrid::MoveObject(Facility& piece, int32_t frame, CellPos anchor) {
    // Keeps the old piece alive past TakeOff, so that its state can be copied. The new place has
    // to be checked beforehand, since the piece leaves the map first.
    const std::shared_ptr<Facility> old = piece.shared_from_this();
    TakeOff(piece, false);
    Facility& moved = *PlaceObject(old->type, frame, anchor, old->IsFinished());
    // Overwrites the full building time that PlaceObject gives an unfinished piece, so building
    // goes on where it was.
    moved.buildTicks = old->buildTicks;
    moved.tier = old->tier;
    moved.variant = old->variant;
    moved.swings = old->swings;
    moved.items = old->items;
    moved.worker = old->worker;
    return moved;
}

// What finds no place in the cold stores any more is lost.
void MapGrid::TrimStore() const {
    const auto places = static_cast<size_t>(StoragePlaces());
    if (dishes.stored.size() > places) {
        // Cuts from the end: with 12 dishes and 8 places the last four go.
        dishes.stored.resize(places);
    }
}

void MapGrid::RefreshRect(const IntRect& area, const Changes& changes) {
    if (loading) {
        return;
    }
    for (const CellPos pos : CellsOf(cells.Beside(area))) {
        cells.Prepare(cells.At(pos));
    }
    RefreshJoins(area);
    if (changes.walls) {
        RefreshPlot();
    } else {
        // A seat depends on the cell next to its lane, so pieces beside the area have to be looked
        // at as well.
        for (const CellPos pos : CellsOf(cells.Beside(area))) {
            Facility* piece = cells.FacilityAt(pos);
            if (piece != nullptr) {
                RefreshSeat(*piece);
            }
        }
    }
    if (changes.lanes) {
        lanes.FindChains(pieces.All());
        words[StateWord::LinkRefresh] = 1;
    }
    MarkChanged();
}

// Types that join show by their frame on which sides they have neighbours of their group.
void MapGrid::Join(CellPos pos, int32_t& type, int32_t& frame) const {
    const FurnitureType& record = records.Furniture(type);
    if (!record.HasFlag(FurnitureType::Joins)) {
        return;
    }
    constexpr int32_t Alone = 15;
    int32_t openSides = 0;
    for (int side = 0; side < Direction::Count; side++) {
        const CellPos next = pos.Neighbour(side);
        const auto joins = [&](int32_t other) {
            return other != -1 && record.joinGroup != -1 &&
                   records.Furniture(other).joinGroup == record.joinGroup;
        };
        const bool isJoined = joins(cells.TypeAt(next)) ||
                              (cells.IsCellInMap(next) && joins(cells.At(next).overlayType));
        openSides |= isJoined ? 0 : 1 << side;
    }
    // Each open side sets its bit. With neighbours on sides 0 and 2, sides 1 and 3 are open: 2 + 8
    // = 10, so the frame is 9. Masks 1 to 15 give frames 0 to 14, and a cell closed in on all
    // sides gets 15.
    if (openSides == Alone && record.loneLook != -1) {
        type = record.loneLook;
        frame = 0;
    } else {
        type = record.joinLook != -1 ? record.joinLook : type;
        frame = openSides == 0 ? Alone : openSides - 1;
    }
}

void MapGrid::RefreshJoins(const IntRect& area) {
    for (const CellPos pos : CellsOf(cells.Beside(area))) {
        MapCell& cell = cells.At(pos);
        Facility* piece = cell.facility.Get();
        if (piece == nullptr) {
            Join(pos, cell.type, cell.frame);
        } else {
            const int32_t before = piece->type;
            Join(pos, piece->type, piece->frame);
            if (piece->type != before) {
                // The list finds pieces by type, which Join may have switched between the lone and
                // the joined look.
                pieces.Reindex();
            }
        }
        if (cell.overlayType != -1) {
            Join(pos, cell.overlayType, cell.overlayVariant);
        }
    }
}

// The seat is cleared first, so a lane whose outer cell is no longer floor loses it. The guest
// sits on the side opposite to where he looks.
void MapGrid::RefreshSeat(Facility& piece) const {
    piece.seat = {};
    const int facing = piece.IsLane() ? LaneShape::FacingRemap(piece.frame) : -1;
    if (facing < 0) {
        return;
    }
    const CellPos outside = piece.anchor.Neighbour(Opposite(facing));
    if (cells.IsCellTaken(outside) && cells.GroupAt(outside) == FurnitureType::Floor) {
        piece.seat = {true, facing, LaneShape::PlacementOffset(piece.frame)};
    }
}

}  // namespace heron
