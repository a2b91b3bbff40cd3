#include "assets/art_ids.h"
#include "game/data/furniture_type.h"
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

// The same for the same cell, without a pattern.
uint32_t ChanceAt(CellPos cell) {
    uint32_t mixed = static_cast<uint32_t>(cell.column) * 0x9E3779B1U +
                     static_cast<uint32_t>(cell.row) * 0x85EBCA77U;
    mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6DU;
    return mixed;
}

// Bare ground has tufts, leaves or waves here and there: one of so many looks.
constexpr int Looks = 4;

int LookAt(CellPos cell) {
    return static_cast<int>(ChanceAt(cell) >> 30);
}

// What lies at the edge of the map goes on beyond it.
int32_t BareGroundAt(const CellTable& cells, CellPos pos) {
    const MapCell& cell = cells.At(cells.Clamp(pos));
    return cell.type == FurnitureType::Ground ? cell.frame : +Meadow;
}

}  // namespace

void AddGround(MapLayer& layer, const MapScene& scene) {
    const CellTable& cells = scene.world.map.cells;
    const int32_t lightOutside = cells.At({0, 0}).light;
    ForEachCellIn(scene.view, [&](CellPos pos) {
        const IntPoint corner = CellToPixel(pos);
        MapCommand tile{.kind = MapCommand::FloorPicture,
                        .picture = FurnitureType::Ground,
                        .frame = BareGroundAt(cells, pos) * Looks + LookAt(pos),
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
                tile.frame = isFloor ? cell.frame : cell.overlayVariant;
            }
            // The outer half of a wall's cell is seen, and belongs to the street.
            if (group != FurnitureType::Wall && cells.TypeAt(pos) != FurnitureType::Door) {
                tile.light = cell.light;
            }
        }
        layer.push_back(tile);
    });
}

void AddWaves(MapLayer& layer, const MapScene& scene) {
    constexpr int FramesPerStep = 8, GlintSteps = 6, Pause = 12;
    constexpr int BetweenBoats = 7, CellsPerBuoy = 32;
    constexpr int Highest = 60;
    enum Floating { RowingBoat = 0, FishingBoat = 2, Buoy = 4 };  // with two frames each
    const CellTable& cells = scene.world.map.cells;
    const int step = scene.marks.tick / FramesPerStep;
    const auto add = [&](IntPoint place, int32_t nearer, SeasonArt picture, int frame) {
        layer.push_back({.kind = MapCommand::SeasonPicture,
                         .depth = (place.y + nearer) * DepthPerPixel,
                         .picture = static_cast<int32_t>(picture),
                         .frame = frame,
                         .x = place.x,
                         .y = place.y,
                         .light = cells.At({0, 0}).light});
    };
    const auto addFloating = [&](IntPoint place, Floating what) {
        const int rise = (step + place.y) / 5 % 2;
        add(place, 30, SeasonArt::Boat, what + rise);
        if (what == FishingBoat) {
            constexpr IntPoint Lamp{31, 0};
            layer.push_back({.kind = MapCommand::Lamp,
                             .depth = layer.back().depth + 1,
                             .x = place.x + Lamp.x,
                             .y = place.y + Lamp.y + rise});
        }
    };
    const IntRect& view = scene.view;
    ForEachCellIn({view.x, view.y, view.width, view.height + Highest}, [&](CellPos pos) {
        const IntPoint corner = CellToPixel(pos);
        const int32_t ground = BareGroundAt(cells, pos);
        const auto chance = static_cast<int>(ChanceAt(pos) >> 16);
        const int glint = (step + chance) % (GlintSteps + Pause);
        if (ground == QuayWall && pos.column % BetweenBoats == 4) {
            addFloating(corner, pos.column / BetweenBoats % 2 == 1 ? FishingBoat : RowingBoat);
        } else if (ground == Sea && chance % CellsPerBuoy == 0) {
            addFloating(corner, Buoy);
        } else if (ground == Sea && glint < GlintSteps) {
            add({corner.x + chance % 24 - 12, corner.y}, 0, SeasonArt::Glint, glint);
        }
    });
}

}  // namespace heron
