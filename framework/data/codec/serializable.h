#pragma once

#include "framework/core/bytes/input_stream.h"
#include "framework/core/bytes/output_stream.h"

namespace heron {

// An object that knows how to store itself. Read takes exactly what Write gave.
class ISerializable {
  public:
    virtual ~ISerializable() = default;
    virtual void Write(OutputStream& out) const = 0;
    virtual void Read(InputStream& in) = 0;
};

}  // namespace heron
