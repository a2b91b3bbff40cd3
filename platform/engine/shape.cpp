/*
 * Finds the box of pixels that a shape can touch from the extremes of its corners.
 */
#include "platform/engine/shape.h"

namespace engine {

PixelBox Bounds(const Shape& shape) {
    const Corner& first = shape.corners[0];
    int left = first.x, right = first.x, top = first.y, bottom = first.y;
    for (int i = 1; i < shape.count; i++) {
        const Corner& corner = shape.corners[static_cast<size_t>(i)];
        left = std::min(left, corner.x);
        right = std::max(right, corner.x);
        top = std::min(top, corner.y);
        bottom = std::max(bottom, corner.y);
    }
    if (shape.count ==
        2) {  // a line colours the pixels it runs through, wherever their centres lie
        return {left >> 8, top >> 8, (right >> 8) + 1, (bottom >> 8) + 1};
    }
    // Edges at 128 and 384 give 0 and 1: pixel 0, whose centre is at 128, is inside, and pixel 1,
    // centred at 384, is left to the neighbour.
    return {FirstPixel(left), FirstPixel(top), FirstPixel(right), FirstPixel(bottom)};
}

}  // namespace engine
