/*
 * Carries the map through a FieldStream, with the same code for loading and saving, so that both
 * keep to one order of fields. MapFields passes the cells first and then the pieces, which enter
 * themselves into those cells when loaded. PassingFields refers to pieces by their position in
 * pieces.All(), so on loading they must be there already. Data that breaks a rule of the map ends
 * in a DataFormatException from Expect.
 */
#include <algorithm>

#include "framework/data/codec/data_format_exception.h"
#include "game/characters/map/map_grid.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"

namespace heron {

namespace {

constexpr FieldStream::Range Directions{0, Direction::Count - 1};
constexpr FieldStream::Range Shapes{0, LaneShape::Count - 1};
constexpr FieldStream::Range Sides{0, 99};

void Expect(bool condition, const char* reason) {
    if (!condition) {
        throw DataFormatException(reason);
    }
}

}  // namespace

std::vector<SavedSection> MapGrid::Sections() {
    return {{8,
             [this](FieldStream& fields) {
                 if (fields.IsLoading()) {
                     ChangeMany([&] { MapFields(fields); });
                 } else {
                     MapFields(fields);
                 }
             }},
            {10,
             [this](FieldStream& fields) {
                 fields.Count(passerCountdown);
                 if (fields.IsLoading()) {
                     passersBy.clear();
                     // No count is stored for the passers-by: they are read up to the end of the
                     // section, so nothing can follow them in it.
                     while (!fields.AtEnd()) {
                         fields.Int32(passersBy.emplace_back());
                     }
                 } else {
                     for (int32_t& position : passersBy) {
                         fields.Int32(position);
                     }
                 }
             }},
            {SavedSection::Passing, [this](FieldStream& fields) {
                 if (!fields.AtEnd()) {
                     PassingFields(fields);
                 }
             }}};
}

// How long the entrances are still taken, and which pieces nobody has looked at since they came
// into use.
void MapGrid::PassingFields(FieldStream& fields) {
    std::vector<int32_t> waits;
    for (const AreaNode& entrance : areaNodes) {
        waits.push_back(entrance.patience);
    }
    fields.List(waits, [&](int32_t& ticks) { fields.Int32(ticks, {0, 100}); });
    // The stored list may have another length than areaNodes. Surplus waits are dropped, and nodes
    // without one keep their patience.
    for (size_t i = 0; i < std::min(waits.size(), areaNodes.size()); i++) {
        areaNodes[i].patience = waits[i];
    }

    const std::vector<std::shared_ptr<Facility>>& all = pieces.All();
    // Links to pieces that are gone have no position in pieces.All() and must go before the
    // numbers are looked up.
    std::erase_if(finished, [](const Link<Facility>& piece) { return !piece; });
    fields.List(finished, [&](Link<Facility>& piece) {
        // When saving, this is the position of the piece; when loading, the stored number takes
        // its place and is turned back into a link below.
        auto number =
            std::ranges::find(all, piece.Get(), &std::shared_ptr<Facility>::get) - all.begin();
        fields.Int32(number, {0, static_cast<int64_t>(all.size()) - 1});
        piece = all[static_cast<size_t>(number)].get();
    });
}

void MapGrid::MapFields(FieldStream& fields) {
    int32_t columns = cells.Columns();
    int32_t rows = cells.Rows();
    fields.UInt8(columns, Sides);
    fields.UInt8(rows, Sides);

    // One bit for each cell of the stored area: set when the save says what is there.
    const auto count = static_cast<size_t>(storedArea.width * storedArea.height);
    // Starts with a bit for each stored cell, so a save names them all. The last byte keeps just
    // the bits in use: 20 cells need 3 bytes, and the third is (1 << 4) - 1 = 0x0f.
    Bytes present((count + 7) / 8, 0xff);
    if (count % 8 != 0) {
        present.back() = static_cast<uint8_t>((1 << count % 8) - 1);
    }
    fields.Blob(present);
    Expect(present.size() == (count + 7) / 8, "the map has another size");
    for (size_t i = 0; i < count; i++) {
        const auto index = static_cast<int32_t>(i);
        // Bits count from the lowest, cells run row by row. In an area 12 wide, cell 14 is bit 6
        // of byte 1 and lies at column x + 2, row y + 1. A cell without its bit is left as it is.
        if ((present[i / 8] >> i % 8 & 1) != 0) {
            CellFields(fields, cells.At({storedArea.x + index % storedArea.width,
                                         storedArea.y + index / storedArea.width}));
        }
    }

    // When loading, the list starts empty, and PieceFields makes a piece for each null entry.
    std::vector<std::shared_ptr<Facility>> stored;
    if (!fields.IsLoading()) {
        std::ranges::copy_if(
            pieces.All(), std::back_inserter(stored),
            [&](const std::shared_ptr<Facility>& piece) { return IsStored(piece->Footprint()); });
    }
    fields.List<int16_t>(stored,
                         [&](std::shared_ptr<Facility>& piece) { PieceFields(fields, piece); });
}

void MapGrid::CellFields(FieldStream& fields, MapCell& cell) const {
    const auto typeField = [&](int32_t& field) {
        // Goes through a local, so an unknown type throws before it can reach the cell.
        int32_t type = field;
        fields.Int16(type);
        Expect(records.HasRow(TableId::Furniture, type), "a cell of a type that does not exist");
        field = type;
    };
    typeField(cell.type);
    fields.UInt8(cell.frame, Shapes);
    fields.List<uint8_t>(cell.attachments, [&](MapCell::Attachment& attachment) {
        typeField(attachment.type);
        fields.UInt8(attachment.variant);
    });
}

// Makes a piece from its stored values and checks it against the land, but does not enter it
// anywhere; PieceFields does that. The type is checked first because its record decides what the
// frame may be.
std::shared_ptr<Facility> MapGrid::LoadPiece(int32_t type, int32_t frame, CellPos corner) const {
    Expect(records.HasRow(TableId::Furniture, type), "a piece of a type that does not exist");
    const FurnitureType& record = records.Furniture(type);
    Expect(record.HasFlag(FurnitureType::Facility), "a piece that cannot stand by itself");
    // The frame of a lane is a shape and may go up to Shapes; that of other pieces is a direction.
    Expect(record.group == FurnitureType::Lane || frame <= Directions.highest,
           "a piece that looks nowhere");
    // The save holds the first cell of the footprint, while a piece is anchored at its last. A
    // piece of 2 by 3 cells stored at (4, 7) gets its anchor at (5, 9).
    const IntPoint size{record.FootprintWidth(frame) - 1, record.FootprintDepth(frame) - 1};
    const auto piece = std::make_shared<Facility>(records, type, frame, corner.Moved(size));
    const IntRect area = piece->Footprint();
    Expect(IsStored(area), "a piece outside the stored land");
    // Finds an overlap because the pieces loaded earlier are already entered in their cells.
    for (const CellPos pos : CellsOf(area)) {
        Expect(cells.FacilityAt(pos) == nullptr, "two pieces in one place");
    }
    return piece;
}

// Type, frame and corner come first: when loading, the piece is made from them, and its record
// then decides which of the later fields exist. From the worker on, fields go straight to the
// piece, so it must exist by then.
void MapGrid::PieceFields(FieldStream& fields, std::shared_ptr<Facility>& piece) {
    int32_t type = 0;
    int32_t frame = 0;
    int32_t buildTicks = 0;
    int32_t tier = 0;
    CellPos corner;
    if (piece != nullptr) {
        const IntRect area = piece->Footprint();
        type = piece->type;
        frame = piece->frame;
        buildTicks = piece->buildTicks;
        tier = piece->tier;
        corner = {area.x, area.y};
    }
    fields.Int16(type);
    fields.UInt8(frame, Shapes);
    fields.Int16(buildTicks, {0, std::numeric_limits<int16_t>::max()});
    fields.Int16(tier, {0, 5});
    fields.Int16(corner.column, corner.row);
    if (fields.IsLoading()) {
        piece = LoadPiece(type, frame, corner);
        piece->buildTicks = buildTicks;
        piece->tier = tier;
        pieces.Add(piece);
        const IntRect area = piece->Footprint();
        for (const CellPos pos : CellsOf(area)) {
            cells.At(pos).facility = piece.get();
        }
    }

    workerField(fields, piece->worker);
    if (piece->Record().HasFlag(FurnitureType::FromStart)) {
        fields.List<uint8_t>(piece->items, [&](std::vector<int32_t>& row) {
            fields.List<uint8_t>(row, [&](int32_t& value) { fields.Int16(value); });
        });
    }
    fields.List(piece->swings, [&](Facility::Swing& swing) {
        int32_t length = 4;
        int32_t unused = 0;
        fields.Int32(length, {length, length});
        fields.Int32(swing.open, {-40, 40});
        fields.Int32(unused, unused);
        fields.Int32(swing.change, {-40, 40});
    });
    if (piece->IsLane()) {
        CounterFields(fields, *piece);
    } else if (piece->IsStation()) {
        SlotFields(fields, *piece);
    }
    if (piece->Record().HasVariants()) {
        fields.UInt8(piece->variant, {0, piece->Record().amusement->variants - 1});
    }
}

void MapGrid::CounterFields(FieldStream& fields, Facility& piece) {
    int32_t shape = piece.frame;
    // The shape repeats the frame, and the range admits no other value.
    fields.UInt8(shape, {piece.frame, piece.frame});
    std::vector<Link<Plate>> riding = piece.counter->plates;
    int32_t before = -1;
    fields.List<uint8_t>(riding, [&](Link<Plate>& plate) {
        if (fields.IsLoading()) {
            plate = &lanes.MakePlate(nullptr, Plate::Riding, 0);
        }
        plate->Fields(fields, dishes, guestField);
        // Positions must rise strictly along the list, starting at 0 or more: 0, 5, 9 passes,
        // while 0, 5, 5 throws at the third plate.
        Expect(plate->state == Plate::Riding && plate->position > before,
               "plates that do not ride one behind another");
        before = plate->position;
        plate->piece = &piece;
    });
    piece.counter->plates = riding;
    fields.Int16(piece.counter->sinceStation);
}

// A slot is stored as a flag, followed by its plate if the flag is set. The work is done on a
// copy, so that the number of slots read can be compared with the number the piece was made with.
void MapGrid::SlotFields(FieldStream& fields, Facility& piece) {
    std::vector<Link<Plate>> slots = piece.slots;
    fields.List<int16_t>(slots, [&](Link<Plate>& plate) {
        bool isTaken(plate);
        fields.Bool(isTaken);
        if (!isTaken) {
            return;
        }
        if (fields.IsLoading()) {
            plate = &lanes.MakePlate(nullptr, Plate::New, 0);
        }
        plate->Fields(fields, dishes, guestField);
        plate->piece = &piece;
    });
    Expect(slots.size() == piece.slots.size(), "a station with another number of slots");
    piece.slots = slots;
    int32_t unused = 0;
    fields.Int16(unused);
}

}  // namespace heron
