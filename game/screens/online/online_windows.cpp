#include "game/screens/online/online_windows.h"

#include "game/screens/online/online_data_manager.h"
#include "game/screens/online/online_screens.h"

namespace heron {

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
