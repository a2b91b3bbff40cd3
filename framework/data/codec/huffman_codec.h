#pragma once

#include "framework/core/bytes/bytes.h"

namespace heron {

// Compresses bytes by giving frequent ones shorter codes. The tree of codes travels in front of
// them: an int32 number of bits, then the bits, lowest first in each byte. Stored data depend on
// every rule by which the tree is built. Empty data stay empty.
class HuffmanCodec {
  public:
    // std::invalid_argument for data whose bits cannot be counted in 31 bits (some 256 MB).
    static Bytes Compress(ByteView data);

    // DataFormatException when `data` are no compressed data.
    static Bytes Decompress(ByteView data);
};

}  // namespace heron
