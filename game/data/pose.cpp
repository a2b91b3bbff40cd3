#include "game/data/pose.h"

namespace heron {

namespace {

constexpr std::array Rows = {2, 6, 10, 14, 18, 22, 26, 30, 34, 50, 54, 58, 74, 84};

struct Speed {
    int first;
    int last;
    int ticks;
};

// All others change with each tick.
constexpr std::array<Speed, 4> Speeds{{{2, 5, 4}, {50, 57, 8}, {74, 77, 3}, {82, 83, 2}}};

}  // namespace

int Pose::RowOf(int pose) {
    for (const int row : Rows) {
        if (pose >= row && pose < row + 4) {
            return row;
        }
    }
    return -1;
}

int Pose::Turned(int pose, int facing) {
    const int row = RowOf(pose);
    return row < 0 ? pose : row + facing;
}

int Pose::TicksPerFrame(int pose) {
    for (const Speed& speed : Speeds) {
        if (pose >= speed.first && pose <= speed.last) {
            return speed.ticks;
        }
    }
    return 1;
}

}  // namespace heron
