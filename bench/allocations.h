#pragma once

#include <cstdint>

namespace bench {

// How often this program has asked for memory so far.
int64_t Allocations();

}  // namespace bench
