#pragma once

#include <cstdint>

namespace heron {

// A length of time, seen as days, hours, minutes, seconds and milliseconds. All parts have the sign
// of the whole. A part that is set too large carries over: 25 hours are a day and an hour.
class TimeSpanValue {
  public:
    TimeSpanValue() = default;
    explicit TimeSpanValue(int64_t totalMillis) : total(totalMillis) {}
    TimeSpanValue(int days, int hours, int minutes, int seconds, int milliseconds)
        : total(days * DayMs + hours * HourMs + minutes * MinuteMs + seconds * SecondMs +
                milliseconds) {}

    int64_t GetTotalMillis() const { return total; }
    void SetTotalMillis(int64_t totalMillis) { total = totalMillis; }

    int64_t GetDays() const { return total / DayMs; }
    int GetHours() const { return static_cast<int>(total / HourMs % 24); }
    int GetMinutes() const { return static_cast<int>(total / MinuteMs % 60); }
    int GetSeconds() const { return static_cast<int>(total / SecondMs % 60); }
    int GetMilliseconds() const { return static_cast<int>(total % SecondMs); }

    void SetDays(int64_t value) { total += (value - GetDays()) * DayMs; }
    void SetHours(int64_t value) { total += (value - GetHours()) * HourMs; }
    void SetMinutes(int64_t value) { total += (value - GetMinutes()) * MinuteMs; }
    void SetSeconds(int64_t value) { total += (value - GetSeconds()) * SecondMs; }
    void SetMilliseconds(int64_t value) { total += value - GetMilliseconds(); }

    bool operator==(const TimeSpanValue&) const = default;

  private:
    static constexpr int64_t SecondMs = 1000;
    static constexpr int64_t MinuteMs = 60 * SecondMs;
    static constexpr int64_t HourMs = 60 * MinuteMs;
    static constexpr int64_t DayMs = 24 * HourMs;

    int64_t total = 0;  // ms
};

}  // namespace heron
