#pragma once

#include <array>

#include "framework/graphics/color.h"

namespace heron {

// How drawn colours meet the target. With the colour c, its opacity A and the target's pixel d:
//
//     mode 0 and 3    d + (c * source - d) * A
//     mode 1          d * (1 - A * (1 - destination)) + c * A * source
//     mode 2          the same with the second part subtracted
//
// `source` and `destination` run from 0 to 255, 255 counting as one. A low `source` of mode 0 makes
// the picture darker, not thinner.
struct BlendSettings {
    int mode = 0;
    int source = 255;
    int destination = 0;

    // The settings as they are kept: mode 1 takes a pair that sums up to 256 for one that sums up
    // to 255.
    static constexpr BlendSettings Make(int mode, int source, int destination) {
        const bool roundedUp = mode == 1 && source + destination == 256;
        return {mode, source, roundedUp ? destination - 1 : destination};
    }
    constexpr bool IsOpaque() const {
        return source >= 255 && (mode == 0 || (mode == 1 && destination == 0));
    }
    bool operator==(const BlendSettings&) const = default;
};

// 0 none; 1 moves towards the colour, its alpha being the amount; 2 multiplies by colour times
// alpha; 3 makes pictures grey.
struct TintSettings {
    int mode = 0;
    Argb color = 0;

    bool operator==(const TintSettings&) const = default;
};

// One painting of a shape. The device knows a few simple blends; what a context asks for comes out
// as one or two passes of these.
struct DrawPass {
    BlendSettings blend;
    int colorScale = 255;
    int alphaScale = 255;
    bool darkensOnly = false;  // takes light from the target and adds none, not even by a tint

    // The colour of a shape's corner in this pass.
    engine::Color8 ShapeColor(engine::Color8 color, const TintSettings& tint) const;
    // The same for a picture; the device itself moves its texels towards a tint of mode 1.
    engine::Color8 ImageColor(engine::Color8 color, const TintSettings& tint) const;
};

struct DrawPasses {
    std::array<DrawPass, 2> items;
    int count = 0;

    const DrawPass* begin() const { return items.data(); }
    const DrawPass* end() const { return items.data() + count; }
};

// writesMask: the shape goes into the mask, blending does not matter.
DrawPasses PlanPasses(const BlendSettings& blend, bool writesMask);

}  // namespace heron
