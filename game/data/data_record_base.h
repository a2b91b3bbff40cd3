#pragma once

#include <cstdint>
#include <string>

namespace heron {

// What all records of the tables share. A record holds its row, which never changes, and behind it
// how far the player has come with it, which a new game begins anew and a save keeps.
struct DataRecordBase {
    int32_t id = -1;  // its row, but the number in the first column for events and furniture
    std::string name;
    int32_t flags = 0;

    // A flag that most tables have: there from the first day of a new game.
    static constexpr int32_t FromStart = 0x1;

    bool HasFlag(int32_t mask) const { return (flags & mask) != 0; }
};

}  // namespace heron
