#include "framework/data/spare/wording/time_util.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <mutex>
#include <optional>

#include "framework/core/text/text_util.h"
#include "framework/core/time/server_clock.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/spare/wording/time_text.h"
#include "framework/data/text/text_service.h"

namespace heron {

namespace {

struct Unit {
    int64_t seconds;
    const char* words;
    const char* shortWords;
};
constexpr std::array<Unit, 4> Units{{{86400, "{0} d", "{0}d"},
                                     {3600, "{0} h", "{0}h"},
                                     {60, "{0} min", "{0}min"},
                                     {1, "{0} s", "{0}s"}}};

struct Zone {
    std::mutex lock;
    std::optional<TimeZone> chosen;

    static Zone& Get() {
        static Zone zone;
        return zone;
    }
};

std::atomic<int64_t> offset = 0;

std::string TwoDigits(int64_t value, char32_t fill = '0') {
    return TimeText::Pad(static_cast<int32_t>(value), 2, fill);
}

std::string_view Blank() {
    return TextService::IsJapanese() ? "" : " ";
}

// The largest unit that fits into the time; the seconds when none does.
size_t FirstUnit(int64_t seconds, size_t largest) {
    size_t unit = largest;
    while (unit + 1 < Units.size() && seconds < Units[unit].seconds) {
        unit++;
    }
    return unit;
}

}  // namespace

int64_t TimeUtil::NowMillis() {
    return ServerClock::Now() + offset;
}

DateValue TimeUtil::Now() {
    return ToDate(NowMillis());
}

int64_t TimeUtil::GetOffset() {
    return offset;
}

void TimeUtil::SetOffset(int64_t millis) {
    offset = millis;
}

TimeZone TimeUtil::GetTimeZone() {
    Zone& zone = Zone::Get();
    const std::lock_guard guard(zone.lock);
    if (!zone.chosen) {
        zone.chosen = TimeZone::GetDefault();
    }
    return *zone.chosen;
}

void TimeUtil::SetTimeZone(const TimeZone& newZone) {
    Zone& zone = Zone::Get();
    const std::lock_guard guard(zone.lock);
    zone.chosen = newZone;
}

DateValue TimeUtil::ToDate(int64_t millis) {
    return DateValue(Calendar(std::max<int64_t>(millis, 0), GetTimeZone()));
}

TimeSpanValue TimeUtil::TimeOfDay(int64_t millis) {
    return TimeSpanValue(std::max<int64_t>(millis, 0) % (Units[0].seconds * 1000));
}

std::string TimeUtil::FormatDuration(int64_t millis, bool digital) {
    const int64_t seconds = std::max<int64_t>(millis, 0) / 1000;
    if (digital) {
        const int64_t days = seconds / Units[0].seconds;
        return (days > 0 ? LongValue::ToString(days) + "d " : "") + TwoDigits(seconds / 3600 % 24) +
               ":" + TwoDigits(seconds / 60 % 60) + ":" + TwoDigits(seconds % 60);
    }
    const size_t first = FirstUnit(seconds, 0);
    std::string text = TextService::GetTextInt(Units[first].words, seconds / Units[first].seconds);
    if (first + 1 < Units.size()) {
        const Unit& next = Units[first + 1];
        const int64_t count = seconds % Units[first].seconds / next.seconds;
        if (count > 0) {
            text.append(Blank()).append(TextService::GetTextInt(next.words, count));
        }
    }
    return text;
}

std::string TimeUtil::FormatDurationUnits(int64_t millis, bool withDays, int unitCount,
                                          char32_t fill) {
    const size_t largest = withDays ? 0 : 1;
    const size_t count = static_cast<size_t>(std::max(unitCount, 1));
    int64_t seconds = std::max<int64_t>(millis, 0) / 1000;
    const size_t last = std::min(FirstUnit(seconds, largest) + count, Units.size()) - 1;
    const int64_t step = Units[last].seconds;
    seconds = (seconds + step - 1) / step * step;

    std::string text;
    const size_t first = FirstUnit(seconds, largest);
    for (size_t unit = first; unit < std::min(first + count, Units.size()); unit++) {
        const int64_t value = seconds / Units[unit].seconds;
        seconds %= Units[unit].seconds;
        if (unit == first) {
            text = TextService::GetTextInt(Units[unit].shortWords, value);
        } else if (fill != 0) {
            text.append(Blank());
            text += TextService::GetText(Units[unit].shortWords, TwoDigits(value, fill));
        } else if (value > 0) {
            text.append(Blank()).append(TextService::GetTextInt(Units[unit].shortWords, value));
        }
    }
    return text;
}

}  // namespace heron
