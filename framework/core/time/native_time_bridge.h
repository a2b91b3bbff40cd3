#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace heron {

// What calendars and languages need to know of the device. The platform puts its own functions in
// at start, before any other thread runs; they may then be called from every thread.
struct NativeTimeBridge {
    std::function<std::string()> preferredLanguage = [] { return "en-US"; };
    std::function<std::string()> country = [] { return "US"; };
    std::function<std::string()> timeZoneName = [] { return "UTC"; };
    std::function<int32_t()> timeZoneOffset = [] { return 0; };  // ms east of UTC, at present

    static NativeTimeBridge& Get();
};

}  // namespace heron
