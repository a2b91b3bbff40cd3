/*
 * Cuts a list of triangles to a rectangle and writes the result back into the same two lists. Two
 * triangles that form a convex quad are joined first, then the shape is cut at the four edges in
 * turn and split into a fan of triangles. Cutting edge by edge yields one connected outline only
 * for convex shapes, hence the test before joining. The old lists are kept in members, so Clip
 * must not run twice at once on the same object.
 */
#include "framework/graphics/mesh/shape_clipper.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace heron {

namespace {

// A convex shape. Each edge of the rectangle adds one corner at most; what rounding makes of it
// beyond that is left out.
struct Polygon {
    // Room for a quad with its four corners and one more from each of the four cuts.
    std::array<engine::Vertex, 8> corners;
    size_t count = 0;

    void Add(const engine::Vertex& corner) {
        if (count < corners.size()) {
            corners[count++] = corner;
        }
    }
};

// Two triangles over one edge are not, when they lie on the same side of it or leave a hollow.
bool IsConvex(const Polygon& shape) {
    bool turnsLeft = false, turnsRight = false;
    for (size_t i = 0; i < shape.count; ++i) {
        const engine::Vertex& before = shape.corners[i];
        const engine::Vertex& corner = shape.corners[(i + 1) % shape.count];
        const engine::Vertex& next = shape.corners[(i + 2) % shape.count];
        // The cross product of two successive edges; its sign tells the direction of the turn. The
        // square (0,0), (1,0), (1,1), (0,1) gives 1 at each corner and is convex. Zero, from
        // corners in a line, counts for neither direction.
        const float turn = (corner.x - before.x) * (next.y - corner.y) -
                           (corner.y - before.y) * (next.x - corner.x);
        turnsLeft |= turn < 0;
        turnsRight |= turn > 0;
    }
    return !(turnsLeft && turnsRight);
}

engine::Vertex Between(const engine::Vertex& a, const engine::Vertex& b, float part) {
    // Starts as a copy, so whatever is not mixed below comes from a. Colours are cut to whole
    // numbers: halfway from 0 to 255 is 127.
    engine::Vertex corner = a;
    corner.x = std::lerp(a.x, b.x, part);
    corner.y = std::lerp(a.y, b.y, part);
    corner.u = std::lerp(a.u, b.u, part);
    corner.v = std::lerp(a.v, b.v, part);
    for (uint8_t engine::Color8::*channel :
         {&engine::Color8::r, &engine::Color8::g, &engine::Color8::b, &engine::Color8::a}) {
        corner.color.*channel = static_cast<uint8_t>(std::lerp(
            static_cast<float>(a.color.*channel), static_cast<float>(b.color.*channel), part));
    }
    return corner;
}

// Keeps what lies on the inner side of one edge: where `axis` times `side` is at least `limit`.
Polygon Cut(const Polygon& shape, float engine::Vertex::*axis, float side, float limit) {
    Polygon kept;
    for (size_t i = 0; i < shape.count; ++i) {
        const engine::Vertex& corner = shape.corners[i];
        const engine::Vertex& next = shape.corners[(i + 1) % shape.count];
        const float here = corner.*axis * side - limit;
        const float there = next.*axis * side - limit;
        if (here >= 0) {
            kept.Add(corner);
        }
        // A corner exactly on the edge counts as inside. The signs differ here, so the divisor
        // cannot be zero: from x = -2 to x = 6 with a limit of 0, the part is -2 / -8 = 0.25.
        if ((here < 0) != (there < 0)) {
            engine::Vertex crossing = Between(corner, next, here / (here - there));
            // Puts the crossing exactly on the edge despite rounding. As side is 1 or -1, the
            // product gives back the coordinate: -100 times -1 is 100.
            crossing.*axis = limit * side;
            kept.Add(crossing);
        }
    }
    return kept;
}

Polygon CutAll(Polygon shape, const IntRect& limits) {
    shape = Cut(shape, &engine::Vertex::x, 1, static_cast<float>(limits.x));
    // An upper limit is written as a lower one with both signs turned: x <= 100 is the same as -x
    // >= -100.
    shape = Cut(shape, &engine::Vertex::x, -1, -static_cast<float>(limits.Right()));
    shape = Cut(shape, &engine::Vertex::y, 1, static_cast<float>(limits.y));
    return Cut(shape, &engine::Vertex::y, -1, -static_cast<float>(limits.Bottom()));
}

bool LiesInside(const engine::Vertex& corner, const IntRect& limits) {
    return corner.x >= static_cast<float>(limits.x) &&
           corner.x <= static_cast<float>(limits.Right()) &&
           corner.y >= static_cast<float>(limits.y) &&
           corner.y <= static_cast<float>(limits.Bottom());
}

}  // namespace

void ShapeClipper::Clip(const IntRect& limits, std::vector<engine::Vertex>& corners,
                        std::vector<uint32_t>& triangles) {
    // The usual lists stay untouched, with their shared corners. An empty list ends here too.
    if (std::all_of(corners.begin(), corners.end(),
                    [&](const engine::Vertex& corner) { return LiesInside(corner, limits); })) {
        return;
    }
    oldCorners.swap(corners);
    oldTriangles.swap(triangles);
    corners.clear();
    triangles.clear();
    for (size_t i = 0; i < oldTriangles.size();) {
        const std::span<const uint32_t> rest = std::span(oldTriangles).subspan(i);
        // Matches the index pattern 0 1 2, 0 2 3, in which the sixth index completes the outline 0
        // 1 2 3.
        const bool hasCommonEdge = rest.size() >= 6 && rest[0] == rest[3] && rest[2] == rest[4];
        Polygon shape;
        for (const size_t index : {0, 1, 2}) {
            shape.Add(oldCorners[rest[index]]);
        }
        if (hasCommonEdge) {
            shape.Add(oldCorners[rest[5]]);
        }
        const bool isQuad = hasCommonEdge && IsConvex(shape);
        // If the pair is not convex, the fourth corner is dropped and only the first triangle is
        // used up; the second gets its own round.
        shape.count = isQuad ? 4 : 3;
        i += isQuad ? 6 : 3;

        shape = CutAll(shape, limits);
        const auto first = static_cast<uint32_t>(corners.size());
        corners.insert(corners.end(), shape.corners.begin(), shape.corners.begin() + shape.count);
        // Five corners give three triangles around the first. A shape cut away entirely has no
        // corners and adds none. An uncut quad comes out in the pattern that is recognised above.
        for (uint32_t j = 2; j < shape.count; ++j) {
            triangles.insert(triangles.end(), {first, first + j - 1, first + j});
        }
    }
}

}  // namespace heron
