#include "game/simulation/reception_line.h"

#include <algorithm>

#include "game/characters/people.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"

namespace heron {

void WatchReceptions(Shop& shop) {
    constexpr int LongLine = 4;
    const bool hasLine = std::ranges::any_of(
        shop.map.FacilitiesOfKind(FurnitureType::Reception), [&](const Facility* reception) {
            return shop.people.CountWaiting(*reception, Agent::ToAskForSeat) >= LongLine;
        });
    if (!hasLine) {
        return;
    }
    const std::vector<Facility*> shut = shop.map.Unreachable();
    const bool hasSeat =
        std::ranges::any_of(shop.people.Guests(), [&](const std::shared_ptr<Agent>& guest) {
            const Facility* seat = guest->reservation.mode == Agent::ToAskForSeat
                                       ? shop.people.FindFreeSeat(*guest)
                                       : nullptr;
            return seat != nullptr && std::ranges::count(shut, seat) == 0;
        });
    if (hasSeat && !shop.events.PostFirst(GameEvent::LongLine)) {
        shop.notices.ShowFloatingText(Notices::Campaign,
                                      "Free seats, and a queue. One more reception!");
    }
}

}  // namespace heron
