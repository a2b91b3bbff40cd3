#include "framework/core/maths/weighted_pick.h"

#include <numeric>

namespace heron {

int WeightedPick(RandomSource& random, const std::vector<int32_t>& weights) {
    const int32_t sum = std::accumulate(weights.begin(), weights.end(), 0);
    if (sum <= 0) {
        return -1;
    }
    int32_t rest = random.NextInt(sum);
    int index = 0;
    while (rest >= weights[index]) {
        rest -= weights[index++];
    }
    return index;
}

}  // namespace heron
