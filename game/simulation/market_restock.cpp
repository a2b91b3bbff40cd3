#include <algorithm>

#include "game/data/item_record.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/shop_text.h"
#include "game/simulation/market.h"

namespace heron {

bool Market::TakesPart(const ItemRecord& item) const {
    return item.state == ItemRecord::Unlocked && item.HasFlag(ItemRecord::Restocked) &&
           item.restock && !shop.keeper.HasGiftsOf(item);
}

int32_t Market::DrawAmount(const ItemRecord& item) const {
    const int32_t spread = shop.words[StateWord::RestockSpread];
    const int32_t more = spread == 2 ? 1 : 0;
    return shop.random.NextInt(std::max(1, spread + item.restock->amount - more)) + 1 + more;
}

bool Market::DrawChance(const ItemRecord& item) const {
    constexpr std::array<int32_t, 3> Chances = {100, 30, 10};
    return shop.random.NextInt(100) < Chances.at(item.restock->rarity);
}

void Market::Restock(const TimeStep& step) {
    if (!step.MonthChanged() || !shop.events.HasFeature(MarketFeature)) {
        return;
    }
    Items usual;
    Items seasonal;  // come together, a few at a time
    for (ItemRecord& item : shop.records.items) {
        if (!TakesPart(item)) {
            continue;
        }
        item.monthsSinceRestock++;
        const bool isStale = item.restock->keep > 0 &&
                             item.monthsSinceRestock == item.restock->keep && item.stock > 0 &&
                             !item.HasFlag(ItemRecord::FixedAmount);
        if (isStale) {
            item.stock = 0;
        } else {
            (item.HasFlag(ItemRecord::GroupB) ? seasonal : usual).push_back(&item);
        }
    }
    Deliver(usual);
    HelpDryItem();
    DeliverFurniture(usual);
    DeliverTogether(seasonal);
    CountDryMonths();
}

void Market::Deliver(const Items& usual) const {
    for (ItemRecord* item : usual) {
        const ItemRecord::RestockRule& rule = *item->restock;
        const int32_t wait =
            rule.wait + (item->HasFlag(ItemRecord::SlowerEachTime) ? item->uses : 0);
        if ((rule.most > 0 && item->stock + item->uses >= rule.most) || item->stock != 0 ||
            item->monthsSinceRestock <= wait) {
            continue;
        }
        if (item->HasFlag(ItemRecord::FixedAmount)) {
            item->stock = rule.amount;
        } else if (DrawChance(*item)) {
            item->stock = DrawAmount(*item);
        }
        if (item->stock == 0) {
            continue;
        }
        item->monthsSinceRestock = 0;
        if (item->HasFlag(ItemRecord::Announce)) {
            shop.notices.PostNews({}, Notices::Market,
                                  PackText("On the market: {0}", {item->name}));
        }
    }
}

void Market::HelpDryItem() const {
    Items dry;
    for (ItemRecord& item : shop.records.items) {
        if (!TakesPart(item) || item.stock != 0 || item.HasFlag(ItemRecord::FixedAmount)) {
            continue;
        }
        const int32_t sooner = item.uses > 59 ? 2 : item.uses > 29 ? 1 : 0;
        if (item.dryMonths >= item.restock->help - sooner) {
            dry.push_back(&item);
        }
    }
    if (!dry.empty()) {
        ItemRecord& item =
            *dry[static_cast<size_t>(shop.random.NextInt(static_cast<int32_t>(dry.size())))];
        item.stock = DrawAmount(item);
    }
}

// Two things of those that have been away for longest.
void Market::DeliverFurniture(const Items& usual) const {
    Items things = usual;
    std::erase_if(things, [](const ItemRecord* item) {
        return item->kind != ItemRecord::Furniture || item->HasFlag(ItemRecord::FixedAmount) ||
               item->stock != 0 || item->monthsSinceRestock <= item->restock->wait;
    });
    for (ItemRecord*& thing : things) {
        const auto other = shop.random.NextInt(static_cast<int32_t>(things.size()));
        std::swap(thing, things[static_cast<size_t>(other)]);
    }
    std::ranges::stable_sort(things, std::greater<>(), &ItemRecord::monthsSinceRestock);
    things.resize(std::min<size_t>(things.size(), 2));
    for (ItemRecord* thing : things) {
        thing->stock = 2;
        thing->monthsSinceRestock = 0;
    }
}

void Market::DeliverTogether(const Items& seasonal) const {
    struct Delivery {
        ItemRecord* item;
        int32_t amount;
    };
    std::vector<Delivery> deliveries;
    const auto isEnough = [&] {
        return deliveries.size() > 1 || (deliveries.size() == 1 && deliveries[0].amount > 1);
    };
    constexpr int MostRounds = 100;
    for (int round = 0; round < MostRounds && !seasonal.empty() && !isEnough(); round++) {
        for (ItemRecord* item : seasonal) {
            if (item->monthsSinceRestock > item->restock->wait && item->stock == 0 &&
                DrawChance(*item)) {
                deliveries.push_back({item, DrawAmount(*item)});
            }
        }
    }
    if (deliveries.empty()) {
        return;
    }
    const size_t most = deliveries.size() <= 3 ? 2 : deliveries.size() <= 6 ? 3 : 4;
    while (deliveries.size() > most) {
        deliveries.erase(deliveries.begin() +
                         shop.random.NextInt(static_cast<int32_t>(deliveries.size())));
    }
    for (const Delivery& delivery : deliveries) {
        delivery.item->stock = delivery.amount;
        delivery.item->monthsSinceRestock = 0;
    }
    shop.notices.PostNews({}, Notices::Market, "New goods on the market.");
}

void Market::CountDryMonths() const {
    for (ItemRecord& item : shop.records.items) {
        if (TakesPart(item) && !item.HasFlag(ItemRecord::FixedAmount)) {
            item.dryMonths = item.stock == 0 ? item.dryMonths + 1 : 0;
        }
    }
}

}  // namespace heron
