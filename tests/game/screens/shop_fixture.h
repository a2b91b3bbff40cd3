#pragma once

#include <memory>

#include "game/data/notices.h"
#include "game/screens/base/game_pictures.h"
#include "game/screens/base/input/ui_layers.h"
#include "game/screens/base/screen_stack.h"
#include "game/screens/main_scene.h"
#include "game/simulation/saved_games.h"
#include "tests/game/data/source_tables.h"
#include "tests/game/screens/headless_test.h"

namespace heron {

// The whole game, loaded, with a new shop: opens any screen over it, as the program would, presses
// its keys and looks at its picture.
class ShopTest : public HeadlessTest {
  protected:
    explicit ShopTest(int width = 720, int height = 840) : HeadlessTest(width, height) {
        scene->Begin();
        LetItLoad();
    }
    ~ShopTest() override {
        EndRun();
        scene = nullptr;
    }

    const ScreenContext& Context() const { return scene->GetContext(); }
    heron::World& World() const { return Context().world; }

    // As when the player has chosen another language: everything is loaded anew.
    void Reload() {
        const ScreenContext before = Context();
        before.returnToStart();
        LetItLoad();
    }

    // Only this screen, drawn once.
    template <class Screen>
    std::shared_ptr<Screen> Show(std::shared_ptr<Screen> screen) {
        Context().stack.ShowOnly(screen, false);
        Frames(2);
        return screen;
    }

    std::unique_ptr<MainScene> scene = std::make_unique<MainScene>(1);

  private:
    void LetItLoad() {
        do {
            Frames(1);
        } while (ScreenStack::GetInstance().Top()->id == WindowId::Loading);
        World().NewGame(0, "The Grey Heron");
    }
};

}  // namespace heron
