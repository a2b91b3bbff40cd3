#pragma once

#include "framework/core/geometry_values.h"

namespace heron {

// Hit tests in the plane.
class Geometry {
  public:
    // Strictly inside: points on the edge are outside.
    template <class T>
    static constexpr bool PointInRect(const PointOf<T>& point, const RectOf<T>& rect) {
        return rect.x < point.x && point.x < rect.Right() && rect.y < point.y &&
               point.y < rect.Bottom();
    }

    // Rectangles that only touch overlap too.
    template <class T>
    static constexpr bool RectsOverlap(const RectOf<T>& a, const RectOf<T>& b) {
        return b.x <= a.Right() && a.x <= b.Right() && b.y <= a.Bottom() && a.y <= b.Bottom();
    }
};

}  // namespace heron
