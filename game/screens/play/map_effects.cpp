#include "game/data/notices.h"
#include "game/screens/play/map_scene.h"

namespace heron {

namespace {

struct EffectPicture {
    InterfaceArt picture;
    int ticksPerFrame = 1;
    bool moves = false;  // and is measured in hundredths of a pixel
};

EffectPicture PictureOf(int32_t type) {
    switch (type) {
        case Notices::Effect::Rising:
            return {InterfaceArt::RisingEffect, 1, true};
        case Notices::Effect::Star:
            return {InterfaceArt::StarEffect, 2, true};
        case Notices::Effect::Puff:
            return {InterfaceArt::PuffEffect, 1, true};
        case Notices::Effect::Sparkle:
            return {InterfaceArt::SparkleEffect};
        default:
            return {InterfaceArt::DustEffect};
    }
}

}  // namespace

void AddEffects(MapLayer& layer, const MapScene& scene) {
    for (const Notices::Effect& effect : scene.world.notices.Effects()) {
        const EffectPicture look = PictureOf(effect.type);
        const int32_t unit = look.moves ? 100 : 1;
        layer.push_back({.kind = MapCommand::InterfacePicture,
                         .depth = (effect.y / unit + 30) * DepthPerPixel,
                         .picture = static_cast<int32_t>(look.picture),
                         .frame = effect.frame / look.ticksPerFrame,
                         .x = effect.x / unit,
                         .y = (effect.y - effect.z) / unit});
    }
}

}  // namespace heron
