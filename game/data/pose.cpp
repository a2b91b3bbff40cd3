/*
 * Finds the picture for a pose by facing and by build, and the time that a frame stays. Turned
 * uses RowOf to find the row; OfBuild and TicksPerFrame search small tables, and where nothing
 * fits the pose stays as it is or a frame lasts one tick.
 */
#include "game/data/pose.h"

#include "game/data/character_record.h"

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
    // The pose may already be turned: 12 lies in the row from 10, so facing 1 gives 11. The facing
    // is not checked and must be 0 to 3.
    const int row = RowOf(pose);
    return row < 0 ? pose : row + facing;
}

int Pose::OfBuild(int pose, int build) {
    struct Variant {
        int build;
        int first;
        int last;
        int instead;  // of the first; the others follow it
    };
    // A small person in pose 20 gets 46 + 20 - 18 = 48. The replacements lie outside of Rows, so
    // Turned would leave them as they are: turn first, then ask for the build.
    constexpr std::array<Variant, 7> Variants{{{CharacterRecord::Small, 15, 16, 40},
                                               {CharacterRecord::Small, 18, 21, 46},
                                               {CharacterRecord::Small, 22, 25, 42},
                                               {CharacterRecord::Stooped, 10, 13, 70},
                                               {CharacterRecord::Stooped, 18, 21, 66},
                                               {CharacterRecord::Stooped, 22, 25, 62},
                                               {CharacterRecord::Stooped, 79, 79, 80}}};
    for (const Variant& variant : Variants) {
        if (build == variant.build && pose >= variant.first && pose <= variant.last) {
            return variant.instead + pose - variant.first;
        }
    }
    return pose;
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
