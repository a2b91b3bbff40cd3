#pragma once

#include "game/characters/shop.h"

namespace heron {

// The business day, which lasts a season: the shop opens in its first morning, stays open day and
// night, and closes late in its last evening. Nothing may keep it from closing.
class BusinessDay {
  public:
    explicit BusinessDay(Shop& allParts) : shop(allParts) {}

    // Game time of the next tick. Nights pass fast, and when it is time to close the clock waits
    // for the last guests.
    int32_t TicksOfStep() const;
    // Whether the final score comes before work is done that begins now and takes so many steps.
    bool EndsWithin(int32_t steps) const;

    // Upkeep and wages, once a month at night.
    void PayMonthlyCosts(const TimeStep& step, const std::vector<CharacterId>& employees);
    int64_t MonthlyUpkeep() const;
    int64_t MonthlyWages(const std::vector<CharacterId>& employees) const;

    void Advance(const TimeStep& step);

  private:
    int32_t Phase() const { return shop.words[StateWord::Phase]; }
    void Enter(BusinessPhase phase);
    void OpenShop();
    void WaitForGuests(const TimeStep& step);
    void RemoveGuestsInside();
    void WaitForStaff();

    Shop& shop;
};

}  // namespace heron
