/*
 * Sorts the map's cells into a grid of pixel buckets by what is drawn for them, so that Find can
 * name those near a view without going through the whole map. Find calls Build when the map's
 * revision differs from the one the buckets were made for. The answer is coarse: it holds what
 * shares a bucket with the view, which may lie a little outside it.
 */
#include "game/characters/map/map_buckets.h"

#include <algorithm>

#include "game/data/furniture_type.h"

namespace heron {

namespace {

constexpr int32_t BucketWidth = 60;
constexpr int32_t BucketHeight = 45;

IntRect Union(const IntRect& a, const IntRect& b) {
    // A null rectangle adds nothing; two of them give null.
    if (a.isNull || b.isNull) {
        return a.isNull ? b : a;
    }
    const int32_t x = std::min(a.x, b.x);
    const int32_t y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

}  // namespace

MapBuckets::MapBuckets(const MapGrid& shopMap, const RecordTables& allRecords,
                       FrameBounds frameBounds)
    : map(shopMap), records(allRecords), bounds(std::move(frameBounds)) {}

// In pixels of the map: the floor that shows below a finished piece, and what stands on the cell.
IntRect MapBuckets::DrawnRect(const MapCell& cell) const {
    const Facility* piece = cell.facility.Get();
    IntRect rect = IntRect::Null();
    if (cell.overlayType != -1 && (piece == nullptr || piece->IsFinished())) {
        rect = bounds(records.Furniture(cell.overlayType), cell.overlayVariant);
    }
    // A thing over several cells is entered once, at its anchor, with its whole picture. Its other
    // cells count only for their floor.
    if (piece == nullptr || piece->anchor == cell.pos) {
        rect = Union(rect, bounds(map.cells.RecordAt(cell.pos), map.cells.FrameAt(cell.pos)));
    }
    const IntPoint corner = CellToPixel(cell.pos);
    // Moving leaves isNull as it is, so Build can still tell that nothing is drawn.
    rect.x += corner.x;
    rect.y += corner.y;
    return rect;
}

MapBuckets::Range MapBuckets::RangeOf(const IntRect& rect, int margin) const {
    // What lies beyond the map falls into the outermost buckets, in building and in searching
    // alike, so pictures that stick out are still found.
    const auto column = [&](int32_t x) {
        return std::clamp((x - mapRect.x) / BucketWidth, 0, columns - 1);
    };
    const auto row = [&](int32_t y) {
        return std::clamp((y - mapRect.y) / BucketHeight, 0, rows - 1);
    };
    // Both ends are included, hence the - 1: a rectangle from 0 to 60 stays in column 0.
    return {std::max(column(rect.x) - margin, 0), std::max(row(rect.y) - margin, 0),
            std::min(column(rect.Right() - 1) + margin, columns - 1),
            std::min(row(rect.Bottom() - 1) + margin, rows - 1)};
}

void MapBuckets::Build() {
    const CellTable& cells = map.cells;
    mapRect.x = -cells.Rows() * 30;
    mapRect.y = -15;
    mapRect.width = (cells.Columns() + cells.Rows()) * 30;
    mapRect.height = (cells.Columns() + cells.Rows()) * 15 + 15;
    // Rounded up, so that a last partial bucket is there too. For 10 columns and 20 rows of cells
    // the map is 900 by 465 pixels, which makes 15 by 11 buckets.
    columns = (mapRect.width + BucketWidth - 1) / BucketWidth;
    rows = (mapRect.height + BucketHeight - 1) / BucketHeight;
    buckets.assign(static_cast<size_t>(columns * rows), {});
    for (const MapCell& cell : cells.All()) {
        const IntRect rect = DrawnRect(cell);
        if (rect.isNull) {
            continue;
        }
        const Range range = RangeOf(rect, 0);
        for (int32_t row = range.firstRow; row <= range.lastRow; row++) {
            for (int32_t column = range.firstColumn; column <= range.lastColumn; column++) {
                buckets[static_cast<size_t>(row * columns + column)].push_back(cell.pos);
            }
        }
    }
    builtFor = map.Revision();
}

std::vector<CellPos> MapBuckets::Find(const IntRect& view, int margin) {
    // Comes before RangeOf, which needs the grid size that Build sets.
    if (builtFor != map.Revision()) {
        Build();
    }
    std::vector<CellPos> found;
    const Range range = RangeOf(view, margin);
    for (int32_t row = range.firstRow; row <= range.lastRow; row++) {
        for (int32_t column = range.firstColumn; column <= range.lastColumn; column++) {
            const auto& bucket = buckets[static_cast<size_t>(row * columns + column)];
            found.insert(found.end(), bucket.begin(), bucket.end());
        }
    }
    const auto order = [](CellPos cell) { return std::pair(cell.row, cell.column); };
    // A large picture lies in several buckets and its cell is found several times; unique drops
    // only neighbours, so sorting comes first.
    std::ranges::sort(found, {}, order);
    const auto rest = std::ranges::unique(found);
    found.erase(rest.begin(), rest.end());
    return found;
}

}  // namespace heron
