#pragma once

#include <map>

#include "game/simulation/saved_games.h"

namespace heron {

// Saved games on their way to another machine, as one block of bytes: a single game, or all that
// lies on this machine.
class MovedGames {
  public:
    // The newest save of one game; both games with all their saves, and what they share.
    // SavedGames::Failure when there is nothing, or when a save cannot be read.
    static Bytes PackGame(const SaveIndex& index, int slot);
    static Bytes PackAll();

    // What has arrived. Every game is tried before any is believed: DataFormatException or
    // StreamEndException when one of them cannot be played here.
    MovedGames(ByteView block, const World& world);

    // What the sender's list of games would say of it. A single game becomes the first one.
    const SaveIndex& Index() const { return index; }
    void LeaveOut(int slot);

    // Gives each game its place here, and joins what all games share. Where none has come, the one
    // that is here stays. After a Failure each place holds its old shop or the new one, and whole.
    void Install(World& world, SavedGames& savedGames);

  private:
    void TakeGame(int slot, bool isAutomatic, ByteView table, const World& world);
    void TakeIndex(ByteView table);
    void DropSave(int slot, bool isAutomatic);

    std::map<int, DataTable> saves;  // by their numbers in the store
    SaveIndex index;
    bool hasIndex = false;  // it has come, too, and is more than a list of the saves
};

}  // namespace heron
