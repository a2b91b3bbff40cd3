/*
 * Checks how money moves through the accounts: into the balance, into the books for each purpose,
 * into the day's sales and into the index of bests. A new shop starts with 500,000, which the
 * expected sums build on. Books, low money and the day's result are not looked at when money moves
 * but when their own call is made, so the tests make these calls in the order of the game.
 */
#include <gtest/gtest.h>

#include "game/data/shop_text.h"
#include "tests/game/data/test_shop.h"

using namespace heron;

TEST(Accounts, MoneyIsBookedForItsPurposeUntilThePeriodEnds) {
    TestShop shop;
    Accounts& accounts = shop.accounts;
    accounts.AddMoney(1000, Account::Facilities);
    accounts.Spend(600000, Account::Building);
    EXPECT_EQ(accounts.Money(), 500000 + 1000 - 600000);
    // The balance is now -99,000. A price of 0 is still affordable, so free things are never
    // blocked by debt.
    EXPECT_FALSE(accounts.CanAfford(1));
    EXPECT_TRUE(accounts.CanAfford(0));  // even without any money

    // A month has four weeks of 86400 ticks, so this ends a month but not the season: the monthly
    // sum is cleared and the longer ones stay.
    accounts.CloseBooks(shop.calendar.Advance(4 * 86400));
    EXPECT_EQ(accounts.Booked(Accounts::Month, Accounts::In, Account::Facilities), 0);
    EXPECT_EQ(accounts.Booked(Accounts::Season, Accounts::In, Account::Facilities), 1000);
    EXPECT_EQ(accounts.Booked(Accounts::Year, Accounts::Out, Account::Building), 600000);
    // Three months more always cross into another season, but not yet into another year.
    accounts.CloseBooks(shop.calendar.Advance(12 * 86400));
    EXPECT_EQ(accounts.Booked(Accounts::Season, Accounts::In, Account::Facilities), 0);
    EXPECT_EQ(accounts.Booked(Accounts::Year, Accounts::In, Account::Facilities), 1000);

    const Bytes saved = shop.Save(accounts, 4);
    // Three periods, in and out, seven purposes, eight bytes for each sum: 336 bytes.
    EXPECT_EQ(saved.size(), 3u * 2 * 7 * 8);
    TestShop other;
    other.Load(other.accounts, 4, saved);
    EXPECT_EQ(other.accounts.Booked(Accounts::Year, Accounts::Out, Account::Building), 600000);
}

TEST(Accounts, HelpComesTheFirstTimeThatMoneyRunsLow) {
    TestShop shop;
    const auto leave = [&](int64_t money) {
        // Spends the difference, so that exactly the wanted sum is left for the check.
        shop.accounts.Spend(shop.accounts.Money() - money, Account::Other);
        shop.accounts.CheckLowMoney();
    };
    leave(30000);
    EXPECT_FALSE(shop.events.TakeScript());
    leave(29999);
    // 30,000 is not yet low and 29,999 is. The second low check must not call the script again.
    leave(20000);
    const std::optional<ScriptCall> script = shop.events.TakeScript();
    ASSERT_TRUE(script);
    EXPECT_EQ(script->code, 105);
    EXPECT_EQ(script->parameters, std::vector<int32_t>{100000});
    EXPECT_FALSE(shop.events.TakeScript());
    ASSERT_EQ(shop.notices.FloatingTexts().size(), 1u);
    EXPECT_EQ(FillText(shop.notices.FloatingTexts()[0].text), "100,000 from an old friend!");
}

TEST(Accounts, SalesEarnMoneyAndMakeTheDaysRecord) {
    TestShop shop;
    const auto sellDay = [&](int dishes) {
        // The day has to be begun before its sales and settled after them; the news of the result
        // exists only from then on.
        shop.accounts.BeginBusinessDay(true);
        for (int i = 0; i < dishes; i++) {
            shop.accounts.TakeSale(300);
        }
        shop.accounts.SettleDay();
        const std::optional<Notices::News> news = shop.notices.TakeNews();
        return news ? FillText(news->text) : "";
    };
    EXPECT_EQ(sellDay(3), "");  // the first day has nothing to be compared with
    EXPECT_EQ(shop.accounts.Money(), 500900);
    EXPECT_EQ(sellDay(0), "");
    EXPECT_EQ(sellDay(1), "Season over: one plate, 300.");
    // 600 beats the day before but not the 900 of the first day, which counts towards the record
    // although it made no news. Only 1,200 beats that.
    EXPECT_EQ(sellDay(2), "Season over: 2 plates, 600.");
    EXPECT_EQ(sellDay(4), "Best season ever: 4 plates, 1,200.");
    EXPECT_EQ(shop.words[StateWord::BestDayMoney], 1200);
    EXPECT_EQ(shop.words[StateWord::OpenDishes], 4);
    EXPECT_EQ(shop.words[StateWord::LastSeasonDishes], 2);
    EXPECT_EQ(shop.words[StateWord::SeasonMoney], 1200);
}

TEST(Accounts, TheMostMoneyEverStaysInTheIndexUntilTheGameIsOver) {
    TestShop shop;
    shop.words.shopName = "Heron";
    shop.accounts.AddMoney(500, Account::Other);
    shop.words[StateWord::Finished] = 1;
    shop.accounts.AddMoney(500, Account::Other);
    // 500,000 and the first 500; what came in after the game was finished no longer counts.
    EXPECT_EQ(shop.index.BestValue(SaveIndex::Money), 500500);
    EXPECT_EQ(shop.index.BestShop(SaveIndex::Money), "Heron");

    // What others have reached stands beside it.
    Bytes stored;
    // Catches what the index writes, so a fresh index loaded from it shows that the others' bests
    // were stored at once, apart from the shop's own.
    shop.index.store = [&](const Bytes& bytes) { stored = bytes; };
    shop.index.TakeServerBests({70, 900000});
    SaveIndex next;
    next.Load(stored);
    EXPECT_EQ(next.ServerBest(SaveIndex::Score), 70);
    EXPECT_EQ(next.ServerBest(SaveIndex::Money), 900000);
    EXPECT_EQ(next.BestValue(SaveIndex::Score), 0);
    EXPECT_EQ(next.BestValue(SaveIndex::Money), 500500);

    shop.accounts.AddPoints(2000);
    // Points stop at 999 and at 0 instead of going beyond.
    EXPECT_EQ(shop.accounts.Points(), 999);
    shop.accounts.AddPoints(-2000);
    EXPECT_EQ(shop.accounts.Points(), 0);
}
