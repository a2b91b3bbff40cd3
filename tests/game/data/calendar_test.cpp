/*
 * Checks the game's clock and date, and the events that hang on them. One day of the clock is
 * spread over the four weeks of a month, so a season of three months also reads as three days. The
 * tests put a date straight into the shop's words and then advance it; Advance returns the time
 * before and after, from which a step tells what it has passed. Most expected values sit right at
 * a boundary.
 */
#include <gtest/gtest.h>

#include "tests/game/data/test_shop.h"

using namespace heron;

namespace {

void SetDate(StateWords& words, int month, int week, int ticks) {
    words[StateWord::Month] = month;
    words[StateWord::Week] = week;
    words[StateWord::Ticks] = ticks;
}

// The ticks of a week at which the clock shows this time in its week.
int TicksAt(int week, int clockTime) {
    // A week covers six hours, 21600 seconds, at four ticks each: 20:00 in week 3 is (72000 -
    // 64800) * 4 = 28800. The time has to lie within the given week, or the ticks fall outside it.
    return (clockTime - week * 21600) * 4;
}

}  // namespace

TEST(GameCalendar, ANewGameBeginsShortlyBeforeTheShopOpens) {
    TestShop shop;
    EXPECT_EQ(shop.calendar.GetClockTime(), 10 * 3600 + 55 * 60);
    EXPECT_EQ(shop.calendar.GetSeason(), 0);
    // April is the second day of the season, so 10 o'clock is 24 + 10.
    EXPECT_EQ(shop.calendar.GetSeasonHour(), 34);  // the season began in March
}

TEST(GameCalendar, MonthsFormSeasonsOfThreeDays) {
    const int seasons[] = {3, 3, 0, 0, 0, 1, 1, 1, 2, 2, 2, 3};
    const int days[] = {1, 2, 0, 1, 2, 0, 1, 2, 0, 1, 2, 0};
    for (int month = 0; month < 12; month++) {
        EXPECT_EQ(GameCalendar::SeasonOfMonth(month), seasons[month]) << month;
        EXPECT_EQ(GameCalendar::SeasonDaySeconds(month, 7), days[month] * 86400 + 7) << month;
    }
    // Dark until just before 5:00 and again from 20:00 on; both limits are tested on either side.
    EXPECT_TRUE(GameCalendar::IsDarkAt(17999) && GameCalendar::IsDarkAt(72000));
    EXPECT_FALSE(GameCalendar::IsDarkAt(18000) || GameCalendar::IsDarkAt(71999));
}

TEST(GameCalendar, TheDateCarriesOver) {
    TestShop shop;
    const TimeStep year = shop.calendar.Advance(86400 * 4 * 12);
    EXPECT_EQ(year.after.year, 1);
    EXPECT_EQ(year.after.month, year.before.month);
    EXPECT_EQ(year.after.ticks, year.before.ticks);
    EXPECT_TRUE(year.YearChanged() && year.MonthChanged() && year.PassedClock(2700));
    EXPECT_EQ(shop.words[StateWord::MonthsPlayed], 12);

    // The very last tick of a year: one more carries over week, month and year together. December
    // and January share a season, so that one does not change.
    SetDate(shop.words, 11, 3, 86399);
    const TimeStep night = shop.calendar.Advance(1);
    EXPECT_EQ(night.after.month, 0);
    EXPECT_EQ(night.after.week, 0);
    EXPECT_FALSE(night.SeasonChanged());
}

// Whatever is due at a time happens once, however the steps fall, also around midnight.
TEST(GameCalendar, EachTimeIsPassedOnce) {
    // 1999 does not divide a week evenly, so its steps jump over the exact moments and overshoot
    // the end.
    for (const int step : {120, 480, 1999, 2400}) {
        TestShop shop;
        SetDate(shop.words, 2, 0, 0);
        int midnights = 0;
        int quartersPastMidnight = 0;
        int openings = 0;
        int hours = 0;
        int halfWeeks = 0;
        // Three months are three days: 72 hours and 24 half weeks, but one opening, as that is a
        // time of the season. The midnight at the start is not counted and the one at the end is.
        while (shop.words[StateWord::Month] != 5) {
            const TimeStep time = shop.calendar.Advance(step);
            midnights += time.PassedClock(0);
            quartersPastMidnight += time.PassedClock(900);
            openings += time.PassedSeasonTime(39600);
            hours += time.HourChanged();
            halfWeeks += time.HalfWeekPassed();
        }
        EXPECT_EQ(midnights, 3) << step;
        EXPECT_EQ(quartersPastMidnight, 3) << step;
        EXPECT_EQ(openings, 1) << step;
        EXPECT_EQ(hours, 72) << step;
        EXPECT_EQ(halfWeeks, 24) << step;
    }
    TestShop shop;
    // A step of no length passes nothing, not even the time at which it stands.
    EXPECT_FALSE(shop.calendar.Advance(0).PassedClock(shop.calendar.GetClockTime()));
}

TEST(GameCalendar, NightsGetDarkAndDaysLight) {
    TestShop shop;
    SetDate(shop.words, 3, 3, TicksAt(3, 20 * 3600));
    for (int i = 0; i < 100; i++) {
        // Darkness moves with each call and not with the time gone by, so steps of 0 are enough.
        // It stops at 40, and one call by daylight takes off 1.
        shop.calendar.Advance(0);
    }
    EXPECT_EQ(shop.words[StateWord::Darkness], 40);
    SetDate(shop.words, 3, 2, TicksAt(2, 14 * 3600));
    shop.calendar.Advance(0);
    EXPECT_EQ(shop.words[StateWord::Darkness], 39);
}

TEST(GameCalendar, TheGameEndsOnceAfterFifteenYears) {
    TestShop shop;
    int writes = 0;
    shop.index.store = [&](const Bytes&) { writes++; };
    shop.words.shopName = "Heron";
    shop.words[StateWord::Year] = 15;
    SetDate(shop.words, 2, 3, 86400 - 480);
    EXPECT_FALSE(shop.calendar.EndsWithin(120));
    ASSERT_TRUE(shop.calendar.EndsWithin(480));
    // From here two weeks are left in this month and four in the next, less the 400 ticks already
    // gone.
    SetDate(shop.words, 1, 2, 400);
    EXPECT_FALSE(shop.calendar.EndsWithin(6 * GameCalendar::TicksPerWeek - 480));
    EXPECT_TRUE(shop.calendar.EndsWithin(6 * GameCalendar::TicksPerWeek - 400));
    shop.calendar.FinishGame();
    EXPECT_FALSE(shop.calendar.EndsWithin(480));
    EXPECT_EQ(shop.index[IndexWord::EverFinished], 1);
    EXPECT_EQ(writes, 1);
    // The literal is split because a hex escape takes in all hex digits that follow; in one piece
    // the 16 would become part of it. Years count from 0, so year 15 is shown as 16.
    EXPECT_EQ(shop.events.TakeScript()->text,
              "Heron\x1F"
              "16");
}

TEST(GameCalendar, RangesGoRoundMidnight) {
    for (const auto& [hour, isIn] :
         std::map<int, bool>{{21, false}, {22, true}, {23, true}, {1, true}, {2, false}}) {
        // The first hour belongs to the range and the last does not; with both the same, the range
        // is empty.
        EXPECT_EQ(InWrappedRange(hour, 22, 2), isIn) << hour;
    }
    EXPECT_FALSE(InWrappedRange(5, 5, 5));

    TestShop shop;
    for (const auto& [hour, isOff] :
         std::map<int, bool>{{5, true}, {6, false}, {18, false}, {19, true}}) {
        SetDate(shop.words, 3, hour / 6, TicksAt(hour / 6, hour * 3600));
        EXPECT_EQ(shop.calendar.IsOffHours(), isOff) << hour;
    }
    // One year of 12 months with 28 days is 336 days, and one week makes it 343.
    EXPECT_EQ(GameCalendar::Seconds(1, 0, 1, 5), int64_t{343} * 86400 + 5);
}
