#include "framework/core/time/calendar.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "framework/core/text/culture.h"
#include "framework/core/time/date_value.h"
#include "framework/core/time/native_time_bridge.h"
#include "framework/core/time/time_span_value.h"

namespace heron {
namespace {

constexpr int64_t NoonOf31January2024 = 1706702400000;
const TimeZone Utc{"UTC", 0};
const TimeZone Tokyo{"Asia/Tokyo", 9 * 3600 * 1000};

TEST(Calendar, ReadsFieldsInItsZone) {
    Calendar calendar(NoonOf31January2024 + 14 * 3600 * 1000 + 61007, Tokyo);  // 1 February 11:01
    const std::pair<Calendar::Field, int> fields[] = {
        {Calendar::Year, 2024},    {Calendar::Month, 1},      {Calendar::DayOfMonth, 1},
        {Calendar::DayOfYear, 32}, {Calendar::DayOfWeek, 5},  {Calendar::AmPm, 0},
        {Calendar::Hour, 11},      {Calendar::HourOfDay, 11}, {Calendar::Minute, 1},
        {Calendar::Second, 1},     {Calendar::Millisecond, 7}};
    for (const auto& [field, value] : fields) {
        EXPECT_EQ(calendar.Get(field), value) << field;
    }
    calendar.SetTimeInMillis(-1);  // before 1970, also in the zone
    EXPECT_EQ(Calendar(-1, Utc).Get(Calendar::Year), 1969);
    EXPECT_EQ(Calendar(-1, Utc).Get(Calendar::Millisecond), 999);
    EXPECT_EQ(calendar.Get(Calendar::HourOfDay), 8);
    EXPECT_EQ(calendar.GetTimeInMillis(), -1);
}

TEST(Calendar, SettingAFieldCarriesOver) {
    Calendar calendar(NoonOf31January2024, Utc);
    calendar.Set(Calendar::Month, 1);
    EXPECT_EQ(calendar.GetTimeInMillis(), 1709208000000) << "29 February";
    calendar.Set(Calendar::DayOfMonth, 31);
    EXPECT_EQ(calendar.GetTimeInMillis(), 1709380800000) << "2 March";

    calendar.Set(Calendar::AmPm, 0);
    EXPECT_EQ(calendar.Get(Calendar::HourOfDay), 0);
    calendar.Set(Calendar::Minute, -1);
    EXPECT_EQ(calendar.Get(Calendar::DayOfMonth), 1);
    calendar.Set(Calendar::Month, -1);
    EXPECT_EQ(calendar.Get(Calendar::Year), 2023);
    EXPECT_EQ(calendar.Get(Calendar::Month), 11);
    calendar.Set(Calendar::DayOfWeek, 1);
    EXPECT_EQ(calendar.Get(Calendar::DayOfMonth), 26) << "Sunday of the week of 1 December";
}

TEST(Calendar, RefusesWhatItCannotShow) {
    Calendar calendar(NoonOf31January2024, Tokyo);
    for (const int field : {0, 3, 4, 8, 15, -1}) {
        EXPECT_THROW(calendar.Get(static_cast<Calendar::Field>(field)), std::invalid_argument);
        EXPECT_THROW(calendar.Set(static_cast<Calendar::Field>(field), 1), std::invalid_argument);
    }
    EXPECT_THROW(calendar.Set(Calendar::Year, 0), std::invalid_argument);
    EXPECT_THROW(calendar.Set(Calendar::Year, 10000), std::invalid_argument);
    EXPECT_THROW(calendar.Set(Calendar::Month, INT32_MAX), std::invalid_argument);
    EXPECT_THROW(calendar.Set(Calendar::HourOfDay, INT32_MIN), std::invalid_argument);
    EXPECT_THROW(calendar.SetTimeInMillis(INT64_MAX), std::invalid_argument);
    EXPECT_THROW(calendar.SetTimeInMillis(INT64_MIN), std::invalid_argument);
    EXPECT_EQ(calendar.GetTimeInMillis(), NoonOf31January2024);

    calendar.Set(Calendar::Year, 9999);
    EXPECT_EQ(calendar.Get(Calendar::Year), 9999);
    calendar.Set(Calendar::Year, 1);
    EXPECT_EQ(calendar.Get(Calendar::Year), 1);
}

TEST(DateValue, StaysADate) {
    DateValue date(2020, 4, 30, 12, 30);
    EXPECT_EQ(date.GetDayOfWeek(), 4);
    date.SetDay(31);
    EXPECT_EQ(date, DateValue(2020, 5, 1, 12, 30));
    date.SetMonth(13);
    EXPECT_EQ(date, DateValue(2021, 1, 1, 12, 30));
    date.SetHour(24);
    EXPECT_EQ(date, DateValue(2021, 1, 2, 0, 30));
    EXPECT_EQ(DateValue(2020, 3, 0), DateValue(2020, 2, 29));
    EXPECT_EQ(DateValue(2026, 3, 4, 9, 5, 7).ToText(), "2026-03-04 09:05:07");
    EXPECT_EQ(DateValue(2026, 3, 4, 9, 5, 7).ToStamp(), "20260304090507");

    date.SetDayOfWeek(date.GetDayOfWeek());
    EXPECT_EQ(date.GetDay(), 2);
    date.SetDayOfWeek(date.GetDayOfWeek() - 1);
    EXPECT_EQ(date.GetDay(), 8);

    EXPECT_EQ(DateValue(2024, 1, 31, 21).ToMillis(Tokyo), NoonOf31January2024);
    EXPECT_EQ(DateValue(Calendar(NoonOf31January2024, Tokyo)), DateValue(2024, 1, 31, 21));
    EXPECT_EQ(DateValue(), DateValue(Calendar(0, Utc)));
}

TEST(TimeSpanValue, PartsOfALength) {
    TimeSpanValue span(90061001);
    EXPECT_EQ(span, TimeSpanValue(1, 1, 1, 1, 1));
    EXPECT_EQ(span.GetDays(), 1);
    EXPECT_EQ(span.GetHours(), 1);
    EXPECT_EQ(span.GetMinutes(), 1);
    EXPECT_EQ(span.GetSeconds(), 1);
    EXPECT_EQ(span.GetMilliseconds(), 1);

    span = TimeSpanValue();
    span.SetHours(25);
    EXPECT_EQ(span, TimeSpanValue(1, 1, 0, 0, 0));
    span.SetMinutes(2);
    EXPECT_EQ(span, TimeSpanValue(1, 1, 2, 0, 0));

    span.SetTotalMillis(-1500);
    EXPECT_EQ(span.GetSeconds(), -1);
    EXPECT_EQ(span.GetMilliseconds(), -500);
    EXPECT_EQ(TimeSpanValue(40000, 0, 0, 0, 0).GetDays(), 40000);
}

TEST(Culture, ComesFromTheChoiceOrTheDevice) {
    const NativeTimeBridge before = NativeTimeBridge::Get();
    EXPECT_EQ(Culture::Current().Name(), "en-US");
    EXPECT_EQ(TimeZone::GetDefault().name, "UTC");

    NativeTimeBridge::Get().preferredLanguage = [] { return "JA-jp"; };
    NativeTimeBridge::Get().timeZoneOffset = [] { return Tokyo.offset; };
    EXPECT_EQ(Culture::Current().Name(), "en-US") << "it is made once";
    Culture::Choose("");
    EXPECT_EQ(Culture::Current(), (Culture{"ja", "JP"}));
    Culture::Choose("de");
    EXPECT_EQ(Culture::Current().Name(), "de");
    EXPECT_EQ(TimeZone::GetDefault().offset, Tokyo.offset);

    NativeTimeBridge::Get() = before;
    Culture::Choose("");
}

}  // namespace
}  // namespace heron
