#include "framework/core/bytes/output_stream.h"

namespace heron {

void OutputStream::Write(ByteView bytes) {
    for (const uint8_t byte : bytes) {
        Write(static_cast<int>(byte));
    }
}

}  // namespace heron
