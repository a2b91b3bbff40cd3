/*
 * Reads a record's speaker and lines from its table row and sees to it that the record's script
 * says them.
 */
#include "game/data/record_message.h"

#include <algorithm>

#include "game/data/script_forms.h"

namespace heron {

void RecordMessage::ParseColumns(RowReader& row, const char* speakerColumn,
                                 const char* linesColumn) {
    row.Id(speakerColumn, speaker);
    row.Texts(linesColumn, '^', lines);
}

void RecordMessage::PutInto(Script& script) const {
    const auto says = [](const IntList& command) {
        return !command.empty() && command[0] == Command::SayOwnLines;
    };
    // A script that says them at some later point stays as it is, or they would come twice.
    if (!IsEmpty() && std::ranges::none_of(script, says)) {
        script.insert(script.begin(), {Command::SayOwnLines});
    }
}

}  // namespace heron
