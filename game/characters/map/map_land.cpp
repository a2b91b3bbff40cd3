/*
 * Works out which cells are the shop's and what follows from its walls. OpenArea turns a plot into
 * floor and walls; RefreshPlot floods the map from its edge, fits the drawn area to the walls and
 * ends in RefreshStreet. That one reads viewRect, so it has to run after the walls have been
 * measured.
 */
#include <algorithm>
#include <stdexcept>

#include "game/characters/map/map_grid.h"
#include "game/characters/map/room_outline.h"
#include "game/data/furniture_type.h"

// What belongs to the shop: its walls and the land that they take in, and the street before them.

namespace heron {

void MapGrid::GiveLand(int32_t plots) {
    words.Add(StateWord::Plots, plots);
    words[StateWord::Plots] = std::max(0, words[StateWord::Plots]);
}

// Traces one outline around old and new land together. Plan and footprint are taken before
// anything changes, since they need the plot and belongsToShop as they were; plot is not touched
// again after TakeOff.
void MapGrid::OpenArea(Facility& plot) {
    constexpr int32_t Shop = 0;
    if (!IsUsable(plot.anchor)) {
        throw std::invalid_argument("this land does not lie beside the shop");
    }
    const IntRect area = plot.Footprint();
    RoomPlan land(cells.Columns(), cells.Rows());
    for (const MapCell& cell : cells.All()) {
        const bool isNew = plot.Covers(cell.pos);
        land.At(cell.pos) = isNew || cell.belongsToShop ? Shop : RoomPlan::None;
    }
    const std::vector<RoomOutline> outlines = TraceRoomOutlines(land);

    ChangeMany([&] {
        TakeOff(plot, false);
        for (const CellPos pos : CellsOf(area)) {
            PlaceObject(FurnitureType::RoomFloor, 0, pos);
        }
        for (const RoomOutline& outline : outlines) {
            for (size_t i = 0; i < outline.size(); i++) {
                // Struck out of the plan, so that what is still Shop afterwards lies inside the
                // outline; a door keeps its place.
                land.At(outline[i]) = RoomPlan::None;
                if (cells.TypeAt(outline[i]) != FurnitureType::Door) {
                    PlaceObject(FurnitureType::OuterWall, ShapeInOutline(outline, i), outline[i]);
                }
            }
        }
        // A wall still marked Shop stood between the old room and the new land, and becomes floor.
        for (const MapCell& cell : cells.All()) {
            if (land.At(cell.pos) == Shop && cells.GroupAt(cell.pos) == FurnitureType::Wall) {
                PlaceObject(FurnitureType::RoomFloor, 0, cell.pos);
            }
        }
    });
    words[StateWord::Plots] = std::max(0, words[StateWord::Plots] - 1);
    ApplyDaylight();  // the lamps of the shop shine there, too
}

// The shop is all that cannot be reached from the edge of the map without going through a wall or
// a door.
void MapGrid::RefreshPlot() {
    const auto isBorder = [&](CellPos cell) {
        return cells.GroupAt(cell) == FurnitureType::Wall ||
               cells.TypeAt(cell) == FurnitureType::Door;
    };
    std::vector<CellPos> outside;
    // The cleared flag also marks a cell as visited, so none is pushed twice. Walls and doors stop
    // the flood and keep their flag.
    const auto visit = [&](CellPos pos) {
        if (cells.IsCellInMap(pos) && cells.At(pos).belongsToShop && !isBorder(pos)) {
            cells.At(pos).belongsToShop = false;
            outside.push_back(pos);
        }
    };
    for (MapCell& cell : cells.All()) {
        cell.belongsToShop = true;
    }
    for (const MapCell& cell : cells.All()) {
        if (cell.pos.column == 0 || cell.pos.row == 0 || cell.pos.column == cells.Columns() - 1 ||
            cell.pos.row == cells.Rows() - 1) {
            visit(cell.pos);
        }
    }
    while (!outside.empty()) {
        const CellPos pos = outside.back();
        outside.pop_back();
        for (int side = 0; side < Direction::Count; side++) {
            visit(pos.Neighbour(side));
        }
    }

    // Starts inside out, so that the first wall sets all four sides. A maxColumn of -1 afterwards
    // means no wall: the whole map is taken.
    cellSpan = {cells.Columns(), cells.Rows(), -1, -1};
    for (const MapCell& cell : cells.All()) {
        if (cells.GroupAt(cell.pos) == FurnitureType::Wall) {
            cellSpan.minColumn = std::min(cellSpan.minColumn, cell.pos.column);
            cellSpan.minRow = std::min(cellSpan.minRow, cell.pos.row);
            cellSpan.maxColumn = std::max(cellSpan.maxColumn, cell.pos.column);
            cellSpan.maxRow = std::max(cellSpan.maxRow, cell.pos.row);
        }
    }
    if (cellSpan.maxColumn == -1) {
        cellSpan = {0, 0, cells.Columns() - 1, cells.Rows() - 1};
    }
    const Span& span = cellSpan;
    // The left corner comes from the smallest column and the largest row. With columns 5 to 12 and
    // rows 3 to 10, left is (5 - 1 - 10) * 30 - 60 = -240 and top is (5 - 1 + 3) * 15 - 60 = 45;
    // the view is 660 wide and 360 high.
    const int left = (span.minColumn - 1 - span.maxRow) * 30 - 60;
    const int top = (span.minColumn - 1 + span.minRow) * 15 - 60;
    viewRect = {left, top, (span.maxColumn + 1 - span.minRow) * 30 - left + 120,
                (span.maxColumn + 1 + span.maxRow) * 15 - top + 60};

    for (const std::shared_ptr<Facility>& piece : pieces.All()) {
        RefreshSeat(*piece);
    }
    RefreshStreet();
}

// Where the street would end in sight, guests enter and leave at the edge of what is drawn.
void MapGrid::RefreshStreet() {
    const auto atViewEdge = [&](CellPos cell, int direction) {
        const auto isDrawn = [&](CellPos pos) {
            const IntPoint point = CellToPixel(pos);
            return cells.IsCellInMap(pos) && point.x >= viewRect.x && point.x <= viewRect.Right() &&
                   point.y >= viewRect.y && point.y <= viewRect.Bottom();
        };
        while (isDrawn(cell.Neighbour(direction))) {
            cell = cell.Neighbour(direction);
        }
        return cell;
    };
    // The ends are moved on copies, so a later refresh with another viewRect starts again from the
    // stored cells.
    std::vector<StreetEnd> entrances = streetEntrances;
    for (StreetEnd& entrance : entrances) {
        entrance.cell = atViewEdge(entrance.cell, Opposite(entrance.direction));
    }
    exits = streetExits;
    for (StreetEnd& exit : exits) {
        exit.cell = atViewEdge(exit.cell, exit.direction);
    }

    std::vector<AreaNode> nodes = BuildAreaNodes(entrances, exits);
    const std::vector<Facility*> doors = FacilitiesOfKind(FurnitureType::Door);
    for (size_t i = 0; i < nodes.size(); i++) {
        AreaNode& node = nodes[i];
        // Matched by index with the nodes before, so a refresh does not cut a wait short;
        // additional nodes start at 0.
        node.patience = i < areaNodes.size() ? areaNodes[i].patience : 0;
        // Becomes the distance to the nearest door, by its anchor or its first cell; without doors
        // the largest number stays.
        node.order = std::numeric_limits<int32_t>::max();
        for (const Facility* door : doors) {
            const IntRect area = door->Footprint();
            const CellPos first{area.x, area.y};
            node.order = std::min({node.order, node.area.cell.Distance(door->anchor),
                                   node.area.cell.Distance(first)});
        }
    }
    areaNodes = nodes;
}

}  // namespace heron
