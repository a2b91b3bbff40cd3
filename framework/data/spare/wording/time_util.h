#pragma once

#include <cstdint>
#include <string>

#include "framework/core/time/calendar.h"
#include "framework/core/time/date_value.h"
#include "framework/core/time/time_span_value.h"

namespace heron {

// The present time as the server has it, dates in the player's time zone, and lengths of time in
// words. All times are milliseconds, points in time since 1970 UTC; negative ones count as 0.
class TimeUtil {
  public:
    static int64_t NowMillis();
    static DateValue Now();

    // Moves Now and NowMillis, to try out what happens on another day.
    static int64_t GetOffset();
    static void SetOffset(int64_t millis);

    // The device's zone, unless another was set.
    static TimeZone GetTimeZone();
    static void SetTimeZone(const TimeZone& zone);

    static DateValue ToDate(int64_t millis);
    static TimeSpanValue TimeOfDay(int64_t millis);  // in UTC, without the days

    // 1 h 30 min, in at most two units and rounded down; with `digital` 01:30:00 or 2d 01:30:00.
    static std::string FormatDuration(int64_t millis, bool digital = false);

    // 1h 30min, in at most `unitCount` units and rounded up. With a fill character the units after
    // the first have two digits and are shown even when they are 0.
    static std::string FormatDurationUnits(int64_t millis, bool withDays, int unitCount,
                                           char32_t fill = 0);
};

}  // namespace heron
