#include "platform/bridge/spare/pages/web_view.h"

#include "platform/ios/c_text.h"
#include "platform/ios/open_outside.h"
#include "platform/ios/plugin_api.h"
#include "platform/uikit/application.h"
#include "platform/uikit/device_profile.h"
#include "platform/uikit/root_view.h"

namespace heron {

namespace {

using uikit::RootView;

constexpr float ButtonSize = 44;

// A cross, for a button without a picture.
class CloseButton : public uikit::Button {
  public:
    void Draw(uikit::Painter& painter) override {
        if (!image) {
            const uikit::Rect disc = Bounds().Inset(7);
            painter.FillRound(disc, disc.width / 2, uikit::Coral);
            painter.StrokeRound(disc, disc.width / 2, 1.5f, uikit::Ink);
        }
        Button::Draw(painter);
    }
};

}  // namespace

PagePolicy DecidePolicy(const std::string& address, bool isLink, uikit::LinkTarget target) {
    const std::string store = "//" + uikit::DeviceProfile::Get().storeHost + "/";
    if (address.find(store) != address.npos || address.starts_with("https://")) {
        return PagePolicy::OpenOutside;
    }
    return !isLink || target == uikit::LinkTarget::Main ? PagePolicy::Allow : PagePolicy::LoadHere;
}

std::shared_ptr<WebView>& WebView::current() {
    static std::shared_ptr<WebView> view;
    return view;
}

void WebView::initWithFrame(uikit::Rect place, std::shared_ptr<uikit::Image> buttonImage) {
    closeButton = std::make_shared<CloseButton>();
    closeButton->image = std::move(buttonImage);
    closeButton->title = closeButton->image ? "" : "×";
    closeButton->font = uikit::Font::BoldSystem(24);
    closeButton->titleColor = uikit::Paper;
    closeButton->action = [this] { buttonDidTap(); };
    AddSubview(closeButton);
    const float scale = RootView::Scale();
    setViewRect(static_cast<int>(place.x * scale), static_cast<int>(place.y * scale),
                static_cast<int>(place.width * scale), static_cast<int>(place.height * scale));
}

void WebView::setViewRect(int x, int y, int width, int height) {
    const auto points = [](int pixels) {
        return static_cast<float>(static_cast<int>(static_cast<float>(pixels) / RootView::Scale()));
    };
    frame = {points(x), points(y), points(width), points(height)};
    closeButton->frame = {frame.width - ButtonSize, 0, ButtonSize, ButtonSize};
}

void WebView::buttonDidTap() {
    const std::shared_ptr<View> self = shared_from_this();
    loadUrl("about:blank");
    dispose();
}

void WebView::dispose() {
    if (Superview()) {
        RemoveFromSuperview();
        uikit::Application::SendObjectMessage("WebBox", "OnWebViewClose", "");
    }
}

bool WebView::decidePolicyForNavigationAction(const uikit::Navigation& step) {
    switch (heron::DecidePolicy(step.address, step.isLink, step.target)) {
        case PagePolicy::OpenOutside:
            OpenOutside(step.address);
            return false;
        case PagePolicy::LoadHere:
            loadUrl(step.address);
            return false;
        case PagePolicy::Allow:
            break;
    }
    return true;
}

}  // namespace heron

using heron::WebView;

void create_WebView(const uint8_t* bytes, int32_t length) {
    if (const auto old = WebView::current()) {
        old->RemoveFromSuperview();
    }
    std::shared_ptr<uikit::Image> image;
    if (bytes && length > 0) {
        image = uikit::Image::Decode({bytes, static_cast<size_t>(length)});
    }
    uikit::RootView& root = uikit::RootView::Instance();
    const auto view = std::make_shared<WebView>();
    view->initWithFrame(root.Bounds(), std::move(image));
    root.AddSubview(view);
    WebView::current() = view;
}

void setRect_WebView(int32_t x, int32_t y, int32_t width, int32_t height) {
    if (const auto view = WebView::current()) {
        view->setViewRect(x, y, width, height);
    }
}

void loadUrl_WebView(const char* url) {
    if (const auto view = WebView::current()) {
        view->loadUrl(heron::FromC(url));
    }
}

void dispose_WebView() {
    if (const auto view = WebView::current()) {
        view->dispose();
        WebView::current().reset();
    }
}

int32_t isVisible_WebView() {
    const auto view = WebView::current();
    return view && view->visible() ? 1 : 0;
}

void setVisible_WebView(int32_t visible) {
    if (const auto view = WebView::current()) {
        view->setVisible(visible != 0);
    }
}
