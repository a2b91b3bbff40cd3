#include "framework/input/rect_editor.h"

#include <algorithm>
#include <string>

#include "framework/core/program/framework_config.h"
#include "framework/graphics/graphics.h"
#include "framework/input/touch_input.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"

namespace heron {

namespace {

using engine::Input;

constexpr float Reach = 6;  // units from a corner, within which a click takes it

bool IsShiftHeld() {
    return Input::GetKey(engine::KeyCode::LeftShift) || Input::GetKey(engine::KeyCode::RightShift);
}

FloatPoint MouseIn(const TouchInput& layer) {
    const engine::PointerPosition mouse = Input::MousePosition();
    const auto units = [&](float pixel, int start, int size) {
        const float scale = 100 / layer.scalePercent;
        return std::clamp((pixel - static_cast<float>(start)) * scale, 0.0f,
                          static_cast<float>(size) * scale);
    };
    const float y = static_cast<float>(engine::Screen::Height()) - mouse.y;
    return {units(mouse.x, layer.canvas.x, layer.canvas.width),
            units(y, layer.canvas.y, layer.canvas.height)};
}

}  // namespace

IntRect RectEditor::Bounds(const Rect& rect) {
    const auto whole = [](float side) { return Truncate(side + 0.1f); };
    const auto [left, right] = std::minmax(rect[0].x, rect[1].x);
    const auto [top, bottom] = std::minmax(rect[0].y, rect[1].y);
    return {whole(left), whole(top), whole(right) - whole(left), whole(bottom) - whole(top)};
}

// They lie on the outline, which goes around the rectangle.
std::array<IntPoint, 4> RectEditor::Corners(const IntRect& bounds) {
    const int left = bounds.x - 1, top = bounds.y - 1;
    return {IntPoint{left, top}, IntPoint{bounds.Right(), top},
            IntPoint{bounds.Right(), bounds.Bottom()}, IntPoint{left, bounds.Bottom()}};
}

std::optional<RectEditor::Corner> RectEditor::FindCorner(FloatPoint at) const {
    std::optional<Corner> nearest;
    float best = Reach * Reach;
    for (size_t i = 0; i < rects.size(); ++i) {
        const auto corners = Corners(Bounds(rects[i]));
        for (size_t k = 0; k < corners.size(); ++k) {
            const FloatPoint corner = ToFloat(corners[k]);
            const float dx = corner.x - at.x, dy = corner.y - at.y;
            if (dx * dx + dy * dy <= best) {
                best = dx * dx + dy * dy;
                nearest = {i, k};
            }
        }
    }
    return nearest;
}

void RectEditor::Take(FloatPoint at) {
    const std::optional<Corner> corner = FindCorner(at);
    if (!corner) {
        rects.push_back({at, at});
        selected = rects.size() - 1;
        moving = 1;
        return;
    }
    Rect& rect = rects[corner->rect];
    const IntRect bounds = Bounds(rect);
    const FloatPoint start = ToFloat(IntPoint{bounds.x, bounds.y});
    const FloatPoint end = ToFloat(IntPoint{bounds.Right(), bounds.Bottom()});
    const bool isRising = corner->number % 2 == 1;  // the two corners lie left below, right above
    rect =
        isRising ? Rect{FloatPoint{start.x, end.y}, FloatPoint{end.x, start.y}} : Rect{start, end};
    selected = corner->rect;
    moving = corner->number == 1 || corner->number == 2 ? 1 : 0;
}

void RectEditor::Update(const TouchInput& layer) {
    if (!FrameworkConfig::desktopMode || !IsShiftHeld() || layer.scalePercent == 0) {
        selected.reset();
        return;
    }
    const FloatPoint at = MouseIn(layer);
    if (Input::GetMouseButtonDown(0)) {
        Take(at);
    } else if (Input::GetMouseButtonDown(1)) {
        if (!rects.empty()) {
            rects.erase(rects.begin() +
                        static_cast<ptrdiff_t>(selected.value_or(rects.size() - 1)));
        }
        selected.reset();
    } else if (Input::GetMouseButton(0) && selected) {
        rects[*selected][moving] = at;
    } else {
        selected.reset();
    }
}

void RectEditor::Paint(Graphics& g, const TouchInput& layer) const {
    if (!FrameworkConfig::debugDialogs || rects.empty() || layer.scalePercent == 0) {
        return;
    }
    g.ResetState();
    g.SetFontScale(layer.scalePercent);
    g.SetOrigin(static_cast<float>(layer.canvas.x) * 100 / layer.scalePercent,
                static_cast<float>(layer.canvas.y) * 100 / layer.scalePercent);
    const std::optional<Corner> touched = FindCorner(MouseIn(layer));
    for (size_t i = 0; i < rects.size(); ++i) {
        const IntRect bounds = Bounds(rects[i]);
        g.SetColorRGB(255, 0, 0);
        g.DrawRectExact(bounds.x - 1, bounds.y - 1, bounds.width + 2, bounds.height + 2);
        if (i == selected || IsShiftHeld()) {
            const auto corners = Corners(bounds);
            for (size_t k = 0; k < corners.size(); ++k) {
                const bool isTouched = !selected && touched == Corner{i, k};
                const FloatPoint corner = ToFloat(corners[k]);
                g.Fill(isTouched ? White : GetColorOfRGB(255, 150, 255), corner.x - 0.5f,
                       corner.y - 0.5f, 2, 2);
            }
        }
        PaintLabels(g, bounds, layer.LayerRect().height);
    }
    g.ResetState();
}

// Above the rectangle its place, below it its size.
void RectEditor::PaintLabels(Graphics& g, const IntRect& bounds, int canvasHeight) {
    g.PushFontSize(6);
    const int height = g.GetFont().GetPixelSize();
    const auto label = [&](const std::string& text, int x, int y) {
        g.PushOpacity(150);
        g.Fill(Black, x, y, g.StringWidth(text), height);
        g.PopBlend();
        g.SetColor(White);
        g.DrawString(text, Anchor::TopLeft, x, y);
    };
    label(std::to_string(bounds.x) + "," + std::to_string(bounds.y), bounds.x,
          bounds.y > height ? bounds.y - height - 1 : 0);
    const std::string size = std::to_string(bounds.width) + "x" + std::to_string(bounds.height);
    label(size, bounds.Right() - g.StringWidth(size),
          std::min(bounds.Bottom() + 1, canvasHeight - height));
    g.PopFont();
}

}  // namespace heron
