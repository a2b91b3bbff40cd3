/*
 * Works out what a dish being invented gains from the developers' ideas and the points spent.
 * ScoreOf weighs both against the ingredient's difficulty, GradeOf turns the score into a grade,
 * and ComputeDevelopment adds the gains, where chance comes in. DevelopmentGrade takes the same
 * path to the grade but draws no random number.
 */
#include "game/simulation/development.h"

#include <algorithm>

#include "framework/core/maths/math_util.h"
#include "framework/core/maths/motion_curve.h"
#include "game/data/growth_record.h"

namespace heron {

namespace {

constexpr std::array<int32_t, 6> Difficulties = {40, 60, 90, 130, 180, 240};

// Three stretches that meet: scores from 0 to 20 give 0 to 50, those up to 70 give up to 100, and
// the last ten up to 120.
int32_t GradeOf(int32_t score) {
    if (score < 20) {
        return MotionCurve::EaseInt(0, 50, 20, score, 0);
    }
    return score <= 70 ? MotionCurve::EaseInt(50, 100, 50, score - 20, 0)
                       : 100 + MotionCurve::EaseInt(0, 20, 10, score - 70, 0);
}

int32_t SeasonPercent(bool inSeason) {
    return inSeason ? 110 : 100;
}

// What the developers and the points bring together, and the developers alone.
struct Score {
    int32_t total;
    int32_t bySkill;
};

Score ScoreOf(const GrowthRecord& ingredient, bool inSeason, int32_t ideas, int32_t points) {
    constexpr int32_t MostScore = 80;
    const int32_t difficulty = Difficulties.at(ingredient.difficulty);
    // Above 20, points count half. On the lowest difficulty and out of season, 80 points give 80 *
    // 20 / 40 = 40, which becomes 30; 60 ideas give 60 * 30 / 40 = 45, so the total is 75.
    int32_t byPoints = points * SeasonPercent(inSeason) / 100 * 20 / difficulty;
    byPoints = byPoints > 20 ? 20 + (byPoints - 20) / 2 : byPoints;
    const int32_t bySkill =
        std::min(ideas * SeasonPercent(inSeason) / 100 * 30 / difficulty, MostScore);
    return {std::min(byPoints + bySkill, MostScore), bySkill};
}

}  // namespace

int32_t DevelopmentGrade(const GrowthRecord& ingredient, bool inSeason, int32_t ideas,
                         int32_t points) {
    return GradeOf(ScoreOf(ingredient, inSeason, ideas, points).total);
}

Development ComputeDevelopment(RandomSource& random, const GrowthRecord& ingredient, bool inSeason,
                               int32_t ideas, int32_t points) {
    const int32_t season = SeasonPercent(inSeason);
    const int32_t skill = ideas * season / 100;
    const int32_t amount = points * season / 100;
    const auto [score, bySkill] = ScoreOf(ingredient, inSeason, ideas, points);
    const int32_t grade = GradeOf(score);
    // The part of the grade that the points brought, such as 30 of a score of 75. The score can be
    // 0, hence SafeDiv.
    const int32_t amountShare = SafeDiv(grade * (score - bySkill), score);

    const int32_t luck = random.NextInt(skill / 20 + 2);
    const int32_t paid = amount > 154 ? 30 + (amount / 5 - 30) / 2 : amount / 5;
    const int32_t bonus = paid * season / 100;
    // The second value gains only when the points added nothing to the grade, for instance because
    // the ideas alone reached the highest score.
    return {grade, amountShare, std::max(1, skill / 10 + luck + 2 + bonus),
            amountShare == 0 ? std::max(1, bonus) : 0};
}

const char* DevelopmentGradeText(int32_t grade) {
    constexpr std::array<const char*, 9> Texts = {"Burnt", "Odd",   "Plain",    "Fair",   "Good",
                                                  "Fine",  "Great", "Splendid", "Perfect"};
    return Texts.at(static_cast<size_t>(DevelopmentGradeStep(grade)));
}

int32_t DevelopmentGradeStep(int32_t grade) {
    // The lowest grade of each step: 80 lies in step 6, "Great".
    constexpr std::array<int32_t, 9> From = {0, 10, 20, 30, 40, 60, 75, 90, 101};
    return std::max(0, IndexOfThreshold(From, grade));
}

}  // namespace heron
