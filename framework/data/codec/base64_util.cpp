#include "framework/data/codec/base64_util.h"

#include <algorithm>

namespace heron {

namespace {

constexpr std::string_view Alphabet =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string Base64Util::Encode(ByteView bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t count = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t k = 0; k < 3; k++) {
            group = group << 8 | (k < count ? bytes[i + k] : 0);
        }
        for (size_t k = 0; k < 4; k++) {
            text += k <= count ? Alphabet[group >> (18 - 6 * k) & 63] : '=';
        }
    }
    return text;
}

std::optional<Bytes> Base64Util::Decode(std::string_view text) {
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    size_t digits = 0;  // of all groups
    size_t fillers = 0;
    for (const char character : text) {
        if (std::string_view(" \t\r\n").find(character) != std::string_view::npos) {
            continue;
        }
        if (character == '=') {
            fillers++;
            continue;
        }
        const size_t value = Alphabet.find(character);
        if (value == std::string_view::npos || fillers > 0) {
            return std::nullopt;
        }
        group = group << 6 | static_cast<uint32_t>(value);
        digits++;
        if (digits % 4 != 1) {
            bytes.push_back(static_cast<uint8_t>(group >> (8 - digits % 4 * 2) % 8));
        }
    }
    if (digits % 4 == 1 || fillers != (4 - digits % 4) % 4) {
        return std::nullopt;
    }
    return bytes;
}

}  // namespace heron
