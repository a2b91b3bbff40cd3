#pragma once

#include <optional>
#include <string_view>

#include "tools/packer/sketch/bitmap.h"

namespace heron {

// The 32 colours in which everything is painted, by name and tone: wood0 (darkest) to wood3,
// coral0 to coral3, and so on. `ink` and `paper` have one tone.
std::optional<Color8> FindColor(std::string_view name);

// What solid things are made of: three tones for light from the upper left, and their outline.
struct Material {
    Color8 light;    // what looks up
    Color8 middle;   // what looks down left
    Color8 dark;     // what looks down right
    Color8 outline;  // the darkest tone of the thing's own colour
};

// `coral`, `leaf` ... are paints for large things, `red`, `green` ... their deeper sisters.
std::optional<Material> FindMaterial(std::string_view name);

}  // namespace heron
