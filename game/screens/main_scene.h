#pragma once

#include <memory>

#include "framework/graphics/runtime/app_main.h"
#include "game/screens/game_pictures.h"
#include "game/screens/game_sounds.h"
#include "game/screens/input/ui_layers.h"
#include "game/screens/screen_stack.h"
#include "game/screens/shop_sounds.h"
#include "game/simulation/saved_games.h"

namespace heron {

// The game as a program: it owns the windows, the layers of the screen and the pictures, and goes
// from the loading screen to the player.
class MainScene : public AppMain {
  public:
    explicit MainScene(int64_t itsSeed) : seed(itsSeed) {}  // of all chance
    static MainScene* GetInstance();                        // null when the program is another one

    // The shop, the games that were saved of it, and what is heard of it. There are none before the
    // loading screen has closed: std::logic_error.
    World& GetWorld() const;
    SavedGames& GetSavedGames() const;
    ShopSounds& GetSounds() const;

    // Loads everything anew, as at the start of the program; the game that is played is gone. For
    // another language: it changes texts in the game's tables, too.
    void ReturnToStart();

  protected:
    WindowManager& GetScreens() override { return stack; }
    void OnPathsReady() override;
    void OnActivate() override;
    void OnUpdate() override;
    void OnDraw() override;

  private:
    void TakeWorld(std::unique_ptr<World> loaded);
    int BaseFrameRate() const;

    const int64_t seed;
    ScreenStack stack;
    std::shared_ptr<UiLayers> layers;
    GamePictures pictures;
    GameSounds gameSounds;
    std::unique_ptr<World> world;
    std::unique_ptr<SavedGames> savedGames;
    std::unique_ptr<ShopSounds> sounds;
};

}  // namespace heron
