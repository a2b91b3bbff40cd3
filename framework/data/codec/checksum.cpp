/*
 * Puts a 32-bit checksum in front of data and takes it off again. AddTo and CheckAndStrip agree on
 * the frame through FrameSize and Compute, which passes its bytes to Update.
 */
#include "framework/data/codec/checksum.h"

#include <array>
#include <utility>

#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/byte_order.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

constexpr size_t FrameSize = sizeof(int64_t);

// Entry n is the usual table's entry 255 - n, which takes the complement of each byte.
constexpr std::array<uint32_t, 256> Table = [] {
    std::array<uint32_t, 256> table{};
    for (uint32_t n = 0; n < table.size(); n++) {
        uint32_t entry = n;
        for (int bit = 0; bit < 8; bit++) {
            // n and 255 - n differ in eight low ones, and each shift drops one, so both reach the
            // same entry although the test here is for even.
            entry = entry >> 1 ^ (entry % 2 == 0 ? 0xEDB88320u : 0);
        }
        table[n] = entry;
    }
    return table;
}();

}  // namespace

uint32_t Checksum::Update(uint32_t value, ByteView data) {
    for (const uint8_t byte : data) {
        value = Table[(byte ^ value) & 0xFF] ^ value >> 8;
    }
    return value;
}

Bytes Checksum::AddTo(ByteView data) {
    ByteWriter framed(FrameSize + data.size());
    framed.Write(ByteOrder::GetBytes<int64_t>(Compute(data)));
    framed.Write(data);
    return std::move(framed).ToArray();
}

Bytes Checksum::CheckAndStrip(ByteView framed) {
    if (framed.size() < FrameSize) {
        throw DataFormatException("the data are too short for a checksum");
    }
    const ByteView data = framed.subspan(FrameSize);
    // Compared as int64_t, so the four high bytes must be zero too. Eight zero bytes pass as empty
    // data, whose checksum is 0.
    if (ByteOrder::To<int64_t>(framed) != Compute(data)) {
        throw DataFormatException("the data do not match their checksum");
    }
    return {data.begin(), data.end()};
}

}  // namespace heron
