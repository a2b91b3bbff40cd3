#pragma once

#include <optional>
#include <vector>

#include "game/data/game_event.h"
#include "game/simulation/employees.h"

namespace heron {

// Advertising, trips, courses and other things that run for weeks after the player has started
// them, and then rest until they are offered again.
class Campaigns {
  public:
    Campaigns(Shop& allParts, Employees& shopStaff) : shop(allParts), employees(shopStaff) {}

    // Only one campaign of each group runs at a time.
    bool IsGroupFree(int32_t group) const;

    // A course takes an employee with it and costs the points of his next level; -1 when there is
    // none for him. Other campaigns have a price of their own, in points or money.
    static bool NeedsHelper(const CampaignRecord& campaign);
    int32_t PriceOf(const CampaignRecord& campaign, CharacterId helper = -1) const;

    // What speaks against a start now, as the event that tells it.
    std::optional<GameEvent::Id> WarningAbout(const CampaignRecord& campaign) const;
    bool WarnAbout(const CampaignRecord& campaign) const;  // tells it; false: nothing does

    // False, and nothing happens, when it is not offered, its group is busy, the price is too high,
    // or the helper cannot go.
    bool StartCampaign(CampaignId campaign, CharacterId helper = -1);

    void Reset() { ended.clear(); }
    void Advance(const TimeStep& step);

    // Those that have ended since the last call, with whom their last scripts are about.
    struct End {
        CampaignId campaign;
        std::string text;
    };
    std::vector<End> TakeEnded() { return std::exchange(ended, {}); }

  private:
    bool IsTooLate(const CampaignRecord& campaign) const;
    static bool BringsOnlyCrowd(const CampaignRecord& campaign);
    bool IsSeasonEnding() const;
    bool AreSeatsFull() const;
    void Run(CampaignRecord& campaign, int32_t ticks);
    void Rest(CampaignRecord& campaign, int32_t ticks);

    Shop& shop;
    Employees& employees;
    std::vector<End> ended;
};

}  // namespace heron
