/*
 * Checks the shop's rating by differences, and the capacities for guests by fixed numbers. The
 * rating works on the same records, map and words that the tests change, so a change shows in the
 * next call without any refresh. What the start map is worth is taken out, either by subtracting a
 * first result or by shifting the base.
 */
#include <gtest/gtest.h>

#include "game/characters/rating.h"
#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

constexpr int32_t DrinksMachine = 28;  // appeal 2, rank 1, quality 14

struct RatedShop : TestMap {
    Rating rating{records, map, words, calendar, random};

    RatedShop() {
        for (CharacterRecord& record : records.characters) {
            record.loyalty = 0;
        }
    }
    // A week covers six hours of the clock and an hour takes 14400 ticks: hour 20 becomes week 3,
    // tick 28800.
    void SetHour(int32_t hour) {
        words[StateWord::Week] = hour / 6;
        words[StateWord::Ticks] = hour % 6 * 14400;
    }
    CharacterRecord& Guest() {
        return *std::ranges::find_if(records.characters, [](const CharacterRecord& record) {
            return record.HasFlag(CharacterRecord::Guest) && record.state == CharacterRecord::Here;
        });
    }
};

TEST(Rating, CountsLoyalGuestsAndGoodThings) {
    RatedShop shop;
    const int32_t first = shop.rating.ComputeRating();
    const auto gain = [&] { return shop.rating.ComputeRating() - first; };

    shop.Guest().loyalty = 4;
    EXPECT_EQ(gain(), 0);
    shop.Guest().loyalty = 5;
    EXPECT_EQ(gain(), 13);
    shop.Guest().loyalty = 100;
    EXPECT_EQ(gain(), 23);
    shop.Guest().loyalty = 0;

    // The second piece of a type counts half; what is for guests counts more when it is ready.
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 12});
    EXPECT_EQ(gain(), 20);
    shop.map.PlaceObject(FurnitureType::Fountain, 0, {15, 10});
    EXPECT_EQ(gain(), 30);
    shop.map.PlaceObject(DrinksMachine, 0, {8, 12});
    EXPECT_EQ(gain(), 32);
    shop.map.PlaceObject(DrinksMachine, 0, {8, 12}, true);
    EXPECT_EQ(gain(), 39);
}

TEST(Rating, DrawsGuestsByTheHour) {
    RatedShop shop;
    // Brings the rating to 60 whatever the start map is worth, so that the capacities below start
    // from a known value.
    shop.words[StateWord::RatingBase] += 60 - shop.rating.ComputeRating();
    const std::vector<std::pair<int32_t, int32_t>> capacities{
        {7, 8}, {8, 10}, {13, 10}, {14, 12}, {19, 12}, {20, 10}, {22, 8}};
    for (const auto& [hour, capacity] : capacities) {
        shop.SetHour(hour);
        EXPECT_EQ(shop.rating.DetourCapacity(), capacity) << hour;
    }
    shop.words[StateWord::Crowd] = 1;
    // Hours 8 and 13 both give 10 without a crowd, so the 4 more come from the crowd.
    shop.SetHour(12);
    EXPECT_EQ(shop.rating.DetourCapacity(), 14);

    // Somebody always has time for a game.
    EXPECT_EQ(shop.rating.SecondTargetCapacity(), 2);
    // Types 59 to 65 go to column 15 and the rest to column 8. Within either column type % 8
    // differs, so no two pieces share a cell.
    for (int32_t type = 59; type <= 73; type++) {
        if (shop.records.Furniture(type).HasFlag(FurnitureType::ForGuests)) {
            shop.map.PlaceObject(type, 0, {type < 66 ? 15 : 8, 6 + type % 8}, true);
        }
    }
    EXPECT_GT(shop.rating.SecondTargetCapacity(), 4);
}

}  // namespace
}  // namespace heron
