#include "game/screens/start/front_screen.h"

#include <utility>

#include "framework/graphics/graphics.h"
#include "framework/input/message_dialog.h"
#include "framework/input/view_manager.h"
#include "game/screens/draw/shop_style.h"
#include "game/screens/input/ui_layers.h"
#include "game/screens/screen_stack.h"

namespace heron {

namespace {

enum MenuRow { Back, Help, Quit };

constexpr int SceneWidth = 240;
constexpr int SkyHeight = 101;

void AskToQuit() {
    if (MessageDialog::Ask("Quit the game?")) {
        ScreenStack::GetInstance().RequestQuit();
    }
}

}  // namespace

FrontScreen::FrontScreen(const GamePictures& itsPictures)
    : Window(WindowId::Title), pictures(itsPictures) {}

bool FrontScreen::Init() {
    SetLabels(SoftLabel::Menu, SoftLabel::Quit);
    return true;
}

bool FrontScreen::Update() {
    if (std::exchange(isFirst, false)) {
        ViewManager& view = ViewManager::GetCurrent();
        if (view.GetPointerMode() == ViewManager::PointerMode::Keys) {
            view.NextPointerMode();
        }
        Open(std::make_shared<NoticeWindow>());
        OpenMenu();  // under the notice
        return true;
    }
    if (menu) {
        TakeChoice();
        return true;
    }
    ViewManager& view = ViewManager::GetCurrent();
    if (view.ConsumeKeyPress(Keys::Soft1 | Keys::Select)) {
        OpenMenu();
    } else if (view.ConsumeKeyPress(Keys::Soft2)) {
        AskToQuit();
    }
    return true;
}

void FrontScreen::OpenMenu() {
    menu = std::make_shared<ChoiceWindow>(std::vector<std::string>{"Back", "Help", "Quit"}, Back);
    Open(menu);
}

void FrontScreen::TakeChoice() {
    const int chosen = std::exchange(menu, nullptr)->Result().value_or(Back);
    if (chosen == Help) {
        Open(std::make_shared<NoticeWindow>());
    } else if (chosen == Quit) {
        AskToQuit();
    }
}

bool FrontScreen::HandleBack() {
    AskToQuit();
    return true;
}

void FrontScreen::Draw(Graphics& g) const {
    const InputPanel& layer = *UiLayers::GetInstance().panel;
    const int width = layer.CanvasWidth();
    const int height = layer.CanvasHeight();

    Image& sky = pictures.Get(GamePictures::Title).GetImages().Get(0);
    const float horizon = static_cast<float>(SkyHeight * width) / SceneWidth;
    g.DrawImageScaled(&sky, 0, 0, sky.GetWidth(), sky.GetHeight(), 0, 0, width, horizon);
    g.Fill(GetColorOfRGB(190, 190, 190), 0, horizon, width, height - horizon);
    g.PushOrigin(true, static_cast<float>(width - SceneWidth) / 2, horizon - 61);
    pictures.DrawAt(g, TitleArt::ShopFront, 0, 0, 0);
    g.PopOrigin();
}

}  // namespace heron
