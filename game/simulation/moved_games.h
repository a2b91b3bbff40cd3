#pragma once

#include <utility>
#include <vector>

#include "game/simulation/saved_games.h"

namespace heron {

// Saved games on their way to another machine, as one block of bytes: a single game, or all that
// lies on this machine.
class MovedGames {
  public:
    // What the player has saved himself of one game; both games with all their saves, and what they
    // share. SavedGames::Failure when there is nothing, or when a save cannot be read.
    static Bytes PackGame(int slot);
    static Bytes PackAll();

    // What has arrived. Every game is tried before any is believed: DataFormatException or
    // StreamEndException when one of them cannot be played here.
    MovedGames(ByteView block, const World& world);

    // Puts them in the place of the saves that are here; a single game becomes the first one. Where
    // the sender had no save, the one that is here stays. After a Failure each save is either the
    // old one or the new one, and whole.
    void Install(World& world, SavedGames& savedGames) const;

  private:
    void TakeGame(int number, Bytes table, const World& world);
    void TakeIndex(Bytes table);

    std::vector<std::pair<int, Bytes>> saves;  // by their numbers in the store
    Bytes index;                               // empty when none came
};

}  // namespace heron
