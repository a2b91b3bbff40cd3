#include "game/screens/menu/change_blocks.h"

#include "framework/data/text/text_service.h"
#include "game/data/furniture_type.h"
#include "game/data/growth_record.h"
#include "game/simulation/world.h"

namespace heron {

namespace {

void Add(ChangeBlock& block, const char* name, int32_t before, int32_t after) {
    if (before != after) {
        block.changes.push_back(
            {name, std::to_string(before), std::to_string(after), after < before});
    }
}

void AddTo(std::vector<ChangeBlock>& blocks, ChangeBlock block) {
    if (!block.changes.empty()) {
        blocks.push_back(std::move(block));
    }
}

// New levels, or at least the points that lead to them.
ChangeBlock BlockOf(const Dish& dish, const Dish& before) {
    ChangeBlock block{dish.name, {}};
    int32_t points = 0;
    for (int value = 0; value < DishValueCount; ++value) {
        const auto i = static_cast<size_t>(value);
        Add(block, GameTables::DishValues[i], before.levels[i], dish.levels[i]);
        points += dish.TotalPoints(value) - before.TotalPoints(value);
    }
    if (block.changes.empty() && points > 0) {
        block.changes.push_back({"Nearer to its next level", "", ""});
    }
    return block;
}

}  // namespace

std::vector<ChangeBlock> BlocksOf(const World& world, const IngredientChange& change) {
    std::vector<ChangeBlock> blocks;
    if (change.ingredient < 0) {
        return blocks;
    }
    const GrowthRecord& ingredient = world.records.growth[change.ingredient];
    ChangeBlock block{ingredient.name, {}};
    for (size_t i = 0; i < ingredient.stats.size(); ++i) {
        Add(block, GameTables::DishValues[i], change.statsBefore[i], ingredient.stats[i]);
    }
    for (size_t i = 0; i < ingredient.likings.size(); ++i) {
        Add(block, GameTables::LookNames[i], change.likingsBefore[i], ingredient.likings[i]);
    }
    AddTo(blocks, std::move(block));
    for (const IngredientChange::ChangedDish& changed : change.dishes) {
        AddTo(blocks, BlockOf(*changed.dish, changed.before));
    }
    return blocks;
}

std::vector<ChangeBlock> BlocksOf(const World& world, const FurnitureType& type,
                                  const Market::ThingUse& use) {
    ChangeBlock block{type.name, {}};
    for (size_t i = 0; i < GameTables::ThingValues.size(); ++i) {
        const int32_t base = type.stats.at(i).at(0);
        if (use.gainsBefore[i] != type.statGains[i]) {
            block.changes.push_back({GameTables::ThingValues[i],
                                     ThingValueText(world, i, base + use.gainsBefore[i]),
                                     ThingValueText(world, i, base + type.statGains[i]),
                                     type.statGains[i] < use.gainsBefore[i]});
        }
    }
    std::vector<ChangeBlock> blocks;
    AddTo(blocks, std::move(block));
    return blocks;
}

std::string ThingValueText(const World& world, size_t stat, int32_t value) {
    if (stat != FurnitureType::Fee || world.index[IndexWord::MoneyInHundreds] == 0) {
        return std::to_string(value);
    }
    return std::to_string(value / 100) + "." + std::to_string(value / 10 % 10) +
           std::to_string(value % 10);
}

}  // namespace heron
