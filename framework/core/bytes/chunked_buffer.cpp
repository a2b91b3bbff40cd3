#include "framework/core/bytes/chunked_buffer.h"

#include <algorithm>

namespace heron {

void ChunkedBuffer::Write(int value) {
    const auto byte = static_cast<uint8_t>(value);
    Write(ByteView(&byte, 1));
}

void ChunkedBuffer::Write(ByteView bytes) {
    while (!bytes.empty()) {
        const size_t position = length % ChunkSize;
        if (length / ChunkSize == chunks.size()) {
            chunks.push_back(std::make_unique<std::array<uint8_t, ChunkSize>>());
        }
        const size_t count = std::min(bytes.size(), ChunkSize - position);
        std::copy_n(bytes.begin(), count, chunks[length / ChunkSize]->begin() + position);
        length += count;
        bytes = bytes.subspan(count);
    }
}

Bytes ChunkedBuffer::CopyTo(size_t offset, size_t count) const {
    count = std::min(count, length - std::min(offset, length));
    Bytes copy;
    copy.reserve(count);
    while (copy.size() < count) {
        const size_t from = offset + copy.size();
        const auto chunk = ByteView(*chunks[from / ChunkSize]).subspan(from % ChunkSize);
        const auto part = chunk.first(std::min(chunk.size(), count - copy.size()));
        copy.insert(copy.end(), part.begin(), part.end());
    }
    return copy;
}

}  // namespace heron
