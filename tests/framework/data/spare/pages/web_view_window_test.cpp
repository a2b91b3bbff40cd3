#include "framework/data/spare/pages/web_view_window.h"

#include <sys/stat.h>
#include <unistd.h>

#include <fstream>

#include "framework/core/program/framework_config.h"
#include "framework/data/spare/pages/component_web_view.h"
#include "platform/bridge/spare/pages/web_view.h"
#include "platform/engine/screen.h"
#include "tests/framework/data/dialogs/scene_fixture.h"

namespace heron {
namespace {

using Kind = WebViewWindow::Kind;
using State = WebViewWindow::State;

class WebViewWindowTest : public SceneTest {
  protected:
    ~WebViewWindowTest() override {
        FrameworkConfig::desktopMode = false;
        FrameworkConfig::editorTool.clear();
        WebPageComponent::create = nullptr;
    }

    std::function<void()> CountClosing() {
        return [this] { ++closed; };
    }
    static void TapClose() { WebView::current()->closeButton->Press(); }

    int closed = 0;
};

TEST_F(WebViewWindowTest, ThePlayerOrTheGameClosesThePage) {
    WebViewWindow page(CountClosing());
    EXPECT_TRUE(page.IsVisible());
    page.Load("http://127.0.0.1/news");
    EXPECT_EQ(page.GetState(), State::Loaded);
    EXPECT_EQ(WebView::current()->Address(), "http://127.0.0.1/news");
    EXPECT_NE(WebView::current()->closeButton->image, nullptr);
    page.SetVisible(false);
    EXPECT_FALSE(page.IsVisible());
    page.SetVisible(true);
    TapClose();
    Frames(2);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(page.IsVisible());

    WebViewWindow second(CountClosing());
    second.Close();
    Frames(2);
    EXPECT_EQ(closed, 1);
}

TEST_F(WebViewWindowTest, AnOldPageNeverClosesANewOne) {
    std::unique_ptr<WebViewWindow> page;
    page =
        std::make_unique<WebViewWindow>([&] { page = std::make_unique<WebViewWindow>(nullptr); });
    TapClose();
    Frames(2);
    EXPECT_TRUE(page->IsVisible());  // the one opened by the first one's end

    page->Close();
    page = std::make_unique<WebViewWindow>(CountClosing());
    Frames(2);
    EXPECT_TRUE(page->IsVisible());
    page = std::make_unique<WebViewWindow>(CountClosing());  // the old one goes after the new came
    Frames(2);
    EXPECT_TRUE(page->IsVisible());
    EXPECT_EQ(closed, 0);
}

TEST_F(WebViewWindowTest, LiesWhereTheLayerHasIt) {
    TouchInput other;
    other.scalePercent = 150;
    other.canvas = {10, 20, 300, 300};
    WebViewWindow page(nullptr);
    EXPECT_EQ(page.GetRect(), (IntRect{0, 0, 720, 840}));
    page.SetRect({3, 3, 5, 5}, &other);
    EXPECT_EQ(page.GetRect(), (IntRect{14, 24, 7, 7}));
    Graphics g;
    g.SetOrigin(10, 20);
    page.SetRect({10, 10, 200, 200}, layer.get(), &g);
    EXPECT_EQ(WebView::current()->frame, (uikit::Rect{30, 45, 300, 300}));
}

TEST_F(WebViewWindowTest, AWindowWithoutAPageShowsNothing) {
    EXPECT_EQ(WebViewWindow::Create(nullptr, Kind::Inactive), nullptr);
    WebViewWindow inactive(nullptr, Kind::Inactive);
    inactive.Load("http://127.0.0.1/");
    EXPECT_EQ(inactive.GetState(), State::Loaded);
    EXPECT_FALSE(inactive.IsVisible());

    const auto noComponent = WebViewWindow::Create(nullptr, Kind::Component);
    noComponent->Load("http://127.0.0.1/");
    EXPECT_EQ(noComponent->GetState(), State::Failed);

    SceneLayers::SetCurrent(std::make_shared<AnimationSet>());  // no picture for the button
    EXPECT_EQ(WebViewWindow::Create(nullptr, Kind::Native), nullptr);
}

class TestComponent : public WebPageComponent {
  public:
    TestComponent() { last = this; }
    ~TestComponent() override { last = nullptr; }
    void Init(Handler onMessage, Handler onFailed, Handler onLoaded) override {
        message = std::move(onMessage);
        failed = std::move(onFailed);
        loaded = std::move(onLoaded);
        margins = {};  // it makes its view anew
    }
    void LoadUrl(const std::string&) override {}
    void SetMargins(int left, int top, int right, int bottom) override {
        margins = {left, top, right, bottom};
    }
    void SetVisibility(bool isShown) override { visible = isShown; }
    bool GetVisibility() const override { return visible; }

    static inline TestComponent* last = nullptr;
    Handler message, failed, loaded;
    std::vector<int> margins;
    bool visible = false;
};

TEST_F(WebViewWindowTest, AComponentTellsOfItsPage) {
    engine::Screen::SetResolution(640, 480);
    engine::Screen::ApplyResolution();
    WebPageComponent::create = [] { return std::make_unique<TestComponent>(); };
    WebViewWindow page(nullptr, Kind::Component);
    TestComponent& component = *TestComponent::last;
    page.SetRect({10, 20, 100, 50});
    EXPECT_EQ(component.margins, (std::vector{10, 20, 530, 410}));

    std::string heard;
    page.onLoaded = [&](const std::string& text) { heard += "+" + text; };
    page.onError = [&](const std::string& text) { heard += "-" + text; };
    page.onMessage = [&](const std::string& text) { heard += "=" + text; };
    page.startHidden = true;
    page.Load("http://127.0.0.1/");
    EXPECT_FALSE(component.visible);
    EXPECT_EQ(component.margins, (std::vector{10, 20, 530, 410}));
    component.loaded("a");
    component.failed("b");  // the first news counts
    EXPECT_TRUE(component.visible);
    page.Load("http://127.0.0.1/");
    component.failed("c");
    component.loaded("d");
    EXPECT_FALSE(component.visible);
    component.message("hello");
    component.message("buy@open@x");
    component.message("Open@https://x.invalid/a");
    component.message("open@bad address");
    EXPECT_EQ(heard, "+a-c=hello=buy@open@x");
    EXPECT_EQ(engine::SystemOpener::Opened(), std::vector<std::string>{"https://x.invalid/a"});
    page.Close();
    EXPECT_EQ(TestComponent::last, nullptr);
}

TEST_F(WebViewWindowTest, TheGamePaintsTheWaitForAPageAndItsFailure) {
    WebPageComponent::create = [] { return std::make_unique<TestComponent>(); };
    const auto pixel = [](int x, int y) { return engine::Device::Get().Window().Row(y)[x]; };
    const engine::Color8 white{255, 255, 255, 255}, red{255, 0, 0, 255};
    WebViewWindow page(nullptr, Kind::Component);
    page.drawStatus = true;
    page.SetRect({100, 200, 60, 60});
    page.Load("http://127.0.0.1/");
    Frames(1);
    EXPECT_EQ(pixel(101, 201), white);
    int spinner = 0;
    for (int x = 100; x < 160; ++x) {
        spinner += pixel(x, 230) != white ? 1 : 0;
    }
    EXPECT_GT(spinner, 5);
    TestComponent::last->failed("");
    Frames(1);
    EXPECT_EQ(pixel(100, 220), red);
    EXPECT_EQ(pixel(130, 230), red);
    EXPECT_EQ(pixel(130, 210), white);
    page.Close();
    Frames(1);
    EXPECT_NE(pixel(130, 210), white);
}

TEST_F(WebViewWindowTest, AFailedPageMayBeDestroyedByWhoHearsOfIt) {
    FrameworkConfig::desktopMode = true;  // and there is no tool
    auto page = std::make_unique<WebViewWindow>(nullptr);
    std::string heard;
    page->onError = [&](const std::string& text) {
        heard = text;
        page = nullptr;
    };
    page->Load("http://127.0.0.1/");
    EXPECT_EQ(heard, "there is no viewer");
    EXPECT_EQ(page, nullptr);
}

TEST_F(WebViewWindowTest, TheEditorShowsThePageWithATool) {
    const std::string tool = home.path / "tool";
    std::ofstream(tool) << "#!/bin/sh\n"
                           "printf '1%s\\0' \"$*\"; printf '2hi\\0'; read x < \"${0%tool}stop\"\n";
    std::filesystem::permissions(tool, std::filesystem::perms::owner_all);
    ASSERT_EQ(mkfifo((home.path / "stop").c_str(), 0600), 0);
    FrameworkConfig::desktopMode = true;
    FrameworkConfig::editorTool = tool;

    std::string heard;
    const auto open = [&](bool fullScreen) {
        auto page = std::make_unique<WebViewWindow>(nullptr);
        page->fullScreen = fullScreen;
        page->onLoaded = [&](const std::string& text) { heard += text + ";"; };
        page->onMessage = [&](const std::string& text) { heard += text + ";"; };
        page->SetRect({100, 200, 50, 50});
        page->Load("http://a b/");
        for (int i = 0; i < 500 && !heard.ends_with("hi;"); ++i) {
            Frames(1);
            usleep(1000);
        }
        return page;
    };
    const auto first = open(false);
    EXPECT_EQ(heard, "0 80 web 0 255,254,253 http://a b/;hi;");
    EXPECT_EQ(engine::Device::Get().Window().Row(210)[110], (engine::Color8{255, 254, 253, 255}));
    heard.clear();
    auto second = open(true);
    EXPECT_EQ(heard, "0 80 web 1 255,254,252 http://a b/;hi;");
    EXPECT_TRUE(windows.IsPaused());
    first->Close();
    heard.clear();
    const auto third = open(false);
    EXPECT_EQ(heard, "0 80 web 0 255,254,253 http://a b/;hi;");

    second = nullptr;
    EXPECT_FALSE(windows.IsPaused());

    auto closing = std::make_unique<WebViewWindow>(nullptr);
    closing->onMessage = [&](const std::string& text) { heard = text; };
    closing->Load("http://a b/");
    usleep(200000);  // it has said something that no frame has told yet
    heard.clear();
    closing = nullptr;
    Frames(1);
    EXPECT_EQ(heard, "");
}

}  // namespace
}  // namespace heron
