#pragma once

#include "platform/uikit/shapes.h"

namespace uikit {

// The paints of the device's views: the game's own, so that a dialog looks like a sign of the shop.
// Panels are paper on dark wood, text is dark on light.

inline constexpr Color Clear{0, 0, 0, 0};
inline constexpr Color Shade{0, 0, 0, 102};  // leaves 60 % of what lies below

inline constexpr Color Ink{0x3b, 0x2b, 0x33, 255};
inline constexpr Color DarkWood{0x6b, 0x44, 0x30, 255};
inline constexpr Color Wood{0xa0, 0x6a, 0x42, 255};
inline constexpr Color LightWood{0xcf, 0x9a, 0x5f, 255};
inline constexpr Color PaleWood{0xef, 0xcf, 0x95, 255};
inline constexpr Color Paper{0xf9, 0xef, 0xd8, 255};
inline constexpr Color DarkTeal{0x1f, 0x5a, 0x6b, 255};
inline constexpr Color Teal{0x2f, 0x8d, 0x97, 255};
inline constexpr Color PaleTeal{0xbf, 0xe8, 0xde, 255};
inline constexpr Color Coral{0xd8, 0x5a, 0x50, 255};
inline constexpr Color Sun{0xf2, 0xb8, 0x3a, 255};
inline constexpr Color Grey{0x80, 0x80, 0x80, 255};
inline constexpr Color White{255, 255, 255, 255};

}  // namespace uikit
