#pragma once

#include <cstdint>
#include <limits>
#include <string>

namespace heron {

// The time that something took, as a stopwatch shows it: 1:01.23.
class TimeText {
  public:
    static constexpr int32_t NoTime = -1;
    static constexpr int32_t NoRecord = std::numeric_limits<int32_t>::max();

    static std::string Format(int32_t millis);
    // With a sign before it up to a width.
    static std::string Pad(int32_t value, int width, char32_t sign);
};

}  // namespace heron
