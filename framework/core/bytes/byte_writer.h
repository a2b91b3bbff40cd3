#pragma once

#include <string>

#include "framework/core/bytes/output_stream.h"

namespace heron {

// Collects bytes in memory. It stays open: Close does nothing.
class ByteWriter : public OutputStream {
  public:
    ByteWriter() = default;
    explicit ByteWriter(size_t capacity);  // makes room for so many bytes at once

    void Write(int value) override;
    void Write(ByteView bytes) override;

    size_t Size() const { return buffer.size(); }

    // Everything written so far. `std::move(writer).ToArray()` hands the bytes over without a copy.
    Bytes ToArray() const& { return buffer; }
    Bytes ToArray() &&;
    std::string ToUtf8String() const;  // broken UTF-8 becomes U+FFFD

    void Reset();  // empties the writer and gives its memory back

  private:
    Bytes buffer;
};

}  // namespace heron
