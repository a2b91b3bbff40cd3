#pragma once

#include <cstdint>
#include <vector>

namespace heron {

// One layer of a picture, as far as it matters where a thing is drawn among people and other
// things.
struct PictureLayer {
    enum Kind : int32_t { Place = -1, DepthMarker = -9, LampPoint = -10 };

    int32_t kind = 0;   // 0 and above, and what is not named here, is something to see
    int32_t value = 0;  // of a depth marker
};
using PictureFrame = std::vector<PictureLayer>;

// A part of a frame that is drawn at one depth: layers from `first` up to, but without, `end`.
struct LayerRun {
    int32_t first = 0;
    int32_t end = 0;
    int32_t depth = 15;  // below the top of the cell

    bool operator==(const LayerRun&) const = default;
};

// What drawing needs to know about a thing's frame. The rules never ask for it, so a game without
// pictures goes the same way.
struct FurnitureFrame {
    std::vector<LayerRun> runs;
    int32_t lampPoints = 0;

    explicit FurnitureFrame(const PictureFrame& layers);
};

}  // namespace heron
