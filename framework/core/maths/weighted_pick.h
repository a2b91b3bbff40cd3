#pragma once

#include <cstdint>
#include <vector>

#include "framework/core/maths/random_source.h"

namespace heron {

// An index, each as likely as its weight; -1, without drawing, when there is no weight at all.
int WeightedPick(RandomSource& random, const std::vector<int32_t>& weights);

}  // namespace heron
