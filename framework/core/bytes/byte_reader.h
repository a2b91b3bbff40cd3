#pragma once

#include "framework/core/bytes/bytes.h"
#include "framework/core/bytes/input_stream.h"

namespace heron {

// Reads bytes that lie in memory. Bytes that are moved in belong to the reader; a view must outlive
// it.
class ByteReader : public InputStream {
  public:
    explicit ByteReader(ByteView bytes);
    explicit ByteReader(Bytes&& bytes);
    // Only a part of them; std::out_of_range when they have no such part.
    ByteReader(ByteView bytes, size_t offset, size_t count);

    int Read() override;
    int64_t Read(std::span<uint8_t> target) override;
    int64_t Skip(int64_t count) override;
    int64_t Available() const override;

    bool CanSeek() const override { return true; }
    int64_t GetPosition() const override;
    void SetPosition(int64_t position) override;  // std::out_of_range outside the data

  private:
    Bytes owned;
    ByteView data;
    size_t position = 0;
};

}  // namespace heron
