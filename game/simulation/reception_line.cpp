#include "game/simulation/reception_line.h"

#include <algorithm>

#include "game/characters/people.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"

namespace heron {

void WatchReceptions(Shop& shop) {
    constexpr int LongLine = 4;
    std::vector<Facility*> busy = shop.map.FacilitiesOfKind(FurnitureType::Reception);
    std::erase_if(busy, [&](const Facility* reception) {
        return shop.people.CountWaiting(*reception, Agent::ToAskForSeat) < LongLine;
    });
    if (busy.empty()) {
        return;
    }
    const std::vector<Facility*> shut = shop.map.Unreachable();
    const auto isReached = [&](const Facility* piece) {
        return piece != nullptr && std::ranges::count(shut, piece) == 0;
    };
    const bool hasSeat =
        std::ranges::any_of(shop.people.Guests(), [&](const std::shared_ptr<Agent>& guest) {
            return guest->reservation.mode == Agent::ToAskForSeat &&
                   isReached(shop.people.FindFreeSeat(*guest));
        });
    if (hasSeat && std::ranges::any_of(busy, isReached) &&
        !shop.events.PostFirst(GameEvent::LongLine)) {
        shop.notices.ShowFloatingText(Notices::Campaign,
                                      "Free seats, and a queue. One more reception!");
    }
}

}  // namespace heron
