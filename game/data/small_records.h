#pragma once

#include <array>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/dish_values.h"
#include "game/data/row_reader.h"

namespace heron {

// Something that happens in the game. Its id names it in scripts and in the code.
struct EventRecord : DataRecordBase {
    RecordId<EventRecord> id;

    static constexpr int32_t Fewest = 324;  // the game posts many of them itself
    static constexpr int32_t Most =
        1000;  // as the numbers of scripts leave room for, see ScriptKind

    bool repeats = false;  // may happen again when its conditions are tried
    int32_t checkTime = 0;
    Script conditions;
    Script commands;

    void ParseRow(RowReader& row);
};

// What dishes are served in.
struct ContainerRecord : DataRecordBase {
    static constexpr ContainerId Bowl = 4;

    ContainerId id;

    enum Flag : int32_t { EatenSlowly = 0x2, Large = 0x4 };

    struct RowSize {
        int32_t start;
        int32_t most;
    };

    std::string shortName;  // for narrow columns; never empty
    int32_t order = 0;
    IntList plateColours;             // by the dish's band
    std::array<RowSize, 2> places{};  // for main ingredients and for additions
    int32_t price = 0;
    int32_t work = 0;
    int32_t portions = 1;  // plates that a cook makes at one go
    std::string unlockText;
    std::string description;

    State state = Locked;
    bool isNew = false;
    std::array<int32_t, 2> rowSizes{};  // places that there are now

    void ParseRow(RowReader& row);
    void Reset();
    void Fields(FieldStream& fields);

    void AddPlace(int row);  // up to the most
};

// A dish that comes by itself as soon as its container and its first ingredient are there.
struct ArrangementRecord : DataRecordBase {
    RecordId<ArrangementRecord> id;

    ContainerId container = 0;
    std::vector<IngredientId> members;  // ingredients; {-1} = only a script brings it
    std::string description;

    State state = Locked;
    bool isNew = false;

    void ParseRow(RowReader& row);
    void Reset();
    void Fields(FieldStream& fields);
};

struct PatternRecord : DataRecordBase {
    RecordId<PatternRecord> id;

    std::vector<IntLists> pattern;
    IntLists listA;
    IntLists listB;

    void ParseRow(RowReader& row);
};

}  // namespace heron
