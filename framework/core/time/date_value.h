#pragma once

#include <cstdint>
#include <string>

#include "framework/core/time/calendar.h"

namespace heron {

// A date and time of day in its parts, without a time zone. Every change carries over what is too
// large or too small: month 13 is January of the next year, day 0 the last of the month before.
class DateValue {
  public:
    DateValue() = default;  // 1 January 1970
    explicit DateValue(const Calendar& calendar);
    DateValue(int newYear, int newMonth, int newDay, int newHour = 0, int newMinute = 0,
              int newSecond = 0, int newMillisecond = 0);

    int GetYear() const { return year; }
    int GetMonth() const { return month; }  // 1 is January
    int GetDay() const { return day; }
    int GetHour() const { return hour; }  // 0 to 23
    int GetMinute() const { return minute; }
    int GetSecond() const { return second; }
    int GetMillisecond() const { return millisecond; }
    int GetDayOfWeek() const { return dayOfWeek; }  // 0 is Sunday

    void SetYear(int value);
    void SetMonth(int value);
    void SetDay(int value);
    void SetHour(int value);
    void SetMinute(int value);
    void SetSecond(int value);
    void SetMillisecond(int value);
    void SetDayOfWeek(int value);  // goes on to the next such day, or stays when it is today

    std::string ToText() const;     // 2026-03-04 09:05:07
    std::string ToDayText() const;  // 2026-03-04
    std::string ToStamp() const;    // 20260304090507

    // Milliseconds since 1970 UTC of this date in a zone.
    int64_t ToMillis(const TimeZone& zone) const;

    bool operator==(const DateValue&) const = default;

  private:
    int year = 1970;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int millisecond = 0;
    int dayOfWeek = 4;
};

}  // namespace heron
