#include "framework/core/text/url_encoder.h"

#include <stdexcept>

#include "framework/core/text/utf8.h"

namespace heron {

namespace {

constexpr std::string_view Plain =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
constexpr std::string_view Digits = "0123456789ABCDEFabcdef";

unsigned DigitValue(char digit) {
    const size_t value = Digits.find(digit);
    if (value == std::string_view::npos) {
        throw std::invalid_argument("broken % in a web address");
    }
    return static_cast<unsigned>(value < 16 ? value : value - 6);
}

}  // namespace

std::string UrlEncoder::Encode(std::string_view text) {
    std::string encoded;
    for (const char c : text) {
        if (Plain.find(c) != std::string_view::npos) {
            encoded += c;
        } else {
            const auto byte = static_cast<uint8_t>(c);
            encoded += {'%', Digits[byte >> 4], Digits[byte & 15]};
        }
    }
    return encoded;
}

std::string UrlEncoder::Decode(std::string_view text) {
    std::string bytes;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] != '%') {
            bytes += text[i];
        } else if (i + 2 < text.size()) {
            bytes += static_cast<char>(DigitValue(text[i + 1]) << 4 | DigitValue(text[i + 2]));
            i += 2;
        } else {
            throw std::invalid_argument("broken % in a web address");
        }
    }
    return Utf8::Decode(AsBytes(bytes));
}

}  // namespace heron
