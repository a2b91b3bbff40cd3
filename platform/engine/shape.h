#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "platform/engine/texture.h"

namespace engine {

// A corner in 1/256 of a pixel and of a texel, y and v downwards. With whole numbers a shape covers
// the same pixels, and shows the same texels, on every machine.
struct Corner {
    int x, y, u, v;
};

// A line (two corners), a triangle or a quad of two triangles that share the edge from corner 0 to
// corner 2.
struct Shape {
    std::array<Corner, 4> corners;
    std::array<Color8, 4> colors;  // of the corners; a line has that of the first
    int count;
    float z;           // distance; only the depth list reads it
    Corner low, high;  // the smallest and largest of each coordinate

    bool HasOneColor() const {
        return count < 3 || (colors[1] == colors[0] && colors[2] == colors[0] &&
                             (count == 3 || colors[3] == colors[0]));
    }
};

struct PixelBox {
    int left, top, right, bottom;  // ends excluded

    bool IsEmpty() const { return left >= right || top >= bottom; }
    bool operator==(const PixelBox&) const = default;
};

inline PixelBox Intersect(const PixelBox& a, const PixelBox& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
            std::min(a.bottom, b.bottom)};
}

// The first pixel whose centre is at or behind an edge. Where one shape ends with it, its neighbour
// begins, so that they neither overlap nor leave a gap.
inline int FirstPixel(int edge) {
    return (edge + 127) >> 8;
}

// The pixels that the shape can touch. A line colours those that it runs through, wherever their
// centres lie.
inline PixelBox Bounds(const Shape& shape) {
    const Corner& low = shape.low;
    const Corner& high = shape.high;
    if (shape.count == 2) {
        return {low.x >> 8, low.y >> 8, (high.x >> 8) + 1, (high.y >> 8) + 1};
    }
    return {FirstPixel(low.x), FirstPixel(low.y), FirstPixel(high.x), FirstPixel(high.y)};
}

// A value that changes evenly from pixel to pixel, kept as a whole number and an exact remainder:
// every pixel gets what its own centre gives, however long the row.
class EvenStep {
  public:
    __extension__ using Wide = __int128;

    // Starts at floor(numerator / denominator); each step adds step / denominator. The denominator
    // is above 0. The numerator is an int64_t, or Wide where its products need that.
    template <class Number>
    EvenStep(Number numerator, Number step, int64_t denominator)
        : whole(Floor(numerator, denominator)),
          rest(static_cast<int64_t>(numerator - Number{whole} * denominator)),
          wholeStep(Floor(step, denominator)),
          restStep(static_cast<int64_t>(step - Number{wholeStep} * denominator)),
          full(denominator) {}

    // The texel coordinate at the centre of a pixel, for an edge that leads evenly from u0 to u1.
    static EvenStep Between(int start, int end, int u0, int u1, int pixel) {
        const int64_t length = int64_t{end} - start;
        const int64_t run = int64_t{u1} - u0;
        return EvenStep(run * (int64_t{pixel} * 256 + 128 - start) + u0 * length, run * 256,
                        length);
    }

    int64_t Value() const { return whole; }

    void Next() {
        whole += wholeStep;
        rest += restStep;
        if (rest >= full) {
            rest -= full;
            whole++;
        }
    }

  private:
    template <class Number>
    static int64_t Floor(Number a, int64_t b) {
        const int64_t quotient = static_cast<int64_t>(a / b);
        return quotient - (Number{quotient} * b > a ? 1 : 0);
    }

    int64_t whole, rest, wholeStep, restStep, full;
};

// Calls span(y, left, right) for every row of the triangle inside the box, right excluded.
template <class Span>
void WalkTriangle(Corner top, Corner middle, Corner bottom, const PixelBox& box, Span span) {
    if (middle.y < top.y) {
        std::swap(middle, top);
    }
    if (bottom.y < top.y) {
        std::swap(bottom, top);
    }
    if (bottom.y < middle.y) {
        std::swap(bottom, middle);
    }
    const auto crossing = [](const Corner& from, const Corner& to, int y) {
        const int64_t height = int64_t{to.y} - from.y;
        const int64_t run = (int64_t{to.x} - from.x) * (y - from.y) + (from.x - 128) * height;
        const int64_t pixel = 256 * height;
        return static_cast<int>(run / pixel + (run % pixel > 0 ? 1 : 0));
    };
    const int last = std::min(FirstPixel(bottom.y), box.bottom);
    for (int y = std::max(FirstPixel(top.y), box.top); y < last; y++) {
        const int center = y * 256 + 128;
        const int a = crossing(top, bottom, center);
        const int b =
            center < middle.y ? crossing(top, middle, center) : crossing(middle, bottom, center);
        const int left = std::max(std::min(a, b), box.left);
        const int right = std::min(std::max(a, b), box.right);
        if (left < right) {
            span(y, left, right);
        }
    }
}

// Calls pixel(x, y) for every pixel of a line. The first point belongs to the line and the last
// does not, so that chained lines touch each pixel once.
template <class Pixel>
void WalkLine(const Corner& from, const Corner& to, const PixelBox& box, Pixel pixel) {
    const int64_t dx = int64_t{to.x} - from.x;
    const int64_t dy = int64_t{to.y} - from.y;
    const bool steep = std::abs(dy) > std::abs(dx);
    const int64_t length = steep ? dy : dx;
    const int64_t rise = steep ? dx : dy;
    const int start = steep ? from.y : from.x;
    const int side = steep ? from.x : from.y;
    // Towards the top or the left the end, not the start, lies before its own pixel's centre.
    int first = length > 0 ? FirstPixel(start) : FirstPixel(start + static_cast<int>(length) + 1);
    int last = length > 0 ? FirstPixel(start + static_cast<int>(length)) : FirstPixel(start + 1);
    first = std::max(first, steep ? box.top : box.left);
    last = std::min(last, steep ? box.bottom : box.right);
    for (int i = first; i < last; i++) {
        const int64_t run = (int64_t{i} * 256 + 128 - start) * rise;
        const int64_t across =
            side + (run / length - (run % length != 0 && (run < 0) != (length < 0)));
        const int j = static_cast<int>(across >> 8);
        const int x = steep ? j : i;
        const int y = steep ? i : j;
        if (x >= box.left && x < box.right && y >= box.top && y < box.bottom) {
            pixel(x, y);
        }
    }
}

}  // namespace engine
