#pragma once

#include <cstdint>

#include "framework/core/bytes/bytes.h"
#include "game/screens/base/screen_context.h"

namespace heron {

class OnlineService;
class ProgressRecord;

// What the player's account on the web counts; ProgressRecord keeps it and tells the server.

// Sets a counter, and shows the player what it has come to.
void TellCount(const ScreenContext& context, ProgressRecord& progress, int32_t number,
               int32_t count);

// What a counter is worth to the account, from 0 to 100 of it.
enum class CountScale { Points, Coins };
int32_t ValueOfCount(int32_t count, CountScale scale);

// In place of all that, for an account which is to hear nothing. The player's data remember it.
Bytes MakeEmptyProgress(OnlineService& online);

}  // namespace heron
