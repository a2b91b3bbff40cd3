#pragma once

#include <cstdint>
#include <string>

namespace heron {

// A place's distance from UTC. It is fixed: dates in the other half of the year are not shifted.
struct TimeZone {
    std::string name = "UTC";
    int32_t offset = 0;  // ms east of UTC

    static TimeZone GetDefault();  // the device's zone, as it is now
};

// A moment and how its date reads in one time zone, for the years 1 to 9999 of that zone. A moment
// beyond them is std::invalid_argument. This is real time; the shop's own is GameCalendar.
class Calendar {
  public:
    enum Field {
        Year = 1,
        Month = 2,  // 0 is January
        DayOfMonth = 5,
        DayOfYear = 6,
        DayOfWeek = 7,  // 1 is Sunday
        AmPm = 9,       // 1 from noon on
        Hour = 10,      // 0 to 11
        HourOfDay = 11,
        Minute = 12,
        Second = 13,
        Millisecond = 14,
    };

    // The present moment.
    static Calendar GetInstance(const TimeZone& zone = TimeZone::GetDefault());

    Calendar(int64_t millis, const TimeZone& zone);

    // Milliseconds since 1970 UTC.
    int64_t GetTimeInMillis() const { return local - offset; }
    void SetTimeInMillis(int64_t millis);

    int Get(Field field) const;

    // Moves the moment by the difference between `value` and the field's present value, so that
    // what is too large or too small carries over: day 31 in a month of 30 is the first of the
    // next. A new year or month keeps the day, or takes the month's last.
    void Set(Field field, int value);

  private:
    void SetLocal(int64_t millis);
    void AddMonths(int64_t count);

    int64_t local = 0;  // ms since 1970 on the clocks of the zone
    int32_t offset;
};

}  // namespace heron
