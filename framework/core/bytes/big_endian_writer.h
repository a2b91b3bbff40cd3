#pragma once

#include <string_view>

#include "framework/core/bytes/output_stream.h"

namespace heron {

// Writes what BigEndianReader reads, into another stream, which must outlive it. Both can be
// written to in turn. After Close every operation throws StreamException.
class BigEndianWriter : public OutputStream {
  public:
    explicit BigEndianWriter(OutputStream& stream) : target(&stream) {}

    void Write(int value) override;
    void Write(ByteView bytes) override;
    void Flush() override;
    void Close() override;  // closes the other stream too

    void WriteBoolean(bool value);
    void WriteByte(int value);   // the low 8 bits
    void WriteShort(int value);  // the low 16 bits
    void WriteInt(int32_t value);
    void WriteLong(int64_t value);
    void WriteFloat(float value);
    void WriteDouble(double value);

    // std::invalid_argument, and nothing written, for more than 65535 bytes of UTF-8.
    void WriteString(std::string_view text);

  private:
    OutputStream& GetTarget() const;
    void WriteNumber(uint64_t number, int size);

    OutputStream* target;
};

}  // namespace heron
