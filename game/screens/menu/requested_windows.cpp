#include "game/screens/menu/requested_windows.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/program/debug_log.h"
#include "framework/data/text/text_service.h"
#include "game/data/notices.h"
#include "game/screens/base/screen_stack.h"
#include "game/screens/menu/menus.h"
#include "game/simulation/world.h"

namespace heron {

namespace {

std::string Translated(std::string_view text) {
    return TextService::Lookup(text);
}

// A menu that needs a subject, and was asked for without one, is a mistake in the game's tables.
int32_t Subject(const ScreenRequest& request, size_t place = 0) {
    return request.about.at(place);
}

MenuPtr MakeFor(const ScreenContext& context, const ScreenRequest& request) {
    const World& world = context.world;
    const std::string& shop = world.words.shopName;
    switch (request.mode) {
        case MenuMode::Conversation:
            return MakeConversation(context, SpeechesOf(request, world.records, shop, Translated));
        case MenuMode::Message:
            return MakeMessage(context, MessageOf(request, world.records, shop, Translated));
        case MenuMode::PagedText:
            return MakePagedText(context, MessageOf(request, world.records, shop, Translated));
        case MenuMode::PicturePages:
            return MakePicturePages(context, Subject(request));
        case MenuMode::FinalScore:
            return MakeFinalScore(context);
        case MenuMode::Review:
            return MakeReview(context);
        case MenuMode::Applicants:
            return MakeApplicants(context, request.People());
        case MenuMode::StaffUp:
            return MakeStaffUp(context, CharacterId::Of(Subject(request)),
                               {request.about.begin() + 1, request.about.end()});
        case MenuMode::NewGuest:
            return MakeNewGuest(context, CharacterId::Of(Subject(request)));
        case MenuMode::NewThing:
            return MakeNewThing(context, Subject(request), Subject(request, 1) != 0);
        case MenuMode::NewIngredient:
            return MakeNewIngredient(context, IngredientId::Of(Subject(request)));
        case MenuMode::NewContainer:
            return MakeNewContainer(context, ContainerId::Of(Subject(request)));
        case MenuMode::Invest:
            return MakeInvest(context);
        case MenuMode::Additions:
            return MakeAdditions(context);
        case MenuMode::Tasting:
            return MakeTasting(context);
        case MenuMode::NewDish:
            return MakeNewDish(context);
        default:
            throw std::invalid_argument("the rules cannot open menu " +
                                        std::to_string(static_cast<int>(request.mode)));
    }
}

// Before somebody speaks about a menu that the player has opened, he sees it.
bool IsOpening(const Window& window) {
    const auto* menu = dynamic_cast<const MenuScreen*>(&window);
    return menu != nullptr && menu->Age() == 0 && menu->requestNumber == 0;
}

bool IsBeingRead(const ScreenRequest& request) {
    return request.what == ScreenRequest::Window && request.isOpen &&
           MenuRowOf(request.mode).Has(MenuRow::Tells);
}

}  // namespace

MenuPtr MakeRequested(const ScreenContext& context, const ScreenRequest& request) {
    const MenuPtr menu = MakeFor(context, request);
    menu->requestNumber = request.number;
    return menu;
}

void OpenRequestedWindow(const ScreenContext& context) {
    Notices& notices = context.world.notices;
    const auto top = context.stack.Top();
    const bool isInShop = top && (top->id == WindowId::ShopFloor || top->id == WindowId::Menu);
    if (isInShop && context.world.HasGame()) {
        // Under a menu the shop stands still, but what the player does there has its say at once.
        context.world.dishes.Update();
        context.world.scripts.RunPosted();
    }
    const auto& requests = notices.Requests();
    const auto next = std::find_if(requests.begin(), requests.end(),
                                   [](const auto& request) { return !request.isOpen; });
    if (!isInShop || next == requests.end() || next->what != ScreenRequest::Window ||
        std::any_of(requests.begin(), requests.end(), IsBeingRead) ||
        (next->mode == MenuMode::Conversation && IsOpening(*top))) {
        return;
    }
    const ScreenRequest request = *notices.OpenRequest();
    MenuPtr menu;
    try {
        menu = MakeRequested(context, request);
    } catch (const std::exception& error) {
        DebugLog::WriteNative(std::string("A window could not be opened: ") + error.what());
        context.world.scripts.CloseRequest(request.number);
        return;
    }
    context.stack.Open(menu);
}

}  // namespace heron
