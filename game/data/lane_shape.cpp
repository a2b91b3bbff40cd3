/*
 * Tells how a lane runs through a cell, where a plate on it stands after some steps and where a
 * guest beside it belongs. One constant table holds the path of each shape; Find searches it by
 * the two neighbours, and PlatePoint walks along its stretches.
 */
#include "game/data/lane_shape.h"

#include <algorithm>
#include <array>
#include <vector>

#include "framework/core/values/direction.h"

namespace heron {

namespace {

struct Stretch {
    int x;
    int y;
    int steps;
};

struct Shape {
    IntPoint start;  // of a plate: the middle of a cell side, 6 above the floor
    IntPoint previous;
    IntPoint next;
    std::vector<Stretch> path;
};

// The rows follow the order of the enum, as the shape is the index. The steps of each row must add
// up to Length: Bottom takes 15 steps of {-2, -1} from {45, 16} to {15, 1}.
const std::array<Shape, LaneShape::Count> Shapes = {{
    {{45, 16}, {1, 0}, {-1, 0}, {{-2, -1, 15}}},
    {{45, 1}, {0, -1}, {0, 1}, {{-2, 1, 15}}},
    {{15, 16}, {0, 1}, {0, -1}, {{2, -1, 15}}},
    {{15, 1}, {-1, 0}, {1, 0}, {{2, 1, 15}}},
    {{15, 1}, {-1, 0}, {0, 1}, {{0, 1, 8}, {0, 1, 7}}},
    {{45, 16}, {1, 0}, {0, -1}, {{0, -1, 7}, {0, -1, 8}}},
    {{45, 1}, {0, -1}, {-1, 0}, {{-2, 1, 5}, {-2, 0, 5}, {-2, -1, 5}}},
    {{15, 16}, {0, 1}, {1, 0}, {{2, -1, 5}, {2, 0, 5}, {2, 1, 5}}},
    {{15, 16}, {0, 1}, {-1, 0}, {{2, -1, 4}, {0, -1, 7}, {-2, -1, 4}}},
    {{45, 1}, {0, -1}, {1, 0}, {{-2, 1, 4}, {0, 1, 7}, {2, 1, 4}}},
    {{45, 16}, {1, 0}, {0, 1}, {{-2, -1, 4}, {-2, 0, 7}, {-2, 1, 4}}},
    {{15, 1}, {-1, 0}, {0, -1}, {{2, 1, 4}, {2, 0, 7}, {2, -1, 4}}},
}};

const Shape& At(int shape) {
    return Shapes.at(static_cast<size_t>(shape));
}

}  // namespace

IntPoint LaneShape::Previous(int shape) {
    return At(shape).previous;
}
IntPoint LaneShape::Next(int shape) {
    return At(shape).next;
}

// The order of the two counts: {1, 0} before {-1, 0} is Bottom, the reverse is Top.
int LaneShape::Find(IntPoint previous, IntPoint next) {
    for (int shape = 0; shape < Count; shape++) {
        if (Previous(shape) == previous && Next(shape) == next) {
            return shape;
        }
    }
    return -1;
}

int LaneShape::FacingRemap(int shape) {
    constexpr std::array<int, 4> Facings = {Direction::Up, Direction::Left, Direction::Right,
                                            Direction::Down};
    // Works because the four straight shapes come first in the enum, counted from 0.
    return shape >= Bottom && shape <= Top ? Facings[static_cast<size_t>(shape)] : -1;
}

IntPoint LaneShape::PlacementOffset(int shape) {
    constexpr std::array<IntPoint, 4> Offsets{{{18, 21}, {42, 21}, {22, 11}, {38, 11}}};
    // Throws std::out_of_range for a bent shape.
    return Offsets.at(static_cast<size_t>(shape));
}

IntPoint LaneShape::PlatePoint(int shape, int position) {
    IntPoint point = At(shape).start;
    for (const Stretch& stretch : At(shape).path) {
        // Each stretch uses up its share of the position. BottomRight at 7 takes five steps of
        // {-2, 1} and two of {-2, 0}, from {45, 1} to {31, 6}. A position beyond 15 stays at the
        // end.
        const int steps = std::min(position, stretch.steps);
        point.x += stretch.x * steps;
        point.y += stretch.y * steps;
        position -= steps;
    }
    return point;
}

}  // namespace heron
