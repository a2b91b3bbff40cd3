#pragma once

#include <array>

namespace heron {

// The pictures of people. Some poses have one for each facing, in a row; the others look the same
// from everywhere.
class Pose {
  public:
    static constexpr int Count = 92;

    // The pose that shows this one from a facing, 0 to 3.
    static int Turned(int pose, int facing);
    // The first pose of its row, or -1.
    static int RowOf(int pose);
    // Ticks that each frame stays.
    static int TicksPerFrame(int pose);
};

}  // namespace heron
