#include "framework/data/spare/pages/web_view_window.h"

#include <utility>

#include "framework/core/maths/math_util.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/string_util.h"
#include "framework/data/dialogs/message_dialog.h"
#include "framework/data/spare/pages/component_web_view.h"
#include "framework/data/spare/pages/native_web_view.h"
#include "framework/data/spare/pages/viewer_web_view.h"
#include "framework/graphics/graphics.h"
#include "framework/input/view_manager.h"
#include "platform/bridge/platform_service.h"

namespace heron {

namespace {

constexpr std::string_view LinkCommand = "open";

// Of a copy: what is told may destroy the window.
void Tell(WebViewWindow::TextHandler handler, const std::string& text) {
    if (handler) {
        handler(text);
    }
}

std::shared_ptr<TouchInput> FirstLayer() {
    const auto host = ViewManager::GetCurrent().GetInputHost();
    return host && !host->controllers.empty() ? host->controllers.front() : nullptr;
}

}  // namespace

WebViewWindow::WebViewWindow(std::function<void()> closed, Kind itsKind)
    : fullScreen(itsKind == Kind::Native), kind(itsKind), closedCallback(std::move(closed)) {
    if (const std::shared_ptr<TouchInput> layer = FirstLayer()) {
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
    // An error may be told at once, and whoever hears it may destroy this window. Then only this
    // pointer still holds the page.
    const std::shared_ptr<WebBackEnd> loading = page;
    if (loading && loading->Load(url)) {
        if (loading.use_count() > 1 && state == State::Loading) {
            loading->Place(place);  // a component may have made its view only now
            loading->SetVisible(!startHidden && !drawStatus);
        }
    } else if (!page && kind == Kind::Component) {
        OnError("there is no component");
    } else {
        state = State::Loaded;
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

bool WebViewWindow::OpenUrlInApp(const std::string& url) {
    return !FrameworkConfig::desktopMode && PlatformService::OpenUrlInApp(url);
}

// --- What the page tells ---

WebBackEnd::Events WebViewWindow::MakeEvents() {
    return {[this](const std::string& text) { OnLoaded(text); },
            [this](const std::string& text) { OnError(text); },
            [this](const std::string& text) { OnMessage(text); }, [this] { OnClosed(); }};
}

// Only the first news of the loading counts.
void WebViewWindow::OnLoaded(const std::string& text) {
    if (state == State::Loading) {
        state = State::Loaded;
        SetVisible(true);
        Tell(onLoaded, text);
    }
}

void WebViewWindow::OnError(const std::string& text) {
    if (state == State::Loading) {
        state = State::Failed;
        Tell(onError, text);
    }
}

void WebViewWindow::OnMessage(const std::string& text) const {
    const size_t at = text.find('@');
    if (at != text.npos && StringUtil::ToLower(text.substr(0, at)) == LinkCommand) {
        MessageDialog::openLink(text.substr(at + 1));
    } else {
        Tell(onMessage, text);
    }
}

void WebViewWindow::OnClosed() {
    const auto tell = std::exchange(closedCallback, nullptr);
    Close();
    if (tell) {
        tell();
    }
}

}  // namespace heron
