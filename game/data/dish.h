#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/dish_values.h"
#include "game/data/record_id.h"

namespace heron {

// A dish: a container with ingredients in two rows of places.
struct Dish {
    struct Cell {
        IngredientId ingredient = -1;  // -1 = free
        int32_t share = 0;             // percent of the ingredient's values that the dish gets
        DishValues values{};           // what it has got

        bool IsFilled() const { return ingredient >= 0; }
    };

    static constexpr int32_t HighestLevel = 30;

    int32_t id = 0;  // own dishes count from 1; those of the tables are -row - 1
    std::string name;
    ContainerId container = 3;
    std::array<std::vector<Cell>, 2> rows;  // main ingredients, additions

    DishValues levels{};  // of taste, looks, smell and filling, 0 to 30
    DishValues points{};  // towards the next level
    Likings likings{};    // by CharacterRecord::LookIndex, from the first ingredient

    int32_t priceLevel = 0;  // levels of taste and looks together
    int32_t bonusLevel = 0;  // levels of smell and filling together
    int32_t newTicks = 0;    // for so long cooks like to make it
    int32_t popularity = 0;  // sum of its ingredients
    int32_t dayPlates = 0;   // eaten since the shop opened, and the money for them; only saved
    int32_t dayMoney = 0;

    bool IsOwn() const { return id >= 0; }
    bool Holds(IngredientId ingredient) const;
    IngredientId FirstIngredient() const;           // -1 = none
    std::vector<IngredientId> Ingredients() const;  // the main ones first

    int Standing() const;        // 0 to 10, by `popularity`
    int StandingWeight() const;  // how much people ask for it because of that
    int Band() const;            // 0 to 6, by `bonusLevel`: its plate's colour, its bonus to guests

    // Gives it the name that the player typed. False, and it keeps its own, when that has no
    // letters.
    bool Rename(const std::string& typed);

    // Puts points into a value, whose level may rise. Taking some away never lowers a level.
    void AddPoints(int value, int32_t amount);
    int32_t TotalPoints(int value) const;  // all that were put in so far

    int32_t LevelSum() const { return priceLevel + bonusLevel; }
    // How far all values have come together, in hundredths of a level. The best dish is the one
    // that has come furthest.
    int32_t Progress() const;

    // Points from this level of a value to the next; -1 at the highest. Trays learn smell and
    // filling fast and taste and looks slowly, platters the other way round.
    static int32_t LevelCost(ContainerId container, int value, int32_t level);

    // `ingredientCount` is the number of ingredients that exist.
    void Fields(FieldStream& fields, int32_t ingredientCount);
};

// What two dishes are made of together, each ingredient once.
std::vector<IngredientId> Merge(const Dish& one, const Dish& other);

// Whoever holds one keeps the dish: a plate on its way is still eaten when its dish has left the
// menu. None is null.
using DishPtr = std::shared_ptr<Dish>;

}  // namespace heron
