#include "game/simulation/shop_title.h"

#include <algorithm>
#include <array>

#include "game/data/game_tables.h"

namespace heron {

int KnownShopLevel(const Shop& shop) {
    // The events in which the mayor comes, from level 1 on.
    constexpr std::array Visits{125, 126, 127, 128, 130};
    const auto missing =
        std::ranges::find_if_not(Visits, [&](int event) { return shop.events.EventSeen(event); });
    return std::min(GameTables::ShopLevelOf(shop.words[StateWord::RatingShown]),
                    static_cast<int>(missing - Visits.begin()));
}

}  // namespace heron
