#include "framework/render/windows/spare/layer_draw.h"

#include <algorithm>

#include "framework/animation/scene_layers.h"

namespace heron {

void LayerDraw::DrawFramedBox(Graphics& g, int w, int h, float x, float y) {
    DrawNineSlice(g, SceneLayers::Get(SharedArt::WindowParts), 0, 0, x, y, w, h);
}

void LayerDraw::DrawBar(Graphics& g, int w, int style, float x, float y) {
    DrawThreeSliceH(g, SceneLayers::Get(SharedArt::WindowParts), style, 0, x, y, w);
}

void LayerDraw::DrawIntoRect(Graphics& g, Image* image, Fit fit, float x, float y, float w,
                             float h) {
    if (!image) {
        return;
    }
    image->EnsureLoaded();
    const IntPoint size = image->GetDisplaySize();
    if (fit == Fit::Stretched) {
        g.DrawImageScaled(image, 0, 0, size.x, size.y, x, y, w, h);
        return;
    }
    if (size.x <= 0 || size.y <= 0) {
        return;
    }
    for (int top = 0; static_cast<float>(top) < h; top += size.y) {
        for (int left = 0; static_cast<float>(left) < w; left += size.x) {
            g.DrawImageRegion(image, 0, 0, std::min(size.x, Truncate(w) - left),
                              std::min(size.y, Truncate(h) - top), x + static_cast<float>(left),
                              y + static_cast<float>(top));
        }
    }
}

}  // namespace heron
