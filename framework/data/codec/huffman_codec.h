#pragma once

#include <optional>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Compresses bytes by giving frequent ones shorter codes. The tree of codes travels in front of
// them: an int32 number of bits, then the bits, lowest first in each byte. Stored data depend on
// every rule by which the tree is built. Empty data stay empty.
class HuffmanCodec {
  public:
    // Before compression. A few bytes from a server shall not fill the memory.
    static constexpr size_t MostBytes = 16 << 20;

    // std::invalid_argument for more than MostBytes.
    static Bytes Compress(ByteView data);
    // None when that would not be shorter, or is too much.
    static std::optional<Bytes> CompressIfSmaller(ByteView data);

    // DataFormatException when `data` are no compressed data, or hold more than MostBytes.
    static Bytes Decompress(ByteView data);
};

}  // namespace heron
