#pragma once

#include "framework/graphics/color.h"

namespace heron {

// What one layer of an animation shows at one moment.
struct LayerState {
    // Kinds from 0 up are images of the animation's set.
    enum Kind {
        Empty = -1,
        FilledRect = -2,
        Outline = -3,
        Line = -4,
        Box = -5,  // not drawn, but part of the bounds
        Points = -8,
        DepthMarker = -9,
        LampPoint = -10
    };

    int time = 0;  // the frame
    int kind = Empty;
    int sourceX = 0, sourceY = 0;
    int width = 0, height = 0;
    int x = 0, y = 0;  // from the animation's origin
    bool flipX = false, flipY = false;
    int blend = 0;  // 0 none, 1 translucent, 2 added, 3 subtracted
    Argb color = 0;

    bool IsVisible() const { return kind >= 0 || (kind <= FilledRect && kind >= Line); }
    bool IsDepthMarker() const { return kind == DepthMarker || kind == Points; }
    bool operator==(const LayerState&) const = default;
};

}  // namespace heron
