#include "framework/core/time/date_value.h"

#include "framework/core/text/text_util.h"

namespace heron {

namespace {

// The same date in UTC. The order matters: the day counts from the month that was set before it.
Calendar ToCalendar(int year, int month, int day, int hour, int minute, int second,
                    int millisecond) {
    Calendar calendar(0, TimeZone());
    calendar.Set(Calendar::Year, year);
    calendar.Set(Calendar::Month, month - 1);
    calendar.Set(Calendar::DayOfMonth, day);
    calendar.Set(Calendar::HourOfDay, hour);
    calendar.Set(Calendar::Minute, minute);
    calendar.Set(Calendar::Second, second);
    calendar.Set(Calendar::Millisecond, millisecond);
    return calendar;
}

std::string TwoDigits(int number) {
    return TextUtil::PadLeft(std::to_string(number), 2, '0');
}

}  // namespace

DateValue::DateValue(const Calendar& calendar)
    : year(calendar.Get(Calendar::Year)),
      month(calendar.Get(Calendar::Month) + 1),
      day(calendar.Get(Calendar::DayOfMonth)),
      hour(calendar.Get(Calendar::HourOfDay)),
      minute(calendar.Get(Calendar::Minute)),
      second(calendar.Get(Calendar::Second)),
      millisecond(calendar.Get(Calendar::Millisecond)),
      dayOfWeek(calendar.Get(Calendar::DayOfWeek) - 1) {}

DateValue::DateValue(int newYear, int newMonth, int newDay, int newHour, int newMinute,
                     int newSecond, int newMillisecond)
    : DateValue(
          ToCalendar(newYear, newMonth, newDay, newHour, newMinute, newSecond, newMillisecond)) {}

void DateValue::SetYear(int value) {
    *this = {value, month, day, hour, minute, second, millisecond};
}

void DateValue::SetMonth(int value) {
    *this = {year, value, day, hour, minute, second, millisecond};
}

void DateValue::SetDay(int value) {
    *this = {year, month, value, hour, minute, second, millisecond};
}

void DateValue::SetHour(int value) {
    *this = {year, month, day, value, minute, second, millisecond};
}

void DateValue::SetMinute(int value) {
    *this = {year, month, day, hour, value, second, millisecond};
}

void DateValue::SetSecond(int value) {
    *this = {year, month, day, hour, minute, value, millisecond};
}

void DateValue::SetMillisecond(int value) {
    *this = {year, month, day, hour, minute, second, value};
}

void DateValue::SetDayOfWeek(int value) {
    SetDay(day + (value - dayOfWeek + 7) % 7);
}

std::string DateValue::ToText() const {
    return ToDayText() + " " + TwoDigits(hour) + ":" + TwoDigits(minute) + ":" + TwoDigits(second);
}

std::string DateValue::ToDayText() const {
    return std::to_string(year) + "-" + TwoDigits(month) + "-" + TwoDigits(day);
}

std::string DateValue::ToStamp() const {
    std::string stamp = ToText();
    std::erase_if(stamp, [](char c) { return c < '0' || c > '9'; });
    return stamp;
}

int64_t DateValue::ToMillis(const TimeZone& zone) const {
    const Calendar utc = ToCalendar(year, month, day, hour, minute, second, millisecond);
    return utc.GetTimeInMillis() - zone.offset;
}

}  // namespace heron
