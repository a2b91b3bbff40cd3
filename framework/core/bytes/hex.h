#pragma once

#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Bytes as text, two hexadecimal digits each.
class Hex {
  public:
    static std::string Encode(ByteView bytes);  // in lower case

    // Spaces may stand between the bytes. Anything else is std::invalid_argument.
    static Bytes Decode(std::string_view text);
};

}  // namespace heron
