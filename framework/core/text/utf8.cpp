#include "framework/core/text/utf8.h"

namespace heron {

namespace {

// Bytes of the valid sequence at the start of `text` and its character, or 0 bytes.
struct Sequence {
    size_t length;
    char32_t character;
};

Sequence First(std::string_view text) {
    const auto lead = static_cast<uint8_t>(text[0]);
    if (lead < 0x80) {
        return {1, lead};
    }
    const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4 || text.size() < length) {
        return {0, 0};
    }
    char32_t character = lead & (0x7Fu >> length);
    for (size_t i = 1; i < length; i++) {
        const auto byte = static_cast<uint8_t>(text[i]);
        if ((byte & 0xC0) != 0x80) {
            return {0, 0};
        }
        character = character << 6 | (byte & 0x3Fu);
    }
    const bool overlong =
        (length == 3 && character < 0x800) || (length == 4 && character < 0x10000);
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    if (overlong || surrogate || character > 0x10FFFF) {
        return {0, 0};
    }
    return {length, character};
}

}  // namespace

char32_t Utf8::Take(std::string_view& text) {
    const Sequence first = First(text);
    text.remove_prefix(first.length > 0 ? first.length : 1);
    return first.length > 0 ? first.character : Replacement;
}

void Utf8::Append(std::string& text, char32_t character) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (character < 0x80) {
        add(character);
    } else if (character < 0x800) {
        add(0xC0 | character >> 6);
        add(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        add(0xE0 | character >> 12);
        add(0x80 | (character >> 6 & 0x3F));
        add(0x80 | (character & 0x3F));
    } else {
        add(0xF0 | character >> 18);
        add(0x80 | (character >> 12 & 0x3F));
        add(0x80 | (character >> 6 & 0x3F));
        add(0x80 | (character & 0x3F));
    }
}

bool Utf8::IsValid(ByteView bytes) {
    for (std::string_view text = AsText(bytes); !text.empty();) {
        const Sequence first = First(text);
        if (first.length == 0) {
            return false;
        }
        text.remove_prefix(first.length);
    }
    return true;
}

std::string Utf8::Decode(ByteView bytes) {
    std::string_view text = AsText(bytes);
    if (IsValid(bytes)) {
        return std::string(text);
    }
    std::string decoded;
    while (!text.empty()) {
        Append(decoded, Take(text));
    }
    return decoded;
}

}  // namespace heron
