#pragma once

#include "game/characters/map/cell_area.h"
#include "game/characters/map/facility.h"
#include "game/characters/map/map_cell.h"

namespace heron {

// The cells of the map, without the rules of how they change: see MapGrid for those.
class CellTable {
  public:
    explicit CellTable(const RecordTables& allRecords) : records(allRecords) {}

    void Resize(int newColumns, int newRows);  // bare ground everywhere
    int Columns() const { return columns; }
    int Rows() const { return rows; }

    bool IsCellInMap(CellPos pos) const {
        return pos.column >= 0 && pos.row >= 0 && pos.column < columns && pos.row < rows;
    }
    CellPos Clamp(CellPos pos) const;  // the nearest cell of the map
    // The rectangle and what lies beside it, without what is outside the map.
    IntRect Beside(const IntRect& area) const {
        return Shared(Grown(area, 1), {0, 0, columns, rows});
    }

    // std::out_of_range outside the map.
    MapCell& At(CellPos pos);
    const MapCell& At(CellPos pos) const;

    // What stands on the cell; null for none and outside the map.
    Facility* FacilityAt(CellPos pos) const;

    // The type that a cell shows: that of its piece, or its own. -1 outside the map.
    int32_t TypeAt(CellPos pos) const;
    int32_t FrameAt(CellPos pos) const;
    int32_t GroupAt(CellPos pos) const;  // FurnitureType::Group; InNoList outside
    const FurnitureType& RecordAt(CellPos pos) const;

    // The floor of a cell, also below a piece; -1 for none.
    int32_t FloorAt(CellPos pos) const;

    // Some types have a top on which people stand and marks lie, so many pixels over the ground.
    // Nobody stands there before they are built.
    int32_t HeightAt(CellPos pos) const;
    IntPoint TopOf(CellPos pos) const;  // left top of its box; see CellToPixel
    // The cell that is seen at a point: a high top hides what lies behind it.
    CellPos SeenAt(IntPoint point) const;

    // The cells that one piece or one bare cell takes up.
    IntRect FootprintAt(CellPos pos) const;

    // The cell belongs to the shop: its room, walls and doors.
    bool IsCellTaken(CellPos pos) const { return IsCellInMap(pos) && At(pos).belongsToShop; }

    // How many cells of each type lie round a finished piece, up to `margin` away; floors that show
    // under something count too. By type.
    std::vector<int32_t> CountTypesAround(const Facility& piece, int margin = 1) const;

    // What touches a piece or a bare cell on the screen: whatever lies left of it or above is drawn
    // before it, the others after it. Each is named once, a piece by its lowest cell. The other
    // cells of a piece touch nothing.
    struct DrawNeighbours {
        std::vector<CellPos> before;
        std::vector<CellPos> after;
    };
    DrawNeighbours FindDrawNeighbours(CellPos pos) const;

    // Works out the sides of a cell anew, after it or a neighbour has changed.
    void Prepare(MapCell& cell);

    // Whether a point, in pixels of the map, can be stood on. Only pieces with a walk mask have
    // places where that is not so.
    bool IsWalkableAt(IntPoint point) const;
    // The mask of a cell, three by three places, by row; null when all of it can be walked on.
    struct WalkMask {
        std::array<std::array<bool, 3>, 3> places;
    };
    std::optional<WalkMask> WalkMaskAt(CellPos pos) const;

    std::vector<MapCell>& All() { return cells; }
    const std::vector<MapCell>& All() const { return cells; }

  private:
    int32_t SideCost(CellPos pos, int side, int layer) const;

    const RecordTables& records;
    int columns = 0;
    int rows = 0;
    std::vector<MapCell> cells;  // by row
};

}  // namespace heron
