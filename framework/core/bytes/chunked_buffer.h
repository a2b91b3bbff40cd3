#pragma once

#include <array>
#include <memory>
#include <vector>

#include "framework/core/bytes/output_stream.h"

namespace heron {

// Collects bytes in pieces of 256, so that growing never moves what is already written.
class ChunkedBuffer : public OutputStream {
  public:
    void Write(int value) override;
    void Write(ByteView bytes) override;

    size_t Length() const { return length; }

    // Everything written, or `count` bytes from `offset` on, as far as there are any.
    Bytes ToArray() const { return CopyTo(0, length); }
    Bytes CopyTo(size_t offset, size_t count) const;

    void Reset() { length = 0; }  // forgets the bytes and keeps the memory for the next ones

  private:
    static constexpr size_t ChunkSize = 256;
    std::vector<std::unique_ptr<std::array<uint8_t, ChunkSize>>> chunks;
    size_t length = 0;
};

}  // namespace heron
