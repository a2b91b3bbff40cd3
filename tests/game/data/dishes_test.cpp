#include <gtest/gtest.h>

#include <numeric>

#include "framework/data/codec/data_format_exception.h"
#include "game/data/ingredient_rating.h"
#include "tests/game/data/test_shop.h"

using namespace heron;

namespace {

constexpr int Rice = 0;

void SetMonth(TestShop& shop, int month) {
    shop.words[StateWord::Month] = month;
}

}  // namespace

TEST(Dish, ItsPriceRisesMoreSlowlyWithEachLevel) {
    const std::map<int, int> prices = {{0, 100},   {1, 300},   {2, 500},   {5, 1100}, {6, 1300},
                                       {10, 1900}, {11, 2050}, {16, 2550}, {20, 2750}};
    for (const auto& [level, price] : prices) {
        EXPECT_EQ(Dishes::PriceOfLevel(level), price) << level;
        EXPECT_EQ(Dishes::PriceOfLevel(level, true), 2 * price) << level;
    }
}

TEST(Dish, PointsBecomeLevelsByItsContainer) {
    std::vector<int32_t> costs;
    for (int level = 0; level < 30; level++) {
        costs.push_back(Dish::LevelCost(3, 0, level));
    }
    EXPECT_EQ(std::vector<int32_t>(costs.begin(), costs.begin() + 6),
              (std::vector<int32_t>{10, 11, 13, 14, 16, 17}));
    EXPECT_EQ(std::accumulate(costs.begin(), costs.end(), 0), 945);
    EXPECT_EQ(Dish::LevelCost(3, 0, 30), -1);
    EXPECT_EQ(Dish::LevelCost(2, 1, 10), 50);  // a tray learns looks slowly
    EXPECT_EQ(Dish::LevelCost(2, 2, 10), 18);
    EXPECT_EQ(Dish::LevelCost(0, 1, 10), 18);

    Dish dish;
    dish.AddPoints(0, 22);
    dish.AddPoints(3, 10);
    EXPECT_EQ(dish.levels, (DishValues{2, 0, 0, 1}));
    EXPECT_EQ(dish.points, (DishValues{1, 0, 0, 0}));
    EXPECT_EQ(dish.priceLevel, 2);
    EXPECT_EQ(dish.bonusLevel, 1);
    EXPECT_EQ(dish.TotalPoints(0), 22);
    dish.AddPoints(0, -5);
    EXPECT_EQ(dish.levels[0], 2);
    EXPECT_EQ(dish.points[0], 0);
    dish.AddPoints(0, 5000);
    EXPECT_EQ(dish.levels[0], 30);
    EXPECT_EQ(dish.TotalPoints(0), 945);
}

TEST(Dish, PopularityAndBandFollowTheirSteps) {
    Dish dish;
    for (const auto& [total, standing] :
         std::map<int, int>{{0, 0}, {98, 0}, {99, 1}, {199, 1}, {200, 2}, {1999, 10}, {5000, 10}}) {
        dish.popularity = total;
        EXPECT_EQ(dish.Standing(), standing) << total;
    }
    for (const auto& [level, band] : std::map<int, int>{{0, 0}, {2, 0}, {3, 1}, {32, 5}, {60, 6}}) {
        dish.bonusLevel = level;
        EXPECT_EQ(dish.Band(), band) << level;
    }
}

TEST(Dishes, TheFirstDayHasTheDishesThatCanBeMade) {
    TestShop shop;
    SetMonth(shop, 3);
    const size_t first = shop.dishes.BuiltIn().size();
    const DishPtr dish = shop.dishes.Find(-1);
    ASSERT_TRUE(dish);
    EXPECT_EQ(dish->name, "Rice plate");
    EXPECT_EQ(dish->levels, DishValues{});
    EXPECT_EQ(dish->points, (DishValues{5, 3, 2, 8}));
    EXPECT_EQ(shop.dishes.GetPrice(*dish), 300);
    EXPECT_TRUE(shop.notices.FloatingTexts().empty());

    GrowthRecord& salmon = shop.records.growth[1];
    shop.keeper.SetState(salmon, GrowthRecord::Unlocked);
    shop.dishes.Update();
    shop.dishes.Update();
    EXPECT_EQ(shop.dishes.BuiltIn().size(), first + 1);
    EXPECT_EQ(shop.dishes.BuiltIn()[0]->id, -1);  // from high to low
    EXPECT_EQ(shop.notices.FloatingTexts().size(), 1u);

    // Salmon is at its best in spring and autumn.
    EXPECT_EQ(shop.dishes.GetPrice(*shop.dishes.Find(-3)), 1000);
    SetMonth(shop, 6);
    EXPECT_EQ(shop.dishes.GetPrice(*shop.dishes.Find(-3)), 500);
}

TEST(Dishes, SomeComeOnlyByAScript) {
    TestShop shop;
    ArrangementRecord& record = shop.records.arrangements.back();
    record.members = {-1};
    shop.dishes.Unlock(record, true);
    const DishPtr dish = shop.dishes.Find(-record.id - 1);
    ASSERT_TRUE(dish);
    EXPECT_EQ(dish->FirstIngredient(), -1);
    EXPECT_GT(shop.dishes.GetPrice(*dish), 0);
}

TEST(Dishes, CellsShareTheirIngredientsAndFillUp) {
    TestShop shop;
    const DishPtr dish = shop.dishes.Make(4, {Rice, Rice, 1, 28});
    ASSERT_EQ(dish->rows[0].size(), 2u);
    EXPECT_EQ(dish->rows[0][0].share, 100);
    EXPECT_EQ(dish->rows[0][1].share, 30);
    EXPECT_EQ(dish->rows[1][0].share, 100);
    EXPECT_FALSE(dish->Holds(1));  // no place was left
    EXPECT_NE(shop.index.Log(), "");
    EXPECT_EQ(Dishes::UsualShare(*dish, 0, 1, 1), 50);
    EXPECT_EQ(dish->likings, shop.records.growth[Rice].likings);
}

TEST(Dishes, BetterIngredientsMakeBetterDishesAndNeverWorseOnes) {
    TestShop shop;
    const DishPtr dish = shop.dishes.Find(-1);
    EXPECT_TRUE(shop.dishes.CollectModified().empty());
    shop.records.growth[Rice].stats = {17, 3, 0, 8};
    ASSERT_EQ(shop.dishes.CollectModified(), std::vector<DishPtr>{dish});
    shop.dishes.Refresh(*dish);
    EXPECT_FALSE(shop.dishes.IsModified(*dish));
    EXPECT_EQ(dish->levels[0], 1);
    EXPECT_EQ(dish->points, (DishValues{7, 3, 0, 8}));
    shop.records.growth[Rice].stats = {0, 0, 0, 0};
    shop.dishes.Refresh(*dish);
    EXPECT_EQ(dish->levels[0], 1);
}

TEST(Dishes, ThePlayerChoosesNamesAndHouseDishes) {
    TestShop shop;
    const DishPtr dish = shop.dishes.Make(3, {1});
    EXPECT_FALSE(shop.dishes.Rename(dish, "Pink"));  // it is not on the menu
    shop.dishes.Add(dish);
    EXPECT_TRUE(shop.dishes.Rename(dish, "Pi\nnk\b"));
    EXPECT_FALSE(shop.dishes.Rename(dish, " \b"));
    EXPECT_EQ(dish->name, "Pink\b");
    EXPECT_FALSE(shop.dishes.Rename(shop.dishes.Find(-1), "Mine"));

    shop.dishes.PutInHousePlace(0, dish);
    shop.dishes.PutInHousePlace(1, dish);
    EXPECT_EQ(shop.dishes.HouseDishes(), (std::vector<DishPtr>{nullptr, dish}));
    const DishPtr other = shop.dishes.Find(-1);
    shop.dishes.PutInHousePlace(0, other);
    shop.dishes.PutInHousePlace(0, dish);
    EXPECT_EQ(shop.dishes.HouseDishes(), (std::vector<DishPtr>{dish, other}));
    shop.dishes.PutInHousePlace(0, nullptr);
    EXPECT_FALSE(shop.dishes.IsHouseDish(dish));

    shop.dishes.SetMarked(dish, true);
    shop.dishes.Discard(dish);
    EXPECT_FALSE(shop.dishes.IsMarked(dish));
    shop.dishes.SetMarked(dish, true);  // from its last plate
    shop.dishes.PutInHousePlace(0, dish);
    EXPECT_FALSE(shop.dishes.IsMarked(dish) || shop.dishes.IsHouseDish(dish));
}

TEST(Dishes, ADiscardedDishIsStillEaten) {
    TestShop shop;
    const DishPtr dish = shop.dishes.Make(3, {1});
    shop.dishes.Add(dish);
    EXPECT_EQ(dish->id, 1);
    shop.dishes.PutInHousePlace(1, dish);
    shop.dishes.leftOver = {shop.dishes.Find(-1), dish, dish};
    dish->AddPoints(0, 100);
    shop.dishes.UpdateBest();

    shop.dishes.StoreForMorning(2);
    EXPECT_EQ(shop.dishes.stored, (std::vector<DishPtr>{dish, dish}));
    shop.dishes.Discard(dish);
    EXPECT_TRUE(shop.dishes.stored.empty() && shop.dishes.Own().empty());
    EXPECT_FALSE(shop.dishes.IsHouseDish(dish));
    EXPECT_EQ(shop.dishes.HouseDishes().size(), 2u);
    EXPECT_GT(shop.words[StateWord::BestDishB], shop.dishes.GetPrice(*shop.dishes.Find(-1)));

    for (size_t i = 0; i < Dishes::MostOwnDishes; i++) {
        shop.dishes.Add(shop.dishes.Make(3, {Rice}));
    }
    EXPECT_THROW(shop.dishes.Add(dish), std::invalid_argument);
}

TEST(Dishes, PricesOfTheDayAreLookedUpNowAndThen) {
    TestShop shop;
    SetMonth(shop, 0);
    ASSERT_EQ(shop.dishes.BuiltIn().size(), 2u);
    for (const int points : {0, 10, 30, 500}) {
        const DishPtr dish = shop.dishes.Make(3, {Rice});
        dish->AddPoints(0, points);
        shop.dishes.Add(dish);
    }
    shop.dishes.UpdatePrices();
    EXPECT_EQ(shop.dishes.LowestPrice(), 300);
    EXPECT_EQ(shop.dishes.AveragePrice(), (300 + 300 + 300 + 500) / 4);  // 4 of 6
    shop.dishes.BuiltIn()[0]->AddPoints(0, 5000);
    for (int tick = 2; tick < 40; tick++) {
        shop.dishes.UpdatePrices();
    }
    EXPECT_EQ(shop.dishes.AveragePrice(), 350);
    shop.dishes.UpdatePrices();
    EXPECT_GT(shop.dishes.AveragePrice(), 350);
}

TEST(Dishes, ComeBackFromASaveWithAllTheirLinks) {
    TestShop shop;
    const DishPtr gone = shop.dishes.Make(3, {1});
    const DishPtr kept = shop.dishes.Make(4, {Rice, 1, 28});
    kept->name = "A name that is much longer than thirty letters";
    shop.dishes.Add(gone);
    shop.dishes.Add(kept);
    shop.dishes.Discard(gone);
    shop.dishes.stored = {gone, kept};  // as a plate that rides on
    shop.dishes.PutInHousePlace(1, kept);
    shop.dishes.SetMarked(kept, true);
    shop.dishes.contestDish = kept;
    shop.dishes.UpdateBest();

    std::map<int, Bytes> saved;
    shop.dishes.BeginSave();
    for (const int section : {17, 18, 26, 22, 23, 27, 28}) {
        saved[section] = shop.Save(shop.dishes, section);
    }
    TestShop other;
    for (const int section : {27, 28, 26, 17, 18, 22, 23}) {
        other.Load(other.dishes, section, saved[section]);
    }
    other.dishes.FinishLoad();
    const DishPtr dish = other.dishes.Find(2);
    ASSERT_TRUE(dish);
    EXPECT_EQ(dish->name, "A name that is much longer tha");
    EXPECT_EQ(dish->points, kept->points);
    EXPECT_EQ(other.dishes.stored[1], dish);
    EXPECT_FALSE(other.dishes.Find(1));
    EXPECT_TRUE(other.dishes.IsHouseDish(dish) && other.dishes.IsMarked(dish));
    EXPECT_EQ(other.dishes.contestDish, dish);
    other.dishes.Add(other.dishes.Make(3, {Rice}));
    EXPECT_TRUE(other.dishes.Find(3));

    // A number that no dish has, and an own dish with the id of one of the tables.
    saved[18].back() = 99;
    EXPECT_THROW(other.Load(other.dishes, 18, saved[18]), DataFormatException);
    std::fill_n(saved[27].begin() + 4, 4, uint8_t{0xFF});
    other.Load(other.dishes, 27, saved[27]);
    EXPECT_THROW(other.Load(other.dishes, 17, saved[17]), DataFormatException);
}

TEST(IngredientRating, ForecastsFollowNeedAndIdeas) {
    const auto forecast = [](int need, int ideas) {
        const DishForecast result = ForecastDish(need, ideas, false);
        return std::pair(result.lowest, result.highest);
    };
    EXPECT_EQ(forecast(0, 15), std::pair(76, 86));
    EXPECT_EQ(forecast(3, 60), std::pair(58, 72));
    EXPECT_EQ(forecast(3, 120), std::pair(95, 105));
    EXPECT_EQ(forecast(8, 0), std::pair(0, 10));
    EXPECT_EQ(forecast(0, 400), std::pair(100, 110));  // the best band is for the season
    EXPECT_EQ(ForecastDish(0, 400, true).band, 5);
}

TEST(IngredientRating, ItemsWearOffAndCapsHalveWhatIsTooMuch) {
    TestShop shop;
    GrowthRecord& rice = shop.records.growth[Rice];
    ItemRecord item;
    item.id = 0;
    const auto rate = [&] { return RateItem(rice, item); };
    EXPECT_EQ(rate().grade, ItemResult::Nothing);
    item.effects = {{{3, 4}, {8, 5}, {12, 5}}};
    EXPECT_EQ(rate().grade, ItemResult::MuchBetter);
    EXPECT_EQ(rate().stats[0], 9);
    EXPECT_EQ(rate().likings[0], 6);
    rice.itemUses.Add(0);
    EXPECT_EQ(rate().stats[0], 8);  // 75 percent
    EXPECT_EQ(rate().likings, rice.likings);
    EXPECT_EQ(rate().grade, ItemResult::Better);
    item.flags = ItemRecord::KeepsEffect;
    EXPECT_EQ(rate().stats[0], 9);
    rice.stats[0] = 80;  // its soft cap is 60
    item.effects = {{{3, 20}, {4, -3}}};
    EXPECT_EQ(rate().stats[0], 80 + 10 + 5);
    item.effects = {{{4, -3}}};
    EXPECT_EQ(rate().grade, ItemResult::Worse);
}

TEST(Dishes, AdditionsCountForThemselves) {
    TestShop shop;
    const DishPtr dish = shop.dishes.Make(0, {0, 1, 28});
    EXPECT_EQ(dish->Ingredients(), (std::vector<IngredientId>{0, 1, 28}));
    EXPECT_EQ(Merge(*dish, *shop.dishes.Make(0, {1, 4, 28})),
              (std::vector<IngredientId>{0, 1, 28, 4}));
    EXPECT_EQ(shop.dishes.TotalValue(*dish),
              shop.records.growth[1].popularity + shop.records.growth[28].popularity);
    EXPECT_EQ(shop.dishes.TotalValue(Dish()), 0);

    // Twice as good, an ingredient gives half of what it could.
    const int32_t share = dish->rows[0][0].share;
    for (int32_t& value : shop.records.growth[0].stats) {
        value *= 2;
    }
    shop.dishes.RecomputeScores(*dish);
    EXPECT_EQ(dish->rows[0][0].share, share / 2);
}
