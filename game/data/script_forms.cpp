#include "game/data/script_forms.h"

#include <array>
#include <cstddef>

namespace heron {

namespace {

using enum TableId;

constexpr std::array<ScriptForm, 36> CommandForms = {{
    {1, 2},                              // 0 money
    {1, 1, Events},                      // 1 post an event
    {1, 9, Conversations, Words, true},  // 2
    {1, 1, Messages, {}, true},          // 3 message box
    {1, 9, Messages, Words, true},       // 4 message in pages
    {1, 2},                              // 5 wait
    {1, 1, Pages, {}, true},             // 6 pictures
    {1, 1},                              // 7 features on
    {1, 1},                              // 8 features off
    {1, 3, Items},                       // 9 give an item
    {1, 1, Characters},                  // 10 unlock
    {1, 1, Growth},                      // 11
    {1, 3, Furniture},                   // 12
    {1, 1, Containers},                  // 13
    {1, 1},                              // 14 land
    {1, 2, Arrangements},                // 15
    {1, 2, Campaigns},                   // 16
    {0, 0},                              // 17 lent employees return
    {2, 2, {}, {}, true},                // 18 applicants
    {1, 1},                              // 19 crowd
    {1, 1},                              // 20 more employees
    {1, 1},                              // 21 higher levels
    {1, 2, Items},                       // 22 to the market
    {1, 1},                              // 23 larger deliveries
    {1, 1},                              // 24
    {1, 1},                              // 25 points
    {1, 1},                              // 26
    {2, 2, Containers},                  // 27 one more place for ingredients
    {1, 1},                              // 28 house dishes
    {1, 1},                              // 29
    {0, 9, Words, Words, true},          // 30 the record's own lines
    {1, 1},                              // 31
    {1, 1, Campaigns},                   // 32 to rest
    {0, 0},                              // 33
    {1, 1},                              // 34 the part-timer learns
    {2, 8},                              // 35 bookings
}};

constexpr std::array<ScriptForm, 23> ConditionForms = {{
    {0, 0},              // 0 never
    {1, 2},              // 1 money
    {1, 1},              // 2 features
    {1, 2},              // 3 year
    {1, 2},              // 4 month
    {1, 2},              // 5 week
    {1, 2},              // 6 hour
    {1, 2},              // 7 minute
    {1, 1, Characters},  // 8 is here
    {2, 3, Characters},  // 9 visits
    {1, 2},              // 10 land in hand
    {1, 3, Furniture},   // 11 unlocked, owned
    {1, 2},              // 12 shop level
    {1, 2},              // 13 season
    {1, 1, Campaigns},   // 14 rests
    {1, 2},              // 15 rating
    {1, 2},              // 16 all visits
    {2, 3, Campaigns},   // 17 runs
    {1, 2},              // 18 highest staff level
    {1, 1, Contests},    // 19 won
    {1, 2},              // 20 best quality
    {1, 2},              // 21 dishes
    {1, 2},              // 22 all runs
}};

template <size_t Count>
const ScriptForm* Find(const std::array<ScriptForm, Count>& forms, int32_t code) {
    return code >= 0 && code < static_cast<int32_t>(Count) ? &forms[static_cast<size_t>(code)]
                                                           : nullptr;
}

}  // namespace

const ScriptForm* FormOfCommand(int32_t code) {
    return Find(CommandForms, code);
}
const ScriptForm* FormOfCondition(int32_t kind) {
    return Find(ConditionForms, kind);
}

}  // namespace heron
