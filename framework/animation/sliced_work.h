#pragma once

#include <functional>

namespace heron {

// Calls step(0), step(1) and so on until one answers false. The steps run on the main thread, for
// no longer than `budgetMs` at a stretch, so that the game's frames go on meanwhile; the caller
// waits. Errors of a step come back to the caller.
void RunSlicedOnMainThread(int budgetMs, const std::function<bool(int position)>& step);

}  // namespace heron
