#pragma once

#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/dish_values.h"
#include "game/data/row_reader.h"

namespace heron {

// Lines that a record has somebody say.
struct RecordMessage {
    int32_t speaker = -1;
    std::vector<std::string> lines;

    void ParseColumns(RowReader& row, const char* speakerColumn, const char* linesColumn);
    bool IsEmpty() const { return lines.empty(); }

    // The script that is sure to say them: the command for it comes first unless it is there.
    void PutInto(Script& script) const;
};

// A contest between cooks.
struct ContestRecord : DataRecordBase {
    // What is paid: -1 money, -2 points, else an item, and how much.
    struct Reward {
        int32_t kind;
        int32_t value;
    };
    struct Entrant {
        int32_t character;
        int32_t total;  // points that the judges give
        std::string dish;
        int32_t container;
        IntList ingredients;
    };

    int32_t level = 0;
    IntList categoryCodes;  // what counts, 0 to 3: taste, looks, smell, filling
    std::vector<Reward> consolationRewards;
    int32_t prizeMoney = 0;
    std::vector<Reward> rewards;  // with the first win
    int32_t needContainer = -1;
    int32_t needIngredient = -1;
    IntList judges;
    std::vector<Entrant> entrants;  // the rivals
    int32_t checkTime = 0;
    Script unlockConditions;
    Script unlockCommands;
    Script winCommands;
    RecordMessage unlockMessage;
    RecordMessage winMessage;
    std::string description;

    int32_t state = 0;  // 0 locked, 1 open, 2 won
    bool isNew = false;
    int32_t timesEntered = 0;
    int32_t bestPlace = -1;
    bool prizeTaken = false;

    void ParseRow(RowReader& row);
    void Reset();
    void Fields(FieldStream& fields);

    bool IsLocked() const { return state == 0; }
    void SetState(int32_t value);
};

}  // namespace heron
