#pragma once

#include "framework/core/bytes/bytes.h"

namespace heron {

// The checksum that guards saves, resources and texts that leave the program: a CRC-32 over the
// complement of every byte. It finds damage, not forgery.
class Checksum {
  public:
    static uint32_t Compute(ByteView data) { return ~Update(~0u, data); }

    // For data that come in pieces: starts from ~0u, goes on from what it answered for the piece
    // before, and in the end stands for its complement.
    static uint32_t Update(uint32_t value, ByteView data);

    // The data behind their checksum, which takes 8 bytes.
    static Bytes AddTo(ByteView data);

    // The data without their checksum. DataFormatException when it is missing or differs.
    static Bytes CheckAndStrip(ByteView framed);
};

}  // namespace heron
