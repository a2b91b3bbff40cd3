#pragma once

#include "framework/core/bytes/bytes.h"

namespace heron {

// Saved games by damaged bytes; each is played on when the World takes it.
void ReadSavedGame(ByteView data);     // all of it
void ReadSavedSection(ByteView data);  // of a good game, one section
void ReadChangedGame(ByteView data);   // of a good game, some numbers and bytes
void ReadMovedGames(ByteView data);    // a block of them, as it comes from another machine

}  // namespace heron
