#pragma once

#include <cstdint>
#include <optional>

#include "game/data/table_report.h"

namespace heron {

// What may follow the code of a command or the kind of a condition.
struct ScriptForm {
    int fewest = 0;  // arguments
    int most = 0;
    std::optional<TableId> first{};  // table whose row the first argument names
    std::optional<TableId> rest{};   // and the others
    bool isAskedAgain = false;       // its window only tells or asks, and comes again after a load
};

// Null for codes that the game does not know. The bounds of a condition count as arguments.
const ScriptForm* FormOfCommand(int32_t code);
const ScriptForm* FormOfCondition(int32_t kind);

}  // namespace heron
