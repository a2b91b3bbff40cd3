#pragma once

#include "platform/engine/texture.h"

namespace uikit {

using Color = engine::Color8;

// Points: the device's unit of length, whatever the number of pixels. The origin is the top left.
struct Point {
    float x = 0, y = 0;

    bool operator==(const Point&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool Contains(Point p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
    Rect Inset(float by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
    bool operator==(const Rect&) const = default;
};

}  // namespace uikit
