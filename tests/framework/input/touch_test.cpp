#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <stdexcept>
#include <string>

#include "framework/core/program/framework_config.h"
#include "framework/graphics/graphics.h"
#include "framework/input/rect_editor.h"
#include "framework/input/touch_input_host.h"
#include "framework/input/touch_reader.h"
#include "framework/input/view_hooks.h"
#include "platform/bridge/platform_service.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"
#include "platform/uikit/device_profile.h"

namespace heron {
namespace {

using Options = TouchAreaOptions;

class Window : public TouchOwner {
  public:
    bool IsClosing() const override { return closing; }
    bool closing = false;
};

// Writes down what happens on it: "press 2/0 110,110".
class Layer : public TouchInput {
  public:
    Layer() {
        canvas = {0, 0, 720, 840};
        scalePercent = 300;
        touchOffsetY = 0;
    }

    std::function<void()> draw;
    std::function<void(const TouchEvent&)> react;
    std::string events;

    std::string Take() { return std::exchange(events, ""); }
    void Paint(Graphics&) override { draw(); }

    static std::string Text(const TouchEvent& event) {
        std::string text = event.ToText() + "\n";
        if (event.dx != 0 || event.dy != 0) {
            text.insert(text.size() - 1,
                        " " + std::to_string(event.dx) + "," + std::to_string(event.dy));
        }
        return text;
    }

  protected:
    void OnEvent(const TouchEvent& event) override {
        events += Text(event);
        last = event;
        if (react) {
            react(event);
        }
    }

  public:
    TouchEvent last;
};

class TouchTest : public testing::Test {
  protected:
    TouchTest() {
        engine::Input::Reset();
        engine::Screen::SetResolution(720, 840);
        engine::Screen::ApplyResolution();
        host.controllers = {layer};
        ViewHooks::Get().topWindow = [this] { return top; };
    }
    ~TouchTest() override { ViewHooks::Get() = {}; }

    // One frame: the fingers as fed before it, with the areas of the last one.
    void Frame() {
        engine::Input::NextFrame();
        reader.Read([this](const TouchSnapshot& snapshot) { host.OnRawTouch(snapshot); });
        host.Update();
        Paint();
    }

    void Paint() {
        graphics.BeginPaint();
        host.ClearAllAreas();
        host.Paint(graphics);
        graphics.EndPaint();
    }

    std::string FrameEvents() {
        Frame();
        return layer->Take();
    }

    const std::shared_ptr<Layer> layer = std::make_shared<Layer>();
    std::shared_ptr<Window> top = std::make_shared<Window>();
    TouchInputHost host;
    TouchReader reader;
    Graphics graphics;
};

TEST_F(TouchTest, ATapPressesAndReleasesTheAreaUnderIt) {
    layer->draw = [&] { layer->AddArea(2, {100, 100, 40, 20}); };
    Paint();
    engine::Input::FingerDown(0, 330, 330);
    EXPECT_EQ(FrameEvents(), "enter 2/0\nactive 2/0\npress 2/0\n");
    EXPECT_EQ(layer->last.touchX, 110);
    EXPECT_EQ(layer->last.touchY, 110);
    EXPECT_TRUE(layer->IsPressed(2, 0));
    EXPECT_EQ(FrameEvents(), "active 2/0\n");  // held still
    engine::Input::FingerUp(0);
    EXPECT_EQ(FrameEvents(), "tap 2/0\nrelease 2/0\nleave 2/0\nunpress 2/0\n");
    EXPECT_FALSE(layer->IsHeld());
    EXPECT_EQ(FrameEvents(), "");
}

TEST_F(TouchTest, DraggingCountsUnitsCellsOrPlacesInAGrid) {
    const struct {
        const char* name;
        std::function<void(Options&)> set;
        int dx, dy;  // units from (20, 20)
        std::string expected;
    } cases[] = {
        {"plain", [](Options&) {}, 85, 10, "drag 1/0 85,10\nactive 1/0\n"},
        {"cells", [](Options& o) { o.cellWidth = 40; }, 85, 30, "step 1/0 2,0\nactive 1/0\n"},
        {"within a cell", [](Options& o) { o.cellWidth = 40; }, 30, 30,
         "drag 1/0 30,30\nactive 1/0\n"},
        {"grid",
         [](Options& o) {
             o.grid = {{0, 0, 200, 100}, 4, 0};
         },
         129, 0, "cell 1/0 2,0\nactive 1/0\n"},
        {"grid with a span",
         [](Options& o) {
             o.grid = {{0, 0, 200, 100}, 4, 0, 1, 2};
         },
         129, 0, "cell 1/0 1,0\nactive 1/0\n"},
        {"behind the span",
         [](Options& o) {
             o.grid = {{0, 0, 200, 100}, 4, 0, 1, 2};
         },
         135, 0, "cell 1/0 2,0\nactive 1/0\n"},
        {"grid without a size",
         [](Options& o) {
             o.grid = {{0, 0, 0, 0}, 4, 4};
         },
         50, 0, "leave 1/0\nunpress 1/0\n"},
    };
    for (const auto& known : cases) {
        SCOPED_TRACE(known.name);
        layer->draw = [&] {
            const auto options = Options::Obtain();
            known.set(*options);
            layer->AddArea(1, {0, 0, 240, 200}, 0, options);
        };
        Paint();
        engine::Input::FingerDown(0, 60, 60);
        Frame();
        layer->Take();
        engine::Input::FingerMove(0, 60 + 3.0f * static_cast<float>(known.dx),
                                  60 + 3.0f * static_cast<float>(known.dy));
        EXPECT_EQ(FrameEvents(), known.expected);
        engine::Input::FingerUp(0);
        Frame();
        Frame();
        layer->Take();
    }
}

TEST_F(TouchTest, AFingerThatSlidesOffEndsThePressWithoutATap) {
    layer->draw = [&] {
        layer->AddArea(1, {0, 0, 50, 50});
        layer->AddArea(2, {50, 0, 50, 50});
    };
    Paint();
    engine::Input::FingerDown(0, 30, 30);
    Frame();
    layer->Take();
    engine::Input::FingerMove(0, 180, 30);
    EXPECT_EQ(FrameEvents(), "enter 2/0\nactive 2/0\nleave 1/0\nunpress 1/0\n");
    engine::Input::FingerUp(0);
    EXPECT_EQ(FrameEvents(), "release 2/0\nleave 2/0\n");
}

TEST_F(TouchTest, PriorityAndPassingOnDecideWhoGetsTheTouch) {
    const auto upper = std::make_shared<Layer>();
    host.controllers.push_back(upper);
    uint32_t lowerFlags = 0, upperFlags = 0;
    layer->draw = [&] { layer->AddArea(1, {0, 0, 90, 90}, 0, Options::Obtain(lowerFlags)); };
    upper->draw = [&] { upper->AddArea(2, {0, 0, 90, 90}, 0, Options::Obtain(upperFlags)); };
    const auto tap = [&](uint32_t lower, uint32_t above) {
        lowerFlags = lower;
        upperFlags = above;
        Paint();
        engine::Input::FingerDown(0, 30, 30);
        Frame();
        engine::Input::FingerUp(0);
        Frame();
        Frame();
        const auto taken = [](const std::string& events) {
            return events.find("tap") != std::string::npos;
        };
        return std::pair(taken(layer->Take()), taken(upper->Take()));
    };
    EXPECT_EQ(tap(0, 0), std::pair(false, true));
    EXPECT_EQ(tap(Options::High, 0), std::pair(true, false));
    EXPECT_EQ(tap(0, Options::Lowest), std::pair(true, false));
    EXPECT_EQ(tap(Options::High, Options::Highest), std::pair(false, true));
    EXPECT_EQ(tap(0, Options::PassOn), std::pair(true, true));
}

// Both may move, or one may rest.
TEST_F(TouchTest, TwoFingersPinch) {
    layer->draw = [&] { layer->AddArea(17, {0, 0, 240, 280}); };
    Paint();
    std::vector<int> pinches;
    layer->react = [&](const TouchEvent& event) {
        if (event.code == TouchCode::Pinch) {
            pinches.push_back(event.pinchDistance);
        }
    };
    const auto move = [&](float first, float second) {
        if (first != 0) {
            engine::Input::FingerMove(0, first, 300);
        }
        if (second != 0) {
            engine::Input::FingerMove(1, second, 300);
        }
        Frame();
    };
    engine::Input::FingerDown(0, 300, 300);
    engine::Input::FingerDown(1, 420, 300);
    Frame();
    move(300, 420);
    EXPECT_EQ(pinches, std::vector<int>{});
    layer->Take();
    move(270, 450);
    EXPECT_EQ(pinches, std::vector{20});
    EXPECT_EQ(layer->Take(), "hover 17/0\nactive 17/0\npinch begin 17/0\npinch 17/0\n");
    move(0, 480);
    move(0, 510);
    move(240, 0);
    EXPECT_EQ(pinches, (std::vector{20, 10, 10, 10}));
    engine::Input::FingerUp(0);
    Frame();
    move(0, 300);
    EXPECT_EQ(pinches.size(), 4U) << "one finger is left";
}

// For developers: the second point of each step is where the mouse goes with its button down.
TEST_F(TouchTest, TheMouseDrawsRectanglesAndTurnsTheNotch) {
    FrameworkConfig::desktopMode = FrameworkConfig::debugDialogs = true;
    layer->draw = [] {};
    RectEditor editor;
    const auto step = [&] {
        engine::Input::NextFrame();
        editor.Update(*layer);
    };
    const auto drag = [&](float x, float y, float toX, float toY) {
        engine::Input::FingerDown(0, x * 3, y * 3);
        step();
        engine::Input::FingerMove(0, toX * 3, toY * 3);
        step();
        engine::Input::FingerUp(0);
        step();
        step();
        std::vector<IntRect> bounds;
        for (const RectEditor::Rect& rect : editor.GetRects()) {
            bounds.push_back(RectEditor::Bounds(rect));
        }
        return bounds;
    };
    EXPECT_TRUE(drag(10, 10, 50, 40).empty()) << "only with Shift";
    engine::Input::KeyDown(engine::KeyCode::LeftShift);
    step();
    EXPECT_EQ(drag(50, 40, 10, 20), (std::vector<IntRect>{{10, 20, 40, 20}}));
    EXPECT_EQ(drag(52, 18, 60, 10), (std::vector<IntRect>{{10, 10, 50, 30}})) << "its right corner";
    EXPECT_EQ(drag(80, 80, 90, 90).size(), 2U);
    engine::Input::SecondButton(true);
    step();
    step();
    EXPECT_EQ(editor.GetRects().size(), 1U) << "one click, one rectangle";
    engine::Input::SecondButton(false);
    graphics.BeginPaint();
    editor.Paint(graphics, *layer);
    graphics.EndPaint();
    EXPECT_EQ(engine::Device::Get().Window().Row(3 * 9 + 1)[3 * 30],
              (engine::Color8{255, 0, 0, 255}));

    uikit::DeviceProfile notched;
    notched.generation = 39;
    uikit::DeviceProfile::Use(notched);
    engine::Screen::SetResolution(840, 720);
    engine::Screen::ApplyResolution();
    for (const auto& [x, side] : {std::pair(30.0f, 3), {30.0f, 3}, {800.0f, 1}}) {
        engine::Input::FingerDown(0, x, 360);
        Frame();
        EXPECT_EQ(PlatformService::GetNotchSide(), side);
        engine::Input::FingerUp(0);
        Frame();
    }
    uikit::DeviceProfile::Use({});
    FrameworkConfig::desktopMode = FrameworkConfig::debugDialogs = false;
}

TEST_F(TouchTest, APressEndsWithItsArea) {
    bool shown = true;
    layer->draw = [&] {
        layer->AddArea(5, {0, 0, 90, 90});
        if (shown) {
            layer->AddArea(1, {0, 0, 50, 50}, 16);
        }
    };
    Paint();
    engine::Input::FingerDown(0, 30, 30);
    Frame();
    EXPECT_TRUE(layer->IsPressed(1, 16));
    shown = false;
    Frame();
    layer->Take();
    EXPECT_EQ(FrameEvents(), "cancel 1/16\ncancel 1/16\n");
    EXPECT_FALSE(layer->IsPressed(1, 16));
}

TEST_F(TouchTest, AreasMayOutliveAPainting) {
    bool draws = true;
    layer->draw = [&] {
        if (std::exchange(draws, false)) {
            layer->AddArea(1, {0, 0, 50, 50})->isKept = true;
            layer->AddArea(2, {0, 0, 90, 90});
        }
    };
    Paint();
    engine::Input::FingerDown(0, 30, 30);
    EXPECT_EQ(FrameEvents(), "enter 2/0\nactive 2/0\npress 2/0\n") << "the kept one lies below";
    engine::Input::FingerUp(0);
    Frame();
    EXPECT_EQ(layer->GetAreas().size(), 1U);
    draws = true;
    Paint();
    layer->RetainAreas();
    Paint();
    EXPECT_EQ(layer->GetAreas().size(), 3U);
    Paint();
    EXPECT_EQ(layer->GetAreas().size(), 2U);

    EXPECT_EQ(layer->AddArea(3, {0, 0, 50, 50}), nullptr) << "nobody paints";
    layer->SetKeepAreas(true);
    const auto area = layer->AddArea(3, {0, 0, 50, 50});
    EXPECT_EQ(layer->FindAreaById(3), area);
}

TEST_F(TouchTest, ALayerMayIgnoreTheFingerForTwoFrames) {
    layer->draw = [&] { layer->AddArea(1, {0, 0, 50, 50}); };
    Paint();
    layer->SkipFrames();
    engine::Input::FingerDown(0, 30, 30);
    EXPECT_EQ(FrameEvents(), "");
    engine::Input::FingerMove(0, 60, 30);
    EXPECT_EQ(FrameEvents(), "");
    engine::Input::FingerMove(0, 90, 30);
    EXPECT_EQ(FrameEvents(), "enter 1/0\nactive 1/0\n") << "the press was before";
}

// Whoever hears of the first event can look at those behind it.
TEST_F(TouchTest, EventsCanBeAskedForWhileTheyWait) {
    layer->draw = [&] {
        layer->AddArea(1, {0, 0, 50, 50}, 7, Options::Obtain(Options::High | Options::PassOn));
        layer->AddArea(1, {0, 0, 50, 50}, 8);
    };
    Paint();
    std::vector<size_t> counts;
    std::vector<std::optional<TouchEvent>> first;
    layer->react = [&](const TouchEvent&) {
        if (!counts.empty()) {
            return;
        }
        counts = {layer->EventsForId(1).size(), layer->EventsForId(2).size(),
                  layer->EventsForKey(1, 8).size(), layer->EventsForFlags(Options::High).size(),
                  layer->EventsForId(1, TouchCode::Press).size()};
        first = {layer->FirstEventForId(1), layer->FirstEventForKey(1, 8),
                 layer->FirstEventForFlags(Options::High, TouchCode::Press),
                 layer->FirstEventForId(1, TouchCode::Tap)};
    };
    engine::Input::FingerDown(0, 30, 30);
    EXPECT_EQ(FrameEvents(),
              "enter 1/7\nactive 1/7\nactive 1/8\npress 1/7\nenter 1/8\npress 1/8\n");
    EXPECT_EQ(counts, (std::vector<size_t>{5, 0, 3, 2, 2}));
    std::string texts;
    for (const std::optional<TouchEvent>& event : first) {
        texts += event ? Layer::Text(*event) : "none\n";
    }
    EXPECT_EQ(texts, "active 1/7\nactive 1/8\npress 1/7\nnone\n");
}

TEST_F(TouchTest, AStencilKeepsALayerInItsPlaceOrShowsTheRest) {
    using Stencil = TouchInputHost::Stencil;
    layer->canvas = {0, 0, 360, 840};
    layer->draw = [&] {
        EXPECT_EQ(TouchInputHost::PaintingController(), layer.get());
        graphics.ResetClip();
        graphics.Fill(White, 0, 0, 720, 840);
    };
    const auto painted = [&](Stencil mode) {
        TouchInputHost::SetStencilPainting(mode);
        graphics.ClearTarget(Black);
        Paint();
        const engine::Color8* row = engine::Device::Get().Window().Row(400);
        return std::pair(row[100].r > 0, row[500].r > 0);
    };
    EXPECT_EQ(painted(Stencil::Off), std::pair(true, true));
    EXPECT_EQ(painted(Stencil::Within), std::pair(true, false));
    EXPECT_EQ(painted(Stencil::Around), std::pair(false, true));
    TouchInputHost::SetStencilPainting(Stencil::Off);
    EXPECT_EQ(TouchInputHost::PaintingController(), nullptr);
}

TEST_F(TouchTest, HandlersAndTheTopWindowsFilterComeFirst) {
    std::string handled;
    layer->draw = [&] {
        const auto options = Options::Obtain();
        options->handler = [&](const TouchEvent& event) { handled += Layer::Text(event); };
        layer->AddArea(1, {0, 0, 50, 50}, 0, options);
        layer->AddArea(2, {50, 0, 50, 50});
    };
    const auto below = std::make_shared<Window>();
    std::string filtered;
    layer->AddListener(top, [](const TouchEvent&) { return true; });
    layer->AddListener(top, [&](const TouchEvent& event) {
        filtered += Layer::Text(event);
        return event.code != TouchCode::Press;
    });
    layer->AddListener(below, [](const TouchEvent&) { return false; });

    Paint();
    engine::Input::FingerDown(0, 180, 30);
    EXPECT_EQ(FrameEvents(), "enter 2/0\nactive 2/0\n");
    EXPECT_EQ(filtered, "enter 2/0\nactive 2/0\npress 2/0\n");
    engine::Input::FingerUp(0);
    Frame();
    layer->Take();
    filtered.clear();
    engine::Input::FingerDown(0, 30, 30);
    EXPECT_EQ(FrameEvents(), "");
    EXPECT_EQ(handled, "enter 1/0\nactive 1/0\npress 1/0\n");
    EXPECT_EQ(filtered, "");

    top->closing = true;  // nobody asks a window that is going away
    engine::Input::FingerUp(0);
    Frame();
    engine::Input::FingerDown(0, 180, 30);
    EXPECT_EQ(FrameEvents(), "enter 2/0\nactive 2/0\npress 2/0\n");
}

TEST_F(TouchTest, AWindowOpenedByATouchGetsNoneOfIt) {
    layer->draw = [&] {
        layer->AddArea(1, {0, 0, 50, 50}, 0, Options::Obtain(Options::PassOn));
        layer->AddArea(2, {0, 0, 50, 50}, 0, Options::Obtain(Options::High | Options::PassOn));
    };
    Paint();
    layer->react = [&](const TouchEvent&) { top = std::make_shared<Window>(); };
    engine::Input::FingerDown(0, 30, 30);
    EXPECT_EQ(FrameEvents(), "enter 2/0\n");
}

TEST_F(TouchTest, AnErrorInAHandlerDropsTheCycleOnly) {
    const auto other = std::make_shared<Layer>();
    other->draw = [] {};
    host.controllers.push_back(other);
    layer->draw = [&] { layer->AddArea(1, {0, 0, 50, 50}); };
    Paint();
    layer->react = [&](const TouchEvent&) {
        host.OnRawTouch({TouchSnapshot::Moved, {{0, 30, 30}}});  // comes during the cycle
        host.OnRawTouch({TouchSnapshot::Ended, {{0, 30, 30}}});
        throw std::runtime_error("no such dish");
    };
    engine::Input::FingerDown(0, 30, 30);
    EXPECT_THROW(Frame(), std::runtime_error);
    EXPECT_EQ(layer->Take(), "enter 1/0\n");
    layer->react = nullptr;
    host.Update();  // what came meanwhile was not lost
    EXPECT_EQ(layer->Take(), "tap 1/0\nrelease 1/0\nleave 1/0\nunpress 1/0\n");
}

TEST_F(TouchTest, AreasDrawnIntoAPictureLieWhereItIsShown) {
    const auto picture = Image::CreateBlank(120, 140);
    Graphics& inside = *picture->GetGraphics();
    inside.BeginPaint();
    layer->AddArea(1, {10, 20, 30, 40}, 7);
    inside.EndPaint();
    EXPECT_TRUE(layer->GetAreas().empty());

    layer->draw = [&] { graphics.DrawImageScaled(picture.get(), 0, 0, 120, 140, 20, 0, 240, 280); };
    Paint();
    ASSERT_EQ(layer->GetAreas().size(), 1u);
    EXPECT_EQ(layer->GetAreas()[0]->rect, (IntRect{40, 40, 60, 80}));
    EXPECT_EQ(layer->GetAreas()[0]->sub, 7);

    layer->draw = [&] {
        const TouchInput::AreaBlock nobody;
        EXPECT_EQ(layer->AddArea(1, {0, 0, 10, 10}), nullptr);
    };
    Paint();
    EXPECT_TRUE(layer->GetAreas().empty());
}

TEST(TouchReaderTest, EachKindOfChangeIsASnapshot) {
    engine::Screen::SetResolution(720, 840);
    engine::Screen::ApplyResolution();
    engine::Input::Reset();
    TouchReader reader;
    const auto read = [&] {
        engine::Input::NextFrame();
        std::string text;
        reader.Read([&](const TouchSnapshot& snapshot) {
            text += std::to_string(snapshot.kind) + ":";
            for (const TouchPoint& point : snapshot.points) {
                text += std::to_string(point.id);
            }
            text += " ";
        });
        return text;
    };
    engine::Input::FingerDown(0, 10, 10);
    engine::Input::FingerDown(1, 20, 10);
    EXPECT_EQ(read(), "0:0 " + std::to_string(5 | 0x200) + ":1 ");
    EXPECT_EQ(read(), "");
    engine::Input::FingerMove(0, 15, 10);
    engine::Input::FingerDown(2, 40, 10);
    EXPECT_EQ(read(), std::to_string(5 | 0x400) + ":2 2:0 ");
    engine::Input::FingerUp(0);
    engine::Input::FingerUp(1);
    engine::Input::FingerUp(2);
    EXPECT_EQ(read(), std::to_string(6 | 0x600) + ":12 1:0 ");
    engine::Input::FingerDown(0, 10, 10);
    read();
    engine::Input::CancelInput();
    EXPECT_EQ(read(), "3:0 ");

    engine::Input::Reset();
    engine::Input::FingerDown(0, 10, 10);
    reader.suspended = true;
    EXPECT_EQ(read(), "");
    reader.suspended = false;
    engine::Input::FingerDown(1, 20, 10);
    read();
    FrameworkConfig::debugDialogs = true;
    engine::Input::FingerDown(2, 30, 10);
    EXPECT_EQ(read(), "3:01 ") << "three fingers end all touches";
    engine::Input::FingerMove(0, 15, 10);
    EXPECT_EQ(read(), "");
    FrameworkConfig::debugDialogs = false;
    engine::Input::Reset();
    engine::Input::FingerDown(0, 10, 10);
    reader.Unlock();
    EXPECT_EQ(read(), "0:0 ");
}

}  // namespace
}  // namespace heron
