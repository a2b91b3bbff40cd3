#include "platform/uikit/root_view.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <stdexcept>

#include "framework/core/threads/dispatcher.h"
#include "framework/core/time/clock.h"
#include "platform/engine/application.h"
#include "platform/engine/input.h"
#include "platform/engine/screen.h"
#include "platform/uikit/application.h"
#include "platform/uikit/automation.h"
#include "platform/uikit/device_profile.h"
#include "platform/uikit/text_field.h"

namespace uikit {

namespace {

using engine::PointerAction;

// Stands in the engine's place for what lies over the game.
class Door : public engine::Overlay {
  public:
    bool Pointer(const engine::PointerEvent& event) override {
        return RootView::Instance().TakePointer(event);
    }
    bool Key(const engine::KeyPress& press) override { return RootView::Instance().TakeKey(press); }
    bool Text(const engine::TypedText& typed) override {
        return RootView::Instance().TakeText(typed);
    }
    void Step() override {
        Automation::BeginFrame();
        Font::DropUnused();
        RootView::Instance().Step();
    }
    bool IsVisible() const override { return !RootView::Instance().Subviews().empty(); }
    void Draw(engine::Texture& picture) override { RootView::Instance().DrawOver(picture); }
    void Orientation(int orientation) override { Application::Turn(orientation); }
};

std::shared_ptr<RootView>& Slot() {
    static std::shared_ptr<RootView> root;
    return root;
}

}  // namespace

RootView& RootView::Instance() {
    if (!heron::Dispatcher::IsMainThread()) {
        throw std::logic_error("the device's views belong to the main thread");
    }
    std::shared_ptr<RootView>& root = Slot();
    if (!root) {
        root.reset(new RootView);
        engine::Overlay::Install(std::make_shared<Door>());
    }
    root->FollowScreen();
    return *root;
}

// What lies in the middle stays there when the screen gets another size.
void RootView::FollowScreen() {
    const float width = static_cast<float>(engine::Screen::Width()) / Scale();
    const float height = static_cast<float>(engine::Screen::Height()) / Scale();
    const Point way{(width - frame.width) / 2, (height - frame.height) / 2};
    frame.width = width;
    frame.height = height;
    for (const std::shared_ptr<View>& view : Subviews()) {
        if (view->GetLevel() != Level::Page) {
            view->frame.x += way.x;
            view->frame.y += way.y;
        }
    }
}

void RootView::Close() {
    engine::Overlay::Install(nullptr);
    Slot().reset();
}

float RootView::Scale() {
    constexpr float LeastWidth = 360, LeastHeight = 420, Step = 0.25f, Least = 0.5f;
    if (const float chosen = DeviceProfile::Get().scale; chosen > 0) {
        return chosen;
    }
    const float fitting = std::min(static_cast<float>(engine::Screen::Width()) / LeastWidth,
                                   static_cast<float>(engine::Screen::Height()) / LeastHeight);
    return std::max(std::floor(fitting / Step) * Step, Least);
}

void RootView::AddSubview(const std::shared_ptr<View>& view) {
    View::AddSubview(view);
    hasChanged = true;
    if (const auto asking = std::dynamic_pointer_cast<ModalView>(view)) {
        engine::Input::CancelInput();  // the game would never see these fingers and keys end
        asking->question = Automation::NoteQuestion(asking->title, asking->message);
        seenFrom = heron::Clock::Now() + QuietMs;
        if (const std::shared_ptr<View> taker = touched.lock(); taker && finger != -1) {
            taker->Cancel();
            touched.reset();
        }
        std::vector<std::shared_ptr<TextField>> fields;
        Collect(shared_from_this(), fields);
        for (const std::shared_ptr<TextField>& field : fields) {
            field->EndComposition();  // the keyboard writes elsewhere now
        }
    }
}

std::shared_ptr<ModalView> RootView::Top() const {
    for (auto view = Subviews().rbegin(); view != Subviews().rend(); ++view) {
        if (auto asking = std::dynamic_pointer_cast<ModalView>(*view)) {
            return asking;
        }
    }
    return nullptr;
}

std::vector<std::shared_ptr<View>> RootView::TopViews() const {
    const auto lowest = std::find(Subviews().begin(), Subviews().end(), Top());
    return {lowest == Subviews().end() ? Subviews().begin() : lowest, Subviews().end()};
}

void RootView::Step() {
    if (Automation::Step()) {
        hasChanged = true;
    }
    FollowFocus();
}

void RootView::FollowFocus() {
    std::vector<std::shared_ptr<TextField>> fields;
    for (const std::shared_ptr<View>& view : TopViews()) {
        Collect(view, fields);
    }
    std::erase_if(fields, [](const auto& field) { return !field->HasFocus(); });
    const Rect box = fields.empty() ? Rect() : fields.back()->CaretPlace();
    if (box == typingAt) {
        return;
    }
    typingAt = box;
    if (fields.empty()) {
        engine::Application::StopTextInput();
    } else {
        const auto pixels = [](float points) { return static_cast<int>(points * Scale()); };
        engine::Application::StartTextInput(pixels(box.x), pixels(box.y), pixels(box.width),
                                            pixels(box.height));
    }
}

// The second click of two still means what lay there before the question.
bool RootView::IsUnseen() const {
    return Top() && heron::Clock::Now() < seenFrom;
}

bool RootView::TakeChange() {
    return std::exchange(hasChanged, false);
}

std::shared_ptr<View> RootView::FindTaker(const Touch& touch) const {
    const std::vector<std::shared_ptr<View>> views = TopViews();
    for (auto view = views.rbegin(); view != views.rend(); ++view) {
        const Rect& place = (*view)->frame;
        if (auto hit = (*view)->HitTest({touch.at.x - place.x, touch.at.y - place.y})) {
            return hit;
        }
    }
    return nullptr;
}

bool RootView::TakePointer(const engine::PointerEvent& event) {
    const bool follows = event.finger == finger;
    const bool begins = event.action == PointerAction::Down || event.action == PointerAction::Wheel;
    Touch touch{event.action, {event.x / Scale(), event.y / Scale()}, event.wheel};
    const auto offer = [&](View& view) {
        const Point origin = view.Origin();
        return view.Pointer(
            {touch.action, {touch.at.x - origin.x, touch.at.y - origin.y}, touch.wheel});
    };
    if (!begins) {
        const std::shared_ptr<View> taker = follows ? touched.lock() : nullptr;
        if (follows && event.action == PointerAction::Up) {
            finger = -1;
        }
        if (taker) {
            hasChanged = true;
            offer(*taker);
        }
        return taker != nullptr || Top() != nullptr;
    }

    if (IsUnseen()) {
        return true;
    }
    std::shared_ptr<View> taker = FindTaker(touch);
    const bool isTaken = taker || Top();
    if (isTaken && (finger == -1 || event.action == PointerAction::Wheel)) {
        while (taker && !offer(*taker)) {
            taker = taker->Superview();
        }
        if (event.action == PointerAction::Down) {
            touched = taker;
            finger = event.finger;
        }
        hasChanged = true;
    }
    return isTaken;
}

bool RootView::TakeKey(const engine::KeyPress& press) {
    if (!Top()) {
        return false;
    }
    if (IsUnseen()) {
        return true;
    }
    hasChanged = true;
    const std::vector<std::shared_ptr<View>> views = TopViews();
    for (const std::shared_ptr<View>& view : std::views::reverse(views)) {
        if (view->Key(press)) {
            break;
        }
    }
    return true;
}

bool RootView::TakeText(const engine::TypedText& typed) {
    hasChanged = true;
    const std::vector<std::shared_ptr<View>> views = TopViews();
    return std::any_of(views.rbegin(), views.rend(),
                       [&](const auto& view) { return view->Text(typed); });
}

void RootView::DrawOver(engine::Texture& picture) {
    hasChanged = false;
    Painter painter(picture, Scale());
    const std::shared_ptr<ModalView> top = Top();
    for (const std::shared_ptr<View>& view : Subviews()) {
        if (view == top) {
            painter.Fill(Bounds(), Shade);
        }
        if (const auto asking = std::dynamic_pointer_cast<ModalView>(view)) {
            asking->DrawFrame(painter);
        }
        view->Paint(painter);
    }
}

}  // namespace uikit
