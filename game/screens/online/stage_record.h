#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace heron {

class FieldStream;

// What the server hears of a thing that it has given the player: when he took it, when it ended and
// when he got what it brings.
struct StageRecord {
    enum Stage : int8_t { Unknown = -1, Taken, Ended, HandedOut };

    std::string key;                            // of the thing
    std::string source;                         // whom the server has it from
    std::array<int32_t, 3> stamps{-1, -1, -1};  // seconds since 1970, by stage
    Stage stage = Unknown;                      // what came last
    bool isNews = false;                        // the server has not heard of it

    void Stamp(Stage next, int64_t at);  // ms
    std::string Report() const;          // the line that the server reads

    // For people, in the time of this device; empty for what has not come yet.
    std::string FormatTime(Stage which) const;  // 2026-03-04 09:05:07
    std::string FormatDate(Stage which) const;
    std::string Describe() const;

    void Fields(FieldStream& fields);
};

}  // namespace heron
