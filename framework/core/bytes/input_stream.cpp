#include "framework/core/bytes/input_stream.h"

#include <string>

#include "framework/core/bytes/stream_exception.h"

namespace heron {

int64_t InputStream::Read(std::span<uint8_t> target) {
    int64_t placed = 0;
    for (uint8_t& slot : target) {
        const int byte = Read();
        if (byte < 0) {
            return placed > 0 ? placed : -1;
        }
        slot = static_cast<uint8_t>(byte);
        placed++;
    }
    return placed;
}

void InputStream::ReadFully(std::span<uint8_t> target) {
    size_t placed = 0;
    while (placed < target.size()) {
        const int64_t count = Read(target.subspan(placed));
        if (count <= 0) {
            throw StreamEndException("the data ended after " + std::to_string(placed) + " of " +
                                     std::to_string(target.size()) + " bytes");
        }
        placed += static_cast<size_t>(count);
    }
}

int64_t InputStream::Skip(int64_t count) {
    int64_t skipped = 0;
    while (skipped < count && Read() >= 0) {
        skipped++;
    }
    return skipped;
}

void InputStream::Mark() {
    if (CanSeek()) {
        markPosition = GetPosition();
    }
}

void InputStream::Reset() {
    SetPosition(markPosition);
}

int64_t InputStream::GetPosition() const {
    throw StreamException("this stream has no position");
}

void InputStream::SetPosition(int64_t) {
    throw StreamException("this stream cannot seek");
}

}  // namespace heron
