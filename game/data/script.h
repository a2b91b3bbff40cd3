#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/record_id.h"

namespace heron {

// What the tables let happen: commands {code, arguments...}, carried out one after the other. Lists
// of conditions {1 to turn it round, kind, arguments...} have the same form. script_forms.h names
// them all.
using Script = std::vector<std::vector<int32_t>>;

// An argument below -2147483548 stands for a parameter: -2147483648 for the first, and so on.
constexpr bool IsParameter(int32_t argument) {
    return argument < -2147483548;
}
constexpr size_t ParameterIndex(int32_t argument) {
    return static_cast<uint32_t>(argument) & 0x7FFFFFFF;
}

// The scripts of the tables by what starts them. The number of one script, as saves hold it, is its
// kind plus the row of its record.
enum class ScriptKind : int32_t {
    Event = 0,
    CharacterUnlock = 1000,
    CharacterHire = 2000,
    CharacterLeave = 3000,
    ItemUnlock = 4000,
    ItemBuy = 5000,
    ItemUse = 6000,
    ContestUnlock = 7000,
    ContestWin = 8000,
    CampaignOffer = 9000,
    CampaignRun = 10000,
    CampaignEnd = 11000,
};

constexpr int32_t ScriptCode(ScriptKind kind, int32_t row) {
    return static_cast<int32_t>(kind) + row;
}
constexpr ScriptKind ScriptKindOf(int32_t code) {
    return static_cast<ScriptKind>(code / 1000 * 1000);
}
constexpr int32_t ScriptRowOf(int32_t code) {
    return code % 1000;
}

// A script that is to run: which one, and what it is told.
struct ScriptCall {
    int32_t code = 0;
    CharacterId subject{};              // whom its texts are about
    std::string text;                   // replaces {0}
    std::vector<int32_t> parameters{};  // replace $0, $1 ...

    bool operator==(const ScriptCall&) const = default;
};

// A script, or the rest of one, that waits.
struct ScheduledContinuation {
    ScriptCall call;
    int32_t nextCommand = 0;
    int32_t countdown = 0;     // ticks; stands still until the trigger hour has come
    int32_t triggerHour = -1;  // 24th of a week, 0 to 23; -1 = at once

    // Whom the next command had found when the game was saved: it looks for nobody else.
    std::vector<int32_t> applicants{};

    // What came later has a section of its own.
    void Fields(FieldStream& fields);
    void LaterFields(FieldStream& fields);

    bool operator==(const ScheduledContinuation&) const = default;
};

}  // namespace heron
