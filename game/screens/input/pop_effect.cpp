#include "game/screens/input/pop_effect.h"

#include <utility>

#include "framework/core/program/debug_log.h"
#include "platform/engine/clock.h"

namespace heron {

namespace {

constexpr int64_t LifeMs = 400;

}  // namespace

void PopEffectList::Add(PopEffect effect) {
    effect.start = effect.lastUpdate = engine::Clock::Now();
    active.push_back(std::move(effect));
}

void PopEffectList::SpawnSprite(std::weak_ptr<const TouchInput> owner,
                                const SpriteSheet::Region& sprite, FloatPoint place,
                                FloatPoint speed) {
    if (!sprite.image) {
        return;
    }
    const auto draw = [sprite](Graphics& g, const PopEffect& effect, int step, FloatPoint corner,
                               float zoom) {
        const int fading = 160 - 18 * step;
        if (fading < 16) {
            return;
        }
        const float growth = zoom * 2.5f * static_cast<float>(step);
        g.SetBlendMode(1, fading, 255 - fading);
        g.DrawImageScaled(sprite.image.get(), sprite.source.x, sprite.source.y, sprite.source.width,
                          sprite.source.height, corner.x + zoom * effect.place.x - growth / 2,
                          corner.y + zoom * effect.place.y - growth / 2,
                          growth + zoom * sprite.place.width, growth + zoom * sprite.place.height);
        g.ResetBlend();
    };
    Add({std::move(owner),
         {place.x + sprite.place.x, place.y + sprite.place.y},
         speed,
         0,
         0,
         draw});
}

void PopEffectList::DrawAll(Graphics& g) {
    const int64_t now = engine::Clock::Now();
    for (const PopEffect& effect : active) {
        const auto layer = effect.owner.lock();
        if (!layer) {
            continue;
        }
        try {
            const FloatPoint corner = ToFloat(IntPoint{layer->canvas.x, layer->canvas.y});
            effect.draw(g, effect, static_cast<int>((now - effect.start) / 50), corner,
                        layer->scalePercent / 100);
        } catch (const std::exception& error) {
            DebugLog::Log(error);
        }
    }
}

void PopEffectList::UpdateAll() {
    const int64_t now = engine::Clock::Now();
    std::erase_if(active, [&](const PopEffect& effect) { return now - effect.start >= LifeMs; });
    for (PopEffect& effect : active) {
        const float seconds =
            static_cast<float>(now - std::exchange(effect.lastUpdate, now)) / 1000;
        effect.place.x += effect.speed.x * seconds;
        effect.place.y += effect.speed.y * seconds;
    }
}

void PopEffectList::RemoveByOwner(const TouchInput& owner) {
    std::erase_if(active,
                  [&](const PopEffect& effect) { return effect.owner.lock().get() == &owner; });
}

}  // namespace heron
