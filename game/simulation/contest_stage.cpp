#include "game/simulation/contest_stage.h"

#include <algorithm>

#include "framework/core/maths/math_util.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/growth_record.h"

namespace heron {

namespace {

// The level of a dish that earns ten points, by the level of the contest.
constexpr std::array<int32_t, 13> LevelForTen = {2, 3, 4, 5, 6, 8, 10, 12, 14, 17, 20, 24, 28};

// Percent of the points that a judge gives, by how he likes the dish.
constexpr std::array<int32_t, 8> LikingPercent = {40, 60, 80, 100, 110, 120, 130, 140};

constexpr std::array<const char*, 9> Comments = {"Not for me.", "Hm, no.",    "A pity.",
                                                 "Solid.",      "Nice.",      "I like it.",
                                                 "Well made!",  "Wonderful!", "My new favourite!"};

// From so many points on a judge is content. Where the best rival gets fewer from each of them,
// that is enough: nobody makes a long face at the dish that wins.
int32_t PointsToPlease(const ContestRecord& contest) {
    constexpr int32_t Usual = 6;
    int32_t best = 0;
    for (const ContestRecord::Entrant& rival : contest.entrants) {
        best = std::max(best, rival.total);
    }
    return std::min(Usual, SafeDiv(best, static_cast<int32_t>(contest.judges.size())));
}

ContestStage::Mark MarkOf(int32_t points, int32_t enough) {
    return points < enough ? ContestStage::Poor
           : points == 10  ? ContestStage::Excellent
                           : ContestStage::Good;
}

// Rivals have as much room on their plates as they need.
DishPtr DishOf(const ContestRecord::Entrant& rival, const RecordTables& records) {
    auto dish = std::make_shared<Dish>();
    dish->name = rival.dish;
    dish->container = rival.container;
    for (const IngredientId ingredient : rival.ingredients) {
        dish->rows.at(records.growth[ingredient].row).push_back({ingredient, 100, {}});
    }
    return dish;
}

// A rival's total is known; who gives how much of it is chance.
void SpreadPoints(RandomSource& random, ContestStage::Entrant& rival, int32_t enough) {
    const auto judges = static_cast<int32_t>(rival.verdicts.size());
    for (ContestStage::Verdict& verdict : rival.verdicts) {
        verdict.points = rival.total / judges;
    }
    rival.verdicts.back().points += rival.total % judges;
    constexpr int Swaps = 6;
    for (int i = 0; i < Swaps; i++) {
        ContestStage::Verdict& giver = rival.verdicts[static_cast<size_t>(random.NextInt(judges))];
        ContestStage::Verdict& taker = rival.verdicts[static_cast<size_t>(random.NextInt(judges))];
        if (&giver != &taker && giver.points > 0 && taker.points < 10) {
            giver.points--;
            taker.points++;
        }
    }
    for (ContestStage::Verdict& verdict : rival.verdicts) {
        verdict.mark = MarkOf(verdict.points, enough);
    }
}

// Judges who would say the same agree with one another instead.
void AvoidRepeats(std::vector<ContestStage::Verdict>& verdicts) {
    const char* last = nullptr;
    int repeats = 0;
    for (ContestStage::Verdict& verdict : verdicts) {
        if (verdict.comment == last) {
            verdict.comment = repeats++ == 0 ? "The same from me." : "I agree.";
        } else {
            last = verdict.comment;
        }
    }
}

void JudgeOwnDish(const Shop& shop, const ContestRecord& contest, ContestStage::Entrant& own,
                  int32_t enough) {
    const int32_t quality = ContestStage::QualityOf(*own.dish, contest);
    const int32_t forTen = LevelForTen.at(contest.level) * 100;
    for (size_t i = 0; i < own.verdicts.size(); i++) {
        const CharacterRecord& judge = shop.records.characters[contest.judges[i]];
        const int32_t percent = LikingPercent.at(own.dish->likings[judge.LookIndex()]);
        const int32_t points = std::clamp(percent * quality / 100 * 10 / forTen, 0, 10);
        const int row = points < enough ? 0 : points < 10 ? 3 : 6;
        const int column = percent < 100 ? 0 : percent < 120 ? 1 : 2;
        own.verdicts[i] = {points, MarkOf(points, enough),
                           Comments[static_cast<size_t>(row + column)]};
        own.total += points;
    }
    AvoidRepeats(own.verdicts);
}

}  // namespace

const ContestStage::Entrant& ContestStage::Winner() const {
    return *std::ranges::find(entrants, 0, &Entrant::place);
}

int32_t ContestStage::QualityOf(const Dish& dish, const ContestRecord& contest) {
    std::array<int32_t, DishValueCount> weights{};
    int32_t sum = 0;
    for (size_t value = 0; value < weights.size(); value++) {
        weights[value] = GameTables::ContestWeights.at(contest.categoryCodes[value]);
        sum += weights[value];
    }
    int32_t quality = 0;
    for (int value = 0; value < DishValueCount; value++) {
        const int32_t cost = Dish::LevelCost(dish.container, value, dish.levels[value]);
        const int32_t part = cost == -1 ? 0 : SafeDiv(dish.points[value] * 100, cost);
        quality += SafeDiv(weights[value] * (dish.levels[value] * 100 + part), sum);
    }
    return quality;
}

bool ContestStage::IsFarBelow(const Dish& dish, const ContestRecord& contest) {
    constexpr int32_t Near = 3;  // it would earn every third point
    return (std::ranges::max(dish.levels) + 1) * Near < LevelForTen.at(contest.level);
}

ContestStage ContestStage::Judge(const Shop& shop, const ContestRecord& contest,
                                 CharacterId presenter, const DishPtr& dish) {
    ContestStage stage;
    const size_t judges = contest.judges.size();
    const int32_t enough = PointsToPlease(contest);
    for (const ContestRecord::Entrant& rival : contest.entrants) {
        Entrant entrant{rival.character, DishOf(rival, shop.records), std::vector<Verdict>(judges),
                        rival.total, 0};
        SpreadPoints(shop.random, entrant, enough);
        stage.entrants.push_back(std::move(entrant));
    }
    Entrant own{presenter, dish, std::vector<Verdict>(judges), 0, 0};
    JudgeOwnDish(shop, contest, own, enough);
    stage.entrants.push_back(std::move(own));

    // Of equal rivals the first stands higher, and the shop above all of them.
    std::vector<Entrant*> order;
    for (Entrant& entrant : stage.entrants) {
        order.push_back(&entrant);
    }
    std::ranges::stable_sort(order, std::greater<>(), [&](const Entrant* entrant) {
        return entrant->total * 2 + (entrant == &stage.entrants.back() ? 1 : 0);
    });
    for (size_t place = 0; place < order.size(); place++) {
        order[place]->place = static_cast<int32_t>(place);
    }
    return stage;
}

}  // namespace heron
