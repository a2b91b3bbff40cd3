#pragma once

#include <vector>

#include "game/characters/map/cell_pos.h"

namespace heron {

// Which room each cell of the map belongs to: a number, or -1 for none. Rooms are what a lane or a
// row of walls is drawn around.
class RoomPlan {
  public:
    static constexpr int32_t None = -1;

    RoomPlan(int planColumns, int planRows)
        : columns(planColumns),
          rows(planRows),
          rooms(static_cast<size_t>(planColumns * planRows), None) {}

    bool Holds(CellPos cell) const {
        return cell.column >= 0 && cell.row >= 0 && cell.column < columns && cell.row < rows;
    }
    int32_t& At(CellPos cell) {
        return rooms.at(static_cast<size_t>(cell.row * columns + cell.column));
    }
    int32_t At(CellPos cell) const { return const_cast<RoomPlan*>(this)->At(cell); }
    int Columns() const { return columns; }
    int Rows() const { return rows; }

  private:
    int columns;
    int rows;
    std::vector<int32_t> rooms;
};

// The border cells of a room, each beside the one before, clockwise on the screen. The last leads
// back to the first.
using RoomOutline = std::vector<CellPos>;

// The outlines of all rooms, from the top row on. What is only one cell wide has none. Holes don't
// count: each room has one outline, or several when only a narrow part holds it together.
std::vector<RoomOutline> TraceRoomOutlines(const RoomPlan& plan);

// How the outline runs through one of its cells, see LaneShape.
int ShapeInOutline(const RoomOutline& outline, size_t index);

// All cells that the outline encloses, without its own.
std::vector<CellPos> CellsInside(const RoomOutline& outline);

}  // namespace heron
