#pragma once

#include <cstdint>
#include <functional>

namespace uikit {

// The one loop in which the main thread waits for a person. The game stands still meanwhile, under
// its last whole picture; calls of other threads are served.
class RunLoop {
  public:
    // Returns when `done` answers true, or after `ms` of the engine's clock.
    static void RunFor(int64_t ms, const std::function<bool()>& done);
};

}  // namespace uikit
