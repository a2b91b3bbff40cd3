#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <type_traits>

namespace heron {

// Flags in whole numbers, and two small numbers packed into a wider one. Packing puts the first
// number into the high half; splitting gives the high half first.
class BitUtil {
  public:
    // True when any bit of `mask` is set in `value`.
    template <std::integral T>
    static constexpr bool HasFlag(T value, std::type_identity_t<T> mask) {
        return (value & mask) != 0;
    }
    template <std::integral T>
    static constexpr T SetFlag(T value, std::type_identity_t<T> mask) {
        return static_cast<T>(value | mask);
    }
    template <std::integral T>
    static constexpr T ClearFlag(T value, std::type_identity_t<T> mask) {
        return static_cast<T>(value & ~mask);
    }

    static constexpr int16_t PackBytes(int high, int low) {
        return static_cast<int16_t>(PackBytesUnsigned(high, low));
    }
    static constexpr int32_t PackBytesUnsigned(int high, int low) {
        return static_cast<int32_t>(static_cast<uint32_t>(high) << 8 | (low & 0xFFu));
    }
    static constexpr int32_t PackShorts(int32_t high, int32_t low) {
        return static_cast<int32_t>(static_cast<uint32_t>(high) << 16 | (low & 0xFFFFu));
    }
    static constexpr int64_t PackInts(int32_t high, int32_t low) {
        return static_cast<int64_t>(static_cast<uint64_t>(high) << 32 | static_cast<uint32_t>(low));
    }

    static constexpr std::array<uint8_t, 2> SplitShort(int16_t value) {
        return {static_cast<uint8_t>(value >> 8), static_cast<uint8_t>(value)};
    }
    static constexpr std::array<int16_t, 2> SplitInt(int32_t value) {
        return {static_cast<int16_t>(value >> 16), static_cast<int16_t>(value)};
    }
    static constexpr std::array<int32_t, 2> SplitLong(int64_t value) {
        return {static_cast<int32_t>(value >> 32), static_cast<int32_t>(value)};
    }
};

}  // namespace heron
