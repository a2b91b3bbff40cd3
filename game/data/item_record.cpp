/*
 * Reads one item of the market from its table row, gives it its values for a new game, passes what
 * changes to the save and raises its price as it is bought. ParseRow fills the fixed fields and
 * has to run before Reset, which copies the start values among them into the changing ones.
 * EffectsOn and EffectsOnThing look up what ParseRow has stored by position.
 */
#include "game/data/item_record.h"

#include <algorithm>

namespace heron {

namespace {

// A multiple of 100, so the rounding in RaisePrice leaves it as it is.
constexpr int32_t HighestPrice = 10000000;

// A group of one number gets the amount 0, numbers after the second are dropped, and an empty
// group leaves no entry.
std::vector<ItemRecord::Effect> ToEffects(const IntLists& groups) {
    std::vector<ItemRecord::Effect> effects;
    for (const IntList& group : groups) {
        if (!group.empty()) {
            effects.push_back({group[0], group.size() > 1 ? group[1] : 0});
        }
    }
    return effects;
}

// An index outside the list, such as the -1 of an id that names none, gives the empty list. That
// one is static because a reference to it goes out to the caller.
const std::vector<ItemRecord::Effect>& At(const std::vector<std::vector<ItemRecord::Effect>>& list,
                                          int index) {
    static const std::vector<ItemRecord::Effect> none;
    return index >= 0 && index < static_cast<int>(list.size()) ? list[static_cast<size_t>(index)]
                                                               : none;
}

}  // namespace

void ItemRecord::ParseRow(RowReader& row) {
    IntList restockRule;
    IntList values;
    std::vector<IntLists> onDishes;
    std::vector<IntLists> onThings;
    IntLists gifts;
    row.Text("Name", name);
    row.Number("Kind", kind, {0, 3});
    row.Number("UseOn", useOn, {0, 1});
    row.Number("StartAmount", startAmount, {0});
    row.Number("Picture", picture, {0});
    row.Numbers("Restock", restockRule, {0});
    row.Numbers("ValueDefs", values, {-1});
    row.Commands("UseCommands", useCommands);
    row.Blocks("Effects", onDishes);
    row.Blocks("ThingEffects", onThings);
    row.Groups("Gives", gifts);
    row.Number("CheckTime", checkTime, {0, 5});
    row.Conditions("UnlockConditions", unlockConditions);
    row.Commands("UnlockCommands", unlockCommands);
    row.Commands("BuyCommands", buyCommands);
    row.OptionalText("UseText", useText);
    row.OptionalText("Description", description);
    row.Number("Flags", flags);

    row.Expect(restockRule.empty() || restockRule.size() == 6, "Restock", "needs six numbers");
    row.Expect(values.size() == 3, "ValueDefs", "needs price, step and number for sale");
    const bool gives = kind == Ingredient || kind == Furniture;
    // The first group repeats the kind: an ingredient, kind 1, that gives id 12 needs 1 and 12.
    // Other kinds must leave the column empty.
    row.Expect(
        gives ? !gifts.empty() && gifts[0].size() == 2 && gifts[0][0] == kind : gifts.empty(),
        "Gives", "needs the item's kind and an id");
    // The lines below index the lists without looking at their sizes, so they rest on the checks
    // above and on this return.
    if (!row.IsGood()) {
        return;
    }
    if (!restockRule.empty()) {
        restock = {restockRule[0], restockRule[1], restockRule[2],
                   restockRule[3], restockRule[4], restockRule[5]};
    }
    startPrice = values[0];
    priceStep = values[1];
    startStock = values[2];
    // The position of a block becomes the id it is looked up by, so an empty block has to keep its
    // place as an empty list.
    std::ranges::transform(onDishes, std::back_inserter(effects), ToEffects);
    std::ranges::transform(onThings, std::back_inserter(thingEffects), ToEffects);
    if (gives) {
        givenId = gifts[0][1];
        row.Link("Gives", kind == Ingredient ? TableId::Growth : TableId::Furniture, givenId);
    }
}

void ItemRecord::Reset() {
    amount = startAmount;
    stock = startStock;
    uses = 0;
    monthsSinceRestock = 0;
    dryMonths = 0;
    usesOnFood = 0;
    usesOnThings = 0;
    price = startPrice;
    // Something held from the start is open and new even without the flag.
    isNew = amount > 0 || HasFlag(FromStart);
    state = isNew ? Unlocked : Locked;
}

void ItemRecord::Fields(FieldStream& fields) {
    fields.UInt8(state, {Locked, Unlocked});
    fields.Bool(isNew);
    fields.Count(amount, stock, uses, monthsSinceRestock, usesOnThings, price, usesOnFood,
                 dryMonths);
}

void ItemRecord::SetState(State value) {
    // Needs the old state, so it comes before the assignment. Locking the item again does not
    // clear the mark.
    isNew = isNew || (value == Unlocked && state == Locked);
    state = value;
}

// Some goods rise less the more often they were bought.
void ItemRecord::RaisePrice() {
    if (priceStep < 1) {
        return;
    }
    int32_t step = priceStep;
    if (flags >= GroupB) {
        // Five purchases share a percentage: uses 6 to 10 give 70, 11 to 15 give 60, and from 36
        // on it stays at 10.
        const int32_t percent = uses < 6 ? 80 : std::max(10, 70 - (uses - 6) / 5 * 10);
        step = step * percent / 100;
    }
    // Rounds down to full hundreds, so a small step can vanish: 1200 + 25 stays 1200.
    price = std::min(price + step, HighestPrice) / 100 * 100;
}

const std::vector<ItemRecord::Effect>& ItemRecord::EffectsOn(IngredientId ingredient) const {
    return At(effects, ingredient);
}

const std::vector<ItemRecord::Effect>& ItemRecord::EffectsOnThing(int furnitureType) const {
    return At(thingEffects, furnitureType);
}

}  // namespace heron
