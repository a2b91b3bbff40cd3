#pragma once

#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/maths/random_source.h"

namespace heron {

// One of the many small things that fall into a picture: a petal, a flake, a grain of rice.
struct ScatteredMark {
    IntPoint place;  // above the upper edge at first
    int picture;     // 0 to 8
    int step;        // 0 to 19, so that they don't all turn at once
};

// Strews them in rows over a picture 240 wide, each a little beside its place.
enum class Strewing { Loose, Dense };
std::vector<ScatteredMark> ScatterMarks(RandomSource& chance, Strewing style);

}  // namespace heron
