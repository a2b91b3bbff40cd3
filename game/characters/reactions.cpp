/*
 * Decides when a guest shows that he likes something, and what dishes and prices do to him.
 * ReactToFacility and RollTasteBalloon roll through Reacts and leave the outcome in hasReacted.
 * TasteDish reads that flag, so the roll for the dish has to come before it. TasteDish and
 * AwardMood both clear salePending and judge the price by PointsFor, but one passes the points to
 * RaiseMeter and the other to ChangeMood.
 */
#include "game/characters/reactions.h"

#include <algorithm>
#include <optional>

#include "game/characters/half_above.h"
#include "game/characters/people.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"

namespace heron {

namespace {

// By liking 0 to 6, in percent.
constexpr std::array<int32_t, 7> ReactionChance = {0, 5, 10, 15, 20, 30, 40};
constexpr std::array<int32_t, 7> ReactionChanceOnStand = {10, 15, 20, 30, 40, 50, 60};
// By the dish's band.
constexpr std::array<int32_t, 7> BandBonus = {0, 40, 60, 80, 100, 120, 150};

bool Reacts(Shop& shop, int32_t chance) {
    // Each active customer takes away a tenth of the chance: with three of them, 40 percent
    // becomes 28. From ten on nothing is left, and no random number is drawn.
    const int32_t lost = chance * shop.people.CountActiveCustomers() * 10 / 100;
    return chance > lost && shop.random.NextInt(100) < chance - lost;
}

// On the same scale as the liking of dishes.
int32_t LikingOfFacility(const Agent& guest, Shop& shop, const FurnitureType& type) {
    const int32_t look = guest.Record(shop.records).LookIndex();
    const int32_t percent = type.guestPercent.empty() ? 100 : type.guestPercent.at(look);
    return IndexOfThreshold(GameTables::LikingPercent, percent);
}

int32_t DishBonus(const Agent& guest, Shop& shop, const Dish& dish) {
    const int32_t liking = GameTables::LikingPercent.at(LikingOf(guest, shop, dish));
    // With a standing of 3, a liking of 100 percent and band 2, this is 20 * (60 to 79) / 100, so
    // 12 to 15. Band 0 leaves only the random share.
    return (dish.Standing() * 5 + 5) * liking / 100 *
           (BandBonus.at(dish.Band()) + shop.random.NextInt(20)) / 100;
}

// What a price means to a guest, in points; none when he is used to more.
std::optional<int32_t> PointsFor(const Agent& guest, Shop& shop, int32_t price) {
    const int32_t usual = 300 + 100 * std::min(guest.Record(shop.records).spending, 25);
    if (price < usual) {
        return std::nullopt;
    }
    // One point for each tenth above the usual price: with a spending of 3 the usual is 600, so a
    // price of 900 gives 5. Exactly the usual price gives 0 points, which is not the same as none.
    int32_t points = HalfAbove((price - usual) / (usual / 10), 15);
    for (int32_t limit = 20; points > limit; limit += 5) {
        points = HalfAbove(points, limit);
    }
    return points;
}

// Dear plates teach a guest to bring more money.
void AwardSatisfaction(Agent& guest, Shop& shop, int32_t price, bool inSeason) {
    guest.salePending = 0;
    if (std::optional<int32_t> points = PointsFor(guest, shop, price)) {
        // Season turns 5 points into 8 to 10, and even 0 points into 1 to 3.
        if (inSeason) {
            *points = *points * 150 / 100 + shop.random.NextInt(3) + 1;
        }
        RaiseMeter(guest, shop, *points);
    }
}

}  // namespace

int32_t LikingOf(const Agent& guest, Shop& shop, const Dish& dish) {
    return dish.likings.at(guest.Record(shop.records).LookIndex());
}

Balloon ReactionIcon(const Facility& piece) {
    const int32_t icon = piece.Record().reactionIcon;
    return icon == 0 ? Balloon::Lovely : static_cast<Balloon>(icon);
}

void ReactToFacility(Agent& guest, Shop& shop, const Facility& piece) {
    const FurnitureType& type = piece.Record();
    // Written on every call, so a lane or a failed roll also clears an earlier reaction.
    guest.hasReacted =
        !piece.IsLane() && Reacts(shop, ReactionChance.at(LikingOfFacility(guest, shop, type)));
    if (guest.hasReacted) {
        guest.ShowBalloon(ReactionIcon(piece));
        ChangeMood(guest, shop, 1 + piece.Stat(FurnitureType::Quality) / 10);
    }
}

void RollTasteBalloon(Agent& guest, Shop& shop, const DishPtr& dish) {
    constexpr int32_t SeasonBonus = 4;
    const Plate* plate = guest.heldPlate.Get();
    const int32_t liking = LikingOf(guest, shop, *dish);
    // The cap keeps the rank inside the tables of seven. Season lifts only the chance: the balloon
    // below still goes by the plain liking, so a liking of 3 says Hmm even in season.
    const int32_t rank = std::min(liking + (shop.dishes.InSeason(*dish) ? SeasonBonus : 0), 6);
    const bool onStand = plate && plate->Has(Plate::OnStand);
    guest.hasReacted = Reacts(shop, (onStand ? ReactionChanceOnStand : ReactionChance).at(rank));
    if (guest.hasReacted) {
        guest.ShowBalloon(onStand ? Balloon::Thanks : liking >= 4 ? Balloon::Yum : Balloon::Hmm);
    }
}

void TasteDish(Agent& guest, Shop& shop, const DishPtr& dish) {
    const int32_t bonus = DishBonus(guest, shop, *dish);
    // A guest who showed no reaction gets half of the bonus. The same gain is noted on his latest
    // bill, if he has one.
    const int32_t gain = guest.hasReacted ? bonus : bonus / 2;
    if (!guest.bills.empty()) {
        guest.bills.back().loyaltyGain = gain;
    }
    ChangeMood(guest, shop, gain);
    AwardSatisfaction(guest, shop, guest.lastSale, shop.dishes.InSeason(*dish));
}

void AwardMood(Agent& guest, Shop& shop, int32_t price) {
    guest.salePending = 0;
    ChangeMood(guest, shop, PointsFor(guest, shop, price).value_or(0));
}

int32_t DiminishedValue(const CharacterRecord& guest, int32_t value) {
    // A spending of 4 gives limits of 40, 80 and 160. Taking at least 1 keeps the limits above
    // zero for those who spend nothing.
    const int32_t usual = 5 * std::max(1, guest.spending);
    return HalfAbove(HalfAbove(HalfAbove(value, 2 * usual), 4 * usual), 8 * usual);
}

}  // namespace heron
