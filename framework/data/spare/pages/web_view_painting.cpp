// What the game paints in the place of a page that it doesn't show itself.

#include <algorithm>
#include <vector>

#include "framework/animation/scene_layers.h"
#include "framework/core/program/framework_config.h"
#include "framework/data/spare/pages/web_view_window.h"
#include "framework/graphics/graphics.h"
#include "framework/input/view_hooks.h"
#include "framework/input/view_manager.h"
#include "platform/bridge/platform_service.h"

namespace heron {

namespace {

constexpr Argb NoKey = 0;

// The editor's tool finds its place by the colour, so each window keeps one of its own. The colour
// of a closed window goes to the next one.
struct PaintedWindow {
    Argb key;
    WebViewWindow* window;  // null: it was closed
};

std::vector<PaintedWindow>& PaintedWindows() {
    static std::vector<PaintedWindow> all;
    return all;
}

}  // namespace

Argb WebViewWindow::TakeKey() {
    ViewHooks::Get().paintPages = PaintAll;
    std::vector<PaintedWindow>& all = PaintedWindows();
    auto found = std::ranges::find(all, this, &PaintedWindow::window);
    if (found == all.end() && FrameworkConfig::desktopMode) {
        found = std::ranges::find(all, nullptr, &PaintedWindow::window);
    }
    if (found == all.end()) {
        const int number = static_cast<int>(all.size());
        const Argb key =
            FrameworkConfig::desktopMode ? GetColorOfRGB(255, 254, 253 - number) : NoKey;
        found = all.insert(found, {key, this});
    }
    found->window = this;
    return found->key;
}

void WebViewWindow::ReleaseKey() {
    std::vector<PaintedWindow>& all = PaintedWindows();
    const auto found = std::ranges::find(all, this, &PaintedWindow::window);
    if (found == all.end()) {
        return;
    }
    if (found->key == NoKey) {
        all.erase(found);
    } else {
        found->window = nullptr;
    }
}

void WebViewWindow::PaintAll(Graphics& g) {
    for (const PaintedWindow& painted : PaintedWindows()) {
        if (painted.window) {
            g.ResetState();
            painted.window->Paint(g, painted.key);
        }
    }
}

void WebViewWindow::Paint(Graphics& g, Argb key) const {
    const FloatRect area = ToFloat(fullScreen ? IntRect{0, 0, PlatformService::GetScreenWidth(),
                                                        ViewManager::GetCurrent().GetViewHeight()}
                                              : place);
    const auto fill = [&](Argb color, float inset) {
        g.SetColor(color);
        g.FillRect(area.x + inset, area.y + inset, area.width - 2 * inset, area.height - 2 * inset);
    };
    if (drawStatus && state == State::Loading) {
        constexpr float Spinner = 120;  // its size
        const float fit = std::min({area.width / Spinner, area.height / Spinner, 1.0f});
        fill(White, 0);
        g.PushTransform(Matrix::CreateScale(fit, fit));
        SceneLayers::DrawBusyIndicator(g, area.x + area.width / 2, area.y + area.height / 2, false);
        g.PopTransform();
    } else if (drawStatus && state == State::Failed) {
        const Argb red = GetColorOfRGB(255, 0, 0);
        fill(red, 0);
        fill(White, 1);
        g.SetColor(red);
        g.DrawLine(area.x, area.y, area.x + area.width, area.y + area.height);
        g.DrawLine(area.x, area.y + area.height, area.x + area.width, area.y);
    } else if (key != NoKey && IsVisible()) {
        fill(key, 0);
    }
}

}  // namespace heron
