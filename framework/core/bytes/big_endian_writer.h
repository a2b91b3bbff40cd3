#pragma once

#include <string_view>

#include "framework/core/bytes/stream_wrapper.h"

namespace heron {

// Writes what BigEndianReader reads, into another stream, which must outlive it. Both can be
// written to in turn. After Close every operation throws StreamException.
class BigEndianWriter : public OutputWrapper {
  public:
    using OutputWrapper::OutputWrapper;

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
    void WriteNumber(uint64_t number, int size);
};

}  // namespace heron
