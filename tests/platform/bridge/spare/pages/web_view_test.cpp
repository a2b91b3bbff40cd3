#include "platform/bridge/spare/pages/web_view.h"

#include <gtest/gtest.h>

#include "platform/engine/messages.h"
#include "platform/ios/plugin_api.h"
#include "tests/platform/engine/loopback_server.h"
#include "tests/platform/uikit/device_test.h"

namespace heron {

namespace {

using engine::SystemOpener;
using uikit::LinkTarget;

class WebViewTest : public uikit::DeviceTest {
  protected:
    // Stands for the game's window around the page.
    engine::MessageHandle MakeBox() {
        return engine::RegisterObject(
            "WebBox", {{"OnWebViewClose", [this](const std::string&) { ++closed; }}});
    }

    int closed = 0;
};

TEST_F(WebViewTest, LiesWhereItWasPutAndClosesOnce) {
    const engine::MessageHandle box = MakeBox();
    create_WebView(nullptr, 0);
    setRect_WebView(100, 200, 640, 960);
    const auto view = WebView::current();
    EXPECT_EQ(view->frame, (uikit::Rect{50, 100, 320, 480}));
    EXPECT_EQ(view->closeButton->frame, (uikit::Rect{276, 0, 44, 44}));
    EXPECT_FALSE(Tap(10, 10));

    setVisible_WebView(0);
    EXPECT_FALSE(isVisible_WebView());
    EXPECT_FALSE(Tap(100, 150));
    setVisible_WebView(1);
    EXPECT_TRUE(Tap(50 + 300, 110));
    EXPECT_EQ(closed, 0);
    Frame();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(Tap(100, 150));

    dispose_WebView();
    Frame();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(isVisible_WebView());
    setRect_WebView(1, 2, 3, 4);  // nothing without a view
    loadUrl_WebView("http://127.0.0.1/");
}

TEST_F(WebViewTest, ClosingAnOldPageLeavesANewOneOpen) {
    engine::MessageHandle box = MakeBox();
    create_WebView(nullptr, 0);
    dispose_WebView();
    box = nullptr;  // the old window has gone, and a new one opens in the same frame
    box = MakeBox();
    create_WebView(nullptr, 0);
    Frame();
    EXPECT_EQ(closed, 0);
    EXPECT_TRUE(isVisible_WebView());
}

TEST_F(WebViewTest, WhereAServerSendsOnToIsDecidedLikeALink) {
    UseProfile([](uikit::DeviceProfile& profile) { profile.webPages = true; });
    const engine::LoopbackServer server;
    create_WebView(nullptr, 0);
    const auto view = WebView::current();
    const auto load = [&](const std::string& path) {
        loadUrl_WebView((server.base + path).c_str());
        for (int frame = 0; frame < 500 && view->IsLoading(); ++frame) {
            Frame();
        }
        return view->Address();
    };
    EXPECT_EQ(load("/moved"), server.base + "/big");
    EXPECT_EQ(load("/secure"), server.base + "/secure");
    EXPECT_EQ(SystemOpener::Opened(), std::vector<std::string>{"https://a.invalid/shop"});
}

TEST_F(WebViewTest, SecurePagesAndTheStoreOpenOutside) {
    const struct {
        const char* address;
        bool isLink;
        LinkTarget target;
        PagePolicy policy;
    } cases[] = {
        {"https://a.invalid/", false, LinkTarget::Main, PagePolicy::OpenOutside},
        {"http://store.invalid/x", true, LinkTarget::Main, PagePolicy::OpenOutside},
        {"http://a.invalid/?u=store.invalid", true, LinkTarget::Main, PagePolicy::Allow},
        {"http://a.invalid/", false, LinkTarget::None, PagePolicy::Allow},
        {"http://a.invalid/", true, LinkTarget::None, PagePolicy::LoadHere},
        {"http://a.invalid/", true, LinkTarget::Other, PagePolicy::LoadHere},
        {"about:blank", false, LinkTarget::Main, PagePolicy::Allow},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(DecidePolicy(known.address, known.isLink, known.target), known.policy)
            << known.address;
    }

    create_WebView(nullptr, 0);
    loadUrl_WebView("http://127.0.0.1/a");
    const auto view = WebView::current();
    view->TapLink("https://a.invalid/b", LinkTarget::Main);
    EXPECT_EQ(view->Address(), "http://127.0.0.1/a");
    view->TapLink("http://127.0.0.1/c", LinkTarget::None);
    EXPECT_EQ(view->Address(), "http://127.0.0.1/c");

    openURLInApp("https://a.invalid/d");
    testing::internal::CaptureStderr();
    openURLInApp("https://a.invalid/with space?secret");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "this address cannot be opened\n");
    EXPECT_EQ(SystemOpener::Opened(),
              (std::vector<std::string>{"https://a.invalid/b", "https://a.invalid/d"}));
}

}  // namespace

}  // namespace heron
