#pragma once

#include "framework/core/maths/geometry_values.h"

namespace heron {

// A rectangle given by its edges, for clips and layouts. y grows upwards: top is above bottom.
template <class T>
struct EdgeRect {
    T left = 0;
    T bottom = 0;
    T right = 0;
    T top = 0;

    T Width() const { return right - left; }
    T Height() const { return top - bottom; }

    // The same as left bottom corner and size.
    FloatRect ToRect() const {
        return {static_cast<float>(left), static_cast<float>(bottom), static_cast<float>(Width()),
                static_cast<float>(Height())};
    }

    bool operator==(const EdgeRect&) const = default;
};

using RectI = EdgeRect<int32_t>;
using RectF = EdgeRect<float>;

inline RectF ToFloat(const RectI& rect) {
    return {static_cast<float>(rect.left), static_cast<float>(rect.bottom),
            static_cast<float>(rect.right), static_cast<float>(rect.top)};
}

}  // namespace heron
