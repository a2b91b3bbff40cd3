/*
 * Reads the table of the start map, one order a line with its fields split at tabs. The first
 * field picks a reader function, which takes its numbers from the Line one after another, each
 * checked against a range that mostly depends on the map size; so the size has to come first.
 * Floors, rings and pieces are only collected in their order here, not carried out. Whatever does
 * not fit ends the reading with a DataFormatException.
 */
#include "game/characters/map/start_map.h"

#include <map>

#include "framework/core/text/text_util.h"
#include "framework/data/codec/data_format_exception.h"
#include "game/characters/map/facility.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

constexpr int32_t SmallestSide = 20;
constexpr int32_t LargestSide = 99;

// One line: its numbers in order, each with its range.
class Line {
  public:
    Line(size_t lineNumber, const std::string& text)
        : number(lineNumber), fields(TextUtil::SplitFields(text, "\t")) {
        name = fields.empty() ? "" : fields[0];
    }

    int32_t Next(int32_t lowest, int32_t highest) {
        // Counts up before reading, as field 0 is the name of the order. The first call therefore
        // reads field 1, which is also the place named in the message.
        next++;
        int32_t value = 0;
        try {
            // A missing field becomes lowest - 1, which is out of range by design, so it fails in
            // the same check as a number that is too small. Of a list with commas only the first
            // number counts.
            value =
                next < fields.size() ? TextUtil::SplitInts(fields[next], ",").at(0) : lowest - 1;
        } catch (const std::logic_error&) {
            value = lowest - 1;
        }
        Expect(value >= lowest && value <= highest,
               "needs a number from " + std::to_string(lowest) + " to " + std::to_string(highest) +
                   " in place " + std::to_string(next));
        return value;
    }

    void Expect(bool condition, const std::string& reason) const {
        if (!condition) {
            throw DataFormatException("map, line " + std::to_string(number) + ": " + reason);
        }
    }

    std::string name;

  private:
    size_t number;
    std::vector<std::string> fields;
    size_t next = 0;
};

CellPos NextCell(Line& line, const StartMap& map) {
    const int32_t column = line.Next(0, map.columns - 1);
    return {column, line.Next(0, map.rows - 1)};
}

IntRect NextArea(Line& line, const StartMap& map, int32_t smallest) {
    const CellPos corner = NextCell(line, map);
    // The corner limits the size: with 40 columns and a corner in column 30, at most 10 fit. If
    // less than `smallest` is left, the range is empty and every number fails.
    const int32_t width = line.Next(smallest, map.columns - corner.column);
    return {corner.column, corner.row, width, line.Next(smallest, map.rows - corner.row)};
}

int32_t NextType(Line& line, const RecordTables& tables) {
    const int32_t type = line.Next(0, 99);
    // The readers rely on this when they use the type as an index into the furniture table.
    line.Expect(tables.HasRow(TableId::Furniture, type), "names no furniture");
    return type;
}

void ReadSize(Line& line, StartMap& map, const RecordTables&) {
    map.columns = line.Next(SmallestSide, LargestSide);
    map.rows = line.Next(SmallestSide, LargestSide);
}

void ReadStored(Line& line, StartMap& map, const RecordTables&) {
    const CellPos first = NextCell(line, map);
    const CellPos last = NextCell(line, map);
    line.Expect(first.column <= last.column && first.row <= last.row, "has its corners exchanged");
    // Both corners belong to the area, so columns 5 to 14 are 10 wide. The width is never below 1,
    // which lets Parse take 0 as a sign that the order did not come.
    map.stored = {first.column, first.row, last.column - first.column + 1,
                  last.row - first.row + 1};
}

StreetEnd NextStreetEnd(Line& line, const StartMap& map) {
    const CellPos cell = NextCell(line, map);
    return {cell, line.Next(0, Direction::Count - 1)};
}

void ReadEntrance(Line& line, StartMap& map, const RecordTables&) {
    map.entrances.push_back(NextStreetEnd(line, map));
}

void ReadExit(Line& line, StartMap& map, const RecordTables&) {
    map.exits.push_back(NextStreetEnd(line, map));
}

void ReadFloor(Line& line, StartMap& map, const RecordTables& tables) {
    const int32_t type = NextType(line, tables);
    const int32_t frame = line.Next(0, Direction::Count - 1);
    map.orders.push_back({StartMap::Floor, type, frame, NextArea(line, map, 1)});
}

void ReadRing(Line& line, StartMap& map, const RecordTables& tables) {
    const int32_t type = NextType(line, tables);
    // At least 2 by 2, so that opposite sides of the ring do not fall on the same cells. The line
    // has no frame for it.
    map.orders.push_back({StartMap::Ring, type, 0, NextArea(line, map, 2)});
}

void ReadPiece(Line& line, StartMap& map, const RecordTables& tables) {
    const int32_t type = NextType(line, tables);
    const int32_t frame = line.Next(0, Direction::Count - 1);
    const CellPos cell = NextCell(line, map);
    const FurnitureType& record = *tables.furniture[static_cast<size_t>(type)];
    const IntRect area = FootprintOf(record, frame, cell);
    // NextCell has already kept the cell itself on the map, but the footprint may begin left of it
    // or above it. With the order only the cell is kept, not the footprint.
    line.Expect(area.x >= 0 && area.y >= 0, "puts something beyond the edge");
    map.orders.push_back({StartMap::Piece, type, frame, {cell.column, cell.row, 1, 1}});
}

}  // namespace

StartMap StartMap::Parse(const std::vector<std::string>& lines, const RecordTables& tables) {
    using Reader = void (*)(Line&, StartMap&, const RecordTables&);
    static const std::map<std::string, Reader> readers{
        {"size", ReadSize},  {"stored", ReadStored}, {"in", ReadEntrance}, {"out", ReadExit},
        {"fill", ReadFloor}, {"ring", ReadRing},     {"put", ReadPiece}};

    StartMap map;
    for (size_t i = 0; i < lines.size(); i++) {
        Line line(i + 1, lines[i]);
        const auto reader = readers.find(line.name);
        line.Expect(reader != readers.end(), "has an unknown order: " + line.name);
        // Until the size is read, columns is 0, and the ranges for cells would be empty.
        // Afterwards it is at least 20.
        line.Expect(map.columns > 0 || line.name == "size", "comes before the size");
        reader->second(line, map, tables);
    }
    // Can only be checked at the end, as these orders may stand anywhere after the size.
    if (map.stored.width == 0 || map.entrances.empty() || map.exits.empty()) {
        throw DataFormatException("map: needs stored land, an entrance and an exit");
    }
    return map;
}

}  // namespace heron
