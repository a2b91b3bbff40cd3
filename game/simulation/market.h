#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/simulation/ingredient_change.h"

namespace heron {

// The market: what it sells this month, what the player buys there, and what he does with it.
class Market {
  public:
    explicit Market(Shop& allParts) : shop(allParts) {}

    // New goods come with a new month, as each item's rule says; what has been missing for long
    // comes the surer.
    void Restock(const TimeStep& step);

    std::vector<ItemId> ForSale() const;
    // False, and nothing happens, when it is not for sale or too dear.
    bool Buy(ItemId item);

    // Goods that the player holds, as far as they make an ingredient or a type of furniture better
    // now, and how many pieces of them there are.
    std::vector<ItemId> ForFood(IngredientId ingredient) const;
    std::vector<ItemId> ForThing(int32_t furnitureType) const;
    int32_t CountHeld(const std::vector<ItemId>& items) const;
    // Goods that make nothing better now of all that the shop knows.
    bool IsUseless(ItemId item) const;

    // None when he has none left or they cannot be used on it.
    struct FoodUse {
        int32_t grade = 0;  // ItemResult::Grade
        IngredientChange change;
    };
    std::optional<FoodUse> UseOnFood(ItemId item, IngredientId ingredient);
    struct ThingUse {
        int32_t grade = 0;                     // ItemResult::Grade
        std::array<int32_t, 3> gainsBefore{};  // by FurnitureType::Stat
    };
    std::optional<ThingUse> UseOnThing(ItemId item, int32_t furnitureType);

  private:
    using Items = std::vector<ItemRecord*>;

    bool IsForSale(const ItemRecord& item) const;
    bool TakesPart(const ItemRecord& item) const;
    int32_t DrawAmount(const ItemRecord& item) const;
    bool DrawChance(const ItemRecord& item) const;
    void Deliver(const Items& usual) const;
    void HelpDryItem() const;
    void DeliverFurniture(const Items& usual) const;
    void DeliverTogether(const Items& seasonal) const;
    void CountDryMonths() const;
    void GiveBought(ItemRecord& item) const;
    void PostPurchase(const ItemRecord& item) const;
    template <class Test>
    std::vector<ItemId> Usable(Test helps) const;
    void TakeOne(ItemRecord& item) const;

    Shop& shop;
};

}  // namespace heron
