#include "game/simulation/ingredient_change.h"

#include <algorithm>

#include "game/data/growth_record.h"

namespace heron {

IngredientChange ChangeIngredient(Shop& shop, GrowthRecord& ingredient,
                                  const std::function<void()>& change) {
    IngredientChange result{ingredient.id, ingredient.stats, ingredient.likings, {}};
    change();
    for (const DishPtr& dish : shop.dishes.CollectModified()) {
        // What goes to a contest is a copy of a dish on the menu, which has been told already.
        const bool isTold = std::ranges::any_of(
            result.dishes, [&](const auto& told) { return told.dish->id == dish->id; });
        if (!isTold) {
            result.dishes.push_back({dish, *dish});
        }
        shop.dishes.Refresh(*dish);
    }
    return result;
}

std::optional<IngredientChange> RaiseIngredient(Shop& shop, IngredientId id) {
    GrowthRecord& ingredient = shop.records.growth[id];
    const int32_t cost = ingredient.NextLevelCost();
    if (ingredient.state == GrowthRecord::Locked || cost < 0 || cost > shop.accounts.Points()) {
        return std::nullopt;
    }
    shop.accounts.AddPoints(-cost);
    return ChangeIngredient(shop, ingredient, [&] { ingredient.Raise(); });
}

}  // namespace heron
