#pragma once

namespace heron {

// The version of the game, as saved data and the game's server know it.
inline constexpr int GameVersion = 225;

}  // namespace heron
