#include "framework/data/spare/wording/time_util.h"

#include <gtest/gtest.h>

#include "framework/core/program/framework_config.h"
#include "framework/core/time/clock.h"
#include "framework/data/spare/wording/coded_exception.h"
#include "framework/data/spare/wording/time_text.h"

namespace heron {
namespace {

constexpr int64_t Second = 1000;
constexpr int64_t Minute = 60 * Second;
constexpr int64_t Hour = 60 * Minute;
constexpr int64_t Day = 24 * Hour;

TEST(TimeUtil, DatesInTheChosenZone) {
    Clock::UseManual(Day - Hour);
    TimeUtil::SetTimeZone({"Asia/Tokyo", 9 * static_cast<int32_t>(Hour)});
    EXPECT_EQ(TimeUtil::Now(), DateValue(1970, 1, 2, 8));
    TimeUtil::SetOffset(Day);
    EXPECT_EQ(TimeUtil::NowMillis(), 2 * Day - Hour);
    TimeUtil::SetOffset(0);
    EXPECT_EQ(TimeUtil::ToDate(-5), DateValue(1970, 1, 1, 9));
    EXPECT_EQ(TimeUtil::TimeOfDay(Day + Hour + 1), TimeSpanValue(Hour + 1));
    EXPECT_EQ(TimeUtil::TimeOfDay(-1), TimeSpanValue(0));
    TimeUtil::SetTimeZone({});
    Clock::UseSystem();
}

TEST(TimeText, TellsHundredths) {
    EXPECT_EQ(TimeText::Format(61234), "1:01.23");
    EXPECT_EQ(TimeText::Format(59999), "0:59.99");
    EXPECT_EQ(TimeText::Format(TimeText::NoTime), "-:--.--");
    EXPECT_EQ(TimeText::Format(TimeText::NoRecord), "*:**.**");
}

TEST(TimeUtil, Durations) {
    const struct {
        int64_t millis;
        const char* words;
        const char* digital;
    } cases[] = {
        {-5, "0 s", "00:00:00"},
        {59 * Second + 999, "59 s", "00:00:59"},
        {2 * Minute + 3 * Second, "2 min 3 s", "00:02:03"},
        {Hour, "1 h", "01:00:00"},
        {Hour + 2 * Minute + 3 * Second, "1 h 2 min", "01:02:03"},
        {Day + Hour + Minute + Second, "1 d 1 h", "1d 01:01:01"},
        {3 * Day + Minute, "3 d", "3d 00:01:00"},
    };
    for (const auto& [millis, words, digital] : cases) {
        EXPECT_EQ(TimeUtil::FormatDuration(millis), words);
        EXPECT_EQ(TimeUtil::FormatDuration(millis, true), digital);
    }
}

TEST(TimeUtil, DurationsInUnitsAreRoundedUp) {
    const struct {
        int64_t millis;
        bool withDays;
        int count;
        char32_t fill;
        const char* text;
    } cases[] = {
        {0, true, 2, 0, "0s"},
        {Hour + Minute + Second, false, 2, 0, "1h 2min"},
        {Hour - Second / 2, false, 1, 0, "1h"},
        {2 * Hour - 30 * Second, false, 2, 0, "2h"},
        {Day - Second, true, 2, 0, "1d"},
        {Day - Second, false, 2, '0', "24h 00min"},
        {Day + 5 * Minute, true, 4, ' ', "1d  0h  5min  0s"},
        {50 * Hour, false, 3, 0, "50h"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(TimeUtil::FormatDurationUnits(row.millis, row.withDays, row.count, row.fill),
                  row.text);
    }
    FrameworkConfig::languageSetting = 0;
    EXPECT_EQ(TimeUtil::FormatDurationUnits(90 * Minute, false, 2), "1h30min") << "no blanks";
    FrameworkConfig::languageSetting = -1;
}

TEST(CodedException, TextsForThePlayer) {
    const std::runtime_error cause("disk full");
    EXPECT_STREQ(CodedException(3, "items").what(), "items");
    EXPECT_STREQ(CodedException(3, "items", &cause).what(), "disk full");
    EXPECT_EQ(CodedException(3, "items", &cause).GetDisplayText(), "Error: items");
    EXPECT_EQ(CodedException(0, "items").GetDisplayText(), "Notice: items");
    EXPECT_EQ(StatusCodeException(200, "late").GetDisplayText(), "Connection error (200): late");
    EXPECT_EQ(StatusCodeException(201, "late").GetDisplayText(), "Server error (201): late");
}

}  // namespace
}  // namespace heron
