#pragma once

#include <cstdint>

namespace heron {

// Whoever clicks twice or presses on and on has not seen yet what has come up meanwhile. Whatever
// would cost him something there waits until he can have looked.
struct Haste {
    static constexpr int64_t PressMs = 250;      // from press to press; who looks takes longer
    static constexpr int64_t LookMs = 300;       // at what is new
    static constexpr int64_t SlowClickMs = 500;  // from the first to the second of a slow pair
};

}  // namespace heron
