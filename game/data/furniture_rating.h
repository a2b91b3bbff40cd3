#pragma once

#include "game/data/furniture_type.h"
#include "game/data/ingredient_rating.h"

namespace heron {

// What an item makes of a kind of furniture.
struct FurnitureResult {
    std::array<int32_t, FurnitureType::StatCount> gains{};  // all that items have added then
    ItemResult::Grade grade = ItemResult::Nothing;
};
FurnitureResult RateItem(const FurnitureType& type, const ItemRecord& item);

}  // namespace heron
