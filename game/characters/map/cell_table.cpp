/*
 * Keeps the cells of the map in one row-by-row array and answers questions about them. Most
 * lookups start at FacilityAt: where a piece stands its type and frame count, elsewhere those of
 * the cell itself, and RecordAt turns the type into the record with heights, side costs and walk
 * masks. Tables in a record cover a whole footprint, so SideCost and WalkMaskAt first work out
 * which part belongs to the cell. Prepare stores step costs in the cells, and these stay as they
 * are until it is called again.
 */
#include "game/characters/map/cell_table.h"

#include <algorithm>
#include <stdexcept>

#include "game/characters/map/cell_thirds.h"
#include "game/data/furniture_type.h"
#include "game/data/row_reader.h"

namespace heron {

void CellTable::Resize(int newColumns, int newRows) {
    columns = newColumns;
    rows = newRows;
    // Replaces every cell, so whatever stood in the old ones is dropped and references from At no
    // longer hold.
    cells.assign(static_cast<size_t>(columns) * static_cast<size_t>(rows), {});
    for (size_t i = 0; i < cells.size(); i++) {
        const auto index = static_cast<int>(i);
        // The reverse of the index in At: with 10 columns, index 23 is column 3, row 2.
        cells[i].pos = {index % columns, index / columns};
    }
}

CellPos CellTable::Clamp(CellPos pos) const {
    // Needs at least one column and one row, since std::clamp must not get an upper bound below
    // the lower one.
    return {std::clamp(pos.column, 0, columns - 1), std::clamp(pos.row, 0, rows - 1)};
}

MapCell& CellTable::At(CellPos pos) {
    if (!IsCellInMap(pos)) {
        throw std::out_of_range("there is no cell " + std::to_string(pos.column) + ", " +
                                std::to_string(pos.row));
    }
    return cells[static_cast<size_t>(pos.row * columns + pos.column)];
}

const MapCell& CellTable::At(CellPos pos) const {
    // The other overload changes nothing itself, so both can share its bounds check.
    return const_cast<CellTable*>(this)->At(pos);
}

Facility* CellTable::FacilityAt(CellPos pos) const {
    return IsCellInMap(pos) ? At(pos).facility.Get() : nullptr;
}

int32_t CellTable::TypeAt(CellPos pos) const {
    const Facility* piece = FacilityAt(pos);
    if (piece != nullptr) {
        return piece->type;
    }
    return IsCellInMap(pos) ? At(pos).type : -1;
}

int32_t CellTable::FrameAt(CellPos pos) const {
    const Facility* piece = FacilityAt(pos);
    // Unlike TypeAt this throws outside the map, because At is asked when there is no piece.
    return piece != nullptr ? piece->frame : At(pos).frame;
}

const FurnitureType& CellTable::RecordAt(CellPos pos) const {
    return records.Furniture(TypeAt(pos));
}

int32_t CellTable::GroupAt(CellPos pos) const {
    return IsCellInMap(pos) ? RecordAt(pos).group : static_cast<int32_t>(FurnitureType::InNoList);
}

int32_t CellTable::FloorAt(CellPos pos) const {
    return GroupAt(pos) == FurnitureType::Floor ? TypeAt(pos) : At(pos).overlayType;
}

int32_t CellTable::HeightAt(CellPos pos) const {
    const Facility* piece = FacilityAt(pos);
    // An unfinished piece counts as flat, and so does everything outside the map.
    const bool isBuilt = IsCellInMap(pos) && (piece == nullptr || piece->IsFinished());
    return isBuilt ? RecordAt(pos).height : 0;
}

IntPoint CellTable::TopOf(CellPos pos) const {
    const IntPoint corner = CellToPixel(pos);
    return {corner.x, corner.y - HeightAt(pos)};
}

CellPos CellTable::SeenAt(IntPoint point) const {
    // A top of height h is drawn h pixels higher, so the ground below it is looked up h pixels
    // further down. For a point at y 100, height 12 tests the cell at y 112, which matches only if
    // its own height is 12. Without a match the point lies on flat ground, perhaps outside the
    // map.
    for (int32_t height = FurnitureType::Highest; height > 0; height--) {  // the nearest first
        const CellPos pos = PixelToCell({point.x, point.y + height});
        if (HeightAt(pos) == height) {
            return pos;
        }
    }
    return PixelToCell(point);
}

IntRect CellTable::FootprintAt(CellPos pos) const {
    const Facility* piece = FacilityAt(pos);
    return piece != nullptr ? piece->Footprint() : IntRect{pos.column, pos.row, 1, 1};
}

std::vector<int32_t> CellTable::CountTypesAround(const Facility& piece, int margin) const {
    std::vector<int32_t> counts(records.furniture.size());
    const IntRect around = Grown(piece.Footprint(), margin);
    for (const CellPos pos : CellsOf(Shared(around, {0, 0, columns, rows}))) {
        const Facility* other = FacilityAt(pos);
        // The piece's own cells are left out, and so are those of others still being built.
        if (piece.Covers(pos) || (other != nullptr && !other->IsFinished())) {
            continue;
        }
        // Counts cells, not pieces: a piece with two cells in the area adds two. A floor below it
        // is added on top of that.
        counts.at(static_cast<size_t>(TypeAt(pos)))++;
        if (const int32_t floor = At(pos).overlayType; floor >= 0) {
            counts.at(static_cast<size_t>(floor))++;
        }
    }
    return counts;
}

CellTable::DrawNeighbours CellTable::FindDrawNeighbours(CellPos pos) const {
    DrawNeighbours found;
    const auto nameOf = [this](CellPos cell) {
        const Facility* piece = FacilityAt(cell);
        return piece != nullptr ? piece->anchor : cell;
    };
    // Only the anchor speaks for a piece; its other cells get empty lists.
    if (!IsCellInMap(pos) || !(nameOf(pos) == pos)) {
        return found;
    }
    // Starting with the cell itself keeps a piece from becoming its own neighbour. Both groups
    // share this list, so a piece that touches on several sides lands only in the group that meets
    // it first.
    std::vector<CellPos> known = {pos};
    const auto collect = [&](std::vector<CellPos>& group, CellPos cell) {
        const CellPos name = nameOf(cell);
        if (IsCellInMap(cell) && std::ranges::find(known, name) == known.end()) {
            known.push_back(name);
            group.push_back(name);
        }
    };
    for (const CellPos part : CellsOf(FootprintAt(pos))) {
        collect(found.before, part.Neighbour(Direction::Left));
        collect(found.before, part.Neighbour(Direction::Up));
        collect(found.after, part.Neighbour(Direction::Right));
        collect(found.after, part.Neighbour(Direction::Down));
    }
    return found;
}

int32_t CellTable::SideCost(CellPos pos, int side, int layer) const {
    const Facility* piece = FacilityAt(pos);
    if (piece != nullptr && !piece->IsFinished()) {
        return MapCell::Closed;
    }
    const IntLists* costs = RecordAt(pos).SideCosts(FrameAt(pos));
    if (costs == nullptr) {
        return MapCell::Closed;
    }
    const IntRect footprint = FootprintAt(pos);
    // Costs are listed by row within the footprint: for one at column 3, row 5 that is two wide,
    // cell 4, 6 has index (6 - 5) * 2 + 4 - 3 = 3.
    const int index = (pos.row - footprint.y) * footprint.width + pos.column - footprint.x;
    const IntList& sides = costs->at(static_cast<size_t>(index));
    // A longer list holds the sides of layer 1 after those of layer 0; otherwise both layers share
    // the same costs.
    const bool hasOwnLayer = sides.size() > Direction::Count;
    return sides[static_cast<size_t>(layer == 1 && hasOwnLayer ? side + Direction::Count : side)];
}

void CellTable::Prepare(MapCell& cell) {
    for (int layer = 0; layer < 2; layer++) {
        for (int side = 0; side < Direction::Count; side++) {
            int32_t& cost = cell.stepCost[static_cast<size_t>(layer)][static_cast<size_t>(side)];
            const CellPos neighbour = cell.pos.Neighbour(side);
            if (!IsCellInMap(neighbour)) {
                cost = MapCell::Edge;
                continue;
            }
            const int32_t out = SideCost(cell.pos, side, layer);
            const int32_t in = SideCost(neighbour, Opposite(side), layer);
            // Both cells must let people through, and each adds its own cost: 0 out and 5 in make
            // 15. The neighbour's step back adds up the same two numbers, so a change here calls
            // for preparing the neighbours as well.
            cost = out >= 0 && in >= 0 ? 10 + out + in : MapCell::Closed;
        }
    }
}

std::optional<CellTable::WalkMask> CellTable::WalkMaskAt(CellPos pos) const {
    const IntLists* mask = IsCellInMap(pos) ? RecordAt(pos).WalkMask(FrameAt(pos)) : nullptr;
    if (mask == nullptr) {
        return std::nullopt;
    }
    const IntRect footprint = FootprintAt(pos);
    // The mask spans the whole footprint with three places a cell, so the second column of a piece
    // starts at place 3.
    const auto firstLine = static_cast<size_t>((pos.row - footprint.y) * 3);
    const auto firstPlace = static_cast<size_t>((pos.column - footprint.x) * 3);
    WalkMask part{};
    for (size_t line = 0; line < 3; line++) {
        for (size_t place = 0; place < 3; place++) {
            part.places[line][place] = mask->at(firstLine + line).at(firstPlace + place) == 1;
        }
    }
    return part;
}

bool CellTable::IsWalkableAt(IntPoint point) const {
    const CellPos pos = PixelToCell(point);
    if (!IsCellInMap(pos)) {
        return false;
    }
    const std::optional<WalkMask> mask = WalkMaskAt(pos);
    if (!mask) {
        // No mask means that the whole cell is open, not that it is closed.
        return true;
    }
    const IntPoint thirds = ThirdsOf(point);
    return mask->places[static_cast<size_t>(thirds.y)][static_cast<size_t>(thirds.x)];
}

}  // namespace heron
