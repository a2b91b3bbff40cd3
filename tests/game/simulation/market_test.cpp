#include <gtest/gtest.h>

#include <algorithm>

#include "game/data/ingredient_rating.h"
#include "game/data/record_keeper.h"
#include "game/data/shop_text.h"
#include "tests/game/simulation/test_world.h"

using namespace heron;

namespace {

constexpr int32_t SeaSalt = 0;
constexpr int32_t BrownSugar = 1;

struct MarketWorld : TestWorld {
    MarketWorld() {
        events.SetFeature(MarketFeature);
        for (ItemRecord& item : records.items) {
            item.state = ItemRecord::Locked;
        }
    }
    ItemRecord& Open(ItemId id) {
        records.items[id].state = ItemRecord::Unlocked;
        records.items[id].stock = 0;
        return records.items[id];
    }
    void NextMonth() {
        const TimeStep::Date date{0, words[StateWord::Month], 3, 86000};
        words[StateWord::Month] = (words[StateWord::Month] + 1) % 12;
        market.Restock({date, {date.year, words[StateWord::Month], 0, 0}, 400});
    }
};

}  // namespace

TEST(Market, APurchaseCostsMoreEachTimeUntilNothingIsLeft) {
    MarketWorld world;
    ItemRecord& salt = world.Open(SeaSalt);
    EXPECT_FALSE(world.market.Buy(SeaSalt));
    salt.stock = 2;
    const int64_t money = world.accounts.Money();
    EXPECT_TRUE(world.market.Buy(SeaSalt));
    EXPECT_EQ(world.accounts.Money(), money - 3000);
    EXPECT_EQ(salt.price, 3200);  // a tenth, of which 80 percent, in whole hundreds
    EXPECT_EQ(salt.amount, 1);
    world.accounts.Spend(world.accounts.Money() - 3199, Account::Other);
    EXPECT_FALSE(world.market.Buy(SeaSalt));
    world.accounts.AddMoney(1, Account::Other);
    EXPECT_TRUE(world.market.Buy(SeaSalt));
    EXPECT_EQ(world.market.ForSale(), std::vector<ItemId>{});
    EXPECT_TRUE(world.events.EventSeen(GameEvent::SoldOut));
}

TEST(Market, CratesAndKitsGiveWhatIsInThem) {
    MarketWorld world;
    for (const ItemId item :
         std::array<ItemId, 3>{27, 54, 70}) {  // shrimps, a wishing stone, room for staff
        world.Open(item).stock = 1;
        EXPECT_TRUE(world.market.Buy(item));
    }
    world.scripts.RunPosted();
    EXPECT_EQ(world.records.growth[5].state, GrowthRecord::Unlocked);
    EXPECT_EQ(world.records.Furniture(29).state, FurnitureType::Unlocked);
    EXPECT_EQ(world.words[StateWord::StaffLimit], 4);
}

TEST(Market, NobodyPaysForWhatTheShopHas) {
    MarketWorld world;
    constexpr ItemId Shrimps = 27, WishingStone = 54;
    for (const ItemId item : {Shrimps, WishingStone}) {
        world.Open(item).stock = 1;
    }
    world.keeper->SetState(world.records.Furniture(29), FurnitureType::Unlocked);
    EXPECT_EQ(world.market.ForSale(), std::vector{Shrimps});
    EXPECT_FALSE(world.market.Buy(WishingStone));

    world.keeper->SetState(world.records.growth[5], GrowthRecord::Unlocked);
    for (const ItemId item : {Shrimps, WishingStone}) {
        world.Open(item);
    }
    world.NextMonth();
    EXPECT_FALSE(world.notices.TakeNews()) << "nor is it announced";
}

TEST(Market, GoodsComeAsTheirRulesSay) {
    MarketWorld world;
    ItemRecord& usual = world.Open(SeaSalt);
    ItemRecord& once = world.Open(27);
    ItemRecord& slow = world.Open(70);
    usual.restock = {{.amount = 2, .wait = 2, .keep = 2, .rarity = 0, .most = 0, .help = 99}};
    once.restock = {{.amount = 1, .wait = 0, .keep = 0, .rarity = 0, .most = 1, .help = 0}};
    slow.restock = {{.amount = 1, .wait = 1, .keep = 0, .rarity = 0, .most = 3, .help = 0}};

    world.NextMonth();
    EXPECT_EQ(once.stock, 1);
    EXPECT_EQ(usual.stock, 0);
    EXPECT_EQ(FillText(world.notices.TakeNews()->text), "On the market: Shrimp crate");
    world.market.Buy(27);
    world.NextMonth();
    EXPECT_EQ(once.stock, 0);  // never again
    EXPECT_EQ(slow.stock, 1);
    world.NextMonth();
    EXPECT_GT(usual.stock, 0);
    EXPECT_LE(usual.stock, 2);
    world.NextMonth();
    EXPECT_GT(usual.stock, 0);
    world.NextMonth();
    EXPECT_EQ(usual.stock, 0);  // nobody bought it
}

TEST(Market, WhatHasBeenMissingForLongComesInTheEnd) {
    MarketWorld world;
    ItemRecord& rare = world.Open(SeaSalt);
    rare.restock = {{.amount = 1, .wait = 99, .keep = 0, .rarity = 2, .most = 0, .help = 3}};
    for (int month = 0; month < 3; month++) {
        world.NextMonth();
        EXPECT_EQ(rare.stock, 0);
    }
    world.NextMonth();
    EXPECT_GT(rare.stock, 0);
}

TEST(Market, GoodsMakeFoodBetterAndWithItEveryDish) {
    MarketWorld world;
    constexpr int32_t Rice = 0;
    const DishPtr plate = world.dishes.Find(-1);
    const int32_t taste = plate->TotalPoints(0);
    EXPECT_FALSE(world.market.UseOnFood(SeaSalt, Rice));  // he has none
    world.records.items[SeaSalt].amount = 1;
    world.records.items[SeaSalt].effects[Rice] = {{3, 2}};  // to its taste
    world.dishes.contestDish = std::make_shared<Dish>(*plate);
    const auto used = world.market.UseOnFood(SeaSalt, Rice);
    ASSERT_TRUE(used);
    EXPECT_EQ(used->grade, ItemResult::Better);
    EXPECT_EQ(used->change.statsBefore[0] + 2, world.records.growth[Rice].stats[0]);
    EXPECT_EQ(std::ranges::count(used->change.dishes, plate->id,
                                 [](const auto& changed) { return changed.dish->id; }),
              1);
    EXPECT_EQ(plate->TotalPoints(0), taste + 2);
    EXPECT_EQ(world.dishes.contestDish->TotalPoints(0), taste + 2);
    EXPECT_EQ(world.records.items[SeaSalt].amount, 0);
}

TEST(Market, GoodsOnThingsWorkLessEachTimeAndUpToAnEnd) {
    MarketWorld world;
    constexpr int32_t PaintPot = 18;
    constexpr int32_t WishingStone = 29;
    FurnitureType& stone = world.records.Furniture(WishingStone);
    world.records.items[PaintPot].amount = 20;
    std::vector<int32_t> gains;
    std::vector<int32_t> grades;
    for (int i = 0; i < 20; i++) {
        const auto used = world.market.UseOnThing(PaintPot, WishingStone);
        ASSERT_TRUE(used);
        grades.push_back(used->grade);
        gains.push_back(stone.statGains[FurnitureType::Quality]);
    }
    EXPECT_EQ(grades.front(), ItemResult::Better);
    EXPECT_EQ(grades.back(), ItemResult::Nothing);
    constexpr int32_t GoldPaint = 24;
    world.records.items[GoldPaint].amount = 1;
    EXPECT_EQ(world.market.UseOnThing(GoldPaint, WishingStone)->grade, ItemResult::MuchBetter);
    EXPECT_EQ(gains[0], 5);
    EXPECT_EQ(gains[1], 8);
    EXPECT_LE(gains.back(), stone.stats[FurnitureType::Quality][1]);
    EXPECT_FALSE(world.market.UseOnThing(BrownSugar, WishingStone));
}

TEST(Market, TrainingAnIngredientCostsPoints) {
    MarketWorld world;
    world.accounts.AddPoints(25);
    const DishValues before = world.records.growth[0].stats;
    EXPECT_TRUE(RaiseIngredient(world.shop, 0));
    EXPECT_EQ(world.accounts.Points(), 5);
    EXPECT_EQ(world.records.growth[0].level, 2);
    EXPECT_NE(world.records.growth[0].stats, before);
    EXPECT_FALSE(RaiseIngredient(world.shop, 0));
    EXPECT_FALSE(RaiseIngredient(world.shop, 21));  // not known yet
    EXPECT_EQ(world.accounts.Points(), 5);
}
