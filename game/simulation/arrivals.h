#pragma once

#include <vector>

#include "game/characters/map/area_node.h"
#include "game/characters/shop.h"
#include "game/data/saved_section.h"

namespace heron {

// Who comes along the street: people who pass by at any hour and may turn in, and guests who have
// announced themselves and surely do.
class Arrivals {
  public:
    explicit Arrivals(Shop& allParts) : shop(allParts) {}

    void Reset() { announced.clear(); }

    // Draws whether somebody passes by in this tick. The better the shop's name, the more do.
    void StepWalkIns();
    // Nobody comes when no entrance is free, or when no guest goes out at this hour.
    void SpawnWalkInGuest();

    // Draws the guests who will come today. Called late in the morning.
    void OnLateMorning();
    void Announce(CharacterId character, int32_t clockTime);
    // Sends those whose time has come: one a tick, as soon as an entrance is free.
    void SendAnnounced(const TimeStep& step);

    // The free entrance nearest to the shop, or any free one. Null when all are taken.
    AreaNode* FindArrivalGroup(bool nearest);

    std::vector<SavedSection> Sections();

  private:
    struct TimedArrival {
        int32_t clockTime = 0;
        CharacterId character = 0;
        bool isDue = false;
    };

    void Spawn(AreaNode& entrance, CharacterId character, bool isAnnounced);

    Shop& shop;
    std::vector<TimedArrival> announced;
};

}  // namespace heron
