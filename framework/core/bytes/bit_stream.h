#pragma once

#include "framework/core/bytes/bytes.h"
#include "framework/core/bytes/chunked_buffer.h"

namespace heron {

// Packs single bits into bytes, the lowest bit first.
class BitWriter {
  public:
    void WriteBit(int bit);  // its lowest bit counts

    // Writes the byte that is being filled, also when it has no bits yet, and returns all bytes:
    // so there is always one byte more than there are full ones.
    Bytes ToArray();
    Bytes CopyTo(size_t offset, size_t count);  // the same for a part of them

    size_t Length() const { return target.Length(); }  // bytes written
    void Reset();

  private:
    ChunkedBuffer target;
    int pending = 0;
    int pendingCount = 0;
};

// Reads them back. The bytes must outlive the reader.
class BitReader {
  public:
    explicit BitReader(ByteView bytes) : data(bytes) {}

    int ReadBit();        // 0 or 1, or -1 at the end
    int Skip(int count);  // returns how many bits there were

  private:
    ByteView data;
    size_t byteIndex = 0;
    int bitIndex = 0;
};

}  // namespace heron
