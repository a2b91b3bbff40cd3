#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <stdexcept>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Numbers of a fixed width as bytes. Everything that is stored has its highest byte first.
class ByteOrder {
  public:
    template <class T>
    static std::array<uint8_t, sizeof(T)> GetBytes(T value, std::endian order = std::endian::big) {
        auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(value);
        if (order != std::endian::native) {
            std::reverse(bytes.begin(), bytes.end());
        }
        return bytes;
    }

    // The number in the first bytes of `bytes`; std::invalid_argument when there are too few.
    template <class T>
    static T To(ByteView bytes, std::endian order = std::endian::big) {
        std::array<uint8_t, sizeof(T)> number;
        if (bytes.size() < number.size()) {
            throw std::invalid_argument("too few bytes for a number");
        }
        std::copy_n(bytes.begin(), number.size(), number.begin());
        if (order != std::endian::native) {
            std::reverse(number.begin(), number.end());
        }
        return std::bit_cast<T>(number);
    }
};

}  // namespace heron
