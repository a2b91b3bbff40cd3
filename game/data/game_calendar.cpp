/*
 * Keeps the date as year, month, week and ticks in the shared state words and moves it on. Advance
 * carries full weeks into months and years, hands back the dates before and after, and updates the
 * banners and the darkness. The getters work out clock time, season time and season from the same
 * words on each call. The static functions do such sums for dates given to them.
 */
#include "game/data/game_calendar.h"

#include <algorithm>

#include "game/data/shop_text.h"

namespace heron {

namespace {

// Darkness moves by 1 with each Advance, so a full change takes 40 calls.
constexpr int32_t MostDarkness = 40;

// Place of a month in its season, 0 to 2.
int32_t MonthInSeason(int32_t month) {
    // Seasons begin in March, so April, 3, gives 4 % 3 = 1.
    return (month + 1) % 3;
}

}  // namespace

GameCalendar::GameCalendar(StateWords& stateWords, EventLog& eventLog, SaveIndex& saveIndex)
    : words(stateWords), events(eventLog), index(saveIndex) {}

void GameCalendar::Reset() {
    words[StateWord::Year] = 0;
    words[StateWord::Month] = April;
    words[StateWord::Week] = 1;
    // The second week starts at 6:00, and 70800 / 4 = 17700 seconds more make it 10:55.
    words[StateWord::Ticks] = 70800;
}

bool GameCalendar::IsFirstMonth() const {
    return words[StateWord::Year] == 0 && words[StateWord::Month] == April;
}

TimeStep GameCalendar::Advance(int32_t ticks) {
    const auto date = [this] {
        return TimeStep::Date{words[StateWord::Year], words[StateWord::Month],
                              words[StateWord::Week], words[StateWord::Ticks]};
    };
    const TimeStep::Date before = date();
    words[StateWord::Ticks] += ticks;
    // One step may span several weeks, so the carry repeats until the ticks fit into a week.
    while (words[StateWord::Ticks] >= TicksPerWeek) {
        words[StateWord::Ticks] -= TicksPerWeek;
        if (++words[StateWord::Week] > 3) {
            words[StateWord::Week] = 0;
            words[StateWord::MonthsPlayed]++;
            if (++words[StateWord::Month] > 11) {
                words[StateWord::Month] = 0;
                words[StateWord::Year]++;
            }
        }
    }
    const TimeStep step(before, date(), ticks);
    CountBanners(step);
    // Goes by the clock as already moved. Even a step of 0 ticks changes the darkness and counts
    // the banners down.
    const int32_t change = IsOffHours() ? 1 : -1;
    words[StateWord::Darkness] = std::clamp(words[StateWord::Darkness] + change, 0, MostDarkness);
    return step;
}

void GameCalendar::CountBanners(const TimeStep& step) {
    constexpr int32_t Quarter = TicksPerWeek / 4;
    if (step.before.ticks / Quarter != step.after.ticks / Quarter) {
        words[StateWord::BannerQuarter] = 40;
    }
    if (step.WeekChanged()) {
        words[StateWord::BannerWeek] = 80;
    }
    if (step.MonthChanged()) {
        words[StateWord::BannerMonth] = 120;
        if (step.after.month % 3 == 0) {
            words[StateWord::BannerSeason] = 160;
        }
    }
    // This also takes one off a banner set in the same call: 40 is left as 39.
    for (const StateWord banner : {StateWord::BannerQuarter, StateWord::BannerWeek,
                                   StateWord::BannerMonth, StateWord::BannerSeason}) {
        words[banner] = std::max(0, words[banner] - 1);
    }
}

int32_t GameCalendar::TicksOfMonthLeft() const {
    return TicksPerMonth - words[StateWord::Week] * TicksPerWeek - words[StateWord::Ticks];
}

int32_t GameCalendar::GetClockTime() const {
    // Four ticks are one second on the clock.
    return words[StateWord::Week] % 4 * (SecondsPerDay / 4) + words[StateWord::Ticks] / 4;
}

int32_t GameCalendar::GetSeasonTime() const {
    return SeasonDaySeconds(words[StateWord::Month], GetClockTime());
}

int32_t GameCalendar::GetSeason() const {
    return SeasonOfMonth(words[StateWord::Month]);
}

int32_t GameCalendar::SeasonOfMonth(int32_t month) {
    // August, 7, gives 5 / 3 = 1, summer.
    return month < 2 || month > 10 ? 3 : (month - 2) / 3;
}

int32_t GameCalendar::SeasonDaySeconds(int32_t month, int32_t seconds) {
    return seconds + MonthInSeason(month) * SecondsPerDay;
}

int32_t GameCalendar::DayNumber(int32_t year, int32_t month, int32_t week) {
    return year * 336 + month * 28 + week * 7;
}

bool GameCalendar::IsDarkAt(int32_t clockTime) {
    return InWrappedRange(clockTime, 20 * 3600, 5 * 3600);
}

bool GameCalendar::EndsWithin(int32_t ticks) const {
    // The end is the start of April in year 15. A new game has 180 months, less one week: 719
    // weeks, counted from the start of the current one.
    const int32_t months =
        (15 - words[StateWord::Year]) * 12 + April - words[StateWord::Month];  // with this one
    const int32_t weeks = months * 4 - words[StateWord::Week];
    // Past the end `weeks` is no longer positive, so the answer is no even without the Finished
    // mark.
    return words[StateWord::Finished] == 0 && weeks > 0 &&
           words[StateWord::Ticks] + ticks >= weeks * TicksPerWeek;
}

void GameCalendar::FinishGame() {
    words[StateWord::Finished] = 1;
    index[IndexWord::EverFinished] = 1;
    index.Write();
    events.PostEvent(GameEvent::GameEnds, JoinValues({words.shopName, "16"}));
}

void GameCalendar::CountCycle() {
    words[StateWord::Cycle] = (words[StateWord::Cycle] + 1) % 20;
}

}  // namespace heron
