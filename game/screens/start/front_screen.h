#pragma once

#include <memory>

#include "framework/render/window/system_windows.h"
#include "game/screens/game_pictures.h"

namespace heron {

// In front of the shop: where the game waits for its player.
class FrontScreen : public Window {
  public:
    explicit FrontScreen(const GamePictures& itsPictures);

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) const override;
    bool HandleBack() override;

  private:
    void OpenMenu();
    void TakeChoice();

    const GamePictures& pictures;
    std::shared_ptr<ChoiceWindow> menu;  // until its answer was read
    bool isFirst = true;
};

}  // namespace heron
