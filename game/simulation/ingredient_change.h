#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "game/characters/shop.h"

namespace heron {

// An ingredient has changed, and with it every dish that holds it. This is what they were before.
struct IngredientChange {
    IngredientId ingredient = -1;
    DishValues statsBefore{};
    Likings likingsBefore{};

    struct ChangedDish {
        DishPtr dish;
        Dish before;
    };
    std::vector<ChangedDish> dishes;
};

// Does something to an ingredient and refreshes the dishes.
IngredientChange ChangeIngredient(Shop& shop, GrowthRecord& ingredient,
                                  const std::function<void()>& change);

// The player trains an ingredient for points. None when it has learned all, is not known yet, or
// the points are too few.
std::optional<IngredientChange> RaiseIngredient(Shop& shop, IngredientId ingredient);

}  // namespace heron
