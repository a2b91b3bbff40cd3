#include "framework/data/scene/web_view_window.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "framework/animation/scene_layers.h"
#include "framework/core/dispatcher.h"
#include "framework/core/framework_config.h"
#include "framework/core/math_util.h"
#include "framework/core/string_util.h"
#include "framework/data/scene/component_web_view.h"
#include "framework/data/scene/native_web_view.h"
#include "framework/data/scene/viewer_web_view.h"
#include "framework/graphics/graphics.h"
#include "framework/input/message_dialog.h"
#include "framework/input/view_manager.h"
#include "platform/bridge/native_bridge.h"
#include "platform/engine/screen.h"

namespace heron {

namespace {

constexpr const char* LinkCommand = "open";

std::shared_ptr<TouchInput> FirstLayer() {
    const auto host = ViewManager::GetCurrent().GetInputHost();
    return host && !host->controllers.empty() ? host->controllers.front() : nullptr;
}

}  // namespace

// --- The windows whose place the game paints ---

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
    const FloatRect area = ToFloat(
        fullScreen ? IntRect{0, 0, engine::Screen::Width(), engine::Screen::Height()} : place);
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

// --- The window ---

WebViewWindow::WebViewWindow(std::function<void()> closed, Kind itsKind)
    : fullScreen(itsKind == Kind::Native), kind(itsKind), closedCallback(std::move(closed)) {
    const std::shared_ptr<TouchInput> layer = FirstLayer();
    if (layer) {
        place = layer->canvas;
    }
    if (FrameworkConfig::desktopMode) {
        return;  // the tool starts with the page
    }
    if (kind == Kind::Native) {
        page = NativeWebView::Create(MakeEvents());
    } else if (kind == Kind::Component && WebPageComponent::create) {
        page = std::make_unique<ComponentWebView>(WebPageComponent::create(), MakeEvents());
        page->Place(place);
    }
}

std::unique_ptr<WebViewWindow> WebViewWindow::Create(std::function<void()> closed, Kind kind) {
    auto window = std::make_unique<WebViewWindow>(std::move(closed), kind);
    const bool canShow = window->page || kind == Kind::Component || FrameworkConfig::desktopMode;
    return canShow ? std::move(window) : nullptr;
}

WebViewWindow::~WebViewWindow() {
    Close();
}

void WebViewWindow::SetRect(IntRect rect, const TouchInput* layer, const Graphics* g) {
    if (g) {
        rect.x += g->GetOriginX();
        rect.y += g->GetOriginY();
    }
    if (layer) {
        const auto pixels = [&](int units) {
            return Truncate(static_cast<float>(units) * layer->scalePercent / 100 + 0.01f);
        };
        rect = {pixels(rect.x) + layer->canvas.x, pixels(rect.y) + layer->canvas.y,
                pixels(rect.width), pixels(rect.height)};
    }
    place = rect;
    if (page) {
        page->Place(place);
    }
}

void WebViewWindow::Load(const std::string& newUrl) {
    url = newUrl;
    state = State::Loading;
    if (FrameworkConfig::desktopMode) {
        page = nullptr;  // ends the tool of the page before
        page = std::make_unique<ViewerWebView>(MakeEvents(), TakeKey(), fullScreen);
    } else if (kind == Kind::Component) {
        TakeKey();
    }
    if (!page) {
        kind == Kind::Component ? OnError("there is no component") : void(state = State::Loaded);
        return;
    }
    if (!page->Load(url)) {
        state = State::Loaded;
    } else if (state == State::Loading) {
        page->SetVisible(!startHidden && !drawStatus);
    }
}

void WebViewWindow::SetVisible(bool isShown) {
    if (page) {
        page->SetVisible(isShown);
    }
}

bool WebViewWindow::IsVisible() const {
    return page && page->IsVisible();
}

void WebViewWindow::Close() {
    page = nullptr;
    ReleaseKey();
}

void WebViewWindow::OpenUrlInApp(const std::string& url) {
    if (!FrameworkConfig::desktopMode) {
        Dispatcher::Invoke([&] { NativeBridge::openURLInApp(url); }, true);
    }
}

// --- What the page tells ---

WebBackEnd::Events WebViewWindow::MakeEvents() {
    return {[this](const std::string& text) { OnLoaded(text); },
            [this](const std::string& text) { OnError(text); },
            [this](const std::string& text) { OnMessage(text); }, [this] { OnClosed(); }};
}

// Only the first news of the loading counts.
void WebViewWindow::OnLoaded(const std::string& text) {
    if (std::exchange(state, state == State::Loading ? State::Loaded : state) != State::Loading) {
        return;
    }
    SetVisible(true);
    if (onLoaded) {
        onLoaded(text);
    }
}

void WebViewWindow::OnError(const std::string& text) {
    if (state != State::Loading) {
        return;
    }
    state = State::Failed;
    if (onError) {
        onError(text);
    }
}

void WebViewWindow::OnMessage(const std::string& text) const {
    const size_t at = text.find('@');
    if (at != text.npos && StringUtil::ToLower(text.substr(0, at)) == LinkCommand) {
        MessageDialog::openLink(text.substr(at + 1));
    } else if (onMessage) {
        onMessage(text);
    }
}

void WebViewWindow::OnClosed() {
    const auto tell = std::exchange(closedCallback, nullptr);
    Close();
    if (tell) {
        tell();  // may destroy this window
    }
}

}  // namespace heron
