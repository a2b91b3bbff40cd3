#pragma once

#include <functional>

#include "game/screens/game_pictures.h"
#include "game/screens/input/ui_layers.h"
#include "game/screens/screen_stack.h"
#include "game/screens/shop_sounds.h"
#include "game/simulation/saved_games.h"

namespace heron {

// What the screens of the game work with. The program owns all of it and hands it to each screen;
// a screen asks nobody else.
struct ScreenContext {
    World& world;
    SavedGames& savedGames;
    GamePictures& pictures;
    ShopSounds& sounds;
    UiLayers& layers;
    ScreenStack& stack;

    // Loads everything anew, as at the start of the program; the game that is played is gone. For
    // another language: it changes texts in the game's tables, too.
    std::function<void()> returnToStart;
};

}  // namespace heron
