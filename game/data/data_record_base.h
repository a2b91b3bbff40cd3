#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "game/data/record_id.h"

namespace heron {

// What all records of the tables share. A record holds its row, which never changes, and behind it
// how far the player has come with it, which a new game begins anew and a save keeps. Its `id` is
// the row's number, but the number in the first column for events and furniture.
struct DataRecordBase {
    std::string name;
    int32_t flags = 0;

    // How far the player has come with it: the stages of most tables. People, contests and
    // campaigns have more.
    enum State : int32_t { Locked, Unlocked };

    // A flag that most tables have: there from the first day of a new game.
    static constexpr int32_t FromStart = 0x1;

    bool HasFlag(int32_t mask) const { return (flags & mask) != 0; }
};

// How often each item of the market was used on a record, and which effects are known from it. A
// save counts up to 255.
struct ItemUses {
    std::vector<int32_t> counts;
    std::vector<bool> known;

    void Reset(size_t itemCount) {
        counts.assign(itemCount, 0);
        known.assign(itemCount, false);
    }
    void Add(ItemId item) {
        counts.at(item) = std::min(counts.at(item) + 1, 255);
        known.at(item) = true;
    }
    void SetCount(size_t item, int32_t count) {
        counts.at(item) = count;
        known.at(item) = known.at(item) || count > 0;
    }
};

}  // namespace heron
