/*
 * Gives the lower of two levels: the one that the shown rating is worth and the one that the story
 * events have confirmed.
 */
#include "game/simulation/shop_title.h"

#include <algorithm>
#include <array>

#include "game/data/game_event.h"
#include "game/data/game_tables.h"

namespace heron {

int KnownShopLevel(const Shop& shop) {
    constexpr std::array Visits{StoryEvent::SnackBar, StoryEvent::Diner, StoryEvent::Restaurant,
                                StoryEvent::FamousHouse, StoryEvent::Legend};
    // Counts up to the first event not seen: with two seen, a rating worth 4 still gives 2.
    const auto missing =
        std::ranges::find_if_not(Visits, [&](int event) { return shop.events.EventSeen(event); });
    return std::min(GameTables::ShopLevelOf(shop.words[StateWord::RatingShown]),
                    static_cast<int>(missing - Visits.begin()));
}

}  // namespace heron
