#include "tools/play/strategy.h"

#include <algorithm>

namespace heron {

namespace {

constexpr int32_t Always = 15;
constexpr Ambition Good = {.reserve = 60000,
                           .mostSteps = 99,
                           .mostStaff = 9,
                           .dishesAYear = 4,
                           .pointsInDish = 10,
                           .usesGoods = true,
                           .trains = true,
                           .competes = true};

}  // namespace

const std::vector<Strategy>& Strategies() {
    static const std::vector<Strategy> all = {
        {"idle", "does nothing", 0, {}},
        {"modest",
         "builds a little, invents two dishes a year, saves",
         Always,
         {.reserve = 150000,
          .keptPercent = 20,
          .mostSteps = 5,
          .mostStaff = 2,
          .dishesAYear = 2,
          .pointsInDish = 10,
          .trains = true,
          .competes = true}},
        {"good", "invests in dishes, people and guests", Always, Good},
        {"tired", "plays well for eleven years, then does nothing", 11, Good},
    };
    return all;
}

const Strategy* FindStrategy(std::string_view name) {
    const auto found = std::ranges::find(Strategies(), name, &Strategy::name);
    return found == Strategies().end() ? nullptr : &*found;
}

}  // namespace heron
