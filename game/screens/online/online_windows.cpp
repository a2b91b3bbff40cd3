#include "game/screens/online/online_windows.h"

#include "framework/graphics/runtime/app_main.h"
#include "game/screens/game_settings.h"
#include "game/screens/online/online_data_manager.h"
#include "game/screens/online/online_screens.h"
#include "platform/engine/screen.h"

namespace heron {

// Without the ticket the screen stays as it is held.
void UseLetters(const ScreenContext& context) {
    constexpr int AnyOrientation = 5;
    if (!OnlineDataManager::IsOn()) {
        return;
    }
    const bool mayTurn = OnlineDataManager::Get().letters.MayScreenTurn();
    if (mayTurn != (engine::Screen::Orientation() == AnyOrientation)) {
        const bool isUpright = engine::Screen::Height() > engine::Screen::Width();
        const int present = (AppMain::GetOrientationCode() + (isUpright ? 1 : 0)) % 4;
        GameSettings::Set(context, GameSettings::Orientation, mayTurn ? -1 : present);
        context.world.index.Write();
    }
}

void OpenOnlineWindow(const ScreenContext& context) {
    const auto top = context.stack.Top();
    if (!OnlineDataManager::IsOn() || !top || top->id != WindowId::ShopFloor) {
        return;
    }
    const ContactService::Offer offer = OnlineDataManager::Get().contacts.Tick();
    if (offer != ContactService::Offer::None) {
        context.stack.Open(MakeFriendOffer(context, offer));
    }
}

}  // namespace heron
