#pragma once

#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// What one layer shows in one frame.
struct KeyState {
    static constexpr int Nothing = -1;
    static constexpr int Point = -5;        // not drawn, but counts for the bounds
    static constexpr int DepthMarker = -9;  // y is the depth
    static constexpr int Lamp = -10;

    int kind = Nothing;  // from 0 up: the number of an image
    int x = 0;           // from the point where the animation is drawn
    int y = 0;
    int width = 0;
    int height = 0;
    int sourceX = 0;
    int sourceY = 0;
    bool mirrored = false;  // left and right exchanged
    int blend = 0;          // 1 mixes, 2 adds, 3 subtracts, by the opacity
    int opacity = 255;
};

struct FrameBounds {
    int x, y, width, height;
};

// An animation as it is stored: for each layer, from back to front, a state for every frame.
struct AnimationData {
    int frames = 1;
    std::vector<std::vector<KeyState>> layers;
    std::vector<FrameBounds> rectangles;  // only when the frames need their own
};

// Throws std::invalid_argument when a layer has not one state for each frame, or when a number does
// not fit its 16 bits.
Bytes WriteAnimation(const AnimationData& animation);

}  // namespace heron
