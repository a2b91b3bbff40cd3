#include "game/screens/play/map_scene.h"

namespace heron {

namespace {

// The cells whose diamonds reach into a part of the map, also where the map has none.
template <class Action>
void ForEachCellIn(const IntRect& view, Action action) {
    constexpr int HalfWidth = 30, HalfHeight = 15;
    // Steps to the right and downwards on the screen: columns less rows, and both together.
    const auto steps = [](int pixels, int size) {
        return pixels / size - (pixels % size < 0 ? 1 : 0);
    };
    const int lastAcross = steps(view.Right() - 1, HalfWidth);
    const int lastDown = steps(view.Bottom() - 1, HalfHeight);
    for (int down = steps(view.y, HalfHeight) - 1; down <= lastDown; down++) {
        for (int across = steps(view.x, HalfWidth) - 1; across <= lastAcross; across++) {
            if ((down + across) % 2 == 0) {
                action(CellPos{(down + across) / 2, (down - across) / 2});
            }
        }
    }
}

// Grass has tufts here and there, without a pattern.
int GrassAt(CellPos cell) {
    uint32_t mixed = static_cast<uint32_t>(cell.column) * 0x9E3779B1U +
                     static_cast<uint32_t>(cell.row) * 0x85EBCA77U;
    mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6DU;
    return static_cast<int>(mixed >> 30);
}

}  // namespace

void AddGround(MapLayer& layer, const MapScene& scene) {
    const CellTable& cells = scene.world.map.cells;
    const int32_t lightOutside = cells.At({0, 0}).light;
    ForEachCellIn(scene.view, [&](CellPos pos) {
        const IntPoint corner = CellToPixel(pos);
        MapCommand tile{.kind = MapCommand::FloorPicture,
                        .picture = FurnitureType::Ground,
                        .frame = GrassAt(pos),
                        .x = corner.x,
                        .y = corner.y,
                        .light = lightOutside};
        if (cells.IsCellInMap(pos)) {
            const MapCell& cell = cells.At(pos);
            const int32_t group = cells.GroupAt(pos);
            const bool isFloor = group == FurnitureType::Floor;
            const int32_t type = isFloor ? cell.type : cell.overlayType;
            if (type > FurnitureType::Ground) {
                tile.picture = type;
                tile.frame = isFloor ? cell.direction : cell.overlayVariant;
            }
            // The outer half of a wall's cell is seen, and belongs to the street.
            if (group != FurnitureType::Wall && cells.TypeAt(pos) != FurnitureType::Door) {
                tile.light = cell.light;
            }
        }
        layer.push_back(tile);
    });
}

}  // namespace heron
