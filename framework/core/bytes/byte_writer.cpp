/*
 * Appends bytes to a growing buffer in memory, which can be taken out or decoded as UTF-8 text.
 */
#include "framework/core/bytes/byte_writer.h"

#include <utility>

#include "framework/core/text/utf8.h"

namespace heron {

ByteWriter::ByteWriter(size_t capacity) {
    buffer.reserve(capacity);
}

void ByteWriter::Write(int value) {
    buffer.push_back(static_cast<uint8_t>(value));
}

void ByteWriter::Write(ByteView bytes) {
    buffer.insert(buffer.end(), bytes.begin(), bytes.end());
}

Bytes ByteWriter::ToArray() && {
    // Hands the bytes over and leaves the buffer empty.
    return std::exchange(buffer, {});
}

std::string ByteWriter::ToUtf8String() const {
    return Utf8::Decode(buffer);
}

void ByteWriter::Reset() {
    buffer = {};
}

}  // namespace heron
