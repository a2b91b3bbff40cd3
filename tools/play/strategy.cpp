#include "tools/play/strategy.h"

#include <algorithm>

namespace heron {

const std::vector<Strategy>& Strategies() {
    static const std::vector<Strategy> all = {
        {"idle", "does nothing", true, {}},
        {"modest",
         "builds a little, invents two dishes a year, saves",
         false,
         {.reserve = 150000,
          .keptPercent = 20,
          .mostSteps = 5,
          .mostStaff = 2,
          .dishesAYear = 2,
          .pointsInDish = 10,
          .trains = true,
          .competes = true}},
        {"good",
         "invests in dishes, people and guests",
         false,
         {.reserve = 60000,
          .mostSteps = 99,
          .mostStaff = 9,
          .dishesAYear = 4,
          .pointsInDish = 10,
          .usesGoods = true,
          .trains = true,
          .competes = true}},
    };
    return all;
}

const Strategy* FindStrategy(std::string_view name) {
    const auto found = std::ranges::find(Strategies(), name, &Strategy::name);
    return found == Strategies().end() ? nullptr : &*found;
}

}  // namespace heron
