#pragma once

#include "framework/core/bytes/bytes.h"

namespace heron {

// A place to write bytes to. A new kind of target has to give only the one-byte Write.
class OutputStream {
  public:
    OutputStream() = default;
    virtual ~OutputStream() = default;
    OutputStream(const OutputStream&) = delete;
    OutputStream& operator=(const OutputStream&) = delete;

    // Writes the low 8 bits of `value`.
    virtual void Write(int value) = 0;

    virtual void Write(ByteView bytes);

    virtual void Flush() {}
    virtual void Close() {}
};

}  // namespace heron
