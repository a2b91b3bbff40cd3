#include "game/data/time_step.h"

#include "game/data/game_calendar.h"

namespace heron {

namespace {

constexpr int32_t SecondsPerSeason = 3 * GameCalendar::SecondsPerDay;

// Whether a clock that goes round came to a time on its way.
bool Passed(int32_t before, int32_t after, int32_t time, bool wentRound) {
    return wentRound ? time > before || time <= after : before < time && time <= after;
}

}  // namespace

int32_t TimeStep::Date::ClockTime() const {
    return week * (GameCalendar::SecondsPerDay / 4) + ticks / 4;
}

int32_t TimeStep::Date::SeasonTime() const {
    return GameCalendar::SeasonDaySeconds(month, ClockTime());
}

TimeStep::TimeStep(const Date& start, const Date& end, int32_t elapsedTicks)
    : before(start), after(end), ticks(elapsedTicks) {}

bool TimeStep::PassedClock(int32_t clockTime) const {
    return ticks >= GameCalendar::TicksPerMonth ||
           Passed(before.ClockTime(), after.ClockTime(), clockTime, MonthChanged());
}

bool TimeStep::PassedSeasonTime(int32_t seasonTime) const {
    return ticks >= 4 * SecondsPerSeason ||
           Passed(before.SeasonTime(), after.SeasonTime(), seasonTime, SeasonChanged());
}

bool TimeStep::HourChanged() const {
    return MonthChanged() || before.ClockTime() / 3600 != after.ClockTime() / 3600;
}

bool TimeStep::WeekChanged() const {
    return MonthChanged() || before.week != after.week;
}
bool TimeStep::MonthChanged() const {
    return YearChanged() || before.month != after.month;
}

bool TimeStep::SeasonChanged() const {
    return GameCalendar::SeasonOfMonth(before.month) != GameCalendar::SeasonOfMonth(after.month) ||
           ticks >= 4 * SecondsPerSeason;
}

bool TimeStep::HalfWeekPassed() const {
    constexpr int32_t Half = GameCalendar::TicksPerWeek / 2;
    return WeekChanged() || (before.ticks < Half && after.ticks >= Half);
}

}  // namespace heron
