#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>

namespace heron {

// The time in milliseconds as the game's server has it. Until the server has told its time this is
// the program's own clock. Afterwards it goes on by itself: never backwards, and by a second at
// most when the machine's clock jumps or the program was asleep. May be called from any thread.
class ServerClock {
  public:
    static int64_t Now();

    // Sets the clock; it then advances every `tickMs`.
    static void SetServerTime(int64_t time, int tickMs);

    // Back to the program's own clock. Returns when its threads have ended.
    static void Stop();

    // Asks the server for its time; runs on a worker. An error lets the clock try again later,
    // Refused ends it.
    using Source = std::function<int64_t()>;
    struct Refused : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    static void SetSource(Source source);

    // Sets the clock anew in the background. Does nothing before the first SetServerTime, after
    // Stop, or while it is at it already.
    static void RequestSync();
};

}  // namespace heron
