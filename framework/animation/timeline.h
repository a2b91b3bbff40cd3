#pragma once

#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/layer_state.h"

namespace heron {

// Whether left and right, or top and bottom, are exchanged about the point where an animation is
// drawn.
struct Mirror {
    bool x = false, y = false;
};

// What an animation file holds: layers from back to front, each with keyframes that say what it
// shows from one moment on. Between two keyframes only the place changes, evenly. A timeline does
// not change, so animations that differ in their options share one.
class Timeline {
  public:
    // Throws StreamEndException for a file that ends too early and DataFormatException for one that
    // contradicts itself.
    explicit Timeline(ByteView file);

    // 0 for a timeline without an end, -1 for one that always shows frame 0.
    int GetFrameCount() const { return frameCount; }
    int GetLayerCount() const { return static_cast<int>(layers.size()); }

    // Before its first and after its last keyframe a layer shows nothing. std::out_of_range for a
    // layer that does not exist.
    LayerState GetState(int frame, int layer, Mirror mirror = {}) const;

    // Areas that the file gives to its frames, whatever they show; empty when it names none.
    const std::vector<IntRect>& GetFrameRects() const { return frameRects; }

  private:
    int frameCount = 0;
    std::vector<std::vector<LayerState>> layers;  // their keyframes by time
    std::vector<IntRect> frameRects;
};

// Where a rectangle of an animation lies when it is mirrored. Half sizes are whole numbers, so one
// with an odd side moves by one.
IntRect MirrorRect(IntRect rect, Mirror mirror);

}  // namespace heron
