#pragma once

#include <array>
#include <optional>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/dish_values.h"
#include "game/data/row_reader.h"

namespace heron {

// An ingredient.
struct GrowthRecord : DataRecordBase {
    IngredientId id;

    enum Flag : int32_t {
        NoItems = 0x2,     // items cannot be used on it
        RivalsOnly = 0x4,  // never unlocked
    };

    // What it takes to use it in a container.
    struct Variant {
        int32_t need = 0;   // level of ideas; above the level cap it is refused
        int32_t work = 0;   // ticks added to the development
        int32_t price = 0;  // money
    };

    static constexpr int HighestLevel = 30;

    std::string shortName;  // for narrow columns; never empty
    std::string mainWord;   // its word and that word's place in the name of a new dish,
    int32_t mainPlace = 0;  // when it is the first ingredient
    std::string sideWord;   // and when it is an addition
    int32_t sidePlace = 0;
    int32_t row = 0;  // of a dish: 0 main ingredients, 1 additions
    std::array<std::optional<Variant>, ContainerCount> variants;
    int32_t popularity = 0;
    int32_t difficulty = 0;  // 0 to 5
    DishValues startStats{};
    DishValues softCaps{};
    Likings startLikings{};
    int32_t icon = 0;
    IntList pairList;               // affinity -2 to 2 with each ingredient
    std::array<bool, 4> seasons{};  // in which it is at its best
    int32_t needIcon = 0;
    std::string unlockText;
    std::string description;
    // What its values are at each level from 1 on; the same in every game.
    std::array<DishValues, HighestLevel + 1> growthTable{};

    State state = Locked;
    bool isNew = false;
    int32_t level = 1;
    int32_t lessons = 0;  // how often it was raised, only saved
    ItemUses itemUses;
    DishValues stats{};
    Likings likings{};
    std::vector<bool> pairMarks;  // affinities that the player has found out

    void ParseRow(RowReader& reader);
    void Reset(size_t itemCount);

    // `markedPairs` are the additions that the save knows.
    void Fields(FieldStream& fields, const std::vector<size_t>& markedPairs);

    bool HasVariant(ContainerId container) const {
        return variants.at(static_cast<size_t>(container)).has_value();
    }
    ContainerId FirstVariant() const;  // the first container that it goes into

    int StatTier(int value) const;  // 0 to 4

    bool IsMaxLevel() const { return level >= HighestLevel; }
    int NextLevelCost() const;  // points; -1 at the highest level
    void Raise();               // to the next level; `stats` grow with it

    // How often it has to be used for the next of its first levels; -1 beyond them.
    int NextLevelNeed() const;

    // Taste with looks, and smell with filling, as dishes count their levels.
    int32_t SumFirstStats() const { return stats[0] + stats[1]; }
    int32_t SumLastStats() const { return stats[2] + stats[3]; }

    // What people of an age, 0 to 3, and a sex think of it.
    int32_t SecondaryPair(int age, int sex) const {
        return likings.at(static_cast<size_t>(age * 2 + sex));
    }

    // The container in which it asks most of the cooks, of time or of money; none without any.
    ContainerId BestRow(int32_t Variant::*value) const;

  private:
    void BuildGrowthTable();
};

}  // namespace heron
