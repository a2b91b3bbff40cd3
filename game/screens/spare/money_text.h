#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace heron {

// An amount of money in a text of its own, with a unit behind it: "1,234 G".
class MoneyText {
  public:
    // Outside Japanese this one is counted in tenths, which have a sign of their own.
    static constexpr std::string_view BaseUnit = "G";

    static std::string Format(int64_t amount, std::string_view unit = {}, bool isGrouped = true);
};

}  // namespace heron
