/*
 * Leads all layers through input and painting together. Input goes to the layers from last to
 * first and painting from first to last, so what is painted on top hears of a touch first. Update
 * starts a frame on each layer, offers the areas of all layers in one common order until one takes
 * the touch, and then lets the layers deliver their events. The areas tried there are those the
 * layers hold from earlier painting.
 */
#include "framework/input/touch_input_host.h"

#include <algorithm>
#include <cstdlib>

#include "framework/core/maths/math_util.h"
#include "framework/core/maths/sort_util.h"
#include "framework/core/program/framework_config.h"
#include "framework/graphics/graphics.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"

namespace heron {

void TouchInputHost::OnRawTouch(const TouchSnapshot& snapshot) {
    // Testing before the decrement lets the unsigned index stop at 0: three layers are visited as
    // 2, 1, 0.
    for (size_t i = controllers.size(); i-- > 0;) {
        controllers[i]->OnRawTouch(snapshot);
    }
}

void TouchInputHost::OnRawKey(engine::KeyCode code) {
    for (size_t i = controllers.size(); i-- > 0;) {
        controllers[i]->OnRawKey(code);
    }
}

void TouchInputHost::OnKeyBits(uint32_t mask, bool areDown) {
    for (size_t i = controllers.size(); i-- > 0;) {
        controllers[i]->OnKeyBits(mask, areDown);
    }
}

void TouchInputHost::Update() {
    struct Cycle {  // an error in one layer must not leave the others waiting
        TouchInputHost& host;
        // Runs on the normal way out too, after the layers' own Update, so EndCycle must bear
        // being called twice.
        ~Cycle() {
            for (const auto& layer : host.controllers) {
                layer->EndCycle();
            }
        }
    } cycle{*this};

    // Every layer begins its frame before any area is tried, as one touch may be offered to areas
    // of several layers.
    for (const auto& layer : controllers) {
        layer->BeginFrame();
    }
    allAreas.clear();
    for (const auto& layer : controllers) {
        allAreas.insert(allAreas.end(), layer->GetAreas().begin(), layer->GetAreas().end());
    }
    // Sorted upwards and tried from the end, so the highest priority comes first: 0, 5, 0 is tried
    // as 5, 0, 0.
    SortUtil::BubbleSort(
        allAreas, [](const auto& a, const auto& b) { return a->Priority() < b->Priority(); });
    for (size_t i = allAreas.size(); i-- > 0;) {
        // The first area to take the touch ends the search for all layers.
        if (allAreas[i]->owner->ProcessArea(allAreas[i])) {
            break;
        }
    }
    // Drops the extra references before handlers run; ClearAreas looks at use counts to decide
    // whether options can be released.
    allAreas.clear();
    for (size_t i = controllers.size(); i-- > 0;) {
        controllers[i]->Update();
    }
    TurnNotch();
    if (!controllers.empty()) {
        editor.Update(*controllers.front());
    }
}

// For developers, without the device: a click on the side of a screen that lies turns it about.
void TouchInputHost::TurnNotch() {
    if (!FrameworkConfig::desktopMode || !engine::Input::GetMouseButtonDown(0) ||
        !PlatformService::IsIPhoneX()) {
        return;
    }
    constexpr int Reach = 310, Edge = 70;  // pixels: from the middle of the height, and a side
    constexpr int Left = 3, Right = 1;
    const engine::PointerPosition mouse = engine::Input::MousePosition();
    const int side = PlatformService::GetNotchSide();
    // Measures the height from the other end. With a height of 1000, clicks from 190 to 810 count.
    const int above = engine::Screen::Height() - Truncate(mouse.y);
    if (std::abs(above - engine::Screen::Height() / 2) > Reach) {
        return;
    }
    // GetSafeInsets frees the left edge for side 1 and the right edge for side 3. A click at the
    // freed edge therefore moves the notch across; on a width of 2000 that is x below 70, or from
    // 1930 on.
    if (side == Right && mouse.x < Edge) {
        PlatformService::editorNotchSide = Left;
    } else if (side == Left && Truncate(mouse.x) >= engine::Screen::Width() - Edge) {
        PlatformService::editorNotchSide = Right;
    }
}

void TouchInputHost::ClearAllAreas() {
    for (const auto& layer : controllers) {
        layer->ClearAreas();
    }
}

void TouchInputHost::BeforePaint(Graphics& g) {
    for (size_t i = controllers.size(); i-- > 0;) {
        controllers[i]->BeforePaint(g);
    }
}

void TouchInputHost::PaintOne(Graphics& g, TouchInput& layer) {
    struct Painted {
        Graphics& g;
        // Also runs when painting fails, so neither the layer pointer nor the mask is left for the
        // next layer. The stencil mode must stay the same until then, or the mask is not cleared.
        ~Painted() {
            painting = nullptr;
            if (IsStencilPainting()) {
                g.ClearMask();
            }
        }
    } painted{g};
    g.ResetState();
    if (IsStencilPainting()) {
        g.BeginMask(true);
        // The mask has the shape of the layer's canvas; the mode decides whether painting shows
        // inside or outside it.
        g.FillRect(layer.canvas);
        g.EndMask();
        g.SetMaskInside(stencil == Stencil::Within);
    }
    painting = &layer;
    layer.PaintLayer(g);
}

void TouchInputHost::Paint(Graphics& g) {
    for (const auto& layer : controllers) {
        PaintOne(g, *layer);
    }
    // Later drawing covers earlier: the device lies over all layers, then comes the editor, and
    // the pages are on top.
    ViewHooks::Get().paintDevice(g);
    if (!controllers.empty()) {
        editor.Paint(g, *controllers.front());
    }
    ViewHooks::Get().paintPages(g);
}

void TouchInputHost::AfterPaint(Graphics& g) {
    for (size_t i = controllers.size(); i-- > 0;) {
        controllers[i]->AfterPaint(g);
    }
}

void TouchInputHost::DrawAreaBoxes(Graphics& g) const {
    for (const auto& layer : controllers) {
        const float scale = layer->scalePercent / 100;
        const auto pixels = [&](int units) {
            // Areas are stored in units, and each value is truncated by itself: at 150 percent, 5
            // units become 7 pixels.
            return static_cast<float>(Truncate(scale * static_cast<float>(units)));
        };
        for (size_t i = layer->GetAreas().size(); i-- > 0;) {
            const IntRect& rect = layer->GetAreas()[i]->rect;
            const float x = static_cast<float>(layer->canvas.x) + pixels(rect.x);
            const float y = static_cast<float>(layer->canvas.y) + pixels(rect.y);
            const float w = pixels(rect.width);
            const float h = pixels(rect.height);
            g.SetColorRGB(0, 255, 255);
            g.SetBlendMode(1, 32, 223);
            g.FillRect(x, y, w, h);
            g.ResetBlend();
            g.SetColorRGB(255, 0, 0);
            g.DrawRect(x, y, w - 1, h - 1);
        }
    }
}

IntRect TouchInputHost::Bounds() const {
    if (controllers.empty()) {
        return {};
    }
    // Starts from a real canvas, as an empty rectangle would pull the point 0, 0 into the bounds.
    IntRect bounds = controllers.front()->canvas;
    for (const auto& layer : controllers) {
        // Right and bottom are taken before x and y move, since they depend on them. Joining x 0,
        // width 100 with x -20, width 50 keeps right at 100 and gives width 120; moving x first
        // would make it 80.
        const int right = std::max(bounds.Right(), layer->canvas.Right());
        const int bottom = std::max(bounds.Bottom(), layer->canvas.Bottom());
        bounds.x = std::min(bounds.x, layer->canvas.x);
        bounds.y = std::min(bounds.y, layer->canvas.y);
        bounds.width = right - bounds.x;
        bounds.height = bottom - bounds.y;
    }
    return bounds;
}

}  // namespace heron
