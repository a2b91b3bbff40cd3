#pragma once

#include <cstdint>

#include "game/data/event_log.h"
#include "game/data/save_index.h"
#include "game/data/state_words.h"
#include "game/data/time_step.h"

namespace heron {

// Whether a number lies from one to before another in a range that may go round, like hours.
constexpr bool InWrappedRange(int32_t n, int32_t from, int32_t to) {
    return to < from ? n >= from || n < to : from <= n && n < to;
}

// The calendar of the game. 86400 ticks are a week of six clock hours, four weeks a month, three
// months a season. So one day and one night on the clock are a month, and a season lasts three
// days: its hours count from 0 to 71, and the shop opens once in it.
//
// Clock time: seconds, 0 to 86399. Season time: seconds, 0 to 259199.
class GameCalendar {
  public:
    static constexpr int32_t TicksPerWeek = 86400;
    static constexpr int32_t TicksPerMonth = 4 * TicksPerWeek;
    static constexpr int32_t SecondsPerDay = 86400;

    enum Month : int32_t { February = 1, April = 3, June = 5, July = 6, August = 7, December = 11 };

    // Of the season: the first and the last in which the shop is open.
    static constexpr int32_t OpeningHour = 11;
    static constexpr int32_t LastHour = 70;

    GameCalendar(StateWords& stateWords, EventLog& eventLog, SaveIndex& saveIndex);

    // The date with which a new game begins: the second week of April, 10:55.
    void Reset();

    // Moves the clock, by 0 ticks too, and tells what has gone by.
    TimeStep Advance(int32_t ticks);

    int32_t TicksOfMonthLeft() const;
    int32_t GetClockTime() const;
    int32_t GetSeasonTime() const;
    int32_t GetSeasonHour() const { return GetSeasonTime() / 3600; }
    int32_t GetSeason() const;  // 0 spring to 3 winter
    bool IsFirstMonth() const;  // of the game
    bool IsClosingTime() const {
        return GetSeasonHour() < OpeningHour || GetSeasonHour() > LastHour;
    }
    bool IsDarkNow() const { return IsDarkAt(GetClockTime()); }
    bool IsOffHours() const {  // 19:00 to 5:59
        return InWrappedRange(GetClockTime(), 19 * 3600, 6 * 3600);
    }

    static int32_t SeasonOfMonth(int32_t month);
    static int32_t SeasonDaySeconds(int32_t month, int32_t seconds);  // clock time as season time
    static int32_t DayNumber(int32_t year, int32_t month, int32_t week);
    static int64_t Seconds(int32_t year, int32_t month, int32_t week, int32_t seconds) {
        return int64_t{DayNumber(year, month, week)} * SecondsPerDay + seconds;
    }
    static bool IsDarkAt(int32_t clockTime);  // 20:00 to 4:59

    // Whether the fifteen years are over after so many ticks; they end once.
    bool EndsWithin(int32_t ticks) const;
    // Notes that this game, and so any game, has come to its end, and posts the event.
    void FinishGame();

    void CountCycle();  // 0 to 19, once a tick

  private:
    void CountBanners(const TimeStep& step);

    StateWords& words;
    EventLog& events;
    SaveIndex& index;
};

}  // namespace heron
