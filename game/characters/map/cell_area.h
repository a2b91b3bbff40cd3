#pragma once

#include <algorithm>

#include "game/characters/map/cell_pos.h"

namespace heron {

// Rectangles of cells: x and y are the first column and row.

constexpr bool Holds(const IntRect& area, CellPos cell) {
    return cell.column >= area.x && cell.column < area.Right() && cell.row >= area.y &&
           cell.row < area.Bottom();
}

constexpr IntRect Grown(const IntRect& area, int32_t margin) {
    return {area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin};
}

// The cells that two rectangles share; without any its width or height is below 1.
constexpr IntRect Shared(const IntRect& a, const IntRect& b) {
    const int32_t x = std::max(a.x, b.x);
    const int32_t y = std::max(a.y, b.y);
    return {x, y, std::min(a.Right(), b.Right()) - x, std::min(a.Bottom(), b.Bottom()) - y};
}

// All cells of a rectangle, row by row:
//
//     for (const CellPos cell : CellsOf(piece.Footprint())) ...
class CellsOf {
  public:
    explicit constexpr CellsOf(const IntRect& rect) : area(rect) {}

    class Iterator {
      public:
        constexpr Iterator(const IntRect& rect, CellPos first) : area(rect), cell(first) {}
        constexpr CellPos operator*() const { return cell; }
        constexpr Iterator& operator++() {
            cell.column++;
            if (cell.column == area.Right()) {
                cell = {area.x, cell.row + 1};
            }
            return *this;
        }
        constexpr bool operator!=(const Iterator& other) const { return !(cell == other.cell); }

      private:
        IntRect area;
        CellPos cell;
    };

    constexpr Iterator begin() const { return {area, {area.x, area.y}}; }
    constexpr Iterator end() const {
        const bool isEmpty = area.width < 1 || area.height < 1;
        return {area, {area.x, isEmpty ? area.y : area.Bottom()}};
    }

  private:
    IntRect area;
};

}  // namespace heron
