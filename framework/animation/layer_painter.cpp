#include "framework/animation/layer_painter.h"

#include <algorithm>

namespace heron {

namespace {

// A picture that is to be translucent stays so on a context that darkens.
void PushLayerBlend(Graphics& g, const LayerState& state) {
    int alpha = ToColor8(state.color).a;
    if (g.GetBlendMode() == 0) {
        alpha = std::min(alpha * g.GetBlendAlpha() / 255, 255);
    }
    g.PushBlend();
    switch (state.blend) {
        case 1:
            g.SetBlendAlpha(1, alpha);
            break;
        case 2:
            g.SetBlendMode(1, alpha, 255);
            break;
        case 3:
            g.SetBlendAlpha(2, alpha);
            break;
        default:
            break;
    }
}

void DrawContent(Graphics& g, const LayerState& state, Image* image, float x, float y, float w,
                 float h) {
    switch (state.kind) {
        case LayerState::FilledRect:
            g.FillRect(x, y, w, h);
            break;
        case LayerState::Outline:
            g.DrawRect(x, y, w, h);
            break;
        case LayerState::Line:
            g.DrawLine(x, y, x + w, y + h);
            break;
        default:
            g.DrawImageScaled(image, state.sourceX, state.sourceY, state.width, state.height, x, y,
                              w, h);
            break;
    }
}

}  // namespace

void DrawLayerState(Graphics& g, const LayerState& state, Image* image, float x, float y,
                    std::optional<IntPoint> size) {
    if (!state.IsVisible()) {
        return;
    }
    const auto dx = static_cast<float>(state.x);
    const auto dy = static_cast<float>(state.y);
    const bool isInside = g.HasTransform();
    if (isInside) {
        g.PushTransform(Matrix::CreateTranslate(dx, dy));
    } else {
        x += dx;
        y += dy;
    }
    if (state.blend != 0) {
        PushLayerBlend(g, state);
    }
    const Argb color = g.GetColor();
    const int flip = g.GetFlipMode();
    g.SetColor(state.color | Black);
    if (state.flipX || state.flipY) {
        g.SetFlipMode((state.flipX ? 1 : 0) + (state.flipY ? 2 : 0));
    }
    const FloatPoint drawn = ToFloat(size.value_or(IntPoint{state.width, state.height}));
    DrawContent(g, state, image, x, y, drawn.x, drawn.y);
    g.SetFlipMode(flip);
    g.SetColor(color);
    if (state.blend != 0) {
        g.PopBlend();
    }
    if (isInside) {
        g.PopTransform();
    }
}

}  // namespace heron
