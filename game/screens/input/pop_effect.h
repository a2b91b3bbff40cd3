#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "framework/graphics/graphics.h"
#include "framework/input/touch_input.h"
#include "game/screens/input/sprite_sheet.h"

namespace heron {

// A flash that grows and fades for 400 ms where something was touched.
struct PopEffect {
    std::weak_ptr<const TouchInput> owner;  // the layer on which it lies
    FloatPoint place;                       // canvas units of the layer
    FloatPoint speed{};                     // units a second
    int64_t start = 0;                      // ms
    int64_t lastUpdate = 0;

    // Draws it `step` steps of 50 ms after its start, with the layer's corner and scale.
    std::function<void(Graphics& g, const PopEffect& effect, int step, FloatPoint corner,
                       float zoom)>
        draw;
};

// All effects that are seen now, drawn over everything else.
class PopEffectList {
  public:
    // A picture of the controls, as it is drawn at `place`.
    void SpawnSprite(std::weak_ptr<const TouchInput> owner, const SpriteSheet::Region& sprite,
                     FloatPoint place, FloatPoint speed = {});
    void Add(PopEffect effect);  // starts now

    void DrawAll(Graphics& g);
    void UpdateAll();
    void Clear() { active.clear(); }
    void RemoveByOwner(const TouchInput& owner);
    int Count() const { return static_cast<int>(active.size()); }

  private:
    std::vector<PopEffect> active;
};

}  // namespace heron
