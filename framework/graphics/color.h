#pragma once

#include <algorithm>
#include <cstdint>

#include "platform/engine/texture.h"

namespace heron {

// Colours travel through the game as one word: alpha, red, green, blue, 8 bits each, alpha highest.
using Argb = uint32_t;

constexpr Argb Black = 0xFF000000;
constexpr Argb White = 0xFFFFFFFF;

// Channels outside 0..255 are moved to the nearer end.
constexpr Argb GetColorOfARGB(int r, int g, int b, int a) {
    const auto channel = [](int value) { return static_cast<Argb>(std::clamp(value, 0, 255)); };
    return channel(a) << 24 | channel(r) << 16 | channel(g) << 8 | channel(b);
}

constexpr Argb GetColorOfRGB(int r, int g, int b) {
    return GetColorOfARGB(r, g, b, 255);
}

constexpr engine::Color8 ToColor8(Argb color) {
    return {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8),
            static_cast<uint8_t>(color), static_cast<uint8_t>(color >> 24)};
}

constexpr Argb ToArgb(engine::Color8 color) {
    return GetColorOfARGB(color.r, color.g, color.b, color.a);
}

// The product of two channels, 255 counting as one.
constexpr uint8_t MultiplyChannel(int a, int b) {
    return static_cast<uint8_t>((a * b + 127) / 255);
}

}  // namespace heron
