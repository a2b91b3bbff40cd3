#pragma once

#include <vector>

#include "game/data/record_message.h"
#include "game/simulation/arrivals.h"
#include "game/simulation/employees.h"

namespace heron {

// When the conditions of a record are tried, as its table says.
enum class CheckTime : int32_t { Never, EachHour, EachWeek, EachMonth, EachSeason, AtNight };

// Carries out what the tables let happen: the scripts of events and records. They are posted to the
// EventLog and run from there, so nobody else needs to know them. A script that opens a window goes
// on when the player has closed it; until then its rest waits with the request for the window.
class Scripts {
  public:
    Scripts(Shop& allParts, Employees& shopStaff, Arrivals& guests, SaveIndex& saveIndex)
        : shop(allParts), employees(shopStaff), arrivals(guests), index(saveIndex) {}

    void Reset() { waiting.clear(); }

    // Runs all that has been posted, in order, and what that posts in turn.
    void RunPosted();
    // The window of a request has closed: its script goes on, and so does what has been posted
    // meanwhile.
    void CloseRequest(int32_t number);

    // Runs a script of a record after so many ticks.
    void ScheduleScript(int32_t code, const std::string& text, int32_t ticks);
    void StepWaiting();
    const std::vector<ScheduledContinuation>& Waiting() const { return waiting; }
    // By the clock, for a script that waits.
    int32_t SecondsUntilDue(const ScheduledContinuation& script) const;

    void ShowNews();  // the next piece of it, when no notice is shown

    // Lets happen what can happen now: events, new people, goods, contests, campaigns.
    void CheckUnlocks(CheckTime time);

    // An unknown kind of condition does not hold.
    bool CheckConditions(const Script& conditions) const;
    bool CheckCondition(const std::vector<int32_t>& condition) const;

    // Carries out one command; true when the rest of its script has to wait for a window. What
    // cannot be done is left out, and the log tells why.
    bool RunCommand(const std::vector<int32_t>& command, const ScriptCall& call);

    // What the record of a script has somebody say; null when it has no such lines.
    static const RecordMessage* OwnLinesOf(const RecordTables& records, int32_t code);

    std::vector<SavedSection> Sections();

  private:
    void Run(const ScheduledContinuation& from);
    void Resume(const ScheduledContinuation& rest);
    std::vector<ScheduledContinuation> AllWaiting() const;

    Shop& shop;
    Employees& employees;
    Arrivals& arrivals;
    SaveIndex& index;
    std::vector<ScheduledContinuation> waiting;
};

}  // namespace heron
