#pragma once

#include <cstdint>

namespace heron {

// What lies above the limit counts half. Many of the shop's figures level off like this.
constexpr int32_t HalfAbove(int32_t value, int32_t limit) {
    return value > limit ? (value - limit) / 2 + limit : value;
}

}  // namespace heron
