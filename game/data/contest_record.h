#pragma once

#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/dish_values.h"
#include "game/data/record_message.h"
#include "game/data/row_reader.h"

namespace heron {

// A contest between cooks.
struct ContestRecord : DataRecordBase {
    ContestId id;

    enum State : int32_t { Locked, Unlocked, Won };

    // What is paid, and how much.
    struct Reward {
        enum Kind : int32_t { Points = -2, Money = -1 };  // any other is an item
        int32_t kind;
        int32_t value;
    };
    struct Entrant {
        CharacterId character;
        int32_t total;  // points that the judges give
        std::string dish;
        ContainerId container;
        std::vector<IngredientId> ingredients;
    };

    int32_t level = 0;
    IntList categoryCodes;  // how much taste, looks, smell and filling count, 0 to 3
    std::vector<Reward> consolationRewards;
    int32_t prizeMoney = 0;
    std::vector<Reward> rewards;  // with the first win
    ContainerId needContainer = -1;
    IngredientId needIngredient = -1;
    std::vector<CharacterId> judges;
    std::vector<Entrant> entrants;  // the rivals
    int32_t checkTime = 0;
    Script unlockConditions;
    Script unlockCommands;
    Script winCommands;
    RecordMessage unlockMessage;
    RecordMessage winMessage;
    std::string description;

    State state = Locked;
    bool isNew = false;
    int32_t timesEntered = 0;  // only saved
    int32_t bestPlace = -1;
    bool prizeTaken = false;

    void ParseRow(RowReader& row);
    void Reset();
    void Fields(FieldStream& fields);

    bool IsLocked() const { return state == Locked; }
    void SetState(State value);

    // What each place would get of the prize, where more than the first one does. 0 is the first.
    int32_t PrizeFor(int32_t place) const {
        return prizeMoney * (place >= 1 && place <= 3 ? 100 - 20 * place : 100) / 100;
    }
};

}  // namespace heron
