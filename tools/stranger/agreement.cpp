#include "tools/stranger/agreement.h"

#include <algorithm>
#include <array>

namespace heron {

namespace {

// What counts in a year. `slack` is allowed beside all seeds also where the numbers are small.
struct Measure {
    const char* name;
    int64_t (*of)(const YearReport& year);
    int64_t slack;
};
constexpr std::array<Measure, 7> Measures{{
    {"money for dishes", [](const YearReport& year) { return year.earned[0]; }, 20000},
    {"guests", [](const YearReport& year) { return year.guests; }, 30},
    {"plates", [](const YearReport& year) { return int64_t{year.plates}; }, 30},
    {"rating", [](const YearReport& year) { return int64_t{year.rating}; }, 5},
    {"dishes", [](const YearReport& year) { return int64_t{year.dishes}; }, 2},
    {"level", [](const YearReport& year) { return int64_t{year.level}; }, 1},
    {"contests won", [](const YearReport& year) { return int64_t{year.contestsWon}; }, 1},
}};

}  // namespace

std::vector<std::string> CompareYears(const std::vector<YearReport>& touched,
                                      const GameFiles& files, const Strategy& strategy) {
    constexpr int Seeds = 24;  // the slowest shop of ten is not yet a slow one
    constexpr int SlackPercent = 10;
    std::vector<LongGame> games;
    const auto months = static_cast<int32_t>(touched.size() + 1) * 12;
    for (int64_t seed = 1; seed <= Seeds; ++seed) {
        games.push_back(PlayGame(files, strategy, seed, nullptr, months));
    }
    std::vector<std::string> differences;
    for (size_t year = 0; year < touched.size(); ++year) {
        for (const Measure& measure : Measures) {
            std::vector<int64_t> usual;
            for (const LongGame& game : games) {
                const size_t last = std::min(year + 1, game.years.size() - 1);
                for (size_t near = year - std::min<size_t>(year, 1); near <= last; ++near) {
                    usual.push_back(measure.of(game.years[near]));
                }
            }
            const auto [least, most] = std::ranges::minmax(usual);
            const int64_t slack = std::max(measure.slack, most * SlackPercent / 100);
            const int64_t value = measure.of(touched[year]);
            if (value < least - slack || value > most + slack) {
                differences.push_back("year " + std::to_string(year + 1) + ": " + measure.name +
                                      " " + std::to_string(value) + ", by the rules " +
                                      std::to_string(least) + " to " + std::to_string(most));
            }
        }
    }
    return differences;
}

}  // namespace heron
