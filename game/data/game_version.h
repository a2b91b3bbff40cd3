#pragma once

#include <string>

namespace heron {

// The version of the game, as saved data and the game's server know it.
inline constexpr int GameVersion = 225;

// The same for people: "2.25".
inline std::string GameVersionText() {
    const std::string digits = std::to_string(GameVersion);
    return digits.substr(0, digits.size() - 2) + "." + digits.substr(digits.size() - 2);
}

}  // namespace heron
