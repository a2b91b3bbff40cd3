#pragma once

#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Data as a text that can be sent by mail or pasted: compressed, behind a checksum, scrambled with
// FrameworkConfig::envelopeKey, as Base64. It finds damage, not forgery: check what comes out.
class SecureText {
  public:
    static std::string Encode(ByteView data);

    // DataFormatException when the text was not made by Encode with the same key.
    static Bytes Decode(std::string_view text);
};

}  // namespace heron
