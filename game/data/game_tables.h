#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// Fixed figures and names of the game that no table of assets holds. Texts are English; the screen
// translates them.
class GameTables {
  public:
    // The shop's standing by its rating.
    struct ShopLevel {
        const char* title;
        int32_t lowestRating;
        int32_t slots;
    };
    static constexpr std::array<ShopLevel, 6> ShopLevels{{{"Stall", 0, 1},
                                                          {"Snack bar", 60, 2},
                                                          {"Diner", 120, 4},
                                                          {"Restaurant", 200, 6},
                                                          {"Famous house", 300, 8},
                                                          {"Legend", 420, 10}}};
    static int ShopLevelOf(int32_t rating);  // 0 to 5

    // How good a thing is, 0 to 5, by its quality.
    static int SizeTier(int32_t quality);

    // Four values as one: for a grade from 1 on, and for points from 40 on.
    static constexpr int32_t ScoreA(const std::array<int32_t, 4>& values) {
        const auto [a, b, c, d] = values;
        return (a + b * 125 / 100 + c + d * 10 / 100) / 30 + 1;
    }
    static constexpr int32_t ScoreB(const std::array<int32_t, 4>& values) {
        const auto [a, b, c, d] = values;
        return a * 80 / 100 + b * 10 / 100 + c * 25 / 100 + d * 150 / 100 + 40;
    }
    // What a choice of twelve kinds brings: the middle four half as much as the first, the last
    // half as much again.
    static constexpr int32_t KindPoints(std::span<const int32_t> kinds) {
        constexpr std::array<int32_t, 3> Points = {100, 50, 150};
        int32_t sum = 0;
        for (const int32_t kind : kinds) {
            sum += kind >= 0 && kind < 12 ? Points[static_cast<size_t>(kind / 4)] : 0;
        }
        return sum;
    }

    static constexpr std::array<const char*, 4> DishValues = {"Taste", "Looks", "Smell", "Filling"};
    static constexpr std::array<const char*, 3> ThingValues = {"Fun", "Quality", "Fee"};
    static constexpr std::array<const char*, 4> SkillNames = {"Stamina", "Cooking", "Ideas",
                                                              "Speed"};
    static constexpr std::array<const char*, 5> AffinityTexts = {"Awful", "Poor", "Plain", "Good",
                                                                 "Superb"};

    // By CharacterRecord::LookIndex.
    static constexpr std::array<const char*, 8> LookNames = {
        "Boy", "Girl", "Young man", "Young woman", "Man", "Woman", "Old man", "Old woman"};

    // The order in which a search for a way tries the directions.
    static constexpr std::array<IntPoint, 4> RouteOrder{{{0, 1}, {0, -1}, {1, 0}, {-1, 0}}};

    // Weights of a contest's four categories, by their code.
    static constexpr std::array<int32_t, 4> ContestWeights = {0, 1, 4, 7};

    // How many points a dish needs for a standing of 1 to 10, and how popular each standing makes
    // it.
    static constexpr std::array<int32_t, 11> DishLadder = {99,   200,  400,  600,  800, 1000,
                                                           1200, 1400, 1700, 1999, 2000};
    static constexpr std::array<int32_t, 11> DishPopularity = {1, 2, 3, 4, 5, 6, 7, 8, 10, 12, 15};

    // Points to train an employee, by level.
    static constexpr std::array<int32_t, 10> LevelNeeds = {20,  40,  60,  90,  120,
                                                           160, 200, 250, 300, 400};
    // By liking 0 to 6: percent of the price that a guest pays for a dish.
    static constexpr std::array<int32_t, 7> LikingPercent = {0, 60, 80, 100, 115, 130, 150};

    // How much of its main ingredient the cooks get into a new dish.
    struct Forecast {
        const char* name;
        const char* mark;
        int32_t from;
        int32_t to;
        int32_t lowest;     // of the expected result in percent, at `from`
        int32_t lowestEnd;  // and at `to`
        int32_t highest;
        int32_t highestEnd;
    };
    static constexpr std::array<Forecast, 6> Forecasts{
        {{"Very hard", "E", -900, -200, 0, 20, 10, 30},
         {"Hard", "D", -200, -100, 20, 40, 30, 60},
         {"Risky", "C", -100, 0, 40, 70, 60, 80},
         {"Fair", "B", 0, 100, 70, 90, 80, 100},
         {"Good", "A", 100, 200, 90, 100, 100, 110},
         {"Sure", "S", 200, 900, 100, 110, 110, 130}}};
    static constexpr std::array<int32_t, 9> ForecastThresholds = {10,  25,  45,  70, 100,
                                                                  140, 190, 250, 320};
};

// The last entry of an ascending list that is not above the value: -1 below the first.
template <class List>
constexpr int IndexOfThreshold(const List& thresholds, int32_t value) {
    int index = -1;
    for (const int32_t threshold : thresholds) {
        if (value < threshold) {
            break;
        }
        index++;
    }
    return index;
}

}  // namespace heron
