#include "framework/core/bytes/md5.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

#include "framework/core/bytes/hex.h"

namespace heron {

namespace {

constexpr size_t BlockSize = 64;
constexpr int Rotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

using Digest = std::array<uint32_t, 4>;

// The first 32 bits behind the point of |sin(1)|, |sin(2)| and so on.
std::array<uint32_t, BlockSize> MakeSines() {
    std::array<uint32_t, BlockSize> sines{};
    for (size_t i = 0; i < sines.size(); ++i) {
        sines[i] = static_cast<uint32_t>(std::abs(std::sin(static_cast<double>(i + 1))) * 0x1p32);
    }
    return sines;
}

uint32_t ReadWord(const uint8_t* bytes) {
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24;
}

void AddBlock(Digest& digest, const uint8_t* block) {
    static const std::array<uint32_t, BlockSize> sines = MakeSines();
    auto [a, b, c, d] = digest;
    for (uint32_t i = 0; i < BlockSize; ++i) {
        uint32_t mix = 0;
        uint32_t word = 0;
        switch (i / 16) {
            case 0:
                mix = (b & c) | (~b & d);
                word = i;
                break;
            case 1:
                mix = (d & b) | (~d & c);
                word = 5 * i + 1;
                break;
            case 2:
                mix = b ^ c ^ d;
                word = 3 * i + 5;
                break;
            default:
                mix = c ^ (b | ~d);
                word = 7 * i;
        }
        const uint32_t sum = a + mix + sines[i] + ReadWord(block + word % 16 * 4);
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, Rotations[i / 16][i % 4]);
    }
    digest = {digest[0] + a, digest[1] + b, digest[2] + c, digest[3] + d};
}

}  // namespace

std::string HexMd5(ByteView bytes) {
    Digest digest{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    const size_t whole = bytes.size() / BlockSize * BlockSize;
    for (size_t i = 0; i < whole; i += BlockSize) {
        AddBlock(digest, bytes.data() + i);
    }

    // The rest is followed by one set bit, zeros and the length in bits.
    const ByteView rest = bytes.subspan(whole);
    std::array<uint8_t, 2 * BlockSize> tail{};
    std::ranges::copy(rest, tail.begin());
    tail[rest.size()] = 0x80;
    const size_t tailSize = rest.size() + 9 <= BlockSize ? BlockSize : 2 * BlockSize;
    const uint64_t bits = uint64_t{bytes.size()} * 8;
    for (size_t i = 0; i < 8; ++i) {
        tail[tailSize - 8 + i] = static_cast<uint8_t>(bits >> (8 * i));
    }
    for (size_t i = 0; i < tailSize; i += BlockSize) {
        AddBlock(digest, tail.data() + i);
    }

    Bytes result;
    for (const uint32_t word : digest) {
        for (int shift = 0; shift < 32; shift += 8) {
            result.push_back(static_cast<uint8_t>(word >> shift));
        }
    }
    return Hex::Encode(result);
}

}  // namespace heron
