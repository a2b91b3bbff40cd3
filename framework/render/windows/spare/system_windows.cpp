#include "framework/render/windows/spare/system_windows.h"

#include <algorithm>
#include <array>
#include <utility>

#include "framework/animation/scene_layers.h"
#include "framework/core/maths/math_util.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/text_box.h"
#include "framework/input/view_manager.h"
#include "framework/render/windows/param_id.h"
#include "framework/render/windows/spare/layer_draw.h"
#include "framework/render/windows/window_manager.h"

namespace heron {

namespace {

constexpr const char* CancelLabel = "Cancel";
constexpr std::array NoticeLines{"Touch works too:", "tap what you want,", "drag to look around."};

constexpr Argb TitleColor = GetColorOfRGB(250, 250, 225);
constexpr Argb TextColor = GetColorOfRGB(44, 21, 10);
constexpr int LineGap = 6;
const Anchor Centred(Anchor::Centre | Anchor::Middle);

void Dim(Graphics& g, int width, int height, int alpha) {
    g.PushOpacity(alpha);
    g.SetColor(Black);
    g.FillRect(0, 0, static_cast<float>(width), static_cast<float>(height));
    g.PopBlend();
}

// A framed panel under a title bar.
void DrawPanel(Graphics& g, int x, int y, int width, int height, const char* title) {
    const float left = static_cast<float>(x);
    const float top = static_cast<float>(y);
    LayerDraw::DrawFramedBox(g, width + 16, height + 16, left - 8, top - 8);
    LayerDraw::DrawBar(g, width, LayerDraw::TitleBar, left, top);
    g.SetColor(TitleColor);
    g.DrawString(title, Anchor(Anchor::Centre | Anchor::Top), left + static_cast<float>(width) / 2,
                 top + 5);
}

}  // namespace

// --- SystemWindow ---

bool SystemWindow::Init() {
    phase = 0;
    const auto host = ViewManager::GetCurrent().GetInputHost();
    if (host && !host->controllers.empty()) {
        layer = host->controllers.front();
        layer->AddListener(weak_from_this(),
                           [this](const TouchEvent& event) { return OnTouch(event); });
    }
    return true;
}

bool SystemWindow::Leave() {
    if (layer) {
        layer->RemoveListeners(*this);
    }
    return true;
}

bool SystemWindow::Update() {
    phase = (phase + 1) % 24;
    return true;
}

void SystemWindow::Draw(Graphics& g) const {
    g.PushOrigin(false, 0, 0);
    const float scale = g.GetFontScale();
    const auto units = [&](int pixels) {
        return Truncate(static_cast<float>(pixels) * 100 / scale + 0.01f);
    };
    DrawContent(g, units(g.GetWidth()), units(g.GetHeight()));
    g.PopOrigin();
}

void SystemWindow::AddButton(int number, IntRect rect,
                             std::shared_ptr<TouchAreaOptions> options) const {
    const WindowManager* windows = WindowManager::Instance();
    if (layer && windows && windows->IsCurrentOnTop()) {
        layer->AddArea(Button, rect, number, std::move(options));
    }
}

// Answers whether the layer may react too.
bool SystemWindow::OnTouch(const TouchEvent& event) {
    if (!event.area || event.area->id != Button) {
        return LetsOthersReact();
    }
    const TouchAreaOptions* options = event.area->options.get();
    if (event.code == TouchCode::Release || event.code == TouchCode::Enter) {
        ParamId::Apply(*this, event.area->sub, options ? options->extraIds : std::vector<int>());
    }
    if (event.code == TouchCode::Release) {
        const bool hasKey = options && !options->keys.empty();
        ViewManager::GetCurrent().PulseKeys(hasKey ? static_cast<uint32_t>(options->keys[0])
                                                   : Keys::Select);
    }
    return false;
}

bool SystemWindow::IsSoftKeyPressed(const std::string& label, uint32_t keys) {
    ViewManager& view = ViewManager::GetCurrent();
    return (view.GetSoftLabel1() == label && view.ConsumeKeyPress(Keys::Soft1)) ||
           view.ConsumeKeyPress(keys) ||
           (view.GetSoftLabel2() == label && view.ConsumeKeyPress(Keys::Soft2));
}

// --- NoticeWindow ---

void NoticeWindow::Show() {
    static bool shown = false;
    if (WindowManager* manager = WindowManager::Instance();
        manager && !std::exchange(shown, true)) {
        manager->Open(std::make_shared<NoticeWindow>());
    }
}

bool NoticeWindow::Init() {
    SystemWindow::Init();
    SetLabels("", CancelLabel);
    return true;
}

bool NoticeWindow::Update() {
    SystemWindow::Update();
    // Whoever plays with the keys alone need not know.
    const bool usesTouch =
        ViewManager::GetCurrent().GetPointerMode() == ViewManager::PointerMode::Touch;
    if (!usesTouch || IsSoftKeyPressed(CancelLabel, Keys::Select)) {
        Close();
    }
    return true;
}

void NoticeWindow::DrawContent(Graphics& g, int width, int height) const {
    Dim(g, width, height, 128);
    AddButton(0, {0, 0, width, height}, TouchAreaOptions::Obtain(TouchAreaOptions::Lowest));

    // The plate is made for a canvas 320 wide and has to fit narrower ones.
    constexpr int PlateCanvas = 320;
    const float before = g.GetFontScale();
    const float fit = std::min(static_cast<float>(width) / PlateCanvas, 1.0f);
    g.SetFontScale(before * fit);
    const float x = static_cast<float>(width) / fit / 2 - 155;
    const float y = static_cast<float>(height) / fit / 2 - 85;
    const Animation& plate = SceneLayers::Get(SharedArt::NoticePlate);
    plate.DrawLayers(g, 0, x, y, 0);
    g.SetColorRGB(30, 30, 30);
    for (size_t i = 0; i < NoticeLines.size(); ++i) {
        g.DrawString(NoticeLines[i], Anchor(), x + 24, y + 16 + 17 * static_cast<float>(i));
    }
    const int frame = phase / 12;
    g.PushTransform(Matrix::CreateScale(0.5f, 0.5f));
    plate.DrawLayers(g, frame, x + 100, y + 120, 1);
    g.PopTransform();
    plate.DrawLayers(g, frame, x + 171, y + 102, 2);
    g.SetFontScale(before);
}

// --- ChoiceWindow ---

ChoiceWindow::ChoiceWindow(std::vector<std::string> itsOptions, int itsMarked)
    : SystemWindow(201), options(std::move(itsOptions)), marked(itsMarked), cursor(itsMarked) {}

bool ChoiceWindow::Init() {
    SystemWindow::Init();
    SetLabels("", CancelLabel);
    return true;
}

int ChoiceWindow::GetParam(int key) const {
    return ParamId::Key(key) == ParamId::Cursor ? cursor : 0;
}

void ChoiceWindow::SetParam(int key, int value) {
    if (ParamId::Key(key) == ParamId::Cursor) {
        cursor = value;
    }
}

bool ChoiceWindow::Update() {
    SystemWindow::Update();
    ViewManager& view = ViewManager::GetCurrent();
    const int count = static_cast<int>(options.size());
    if (view.IsKeyRepeated(Keys::Up)) {
        cursor = SafeMod(cursor + count - 1, count);
    }
    if (view.IsKeyRepeated(Keys::Down)) {
        cursor = SafeMod(cursor + 1, count);
    }
    if (view.ConsumeKeyPress(Keys::Select)) {
        result = cursor;
        Close();
    } else if (IsSoftKeyPressed(CancelLabel, 0)) {
        result.reset();
        Close();
    }
    return true;
}

void ChoiceWindow::DrawContent(Graphics& g, int width, int height) const {
    constexpr int RowHeight = 28;
    Dim(g, width, height, 128);
    const int count = static_cast<int>(options.size());
    const int x = width / 2 - 76;
    const int y = height / 2 - (count * RowHeight + 32) / 2;
    DrawPanel(g, x, y, 152, count * RowHeight + 32, "Choose");
    for (int i = 0; i < count; ++i) {
        const int top = y + 32 + i * RowHeight;
        DrawOption(g, i, x, top);
        AddButton(ParamId::Make(ParamId::Cursor, i), {x, top, 152, RowHeight});
    }
}

void ChoiceWindow::DrawOption(Graphics& g, int option, int x, int y) const {
    const float left = static_cast<float>(x);
    const float top = static_cast<float>(y);
    const bool isCursor = option == cursor;
    if (option == marked) {
        LayerDraw::DrawBar(g, 124, LayerDraw::MarkedRow, left + 14, top + 4);
    }
    if (isCursor || option != marked) {
        LayerDraw::DrawBar(g, 120, isCursor ? LayerDraw::ChosenRow : LayerDraw::Row, left + 16,
                           top + 6);
    }
    TextBox::Draw(g, left + 16, top + 4, 120, 20, options[static_cast<size_t>(option)], TextColor,
                  LineGap, Centred);
}

// --- MessageWindow ---

void MessageWindow::DrawContent(Graphics& g, int width, int height) const {
    Dim(g, width, height, 192);
    const int x = width / 2 - 100;
    const int y = height / 2 - 55;
    DrawPanel(g, x, y, 200, 110, "Notice");
    TextBox::Draw(g, static_cast<float>(x), static_cast<float>(y + 21), 200, 89,
                  "One moment, please.", TextColor, LineGap, Centred);
}

}  // namespace heron
