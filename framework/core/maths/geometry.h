#pragma once

#include <cmath>
#include <optional>
#include <span>
#include <type_traits>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/maths/vec3.h"

namespace heron {

class Transform3D;

struct Circle {
    FloatPoint centre{};
    float radius = 0;
};

// Where something was hit, and how far along the way: 0 at its start, 1 at its end.
struct HitResult {
    FloatPoint point{};
    float t = 0;
};

// Hit tests, lines, angles and triangles in the plane. Angles are in degrees. What lies on the
// ground of a scene in space is tested by its GroundPoint.
class Geometry {
    // Holds the products of whole numbers too.
    template <class T>
    using Wide = std::conditional_t<std::is_integral_v<T>, int64_t, T>;

  public:
    static constexpr FloatPoint GroundPoint(const Vec3& point) { return {point.x, point.z}; }

    // --- Inside and overlapping ---

    // Strictly inside: points on the edge are outside.
    template <class T>
    static constexpr bool PointInRect(const PointOf<T>& point, const RectOf<T>& rect) {
        return rect.x < point.x && point.x < rect.Right() && rect.y < point.y &&
               point.y < rect.Bottom();
    }

    // All others count the edge in: what only touches overlaps too.
    template <class T>
    static constexpr bool RectsOverlap(const RectOf<T>& a, const RectOf<T>& b) {
        return b.x <= a.Right() && a.x <= b.Right() && b.y <= a.Bottom() && a.y <= b.Bottom();
    }
    static bool InCircle(const FloatPoint& point, const Circle& circle);
    static bool CirclesOverlap(const Circle& a, const Circle& b);
    static bool InBox(const Vec3& point, const Vec3& lowest, const Vec3& highest);
    // In the wedge that lies across `apex` from a and b: the three points go all round it.
    static bool InWedge(const FloatPoint& apex, const FloatPoint& a, const FloatPoint& b,
                        const FloatPoint& point);
    // The line through the first two corners counts as outside.
    static bool InConvexPolygon(std::span<const FloatPoint> corners, const FloatPoint& point);
    // Any polygon, also one that crosses itself: inside is what its edge goes round.
    static bool PointInPolygon(std::span<const IntPoint> corners, const IntPoint& point);

    // --- Segments and lines ---

    static bool SegmentsCross(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c,
                              const FloatPoint& d);

    // Where the segments a-b and c-d meet. Parallel ones never do.
    static std::optional<HitResult> SegmentsIntersect(const FloatPoint& a, const FloatPoint& b,
                                                      const FloatPoint& c, const FloatPoint& d);
    static std::optional<IntPoint> SegmentsIntersect(const IntPoint& a, const IntPoint& b,
                                                     const IntPoint& c, const IntPoint& d);

    // An end strictly inside, or an edge crossed.
    static bool SegmentHitsRect(const FloatPoint& a, const FloatPoint& b, const FloatRect& rect);

    // Where the segment comes into the circle. One that starts inside does not.
    static std::optional<HitResult> SegmentHitsCircle(const FloatPoint& start,
                                                      const FloatPoint& end, const Circle& circle);

    // The point of the endless line through a and b that lies nearest; none when a is b.
    static std::optional<FloatPoint> ProjectOntoLine(const FloatPoint& a, const FloatPoint& b,
                                                     const FloatPoint& point);

    // Where the endless lines through a, b and through c, d meet; not finite when they are
    // parallel.
    static FloatPoint LineIntersection(const FloatPoint& a, const FloatPoint& b,
                                       const FloatPoint& c, const FloatPoint& d);

    // --- Angles and measures ---

    template <class T>
    static float DistanceSquared(const PointOf<T>& a, const PointOf<T>& b) {
        const float x = static_cast<float>(b.x) - static_cast<float>(a.x);
        const float y = static_cast<float>(b.y) - static_cast<float>(a.y);
        return x * x + y * y;
    }
    template <class T>
    static float Distance(const PointOf<T>& a, const PointOf<T>& b) {
        return std::sqrt(DistanceSquared(a, b));
    }

    // The dot product of the ways from a to b and from c to d: below 0 when they lead apart.
    template <class T>
    static constexpr Wide<T> DotOf(const PointOf<T>& a, const PointOf<T>& b, const PointOf<T>& c,
                                   const PointOf<T>& d) {
        return (Wide<T>{b.x} - a.x) * (Wide<T>{d.x} - c.x) +
               (Wide<T>{b.y} - a.y) * (Wide<T>{d.y} - c.y);
    }
    // The same for two ways that begin at `corner`.
    template <class T>
    static constexpr Wide<T> DotAt(const PointOf<T>& corner, const PointOf<T>& a,
                                   const PointOf<T>& b) {
        return DotOf(corner, a, corner, b);
    }

    // On which side of the line from a to b the third point lies: 1, -1, or 0 on the line itself.
    template <class T>
    static constexpr int Orientation(const PointOf<T>& a, const PointOf<T>& b,
                                     const PointOf<T>& c) {
        const Wide<T> ay = a.y;
        const Wide<T> by = b.y;
        const Wide<T> cy = c.y;
        const Wide<T> area = (ay - by) * c.x + (by - cy) * a.x + (cy - ay) * b.x;
        return (area > 0) - (area < 0);
    }

    static float TriangleArea(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c);

    static float DirectionDeg(float dy, float dx);  // 0 to 360; 0 without a direction
    static float AngleBetweenDeg(const FloatPoint& a,
                                 const FloatPoint& b);  // from a to b, 0 to 360
    static float AngleDifferenceDeg(float a, float b);  // the shorter way round

    // Length 1, at a right angle to the way from a to b.
    static FloatPoint Perpendicular(const FloatPoint& a, const FloatPoint& b);

    // A throw over even ground: its angle (NaN when it is too far), its width, its speed.
    static float LaunchAngleDeg(float speed, float gravity, float distance);
    static float Range(float speed, float gravity, float degrees);
    static float LaunchSpeed(float gravity, float degrees, float distance);

    // --- Circles of a triangle ---

    static Circle Incircle(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c);
    static Circle Circumcircle(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c);

    // The outer circle that touches the side across from c, a or b: `index` 0, 1 or 2.
    static Circle Excircle(int index, const FloatPoint& a, const FloatPoint& b,
                           const FloatPoint& c);

    // --- Space ---

    static Vec3 PlaneNormal(const Vec3& a, const Vec3& b, const Vec3& c);

    // A point of a scene on a screen of 240 x 240, with its distance as z.
    static Vec3 ProjectToScreen(const Transform3D& transform, int fieldOfViewDeg,
                                const Vec3& point);
};

}  // namespace heron
