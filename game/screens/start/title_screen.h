#pragma once

#include <cstdint>
#include <string>

#include "game/screens/menu/menu_screen.h"
#include "game/screens/online/link_button.h"
#include "game/screens/start/slot_list.h"
#include "game/screens/start/title_scene.h"

namespace heron {

// The first screen that waits for its player. From here he goes on with a game, begins a new one,
// reads the help or chooses another language.
class TitleScreen : public ScreenBase {
  public:
    TitleScreen(const ScreenContext& itsContext, int64_t seed);  // for what moves on it

    void Draw(Graphics& g) const override;
    bool HandleBack() override;
    bool IsBackdrop() const override { return true; }
    int GetParam(int key) const override;
    void SetParam(int key, int value) override;

  protected:
    void OnOpen() override;
    void OnUpdate() override;
    void OnClose() override;

  private:
    enum class Phase { Menu, Slots };
    enum Entry { Play, Help, EntryCount };

    void SetPhase(Phase next);
    void UpdateMenu();
    void UpdateSlots();
    void TakeSlot();

    // --- What becomes of the chosen slot ---
    void AskToContinue();
    void Continue();
    void AskShopName();
    void StartNewGame(const std::string& typed);
    void Delete();
    void OpenShop();

    // The cursor stands on "No".
    void Ask(const std::string& question, std::function<void()> then);

    bool OnTouch(const TouchEvent& event);

    float SceneScale(float scale) const;
    void DrawScene(Graphics& g) const;
    void DrawSky(Graphics& g, int beyond) const;
    void DrawMenu(Graphics& g) const;

    TitleScene scene;
    SlotList slots;
    LinkButton linkButton;  // while the online part is on
    Phase phase = Phase::Menu;
    int menuIndex = Play;
    std::string shopName;  // that is proposed
};

}  // namespace heron
