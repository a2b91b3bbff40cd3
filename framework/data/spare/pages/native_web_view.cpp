#include "framework/data/spare/pages/native_web_view.h"

#include <utility>
#include <vector>

#include "framework/animation/scene_layers.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"
#include "platform/bridge/native_bridge.h"

namespace heron {

namespace {

// The picture on the button that closes the view, as PNG; empty when there is none.
Bytes ReadButtonPicture() {
    try {
        const Animation& button = SceneLayers::Get(SharedArt::CloseButton);
        Image& image = button.GetImages().Get(button.GetLayerState(0, 0).kind);
        image.EnsureLoaded();
        return image.GetTexture() ? image.GetTexture()->EncodePng() : Bytes();
    } catch (const std::exception& error) {
        DebugLog::Log(error);
        return {};
    }
}

}  // namespace

std::unique_ptr<NativeWebView> NativeWebView::Create(Events events) {
    if (FrameworkConfig::desktopMode) {
        return nullptr;
    }
    const Bytes picture = ReadButtonPicture();
    if (picture.empty()) {
        DebugLog::Log("the web view has no picture for its button", "NativeWebView");
        return nullptr;
    }
    std::unique_ptr<NativeWebView> view(new NativeWebView(std::move(events)));
    NativeBridge::create_WebView(picture);
    shown = view.get();
    return view;
}

NativeWebView::NativeWebView(Events events)
    : box(engine::RegisterObject(
          "WebBox", {{"OnWebViewClose",
                      [closed = std::move(events.closed)](const std::string&) { closed(); }}})) {}

NativeWebView::~NativeWebView() {
    if (shown == this) {
        shown = nullptr;
        NativeBridge::dispose_WebView();
    }
}

bool NativeWebView::Load(const std::string& url) {
    if (shown == this) {
        NativeBridge::loadUrl_WebView(url);
    }
    return false;
}

void NativeWebView::Place(const IntRect& pixels) {
    if (shown == this) {
        NativeBridge::setRect_WebView(pixels.x, pixels.y, pixels.width, pixels.height);
    }
}

void NativeWebView::SetVisible(bool isShown) {
    if (shown == this) {
        NativeBridge::setVisible_WebView(isShown);
    }
}

bool NativeWebView::IsVisible() const {
    return shown == this && NativeBridge::isVisible_WebView();
}

}  // namespace heron
