#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/maths/math_util.h"

namespace heron {

// Finds things by where they are: it files them in cells of one size by the rectangles that they
// cover. The grid grows in every direction, also below 0, and never shrinks. It belongs to one
// thread, and the things have to outlive their stay in it.
//
// Item has `bool TryGetBounds(FloatRect& bounds) const`, false while it has none, and a public
// `typename CellGrid<Item>::Handle gridHandle`, which is the grid's.
template <class Item>
class CellGrid {
    struct Entry;

  public:
    using Handle = std::shared_ptr<Entry>;  // null while the item is not filed

    // Cells, in columns and rows; both ends belong to it.
    struct Range {
        int minX, minY, maxX, maxY;

        bool Holds(int x, int y) const { return x >= minX && x <= maxX && y >= minY && y <= maxY; }
        bool operator==(const Range&) const = default;
    };

    CellGrid(int itsCellWidth, int itsCellHeight)
        : cellWidth(std::max(itsCellWidth, 1)), cellHeight(std::max(itsCellHeight, 1)) {}

    Range CellRange(const FloatRect& area) const {
        return {CellOf(area.x, cellWidth), CellOf(area.y, cellHeight),
                CellOf(area.x + area.width - 1, cellWidth),
                CellOf(area.y + area.height - 1, cellHeight)};
    }

    // False when it has no bounds, or is there already.
    bool Add(Item& item) {
        FloatRect bounds;
        if (item.gridHandle || !item.TryGetBounds(bounds)) {
            return false;
        }
        const Range range = CellRange(bounds);
        EnsureCovers(range);
        item.gridHandle = std::make_shared<Entry>(Entry{&item, range});
        ForEachCell(range, [&](Cell& cell, int, int) { cell.push_back(item.gridHandle.get()); });
        return items.insert(&item).second;
    }

    bool Remove(Item& item) {
        if (!item.gridHandle) {
            return false;
        }
        ForEachCell(item.gridHandle->range,
                    [&](Cell& cell, int, int) { std::erase(cell, item.gridHandle.get()); });
        item.gridHandle = nullptr;
        return items.erase(&item) > 0;
    }

    // After it has moved. One that has no bounds now stays where it was.
    void Update(Item& item) {
        FloatRect bounds;
        if (!item.gridHandle) {
            Add(item);
            return;
        }
        if (!item.TryGetBounds(bounds)) {
            return;
        }
        Entry& entry = *item.gridHandle;
        const Range before = entry.range;
        const Range now = CellRange(bounds);
        EnsureCovers(now);
        ForEachCell(before, [&](Cell& cell, int x, int y) {
            if (!now.Holds(x, y)) {
                std::erase(cell, &entry);
            }
        });
        ForEachCell(now, [&](Cell& cell, int x, int y) {
            if (!before.Holds(x, y)) {
                cell.push_back(&entry);
            }
        });
        entry.range = now;
    }

    // All that is filed in the cells of the area, each once. Valid until the next query, which uses
    // the same memory.
    std::span<Item* const> Query(const FloatRect& area) {
        found.clear();
        results.clear();
        ForEachCell(CellRange(area), [&](Cell& cell, int, int) {
            for (Entry* entry : cell) {
                if (!std::exchange(entry->isMarked, true)) {
                    found.push_back(entry);
                }
            }
        });
        for (Entry* entry : found) {
            entry->isMarked = false;
            results.push_back(entry->item);
        }
        return results;
    }
    std::vector<Item*> QueryCopy(const FloatRect& area) {
        const std::span<Item* const> seen = Query(area);
        return {seen.begin(), seen.end()};
    }

    int Count() const { return static_cast<int>(items.size()); }
    bool Contains(const Item& item) const { return items.contains(const_cast<Item*>(&item)); }
    std::string Describe() const { return "CellGrid with " + std::to_string(Count()) + " items"; }

  private:
    struct Entry {
        Item* item;
        Range range;
        bool isMarked = false;  // already found by the query that runs
    };
    using Cell = std::vector<Entry*>;

    static int CellOf(float place, int size) {
        const int whole = Truncate(place);
        return whole >= 0 ? whole / size : -(-whole / size) - 1;
    }

    // Those that exist; the others have never held anything.
    template <class Visit>
    void ForEachCell(const Range& range, Visit visit) {
        const int rowCount = static_cast<int>(rows.size());
        const int columnCount = static_cast<int>(rows.front().size());
        for (int y = std::max(range.minY, -offsetY);
             y <= std::min(range.maxY, rowCount - 1 - offsetY); ++y) {
            for (int x = std::max(range.minX, -offsetX);
                 x <= std::min(range.maxX, columnCount - 1 - offsetX); ++x) {
                visit(rows[static_cast<size_t>(y + offsetY)][static_cast<size_t>(x + offsetX)], x,
                      y);
            }
        }
    }

    void EnsureCovers(const Range& range) {
        const int left = std::max(0, -range.minX - offsetX);
        const int above = std::max(0, -range.minY - offsetY);
        offsetX += left;
        offsetY += above;
        const size_t columns = std::max(rows.front().size() + static_cast<size_t>(left),
                                        static_cast<size_t>(std::max(range.maxX + offsetX + 1, 0)));
        const size_t count = std::max(rows.size() + static_cast<size_t>(above),
                                      static_cast<size_t>(std::max(range.maxY + offsetY + 1, 0)));
        rows.insert(rows.begin(), static_cast<size_t>(above), {});
        rows.resize(count);
        for (size_t row = 0; row < rows.size(); ++row) {
            rows[row].insert(rows[row].begin(), static_cast<size_t>(left), Cell());
            rows[row].resize(columns);
        }
    }

    const int cellWidth, cellHeight;
    int offsetX = 0, offsetY = 0;  // from a cell's numbers to its place in `rows`
    std::vector<std::vector<Cell>> rows{1, std::vector<Cell>(1)};
    std::unordered_set<Item*> items;
    std::vector<Entry*> found;
    std::vector<Item*> results;
};

}  // namespace heron
