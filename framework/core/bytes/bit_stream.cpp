/*
 * Collects bits in a pending byte that goes to the buffer once it has eight, and takes them apart
 * in the same order: the bits 1, 0, 1 are stored as 5.
 */
#include "framework/core/bytes/bit_stream.h"

namespace heron {

void BitWriter::WriteBit(int bit) {
    pending |= (bit & 1) << pendingCount;
    pendingCount++;
    if (pendingCount == 8) {
        target.Write(pending);
        pending = 0;
        pendingCount = 0;
    }
}

Bytes BitWriter::ToArray() {
    return CopyTo(0, Length() + 1);
}

Bytes BitWriter::CopyTo(size_t offset, size_t count) {
    // Bits written after this start a new byte, and each further call adds another byte.
    target.Write(pending);
    pending = 0;
    pendingCount = 0;
    return target.CopyTo(offset, count);
}

void BitWriter::Reset() {
    target.Reset();
    pending = 0;
    pendingCount = 0;
}

int BitReader::ReadBit() {
    if (byteIndex >= data.size()) {
        return -1;
    }
    const int bit = data[byteIndex] >> bitIndex & 1;
    bitIndex = (bitIndex + 1) % 8;
    byteIndex += bitIndex == 0 ? 1 : 0;
    return bit;
}

int BitReader::Skip(int count) {
    int skipped = 0;
    while (skipped < count && ReadBit() >= 0) {
        skipped++;
    }
    return skipped;
}

}  // namespace heron
