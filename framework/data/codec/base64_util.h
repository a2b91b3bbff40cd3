#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Bytes as plain text: the usual alphabet with + and /, filled up with = to groups of four.
class Base64Util {
  public:
    static std::string Encode(ByteView bytes);
    static std::string EncodeString(std::string_view text) { return Encode(AsBytes(text)); }

    // None when the text is no Base64. Blanks and line ends do not count.
    static std::optional<Bytes> Decode(std::string_view text);
};

}  // namespace heron
