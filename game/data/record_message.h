#pragma once

#include <string>
#include <vector>

#include "game/data/row_reader.h"

namespace heron {

// Lines that a record has somebody say.
struct RecordMessage {
    CharacterId speaker = -1;
    std::vector<std::string> lines;

    void ParseColumns(RowReader& row, const char* speakerColumn, const char* linesColumn);
    bool IsEmpty() const { return lines.empty(); }

    // The script that is sure to say them: the command for it comes first unless it is there.
    void PutInto(Script& script) const;
};

}  // namespace heron
