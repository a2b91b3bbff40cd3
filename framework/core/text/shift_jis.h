#pragma once

#include <string>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Reads text in the old Japanese double-byte encoding.
class ShiftJis {
  public:
    // Never fails: a code without a character gives U+FFFD. A first half at the very end is
    // dropped.
    static std::string Decode(ByteView bytes);
};

}  // namespace heron
