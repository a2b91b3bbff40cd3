#pragma once

#include <cstdio>
#include <cstdlib>

namespace heron {

// Ends the program when something does not hold.
inline void Expect(bool holds, const char* what) {
    if (!holds) {
        std::fprintf(stderr, "does not hold: %s\n", what);
        std::abort();
    }
}

}  // namespace heron
