#include "game/simulation/market.h"

#include <algorithm>
#include <utility>

#include "game/data/furniture_rating.h"
#include "game/data/furniture_type.h"
#include "game/data/menu_mode.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/script_forms.h"

namespace heron {

namespace {

// Nobody talks about a purchase when its own script opens a window.
bool HasWindow(const Script& script) {
    return std::ranges::any_of(script, [](const std::vector<int32_t>& command) {
        return FormOfCommand(command[0])->window != ScriptForm::None;
    });
}

bool Improves(const ItemRecord& item, const GrowthRecord& ingredient) {
    return !ingredient.HasFlag(GrowthRecord::NoItems) &&
           RateItem(ingredient, item).grade >= ItemResult::Better;
}

bool Improves(const ItemRecord& item, const FurnitureType& type) {
    return type.HasFlag(FurnitureType::TakesItems) &&
           RateItem(type, item).grade >= ItemResult::Better;
}

}  // namespace

std::vector<ItemId> Market::ForSale() const {
    std::vector<ItemId> ids;
    for (const ItemRecord& item : shop.records.items) {
        if (IsForSale(item)) {
            ids.push_back(item.id);
        }
    }
    return ids;
}

bool Market::IsForSale(const ItemRecord& item) const {
    return !item.IsLocked() && item.HasFlag(ItemRecord::InMarket) && item.stock != 0 &&
           !shop.keeper.HasGiftsOf(item);
}

bool Market::Buy(ItemId id) {
    ItemRecord& item = shop.records.items[id];
    if (!IsForSale(item) || !shop.accounts.Buy(item.price, Account::Market)) {
        return false;
    }
    item.uses++;
    item.stock -= item.stock > 0 ? 1 : 0;
    GiveBought(item);
    item.RaisePrice();
    if (!item.buyCommands.empty()) {
        shop.events.PostScript(ScriptCode(ScriptKind::ItemBuy, id), item.name);
    }
    PostPurchase(item);
    return true;
}

void Market::GiveBought(ItemRecord& item) const {
    item.amount += item.HasFlag(ItemRecord::Kept) ? 1 : 0;
    if (item.kind == ItemRecord::Ingredient) {
        GrowthRecord& ingredient = shop.records.growth[IngredientId::Of(item.givenId)];
        if (ingredient.state == GrowthRecord::Locked) {
            shop.notices.OpenNotice({.mode = MenuMode::NewIngredient, .about = {item.givenId}});
        }
        shop.keeper.SetState(ingredient, GrowthRecord::Unlocked);
    } else if (item.kind == ItemRecord::Furniture) {
        FurnitureType& type = shop.records.Furniture(item.givenId);
        if (type.state == FurnitureType::Locked) {
            shop.notices.OpenNotice({.mode = MenuMode::NewThing, .about = {item.givenId, 0}});
        }
        shop.keeper.SetState(type, FurnitureType::Unlocked);
        type.spareCount++;
    }
}

void Market::PostPurchase(const ItemRecord& item) const {
    int32_t bought = 0;
    for (const ItemRecord& other : shop.records.items) {
        bought += other.uses;
    }
    if (ForSale().empty()) {
        shop.events.PostEvent(GameEvent::SoldOut);
    } else if (!HasWindow(item.buyCommands)) {
        const bool isThanked = (bought >= 55 && shop.events.PostFirst(GameEvent::GoodCustomer)) ||
                               (bought >= 150 && shop.events.PostFirst(GameEvent::BestCustomer));
        if (!isThanked) {
            shop.events.PostEvent(GameEvent::Bought);
        }
    }
}

// ---- Using goods ----

template <class Test>
std::vector<ItemId> Market::Usable(Test helps) const {
    std::vector<ItemId> ids;
    for (const ItemRecord& item : shop.records.items) {
        if (item.useOn == 1 && item.amount > 0 && helps(item)) {
            ids.push_back(item.id);
        }
    }
    return ids;
}

std::vector<ItemId> Market::ForFood(IngredientId id) const {
    const GrowthRecord& ingredient = shop.records.growth[id];
    return Usable([&](const ItemRecord& item) { return Improves(item, ingredient); });
}

std::vector<ItemId> Market::ForThing(int32_t furnitureType) const {
    const FurnitureType& type = shop.records.Furniture(furnitureType);
    return Usable([&](const ItemRecord& item) { return Improves(item, type); });
}

int32_t Market::CountHeld(const std::vector<ItemId>& items) const {
    int32_t count = 0;
    for (const ItemId item : items) {
        count += shop.records.items[item].amount;
    }
    return count;
}

bool Market::IsUseless(ItemId id) const {
    const ItemRecord& item = shop.records.items[id];
    const auto isForFood = [&](const GrowthRecord& ingredient) {
        return ingredient.state == GrowthRecord::Unlocked && Improves(item, ingredient);
    };
    const auto isForThing = [&](const std::optional<FurnitureType>& type) {
        return type && type->state == FurnitureType::Unlocked && Improves(item, *type);
    };
    return item.useOn == 1 && std::ranges::none_of(shop.records.growth, isForFood) &&
           std::ranges::none_of(shop.records.furniture, isForThing);
}

void Market::TakeOne(ItemRecord& item) const {
    item.amount--;
    if (!item.useCommands.empty()) {
        shop.events.PostScript(ScriptCode(ScriptKind::ItemUse, item.id), item.name);
    }
}

std::optional<Market::FoodUse> Market::UseOnFood(ItemId id, IngredientId ingredientId) {
    ItemRecord& item = shop.records.items[id];
    GrowthRecord& ingredient = shop.records.growth[ingredientId];
    if (item.amount <= 0 || item.useOn != 1 || ingredient.state == GrowthRecord::Locked ||
        ingredient.HasFlag(GrowthRecord::NoItems)) {
        return std::nullopt;
    }
    const ItemResult result = RateItem(ingredient, item);
    TakeOne(item);
    item.usesOnFood++;
    ingredient.itemUses.Add(id);
    return FoodUse{result.grade, ChangeIngredient(shop, ingredient, [&] {
                       ingredient.stats = result.stats;
                       ingredient.likings = result.likings;
                   })};
}

std::optional<Market::ThingUse> Market::UseOnThing(ItemId id, int32_t furnitureType) {
    ItemRecord& item = shop.records.items[id];
    FurnitureType& type = shop.records.Furniture(furnitureType);
    if (item.amount <= 0 || item.useOn != 1 || !type.HasFlag(FurnitureType::TakesItems)) {
        return std::nullopt;
    }
    const FurnitureResult result = RateItem(type, item);
    const ThingUse use{result.grade, std::exchange(type.statGains, result.gains)};
    TakeOne(item);
    item.usesOnThings++;
    type.itemUses.Add(id);
    return use;
}

}  // namespace heron
