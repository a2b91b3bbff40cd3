#pragma once

#include <limits>
#include <string>

#include "game/data/contest_record.h"
#include "game/simulation/contest_stage.h"
#include "game/simulation/employees.h"

namespace heron {

// Contests: the shop enters a dish, a month later somebody goes there with it, and comes back with
// a prize or without. Twice a year all shops of the town are reviewed.
class Contests {
  public:
    Contests(Shop& allParts, Employees& shopStaff) : shop(allParts), employees(shopStaff) {}

    void Reset() { stage.reset(); }

    // One contest at a time, and some months between two. A dish has to be of the kind that is
    // asked for.
    bool IsEntryOpen() const;
    bool IsFit(const ContestRecord& contest, const Dish& dish) const;
    // The next contest that a dish can be entered for comes after the final score.
    bool IsTooLate() const;
    // False, and nothing happens, when the contest is not open or the dish does not fit.
    bool Enter(ContestId contest, const DishPtr& dish);

    void CountMonths(const TimeStep& step);
    void RemindOfContests(const TimeStep& step);
    void HoldReview(const TimeStep& step);

    // Somebody has to go there when it begins. Whoever is on a course until then can, too: he goes
    // there straight from it.
    bool CanSendSomebody() const { return FindPresenter(TicksLeft()) != -1; }
    // A dish is entered, and nobody could go there if he were away for so many ticks.
    static constexpr int32_t ForGood = std::numeric_limits<int32_t>::max();
    bool NeedsHome(CharacterId character, int32_t ticks) const;

    // On the day of the contest the best cook goes there. True when there is a show to see.
    bool BeginContest();
    const std::optional<ContestStage>& Stage() const { return stage; }
    void FinishShow();  // when all has been told
    // He is at the contest, until the shop hears how it went.
    bool IsThere(CharacterId employee) const;

    // What a victory brings in money. The first one pays more: "3,000 + 12,000".
    std::string PrizeMoney(const ContestRecord& contest) const;
    // Prizes and consolation, in the first tick after the contest.
    void SettleResult();

  private:
    ContestRecord& Entered() const;
    int32_t TicksLeft() const;  // until the contest that is entered, or would be now
    CharacterId FindPresenter(int32_t ticks, CharacterId exception = -1) const;
    void RecordEventResult(int32_t result);
    void Win(ContestRecord& contest);
    void Lose(const ContestRecord& contest);
    void Give(const std::vector<ContestRecord::Reward>& rewards);

    Shop& shop;
    Employees& employees;
    std::optional<ContestStage> stage;
};

}  // namespace heron
