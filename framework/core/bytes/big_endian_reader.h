#pragma once

#include <string>

#include "framework/core/bytes/stream_wrapper.h"

namespace heron {

// Reads numbers with their highest byte first from another stream, which must outlive it. What
// InputStream offers goes straight to that stream, so both can be used in turn. Every typed read
// takes all its bytes or throws StreamEndException.
class BigEndianReader : public StreamWrapper {
  public:
    using StreamWrapper::StreamWrapper;

    bool ReadBoolean();  // everything but 0 is true
    int8_t ReadByte();
    uint8_t ReadUnsignedByte();
    int16_t ReadShort();
    uint16_t ReadUnsignedShort();
    int32_t ReadInt();
    int32_t ReadIntLittleEndian();
    int64_t ReadLong();
    float ReadFloat();
    double ReadDouble();

    // UTF-8 behind an unsigned 16-bit count of its bytes. These are not the strings of
    // BinarySerializer, whose count has 32 bits.
    std::string ReadString();

  private:
    uint64_t ReadNumber(int size);
};

}  // namespace heron
