#pragma once

#include <optional>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/layer_state.h"

namespace heron {

// Draws what one layer of an animation shows, with the animation's origin at (x, y). `image` is the
// picture that its kind names; other kinds need none. With a `size` the layer is stretched to it.
void DrawLayerState(Graphics& g, const LayerState& state, Image* image, float x, float y,
                    std::optional<IntPoint> size = {});

}  // namespace heron
