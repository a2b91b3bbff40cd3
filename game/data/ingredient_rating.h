#pragma once

#include <cstdint>

#include "game/data/growth_record.h"
#include "game/data/item_record.h"

namespace heron {

// What the kitchen can expect of an ingredient.
struct DishForecast {
    int32_t lowest = 0;  // percent of the ingredient's values
    int32_t highest = 0;
    int32_t band = 0;  // GameTables::Forecasts
};

// `need` is that of the ingredient's variant, `ideas` the score of those who develop the dish. In
// season everything is easier.
DishForecast ForecastDish(int32_t need, int32_t ideas, bool inSeason);

// What an item makes of an ingredient.
struct ItemResult {
    enum Grade { Worse, Nothing, Better, MuchBetter };

    DishValues stats{};
    Likings likings{};
    Grade grade = Nothing;
};
ItemResult RateItem(const GrowthRecord& ingredient, const ItemRecord& item);

}  // namespace heron
