#pragma once

#include <optional>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/row_reader.h"

namespace heron {

// Something that the market sells.
struct ItemRecord : DataRecordBase {
    static constexpr ItemId LandDeed = 73;

    ItemId id;

    enum Flag : int32_t {
        Announce = 0x2,  // news when it comes
        KeepsEffect = 0x8,
        Restocked = 0x10,
        Kept = 0x20,  // counts in store
        FixedAmount = 0x40,
        GroupB = 0x80,
        InMarket = 0x100,
        SlowerEachTime = 0x200,
        HideStock = 0x400,
    };

    enum Kind { Goods, Ingredient, Furniture, ScriptOnly };

    struct RestockRule {
        int32_t amount;
        int32_t wait;    // months between
        int32_t keep;    // months until unsold goods go; 0 = never
        int32_t rarity;  // 0 to 2
        int32_t most;    // in all; 0 = no limit
        int32_t help;    // dry months that help
    };

    // What using it changes: a value and by how much.
    struct Effect {
        int32_t what;
        int32_t amount;
    };

    int32_t kind = Goods;
    int32_t useOn = 0;  // 1 = can be used on dishes and things
    int32_t startAmount = 0;
    int32_t picture = 0;
    std::optional<RestockRule> restock;
    int32_t startPrice = 0;
    int32_t priceStep = 0;
    int32_t startStock = 0;
    Script useCommands;
    std::vector<std::vector<Effect>> effects;       // by ingredient: 3 to 6 value, 8 to 15 liking
    std::vector<std::vector<Effect>> thingEffects;  // by furniture type: 0 to 2 its stat
    int32_t givenId = -1;  // the ingredient or furniture type that a purchase gives
    int32_t checkTime = 0;
    Script unlockConditions;
    Script unlockCommands;
    Script buyCommands;
    std::string useText;
    std::string description;

    State state = Locked;
    bool isNew = false;
    int32_t amount = 0;  // held
    int32_t stock = 0;   // for sale; -1 = any number
    int32_t uses = 0;    // bought
    int32_t monthsSinceRestock = 0;
    int32_t dryMonths = 0;
    int32_t usesOnFood = 0;  // both only saved
    int32_t usesOnThings = 0;
    int32_t price = 0;

    void ParseRow(RowReader& row);
    void Reset();
    void Fields(FieldStream& fields);

    bool IsLocked() const { return state == Locked; }
    void SetState(State value);
    void RaisePrice();  // after each purchase

    const std::vector<Effect>& EffectsOn(IngredientId ingredient) const;
    const std::vector<Effect>& EffectsOnThing(int furnitureType) const;
};

}  // namespace heron
