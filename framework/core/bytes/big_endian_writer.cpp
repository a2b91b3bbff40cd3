/*
 * Splits numbers into bytes, highest first, through WriteNumber, and hands them to the wrapped
 * stream. Negative values are widened with their sign and the surplus high bytes are dropped, so
 * -2 as a short becomes FF FE.
 */
#include "framework/core/bytes/big_endian_writer.h"

#include <array>
#include <bit>
#include <stdexcept>

#include "framework/core/text/save_texts.h"

namespace heron {

void BigEndianWriter::WriteBoolean(bool value) {
    WriteNumber(value ? 1 : 0, 1);
}
void BigEndianWriter::WriteByte(int value) {
    WriteNumber(static_cast<uint64_t>(value), 1);
}
void BigEndianWriter::WriteShort(int value) {
    WriteNumber(static_cast<uint64_t>(value), 2);
}
void BigEndianWriter::WriteInt(int32_t value) {
    WriteNumber(static_cast<uint64_t>(value), 4);
}
void BigEndianWriter::WriteLong(int64_t value) {
    WriteNumber(static_cast<uint64_t>(value), 8);
}
void BigEndianWriter::WriteFloat(float value) {
    WriteInt(std::bit_cast<int32_t>(value));
}
void BigEndianWriter::WriteDouble(double value) {
    WriteLong(std::bit_cast<int64_t>(value));
}

void BigEndianWriter::WriteString(std::string_view text) {
    // Comes before the collecting and the writes, so a refused text has no effect on either.
    if (text.size() > 0xFFFF) {
        throw std::invalid_argument("text too long: its length takes 16 bits");
    }
    SaveTexts::CollectOnWrite(text);
    WriteShort(static_cast<int>(text.size()));
    Write(AsBytes(text));
}

void BigEndianWriter::WriteNumber(uint64_t number, int size) {
    std::array<uint8_t, 8> bytes;
    const auto used = std::span(bytes).first(static_cast<size_t>(size));
    // Fills from the end, as the lowest byte is taken off first: 0x0102 in two bytes sets 02, then
    // 01.
    for (size_t i = used.size(); i > 0; i--) {
        used[i - 1] = static_cast<uint8_t>(number);
        number >>= 8;
    }
    Write(used);
}

}  // namespace heron
