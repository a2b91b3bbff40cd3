#pragma once

#include <string_view>
#include <vector>

#include "tools/play/manager.h"

namespace heron {

// A way to run a shop, for balancing.
struct Strategy {
    const char* name;
    const char* plan;
    int32_t activeYears;  // afterwards he only looks on
    Ambition ambition;
};

const std::vector<Strategy>& Strategies();
const Strategy* FindStrategy(std::string_view name);  // null when there is none

}  // namespace heron
