#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// Texts that are not to be read at a glance, as a list of numbers. For developers, who write them
// into the game's server; it protects nothing.
class HiddenText {
  public:
    static std::string Encode(std::string_view text);  // empty unless debugDialogs is on

    // std::invalid_argument for numbers that were not made by Encode.
    static std::string Decode(const std::vector<int32_t>& numbers);
};

}  // namespace heron
