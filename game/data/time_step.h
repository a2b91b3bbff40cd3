#pragma once

#include <cstdint>

namespace heron {

// A stretch of game time that has just gone by.
class TimeStep {
  public:
    struct Date {
        int32_t year = 0;
        int32_t month = 0;
        int32_t week = 0;
        int32_t ticks = 0;

        int32_t ClockTime() const;
        int32_t SeasonTime() const;
    };

    TimeStep(const Date& start, const Date& end, int32_t elapsedTicks);

    const Date before;
    const Date after;
    const int32_t ticks;

    // The clock has come to this time, or the season to this one; over midnight and over the end of
    // a season too.
    bool PassedClock(int32_t clockTime) const;
    bool PassedSeasonTime(int32_t seasonTime) const;

    bool HourChanged() const;
    bool WeekChanged() const;
    bool MonthChanged() const;
    bool SeasonChanged() const;
    bool YearChanged() const { return before.year != after.year; }
    bool HalfWeekPassed() const;  // a week has begun, or its second half
};

}  // namespace heron
