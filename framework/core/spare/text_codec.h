#pragma once

#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Turns bytes of a named encoding into text.
class TextCodec {
  public:
    // `encoding` is a name such as "UTF-8", "Shift_JIS" or "EUC-JP", in any case. An unknown name
    // and bytes that do not fit the encoding are std::invalid_argument.
    static std::string Decode(ByteView bytes, std::string_view encoding);
};

}  // namespace heron
