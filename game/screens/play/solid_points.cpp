#include "game/screens/play/solid_points.h"

#include "framework/animation/animation.h"
#include "game/data/furniture_type.h"
#include "game/screens/base/draw/furniture_frames.h"

namespace heron {

namespace {

bool IsSolidAt(const Image& image, const LayerState& layer, int x, int y) {
    constexpr int Solid = 128;
    const int column = layer.flipX ? layer.width - 1 - x : x;
    const int row = layer.flipY ? layer.height - 1 - y : y;
    return ToColor8(image.GetPixel(layer.sourceX + column, layer.sourceY + row)).a >= Solid;
}

const Animation& PictureOf(const MapCommand& thing, const RecordTables& records,
                           const GamePictures& pictures) {
    return thing.kind == MapCommand::InterfacePicture
               ? pictures.Get(static_cast<InterfaceArt>(thing.picture))
               : FurniturePicture(pictures, records.Furniture(thing.picture));
}

}  // namespace

uint64_t SolidPoints(const MapCommand& thing, IntPoint place, std::span<const IntPoint> points,
                     const RecordTables& records, const GamePictures& pictures) {
    const Animation& picture = PictureOf(thing, records, pictures);
    const int end = thing.endPart < 0 ? picture.GetLayerCount() : thing.endPart;
    uint64_t solid = 0;
    for (int part = thing.firstPart; part < end; part++) {
        const LayerState layer = picture.GetLayerState(thing.frame, part);
        if (layer.kind < 0 || layer.blend != 0) {
            continue;
        }
        const Image& image = picture.GetImages().Get(layer.kind);
        const IntPoint from{place.x - thing.x - layer.x, place.y - thing.y - layer.y};
        uint64_t bit = 1;
        for (const IntPoint point : points) {
            const int x = from.x + point.x;
            const int y = from.y + point.y;
            if (x >= 0 && y >= 0 && x < layer.width && y < layer.height &&
                IsSolidAt(image, layer, x, y)) {
                solid |= bit;
            }
            bit *= 2;
        }
    }
    return solid;
}

}  // namespace heron
