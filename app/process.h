#pragma once

namespace heron {

// What the program needs before it opens anything, wherever it was started from. A standard stream
// that is closed leads nowhere from now on: else a saved game or the display would get its number,
// and then the log. A write that finds no reader or no room fails, and does not end the program.
void PrepareProcess();

}  // namespace heron
