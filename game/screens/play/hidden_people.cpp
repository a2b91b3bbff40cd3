#include "game/screens/play/hidden_people.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>

#include "framework/animation/animation.h"
#include "game/data/furniture_type.h"
#include "game/screens/base/draw/furniture_frames.h"

namespace heron {

namespace {

// Points all over somebody who stands or sits, from his feet.
constexpr std::array Columns{-7, -5, -3, -1, 1, 3, 5, 7};
constexpr std::array Rows{-28, -25, -22, -18, -14, -11, -7, -3};

bool IsSolidAt(const Image& image, const LayerState& layer, int x, int y) {
    constexpr int Solid = 128;
    const int column = layer.flipX ? layer.width - 1 - x : x;
    const int row = layer.flipY ? layer.height - 1 - y : y;
    return ToColor8(image.GetPixel(layer.sourceX + column, layer.sourceY + row)).a >= Solid;
}

}  // namespace

HidingThings::HidingThings(const MapLayer& shown, const RecordTables& itsRecords,
                           const GamePictures& itsPictures)
    : records(itsRecords), pictures(itsPictures) {
    things.reserve(shown.size());
    for (const MapCommand& command : shown) {
        if (command.kind == MapCommand::Thing) {
            things.push_back({command.depth, {command.x, command.y}, &command});
        }
    }
}

int HidingThings::Hide(const MapCommand& person) const {
    constexpr int Few = Rows.size() * Columns.size() / 3;
    constexpr int Many = Rows.size() * Columns.size() / 2 + 2;
    constexpr int Reach = 100;  // of the largest pictures, from their cell
    uint64_t hidden = 0;
    for (const Thing& thing : things) {
        const IntPoint feet{person.x - thing.corner.x, person.y - thing.corner.y};
        if (thing.depth > person.depth && std::abs(feet.x) < Reach && std::abs(feet.y) < Reach) {
            hidden |= PointsBehind(*thing.command, feet);
        }
    }
    return std::clamp(std::popcount(hidden) - Few, 0, Many - Few) * 255 / (Many - Few);
}

// A bit for each point. `feet` are seen from the thing.
uint64_t HidingThings::PointsBehind(const MapCommand& thing, IntPoint feet) const {
    const Animation& picture = FurniturePicture(pictures, records.Furniture(thing.picture));
    const int end = thing.endPart < 0 ? picture.GetLayerCount() : thing.endPart;
    uint64_t hidden = 0;
    for (int part = thing.firstPart; part < end; part++) {
        const LayerState layer = picture.GetLayerState(thing.frame, part);
        if (layer.kind < 0 || layer.blend != 0) {
            continue;
        }
        const Image& image = picture.GetImages().Get(layer.kind);
        uint64_t point = 1;
        for (const int row : Rows) {
            for (const int column : Columns) {
                const int x = feet.x + column - layer.x;
                const int y = feet.y + row - layer.y;
                if (x >= 0 && y >= 0 && x < layer.width && y < layer.height &&
                    IsSolidAt(image, layer, x, y)) {
                    hidden |= point;
                }
                point *= 2;
            }
        }
    }
    return hidden;
}

}  // namespace heron
