#include "game/screens/online/touch_icon.h"

#include "framework/animation/scene_layers.h"

namespace heron {

void DrawTouchIcon(Graphics& g, InputPanel& panel, CommonArt sign, TouchKind::Id kind, int number,
                   int x, int y) {
    constexpr int Side = 24;
    const bool isPressed = panel.IsPressed(kind, number);
    const float scale = isPressed ? 0.55f : 0.5f;
    g.PushTransform(Matrix::CreateScale(scale, scale));
    if (isPressed) {
        g.PushTintMode(1, GetColorOfARGB(128, 255, 255, 255));
    }
    SceneLayers::GetCurrent().GetAnimation(static_cast<int>(sign)).DrawLayers(g, 0, x, y);
    if (isPressed) {
        g.PopTint();
    }
    g.PopTransform();
    panel.RegisterElement(g, kind, {x - Side / 2, y - Side / 2, Side, Side}, number);
}

}  // namespace heron
