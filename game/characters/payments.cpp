/*
 * Turns what guests do into money and points: amounts go to the accounts, come out of the guest's
 * wallet and float up over his head. These are separate steps. Pay books and shows but leaves the
 * wallet to its caller, while PayForDish books and empties the wallet but shows nothing, and marks
 * the sale in salePending.
 */
#include "game/characters/payments.h"

#include <algorithm>

#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"

namespace heron {

namespace {

void FloatNumber(const Agent& guest, Shop& shop, Notices::FloatingEffect::Type type, int32_t value,
                 int32_t lift) {
    shop.notices.QueueEffect({type, guest.display.x, guest.display.y - 30 - lift, 0, value, 0});
}

void TakeFromWallet(Agent& guest, int32_t amount) {
    guest.wallet = std::max(0, guest.wallet - amount);
}

}  // namespace

void ShowMoney(const Agent& guest, Shop& shop, int32_t amount) {
    const bool hasGauge = guest.mood.ticks > 0 || guest.salePending > 0;
    // The lift comes on top of the 30 in FloatNumber, so the amount starts 46, 39 or 36 pixels
    // above his display point.
    FloatNumber(guest, shop, Notices::FloatingEffect::Money, amount,
                guest.speech.IsShown() ? 16
                : hasGauge             ? 9
                                       : 6);
}

void Pay(Agent& guest, Shop& shop, int32_t amount, Account account) {
    shop.accounts.AddMoney(amount, account);
    ShowMoney(guest, shop, amount);
}

void PayForDish(Agent& guest, Shop& shop, const DishPtr& dish) {
    constexpr int32_t PatienceForPlate = 3;
    CharacterRecord& record = guest.Record(shop.records);
    const int32_t liking = dish->likings[record.LookIndex()];
    // Multiplied first and then cut down to whole tens: 250 at 110 percent gives 275, and he pays
    // 270.
    const int32_t price =
        shop.dishes.GetPrice(*dish) * GameTables::LikingPercent.at(liking) / 100 / 10 * 10;
    guest.bills.push_back({dish, liking, price, 0});
    guest.currentDish = dish;
    guest.patienceBonus += PatienceForPlate;
    dish->dayPlates++;
    dish->dayMoney += price;
    record.moneySpent += price;
    TakeFromWallet(guest, price);
    shop.accounts.TakeSale(price);
    guest.lastSale = price;
    guest.salePending = 1;
}

int32_t FeeOf(const Agent& guest, Shop& shop, const Facility& piece) {
    const int32_t fee = std::max(piece.Stat(FurnitureType::Fee), piece.Record().minFee);
    const bool isPremium = guest.Record(shop.records).HasFlag(CharacterRecord::Premium);
    // For a premium guest a fee of 50 becomes 75 and is cut to 70. With 40 left in his wallet he
    // pays 40.
    return std::min(guest.wallet, isPremium ? fee * 150 / 100 / 10 * 10 : fee);
}

void PayFee(Agent& guest, Shop& shop, const Facility& piece) {
    if (!piece.Record().CostsGuests()) {
        return;
    }
    // Reckoned once, before the wallet shrinks, because FeeOf depends on what is in it.
    const int32_t fee = FeeOf(guest, shop, piece);
    Pay(guest, shop, fee, Account::Facilities);
    TakeFromWallet(guest, fee);
}

void DecideTip(Agent& guest, Shop& shop) {
    // -1 stands for no tip, unlike 0, which can come out below: 90 spent gives at most 9, cut to
    // 0. With 840 spent, 7 percent gives 58, cut to 50.
    guest.tip = -1;
    const int32_t chance = 10 + guest.Record(shop.records).loyalty / 2;
    if (guest.wanted > 0 && shop.random.NextInt(100) < chance) {
        const int32_t percent = 5 + shop.random.NextInt(6);
        guest.tip = static_cast<int32_t>(guest.MoneySpent() * percent / 100 / 10 * 10);
    }
}

void AddReputation(Agent& guest, Shop& shop, int32_t points) {
    if (points <= 0) {
        return;
    }
    const int32_t before = shop.accounts.Points();
    shop.accounts.AddPoints(points);
    const int32_t added = shop.accounts.Points() - before;  // there is not always room for all
    if (!shop.events.HasFeature(PointsFeature)) {
        return;
    }
    // Both messages can come from one call: with room for 2 of 5 points, a 2 floats up and
    // PointsLost is posted.
    if (added > 0) {
        FloatNumber(guest, shop, Notices::FloatingEffect::PointsUp, added,
                    guest.speech.IsShown() ? 26 : 6);
    }
    if (added < points) {
        shop.events.PostFirst(GameEvent::PointsLost);
    }
}

bool LuckyRoll(Shop& shop) {
    if (!shop.events.HasFeature(PointsFeature)) {
        return false;
    }
    int32_t& streak = shop.words[StateWord::Luck];  // of refusals, below 0 of gifts
    // From 1, three gifts lead over 0 and -1 to -2, and the next answer is a refusal without a
    // roll. Refusals run the other way, from -1 over 0 and 1 to 2, and then a gift is certain.
    if (streak < -1) {
        streak = 1;
        return false;
    }
    if (streak > 1) {
        streak = -1;
        return true;
    }
    const int32_t points = shop.accounts.Points();
    const int32_t chance = points < 10 ? 90 : points < 30 ? 70 : points < 60 ? 60 : 50;
    const bool gives = shop.random.NextInt(100) < chance;
    streak += gives ? -1 : 1;
    return gives;
}

}  // namespace heron
