#pragma once

#include "game/characters/shop.h"

namespace heron {

// What points do for a dish that is being invented.
struct Development {
    int32_t grade = 0;        // 0 to 120: where between the lowest and the highest forecast it ends
    int32_t amountShare = 0;  // how much of the grade the points have brought
    int32_t mainGain = 0;     // for the dish's best value,
    int32_t secondGain = 0;   // and for its second best
};

// `ideas` is the score of the developers. A part of the gain is chance.
Development ComputeDevelopment(RandomSource& random, const GrowthRecord& ingredient, bool inSeason,
                               int32_t ideas, int32_t points);

// The grade alone, which chance does not change.
int32_t DevelopmentGrade(const GrowthRecord& ingredient, bool inSeason, int32_t ideas,
                         int32_t points);

// "Burnt" to "Perfect", and which of these nine it is, from 0.
const char* DevelopmentGradeText(int32_t grade);
int32_t DevelopmentGradeStep(int32_t grade);

}  // namespace heron
