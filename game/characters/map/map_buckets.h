#pragma once

#include <functional>

#include "game/characters/map/map_grid.h"

namespace heron {

// Finds what is drawn in a part of the map without looking at all of it. The picture of the map is
// cut into buckets; each knows the cells whose pictures reach into it. A piece counts as its anchor
// cell.
class MapBuckets {
  public:
    // The bounds of a thing's picture in pixels from the left top of its cell, null for none. Only
    // whoever has the pictures knows them.
    using FrameBounds = std::function<IntRect(const FurnitureType&, int32_t frame)>;

    MapBuckets(const MapGrid& shopMap, const RecordTables& allRecords, FrameBounds frameBounds);

    // Cells with pictures in a rectangle, in pixels of the map; each once, by rows. `margin` takes
    // in so many buckets more on each side.
    std::vector<CellPos> Find(const IntRect& view, int margin = 0);

  private:
    struct Range {  // of buckets, ends included
        int32_t firstColumn = 0;
        int32_t firstRow = 0;
        int32_t lastColumn = -1;
        int32_t lastRow = -1;
    };

    void Build();
    IntRect DrawnRect(const MapCell& cell) const;
    Range RangeOf(const IntRect& rect, int margin) const;

    const MapGrid& map;
    const RecordTables& records;
    FrameBounds bounds;
    int32_t builtFor = -1;  // MapGrid::Revision
    IntRect mapRect;
    int32_t columns = 0;
    int32_t rows = 0;
    std::vector<std::vector<CellPos>> buckets;  // by row
};

}  // namespace heron
