#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "game/characters/map/cell_pos.h"

namespace heron {

constexpr int32_t DepthPerPixel = 1000;

// One thing to draw on the map. Whoever draws a layer takes the nearer things for nearer whatever
// their order.
struct MapCommand {
    enum Kind : int32_t {
        SpeechBalloon,
        Person,
        Thing,
        InterfacePicture,
        ScenePicture,
        FloorPicture,
        MovingBelt,
        PlateOnLane,
        PlatesOnStation,
        CarriedPlate,
        Lamp,
        PlateStack,
        NumberedBalloon,
        LoyaltyGauge,
        SaleField,
        WishBubble,
        Character,
        SpendingGauge,
        NewDish,
        SeasonPicture,
        KindCount
    };

    Kind kind = SpeechBalloon;
    int32_t key = -1;   // whom or what it is about, by kind
    int32_t depth = 0;  // larger is nearer: `DepthPerPixel` for each pixel down the map
    int32_t picture = 0;
    int32_t frame = 0;
    int32_t x = 0;  // on the map
    int32_t y = 0;
    int32_t firstPart = 0;  // of the frame's layers; `endPart` is not drawn, -1 = all
    int32_t endPart = -1;
    int32_t light = 255;  // below that it is darker
};

// How a command names a cell.
constexpr int32_t CellKey(CellPos cell) {
    return cell.row * 100 + cell.column;
}
constexpr CellPos CellOfKey(int32_t key) {
    return {key % 100, key / 100};
}

// What is drawn together. It is emptied and filled anew for each picture and keeps its memory.
using MapLayer = std::vector<MapCommand>;

// For those who draw in the order of the list, and few things: the farthest first. Things at one
// depth keep their order, so that they don't change places from frame to frame.
inline void SortMapLayer(MapLayer& layer) {
    for (auto next = layer.begin(); next != layer.end(); ++next) {
        const auto place =
            std::ranges::upper_bound(layer.begin(), next, next->depth, {}, &MapCommand::depth);
        std::rotate(place, next, next + 1);
    }
}

}  // namespace heron
