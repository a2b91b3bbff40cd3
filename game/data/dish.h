#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/dish_values.h"

namespace heron {

// A dish on the menu: a container with ingredients in two rows of places.
struct Dish {
    struct Cell {
        int32_t ingredient = -1;  // -1 = free
        int32_t share = 0;        // percent of the ingredient's values that the dish gets
        DishValues values{};      // what it gets
    };

    int32_t id = 0;  // own dishes from 0 on; -row - 1 for those of the tables
    std::string name;
    int32_t container = 3;
    std::array<std::vector<Cell>, 2> rows;  // main ingredients, additions

    DishValues levels{};  // 0 to 30
    DishValues points{};  // towards the next level
    Likings likings{};    // of the eight looks, from the first ingredient

    int32_t priceLevel = 0;  // levels of taste and looks
    int32_t bonusLevel = 0;  // levels of smell and filling
    int32_t newTicks = 0;    // so long it is the newest thing to eat
    int32_t popularity = 0;  // sum of its ingredients
    int32_t dayPlates = 0;   // sold since the shop opened
    int32_t dayMoney = 0;

    bool IsOwn() const { return id >= 0; }

    const Cell& FirstCell() const { return rows[0].at(0); }
    int32_t FirstIngredient() const { return rows[0].empty() ? -1 : FirstCell().ingredient; }
    bool Holds(int32_t ingredient) const;

    int Standing() const;        // 0 to 10, by popularity
    int StandingWeight() const;  // how popular this makes it
    int Band() const;            // 0 to 6, by `bonusLevel`: colour of its plate, bonus to guests

    // Puts points into a value, which may rise by some levels. What is taken away never lowers one.
    void AddPoints(int value, int32_t amount);
    int32_t TotalPoints(int value) const;  // all that were put in so far

    // Points from a level to the next, -1 at the highest. Small containers learn fast, large ones
    // slowly, but for the first level of a dish.
    static int32_t LevelCost(int32_t container, int value, int32_t level);
    // The price of a dish by its price level + 1.
    static int32_t PriceOfLevel(int32_t level);

    void Fields(FieldStream& fields);
};

// Whoever holds one keeps the dish: a plate on its way is still eaten when the dish has left the
// menu.
using DishPtr = std::shared_ptr<Dish>;

}  // namespace heron
