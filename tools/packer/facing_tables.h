#pragma once

#include <array>

#include "framework/core/values/direction.h"

namespace heron {

// How people are seen on the slanted screen: from four sides, and on each of them with either foot
// ahead. For those who paint them; the words name their pictures.
class FacingTables {
  public:
    struct View {
        int facing;
        int step;
        const char* side;
        const char* name;
    };
    static constexpr std::array<View, 2 * Direction::Count> Views{{
        {Direction::Up, 0, "up right", "up right, first step"},
        {Direction::Up, 1, "up right", "up right, second step"},
        {Direction::Right, 0, "down right", "down right, first step"},
        {Direction::Right, 1, "down right", "down right, second step"},
        {Direction::Down, 0, "down left", "down left, first step"},
        {Direction::Down, 1, "down left", "down left, second step"},
        {Direction::Left, 0, "up left", "up left, first step"},
        {Direction::Left, 1, "up left", "up left, second step"},
    }};

    // The two views of each facing, and those that a mirror shows of them.
    using Pairs = std::array<std::array<int, 2>, Direction::Count>;
    static constexpr Pairs Steps{{{0, 1}, {2, 3}, {4, 5}, {6, 7}}};
    static constexpr Pairs MirroredSteps{{{6, 7}, {4, 5}, {2, 3}, {0, 1}}};

    // Which facing is painted for each, since those that look right are mirrored; and which of them
    // show the back.
    static constexpr std::array<int, Direction::Count> PaintedAs{3, 2, 2, 3};
    static constexpr std::array<int, Direction::Count> ShowsBack{1, 0, 0, 1};
};

}  // namespace heron
