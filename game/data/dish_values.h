#pragma once

#include <array>
#include <cstdint>

namespace heron {

constexpr int DishValueCount = 4;  // taste, looks, smell, filling
constexpr int LookCount = 8;       // CharacterRecord::LookIndex
constexpr int ContainerCount = 5;  // platter, box, tray, plate, bowl

using DishValues = std::array<int32_t, DishValueCount>;
using Likings = std::array<int32_t, LookCount>;  // 0 never to 6 best

}  // namespace heron
