/*
 * Serves reads from a view of memory and a position in it. The methods keep the position between 0
 * and the size, so the subtraction in Available cannot wrap around.
 */
#include "framework/core/bytes/byte_reader.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace heron {

ByteReader::ByteReader(ByteView bytes) : data(bytes) {}

// The view is taken from the member after the move, so owned must stay declared before data.
ByteReader::ByteReader(Bytes&& bytes) : owned(std::move(bytes)), data(owned) {}

ByteReader::ByteReader(ByteView bytes, size_t offset, size_t count) {
    // Subtracting avoids a sum of offset and count, which could wrap around.
    if (offset > bytes.size() || count > bytes.size() - offset) {
        throw std::out_of_range("a part that lies outside the data");
    }
    data = bytes.subspan(offset, count);
}

int ByteReader::Read() {
    return position < data.size() ? data[position++] : -1;
}

int64_t ByteReader::Read(std::span<uint8_t> target) {
    // An empty target at the end gets 0, not -1.
    if (position == data.size() && !target.empty()) {
        return -1;
    }
    const size_t count = std::min(target.size(), data.size() - position);
    std::copy_n(data.begin() + static_cast<std::ptrdiff_t>(position), count, target.begin());
    position += count;
    return static_cast<int64_t>(count);
}

int64_t ByteReader::Skip(int64_t count) {
    // A negative count becomes 0, so skipping does not go back.
    const int64_t skipped = std::clamp<int64_t>(count, 0, Available());
    position += static_cast<size_t>(skipped);
    return skipped;
}

int64_t ByteReader::Available() const {
    return static_cast<int64_t>(data.size() - position);
}

int64_t ByteReader::GetPosition() const {
    return static_cast<int64_t>(position);
}

void ByteReader::SetPosition(int64_t target) {
    if (target < 0 || static_cast<uint64_t>(target) > data.size()) {
        throw std::out_of_range("position outside the data");
    }
    position = static_cast<size_t>(target);
}

}  // namespace heron
