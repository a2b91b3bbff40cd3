#include "framework/core/bytes/hex.h"

#include <charconv>
#include <stdexcept>

namespace heron {

std::string Hex::Encode(ByteView bytes) {
    constexpr std::string_view Digits = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const uint8_t byte : bytes) {
        text += Digits[byte >> 4];
        text += Digits[byte & 15];
    }
    return text;
}

Bytes Hex::Decode(std::string_view text) {
    Bytes bytes;
    while (!text.empty()) {
        if (text.front() == ' ') {
            text.remove_prefix(1);
            continue;
        }
        const std::string_view pair = text.substr(0, 2);
        uint8_t byte = 0;
        const char* end = std::from_chars(pair.data(), pair.data() + pair.size(), byte, 16).ptr;
        if (pair.size() < 2 || end != pair.data() + 2) {
            throw std::invalid_argument("not pairs of hexadecimal digits");
        }
        bytes.push_back(byte);
        text.remove_prefix(2);
    }
    return bytes;
}

}  // namespace heron
