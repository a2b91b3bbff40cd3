#include "framework/animation/spare/depth/draw_item.h"

namespace heron {

void AnimationDrawItem::Draw(Graphics& g, float x, float y) const {
    g.SaveStacks();
    if (tint.mode != 0) {
        g.PushTintMode(tint.mode, tint.color);
    }
    if (callback) {
        callback(g, x, y);
    } else {
        animation->DrawLooped(g, time, x, y);
    }
    g.RestoreStacks();
}

}  // namespace heron
