/*
 * Answers hit tests, intersections, angles, throws, triangle circles and a screen projection from
 * the arguments alone, with no state kept between calls. Differences of points feed small helpers
 * for dot and cross products, and the signs of cross products settle wedges and convex polygons.
 * Both overloads of SegmentsIntersect share one template, while SegmentHitsRect builds on the
 * yes-or-no SegmentsCross. Depending on the function, a missing result is an empty optional, NaN
 * or numbers that are not finite, so callers must check for the right one.
 */
#include "framework/core/maths/geometry.h"

#include <algorithm>
#include <limits>

#include "framework/core/maths/deg_math.h"
#include "framework/core/maths/transform3d.h"

namespace heron {

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

FloatPoint operator-(const FloatPoint& a, const FloatPoint& b) {
    return {a.x - b.x, a.y - b.y};
}
FloatPoint Along(const FloatPoint& start, const FloatPoint& way, float t) {
    return {start.x + way.x * t, start.y + way.y * t};
}
float Dot(const FloatPoint& a, const FloatPoint& b) {
    return a.x * b.x + a.y * b.y;
}
float Cross(const FloatPoint& a, const FloatPoint& b) {
    return a.x * b.y - a.y * b.x;
}

// All on one side, the zero line included.
bool HaveOneSign(float a, float b, float c) {
    return (a >= 0 && b >= 0 && c >= 0) || (a <= 0 && b <= 0 && c <= 0);
}

// True when one of the numbers reaches into the range of the other two.
bool RangesMeet(float a, float b, float c, float d) {
    const auto [low, high] = std::minmax(a, b);
    // The comparisons are strict, so ranges that only touch still meet: 0 to 2 and 2 to 5 pass.
    return !(c < low && d < low) && !(c > high && d > high);
}

// Below 0 on one side of the line through a and b, above 0 on the other.
float Side(const FloatPoint& a, const FloatPoint& b, const FloatPoint& point) {
    return (a.y - b.y) * (a.x - point.x) + (a.x - b.x) * (point.y - a.y);
}

bool IsCut(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c, const FloatPoint& d) {
    return !(Side(a, b, c) * Side(a, b, d) > 0);
}

// Solves a + t * first = c + s * second with cross products. Whole numbers are widened before
// subtracting, as the difference of two 32-bit values can need a 33rd bit. For a (0, 0), b (10,
// 10), c (3, 0), d (3, 10) the divisor is 100, s and t are both 30 / 100, and the segments meet at
// (3, 3).
template <class T>
std::optional<HitResult> Intersect(const PointOf<T>& a, const PointOf<T>& b, const PointOf<T>& c,
                                   const PointOf<T>& d) {
    using Wide = std::conditional_t<std::is_integral_v<T>, int64_t, T>;
    const PointOf<Wide> first{Wide{b.x} - a.x, Wide{b.y} - a.y};
    const PointOf<Wide> second{Wide{d.x} - c.x, Wide{d.y} - c.y};
    const PointOf<Wide> gap{Wide{c.x} - a.x, Wide{c.y} - a.y};
    const Wide divisor = second.y * first.x - second.x * first.y;
    // Segments of no length end here too, as do parallel ones that overlap.
    if (divisor == 0) {
        return std::nullopt;
    }
    const auto share = [divisor](Wide part) {
        return static_cast<float>(part) / static_cast<float>(divisor);
    };
    const float s = share(gap.x * first.y - first.x * gap.y);
    const float t = share(second.y * gap.x - second.x * gap.y);
    // Written as a negation so that a NaN share is refused as well.
    if (!(s >= 0 && s <= 1 && t >= 0 && t <= 1)) {
        return std::nullopt;
    }
    // Upright and level segments keep their exact place.
    const auto place = [t](T start, T otherStart, Wide way, Wide otherWay) {
        // Multiplying by t could round a 3 to just below it, which the whole-number overload would
        // then cut to 2.
        if (otherWay == 0) {
            return static_cast<float>(otherStart);
        }
        return static_cast<float>(start) + static_cast<float>(way) * t;
    };
    return HitResult{{place(a.x, c.x, first.x, second.x), place(a.y, c.y, first.y, second.y)}, t};
}

// The mean of a triangle's corners by these weights.
FloatPoint Mean(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c, float weightA,
                float weightB, float weightC, float sum) {
    return {(weightA * a.x + weightB * b.x + weightC * c.x) / sum,
            (weightA * a.y + weightB * b.y + weightC * c.y) / sum};
}

}  // namespace

bool Geometry::InCircle(const FloatPoint& point, const Circle& circle) {
    return DistanceSquared(point, circle.centre) <= circle.radius * circle.radius;
}

bool Geometry::CirclesOverlap(const Circle& a, const Circle& b) {
    const float reach = a.radius + b.radius;
    return DistanceSquared(a.centre, b.centre) <= reach * reach;
}

bool Geometry::InBox(const Vec3& point, const Vec3& lowest, const Vec3& highest) {
    return lowest.x <= point.x && point.x <= highest.x && lowest.y <= point.y &&
           point.y <= highest.y && lowest.z <= point.z && point.z <= highest.z;
}

// With apex (0, 0), a (1, 0) and b (0, 1), the point (-1, -1) gives 1 three times and is in; (1,
// 1) gives 1, -1, -1 and is out.
bool Geometry::InWedge(const FloatPoint& apex, const FloatPoint& a, const FloatPoint& b,
                       const FloatPoint& point) {
    const FloatPoint u = a - apex;
    const FloatPoint v = b - apex;
    const FloatPoint w = point - apex;
    return HaveOneSign(Cross(u, v), Cross(v, w), Cross(w, u));
}

// The first edge sets the sign that later edges must not contradict, so the corners may run either
// way round. If it gives 0, a later edge with any sign fails the point, whereas a 0 on a later
// edge is accepted. An empty list returns true.
bool Geometry::InConvexPolygon(std::span<const FloatPoint> corners, const FloatPoint& point) {
    float first = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        const FloatPoint& corner = corners[i];
        const float side = Cross(point - corner, corners[(i + 1) % corners.size()] - corner);
        if (i == 0) {
            first = side;
        } else if ((first >= 0 && side < 0) || (first <= 0 && side > 0)) {
            return false;
        }
    }
    return true;
}

// Counts how often the edge passes to the right of the point, upwards and downwards.
bool Geometry::PointInPolygon(std::span<const IntPoint> corners, const IntPoint& point) {
    int turns = 0;
    for (size_t i = 0; i < corners.size(); i++) {
        const IntPoint& from = corners[i];
        const IntPoint& to = corners[(i + 1) % corners.size()];
        // A corner at exactly the point's height counts as below. An edge line passing through
        // such a corner is thus counted once, and level edges are skipped before the division by
        // their height.
        const bool isBelow = from.y >= point.y;
        if (isBelow == (to.y >= point.y)) {
            continue;
        }
        // In the square (0, 0), (10, 0), (10, 10), (0, 10) with the point (5, 5), the edge at x 10
        // adds 1 and the one at x 0 is ignored, so turns ends at 1.
        const int64_t crossing = from.x + (int64_t{to.x} - from.x) * (int64_t{point.y} - from.y) /
                                              (int64_t{to.y} - from.y);
        if (crossing >= point.x) {
            turns += isBelow ? -1 : 1;
        }
    }
    return turns != 0;
}

// The range checks matter for segments on one line, where each Side is 0 and IsCut always agrees:
// (0, 0)-(1, 0) and (2, 0)-(3, 0) are told apart only by their x ranges.
bool Geometry::SegmentsCross(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c,
                             const FloatPoint& d) {
    return RangesMeet(a.x, b.x, c.x, d.x) && RangesMeet(a.y, b.y, c.y, d.y) && IsCut(a, b, c, d) &&
           IsCut(c, d, a, b);
}

std::optional<HitResult> Geometry::SegmentsIntersect(const FloatPoint& a, const FloatPoint& b,
                                                     const FloatPoint& c, const FloatPoint& d) {
    return Intersect(a, b, c, d);
}

std::optional<IntPoint> Geometry::SegmentsIntersect(const IntPoint& a, const IntPoint& b,
                                                    const IntPoint& c, const IntPoint& d) {
    const std::optional<HitResult> hit = Intersect(a, b, c, d);
    return hit ? std::optional(ToInt(hit->point)) : std::nullopt;
}

bool Geometry::SegmentHitsRect(const FloatPoint& a, const FloatPoint& b, const FloatRect& rect) {
    // Catches a segment that lies wholly inside and so crosses no edge.
    if (PointInRect(a, rect) || PointInRect(b, rect)) {
        return true;
    }
    const FloatPoint corners[] = {
        {rect.x, rect.y}, {rect.Right(), rect.y}, rect.Corner(), {rect.x, rect.Bottom()}};
    for (int i = 0; i < 4; ++i) {
        if (SegmentsCross(a, b, corners[i], corners[(i + 1) % 4])) {
            return true;
        }
    }
    return false;
}

// Puts the segment into the circle's equation and takes the smaller root, the point of entry. From
// (0, 0) to (10, 0) with centre (5, 0) and radius 2, a is 100, b is -100, c is 21 and the root is
// 40, so t is 0.3 and the hit (3, 0). A start inside makes c negative and the smaller root too,
// which the range check refuses.
std::optional<HitResult> Geometry::SegmentHitsCircle(const FloatPoint& start, const FloatPoint& end,
                                                     const Circle& circle) {
    const FloatPoint way = end - start;
    const FloatPoint fromCentre = start - circle.centre;
    const float a = Dot(way, way);
    const float b = 2 * Dot(fromCentre, way);
    const float c = Dot(fromCentre, fromCentre) - circle.radius * circle.radius;
    const float root = std::sqrt(b * b - 4 * a * c);
    const float t = (-b - root) / (2 * a);  // NaN without a way or a hit
    if (!(t >= 0 && t <= 1)) {
        return std::nullopt;
    }
    return HitResult{Along(start, way, t), t};
}

std::optional<FloatPoint> Geometry::ProjectOntoLine(const FloatPoint& a, const FloatPoint& b,
                                                    const FloatPoint& point) {
    const FloatPoint way = b - a;
    const float squared = Dot(way, way);
    if (squared == 0) {
        return std::nullopt;
    }
    // The share is not limited to 0 to 1, so the result may lie beyond a or b.
    return Along(a, way, Dot(way, point - a) / squared);
}

// Cross(p, way) is the same for each point p of a line. The result is the one point that yields
// both offsets.
FloatPoint Geometry::LineIntersection(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c,
                                      const FloatPoint& d) {
    const FloatPoint first = b - a;
    const FloatPoint second = d - c;
    const float offset1 = Cross(a, first);
    const float offset2 = Cross(c, second);
    const float divisor = Cross(first, second);
    return {(offset2 * first.x - offset1 * second.x) / divisor,
            (offset2 * first.y - offset1 * second.y) / divisor};
}

float Geometry::TriangleArea(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c) {
    return std::abs(Cross(b - a, c - a)) * 0.5f;
}

float Geometry::DirectionDeg(float dy, float dx) {
    if (dy == 0 && dx == 0) {
        return 0;
    }
    const auto degrees = static_cast<float>(MathUtil::ToDegrees(std::atan2(dy, dx)));
    // The remainder turns a sum that rounds up to 360 back into 0.
    return dy < 0 ? std::fmod(degrees + 360, 360.0f) : degrees;
}

// A vector of length 0 leads to 0 / 0 and so to NaN. From (1, 0) to (0, -1) the arc cosine gives
// 90, and the negative cross product makes it 270.
float Geometry::AngleBetweenDeg(const FloatPoint& a, const FloatPoint& b) {
    const auto length = [](const FloatPoint& way) {
        const float squared = Dot(way, way);
        return squared <= 0.9999f || squared >= 1.0001f ? std::sqrt(squared) : 1;
    };
    const float cosine = Dot(a, b) / length(a) / length(b);
    if (std::isnan(cosine)) {
        return NaN;
    }
    // Lengths close to 1 are taken as 1, so the cosine can end slightly above 1 and has to be
    // brought back into range.
    const float degrees = DegMath::AcosDeg(std::clamp(cosine, -1.0f, 1.0f));
    return Cross(a, b) < 0 ? 360 - degrees : degrees;
}

float Geometry::AngleDifferenceDeg(float a, float b) {
    const float difference = std::abs(b - a);
    // Shifts a by one full turn toward b: 350 and 10 differ by 340, so a becomes -10 and the
    // answer is 20. Angles several turns apart are not reduced further.
    return difference <= 180 ? difference : std::abs(b - (a + (b < a ? -360 : 360)));
}

FloatPoint Geometry::Perpendicular(const FloatPoint& a, const FloatPoint& b) {
    const FloatPoint way = b - a;
    const float length = std::sqrt(Dot(way, way));
    // Equal points give a zero vector instead of NaN.
    const float divisor = length == 0 ? 1 : length;
    return {way.y / divisor, -way.x / divisor};
}

// The width of a throw depends on the sine of twice the angle, hence the halving. Speed 10,
// gravity 10 and distance 5 give a sine of 0.5 and an angle of 15, the flatter of the two that
// reach it.
float Geometry::LaunchAngleDeg(float speed, float gravity, float distance) {
    const float sine = gravity * distance / (speed * speed);
    return sine > 1 ? NaN : DegMath::AsinDeg(sine) / 2;
}

float Geometry::Range(float speed, float gravity, float degrees) {
    return speed * speed * 2 * DegMath::SinDeg(degrees) * DegMath::CosDeg(degrees) / gravity;
}

// Range solved for the speed: gravity 10, 15 degrees and distance 5 give back 10.
float Geometry::LaunchSpeed(float gravity, float degrees, float distance) {
    return std::sqrt(distance / (DegMath::SinDeg(2 * degrees) / gravity));
}

// Each corner is weighted by the side across from it. For (0, 0), (4, 0), (0, 3) the weights are
// 5, 3 and 4, the centre is (1, 1) and the radius 6 / 6 = 1.
Circle Geometry::Incircle(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c) {
    const float sideA = Distance(b, c);
    const float sideB = Distance(c, a);
    const float sideC = Distance(a, b);
    const float sum = sideA + sideB + sideC;
    return {Mean(a, b, c, sideA, sideB, sideC, sum), TriangleArea(a, b, c) / (sum / 2)};
}

// The weights add up to 16 times the squared area. The same triangle gives 0, 288 and 288 with the
// sum 576, so the centre is (2, 1.5) and the radius 60 / 24 = 2.5. Corners with an area of 0 give
// no finite circle.
Circle Geometry::Circumcircle(const FloatPoint& a, const FloatPoint& b, const FloatPoint& c) {
    const float squareA = DistanceSquared(b, c);
    const float squareB = DistanceSquared(c, a);
    const float squareC = DistanceSquared(a, b);
    const float area = TriangleArea(a, b, c);
    return {Mean(a, b, c, squareA * (squareB + squareC - squareA),
                 squareB * (squareC + squareA - squareB), squareC * (squareA + squareB - squareC),
                 16 * area * area),
            std::sqrt(squareA) * std::sqrt(squareB) * std::sqrt(squareC) / (4 * area)};
}

// Incircle with the touched side's weight negated. For that triangle and index 0 the weights are
// 5, 3 and -4, the centre is (3, -3) and the radius 12 / 4 = 3.
Circle Geometry::Excircle(int index, const FloatPoint& a, const FloatPoint& b,
                          const FloatPoint& c) {
    const float weightA = Distance(b, c) * (index == 1 ? -1 : 1);
    const float weightB = Distance(c, a) * (index == 2 ? -1 : 1);
    const float weightC = Distance(a, b) * (index == 0 ? -1 : 1);
    const float sum = weightA + weightB + weightC;
    return {Mean(a, b, c, weightA, weightB, weightC, sum), 2 * TriangleArea(a, b, c) / sum};
}

// Swapping b and c turns the normal round.
Vec3 Geometry::PlaneNormal(const Vec3& a, const Vec3& b, const Vec3& c) {
    Vec3 normal = heron::Cross(b - a, c - a);
    normal.Normalize();
    return normal;
}

Vec3 Geometry::ProjectToScreen(const Transform3D& transform, int fieldOfViewDeg,
                               const Vec3& point) {
    // A field of 90 gives a focal length of about 120, so a point with x equal to z lands at 240,
    // the screen's edge. The halving is in whole degrees.
    const float focal = 120 / DegMath::TanDeg(static_cast<float>(fieldOfViewDeg / 2));
    const Vec3 seen = transform.TransformPoint(point);
    return {focal * seen.x / seen.z + 120, focal * seen.y / seen.z + 120, seen.z};
}

}  // namespace heron
