#include "game/simulation/reception_line.h"

#include <algorithm>

#include "game/characters/people.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"

namespace heron {

void WatchReceptions(Shop& shop) {
    constexpr int LongLine = 4;
    const std::vector<Facility*> receptions = shop.map.FacilitiesOfKind(FurnitureType::Reception);
    const bool hasLine = std::ranges::any_of(receptions, [&](const Facility* reception) {
        return shop.people.CountWaiting(*reception, Agent::ToAskForSeat) >= LongLine;
    });
    if (!hasLine) {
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
    // One that nobody reaches says so itself, and a way to it is all that is missing.
    if (hasSeat && std::ranges::all_of(receptions, isReached) &&
        !shop.events.PostFirst(GameEvent::LongLine)) {
        shop.notices.ShowFloatingText(Notices::Campaign,
                                      "Free seats, and a queue. One more reception!");
    }
}

}  // namespace heron
