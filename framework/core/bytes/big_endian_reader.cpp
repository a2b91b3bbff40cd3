/*
 * Builds the numeric reads on ReadNumber, which joins a fixed number of bytes into an unsigned
 * number; the callers then narrow it or reinterpret its bits. Signs come back through the
 * narrowing cast: the bytes FF FE are 65534 as an unsigned short and -2 as a short.
 */
#include "framework/core/bytes/big_endian_reader.h"

#include <array>
#include <bit>

#include "framework/core/text/save_texts.h"
#include "framework/core/text/utf8.h"

namespace heron {

bool BigEndianReader::ReadBoolean() {
    return ReadNumber(1) != 0;
}
int8_t BigEndianReader::ReadByte() {
    return static_cast<int8_t>(ReadNumber(1));
}
uint8_t BigEndianReader::ReadUnsignedByte() {
    return static_cast<uint8_t>(ReadNumber(1));
}
int16_t BigEndianReader::ReadShort() {
    return static_cast<int16_t>(ReadNumber(2));
}
uint16_t BigEndianReader::ReadUnsignedShort() {
    return static_cast<uint16_t>(ReadNumber(2));
}
int32_t BigEndianReader::ReadInt() {
    return static_cast<int32_t>(ReadNumber(4));
}
int64_t BigEndianReader::ReadLong() {
    return static_cast<int64_t>(ReadNumber(8));
}
float BigEndianReader::ReadFloat() {
    return std::bit_cast<float>(ReadInt());
}
double BigEndianReader::ReadDouble() {
    return std::bit_cast<double>(ReadLong());
}

int32_t BigEndianReader::ReadIntLittleEndian() {
    const auto number = static_cast<uint32_t>(ReadNumber(4));
    // Turns around the number that was read highest byte first: the bytes 01 02 03 04 arrive as
    // 0x01020304 and leave as 0x04030201.
    return static_cast<int32_t>(number << 24 | (number & 0xFF00) << 8 | (number >> 8 & 0xFF00) |
                                number >> 24);
}

std::string BigEndianReader::ReadString() {
    Bytes text(ReadUnsignedShort());
    ReadFully(text);
    return SaveTexts::TranslateOnRead(Utf8::Decode(text));
}

uint64_t BigEndianReader::ReadNumber(int size) {
    std::array<uint8_t, 8> bytes;
    const auto used = std::span(bytes).first(static_cast<size_t>(size));
    // Fills the whole part in use or throws, so no unset byte reaches the loop.
    ReadFully(used);
    uint64_t number = 0;
    for (const uint8_t byte : used) {
        number = number << 8 | byte;
    }
    return number;
}

}  // namespace heron
