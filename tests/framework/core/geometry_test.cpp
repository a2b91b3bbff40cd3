#include "framework/core/maths/geometry.h"

#include <gtest/gtest.h>

#include <array>
#include <vector>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/maths/motion_curve.h"
#include "framework/core/maths/sort_util.h"
#include "framework/core/maths/transform3d.h"
#include "framework/core/values/direction.h"

namespace heron {
namespace {

void ExpectNear(const FloatPoint& a, const FloatPoint& b) {
    EXPECT_NEAR(a.x, b.x, 1e-4f);
    EXPECT_NEAR(a.y, b.y, 1e-4f);
}

void ExpectNear(const Vec3& a, const Vec3& b) {
    EXPECT_NEAR(a.x, b.x, 1e-5f);
    EXPECT_NEAR(a.y, b.y, 1e-5f);
    EXPECT_NEAR(a.z, b.z, 1e-5f);
}

TEST(Geometry, EdgesCountForEveryTestButPointInRect) {
    const IntRect rect{5, 0, 10, 10};
    EXPECT_FALSE(Geometry::PointInRect(IntPoint{5, 5}, rect));
    EXPECT_TRUE(Geometry::PointInRect(IntPoint{6, 5}, rect));
    EXPECT_TRUE(Geometry::RectsOverlap(rect, IntRect{15, 10, 3, 3}));
    EXPECT_FALSE(Geometry::RectsOverlap(rect, IntRect{16, 10, 3, 3}));
    EXPECT_TRUE(Geometry::InCircle({3, 4}, {{0, 0}, 5}));
    EXPECT_FALSE(Geometry::InCircle({3, 4.1f}, {{0, 0}, 5}));
    EXPECT_TRUE(Geometry::CirclesOverlap({{0, 0}, 2}, {{5, 0}, 3}));
    EXPECT_TRUE(Geometry::InBox({1, 2, 3}, {1, 1, 1}, {1, 2, 3}));
    EXPECT_FALSE(Geometry::InBox({1, 2, 3.1f}, {1, 1, 1}, {1, 2, 3}));

    const std::vector<FloatPoint> square{{0, 0}, {4, 0}, {4, 4}, {0, 4}};
    EXPECT_TRUE(Geometry::InConvexPolygon(square, {1, 1}));
    EXPECT_TRUE(Geometry::InConvexPolygon(square, {4, 1}));
    EXPECT_FALSE(Geometry::InConvexPolygon(square, {5, 1}));

    const std::vector<IntPoint> hook{{0, 0}, {9, 0}, {9, 9}, {6, 9}, {6, 3}, {0, 3}};
    EXPECT_TRUE(Geometry::PointInPolygon(hook, {7, 8}));
    EXPECT_FALSE(Geometry::PointInPolygon(hook, {3, 8}));
    EXPECT_FALSE(Geometry::PointInPolygon({}, {0, 0}));
}

TEST(Direction, ThingsTurnByQuarters) {
    const std::array<IntPoint, 5> turned{{{3, 1}, {-1, 3}, {-3, -1}, {1, -3}, {3, 1}}};
    for (int direction = 0; direction < 5; direction++) {
        EXPECT_EQ(Direction::RotateOffset(IntPoint{3, 1}, direction), turned[direction]);
    }
}

TEST(Geometry, SegmentsMeet) {
    EXPECT_EQ(Geometry::SegmentsIntersect(IntPoint{0, 0}, {10, 0}, {5, -5}, {5, 5}),
              (IntPoint{5, 0}));
    EXPECT_FALSE(Geometry::SegmentsIntersect(IntPoint{0, 0}, {10, 0}, {5, 1}, {5, 5}));
    EXPECT_FALSE(Geometry::SegmentsIntersect(IntPoint{0, 0}, {10, 0}, {0, 1}, {10, 1}));
    const auto hit = Geometry::SegmentsIntersect(FloatPoint{0, 0}, {4, 4}, {0, 2}, {2, 0});
    ASSERT_TRUE(hit);
    ExpectNear(hit->point, {1, 1});
    EXPECT_FLOAT_EQ(hit->t, 0.25f);

    EXPECT_TRUE(Geometry::SegmentsCross({0, 0}, {2, 2}, {2, 2}, {3, 0}));  // they touch
    EXPECT_FALSE(Geometry::SegmentsCross({0, 0}, {2, 2}, {3, 3}, {4, 4}));
    EXPECT_TRUE(Geometry::SegmentHitsRect({-5, 5}, {15, 6}, {0, 0, 10, 10}));
    EXPECT_FALSE(Geometry::SegmentHitsRect({-5, 5}, {-1, 6}, {0, 0, 10, 10}));

    const auto contact = Geometry::SegmentHitsCircle({-10, 0}, {10, 0}, {{0, 0}, 5});
    ASSERT_TRUE(contact);
    ExpectNear(contact->point, {-5, 0});
    EXPECT_FLOAT_EQ(contact->t, 0.25f);
    EXPECT_FALSE(Geometry::SegmentHitsCircle({1, 0}, {10, 0}, {{0, 0}, 5}));
    EXPECT_FALSE(Geometry::SegmentHitsCircle({1, 0}, {1, 0}, {{0, 0}, 5}));

    ExpectNear(*Geometry::ProjectOntoLine({0, 0}, {1, 1}, {4, 0}), {2, 2});
    EXPECT_FALSE(Geometry::ProjectOntoLine({1, 1}, {1, 1}, {4, 0}));
    ExpectNear(Geometry::LineIntersection({0, 1}, {1, 1}, {5, 5}, {6, 6}), {1, 1});
}

TEST(Geometry, AnglesGoOnceRound) {
    EXPECT_FLOAT_EQ(Geometry::DirectionDeg(0, -1), 180);
    EXPECT_FLOAT_EQ(Geometry::DirectionDeg(-1, 0), 270);
    EXPECT_EQ(Geometry::DirectionDeg(0, 0), 0);
    EXPECT_FLOAT_EQ(Geometry::AngleBetweenDeg({2, 0}, {0, 3}), 90);
    EXPECT_FLOAT_EQ(Geometry::AngleBetweenDeg({0, 3}, {2, 0}), 270);
    EXPECT_TRUE(std::isnan(Geometry::AngleBetweenDeg({0, 0}, {2, 0})));
    EXPECT_FLOAT_EQ(Geometry::AngleDifferenceDeg(350, 10), 20);
    EXPECT_FLOAT_EQ(Geometry::AngleDifferenceDeg(10, 350), 20);

    const IntPoint far{100000, 0};  // products beyond 32 bits
    EXPECT_EQ(Geometry::Orientation(IntPoint{0, 0}, far, IntPoint{0, 100000}), 1);
    EXPECT_EQ(Geometry::Orientation(far, IntPoint{0, 0}, IntPoint{0, 100000}), -1);
    EXPECT_EQ(Geometry::Orientation(IntPoint{0, 0}, far, IntPoint{5, 0}), 0);
    EXPECT_EQ(Geometry::DotAt(far, IntPoint{0, 0}, IntPoint{0, 1}), 10'000'000'000);
    EXPECT_EQ(Geometry::DotOf(IntPoint{1, 1}, {4, 5}, {9, 9}, {8, 7}), -11);

    ExpectNear(Geometry::Perpendicular({1, 1}, {1, 5}), {1, 0});
    EXPECT_FLOAT_EQ(Geometry::LaunchAngleDeg(10, 10, 10), 45);
    EXPECT_TRUE(std::isnan(Geometry::LaunchAngleDeg(10, 10, 11)));
    EXPECT_FLOAT_EQ(Geometry::Range(10, 10, 45), 10);
    EXPECT_FLOAT_EQ(Geometry::LaunchSpeed(10, 45, 10), 10);
}

TEST(Geometry, CirclesOfATriangle) {
    const FloatPoint a{0, 0}, b{4, 0}, c{0, 3};
    const Circle inner = Geometry::Incircle(a, b, c);
    ExpectNear(inner.centre, {1, 1});
    EXPECT_FLOAT_EQ(inner.radius, 1);
    const Circle around = Geometry::Circumcircle(a, b, c);
    ExpectNear(around.centre, {2, 1.5f});
    EXPECT_FLOAT_EQ(around.radius, 2.5f);
    const Circle outer = Geometry::Excircle(1, a, b, c);  // beyond the side b-c
    ExpectNear(outer.centre, {6, 6});
    EXPECT_FLOAT_EQ(outer.radius, 6);
    EXPECT_FLOAT_EQ(Geometry::Excircle(0, a, b, c).radius, 3);
    EXPECT_FLOAT_EQ(Geometry::Excircle(2, a, b, c).radius, 2);
}

TEST(Vec3, HasADirectionOnlyWithALength) {
    Vec3 vector{3, 0, 4};
    vector.Normalize();
    ExpectNear(vector, {0.6f, 0, 0.8f});
    EXPECT_THROW(Vec3().Normalize(), std::invalid_argument);
    EXPECT_EQ(Geometry::PlaneNormal({0, 0, 0}, {2, 0, 0}, {0, 3, 0}), (Vec3{0, 0, 1}));
}

TEST(Vec3, IsStoredWithItsHighestBytesFirst) {
    ByteWriter out;
    Vec3{1, -2, 0.5f}.Write(out);
    EXPECT_EQ(out.ToArray(), (Bytes{0x3f, 0x80, 0, 0, 0xc0, 0, 0, 0, 0x3f, 0, 0, 0}));
    ByteReader in(out.ToArray());
    EXPECT_EQ(Vec3::Read(in), (Vec3{1, -2, 0.5f}));
}

TEST(Transform3D, LaterStepsComeFirst) {
    Transform3D transform;
    transform.Translate({1, 2, 3});
    ExpectNear(transform.TransformPoint({0, 0, 0}), {1, 2, 3});
    transform.Rotate({0, 0, 2}, 90);
    ExpectNear(transform.TransformPoint({1, 0, 0}), {1, 3, 3});
    transform.Scale({2, 1, 1});
    ExpectNear(transform.TransformPoint({1, 0, 0}), {1, 4, 3});
    EXPECT_FLOAT_EQ(transform.GetTransposed()[12], 1);

    EXPECT_THROW(transform.Rotate({0, 0, 0}, 90), std::invalid_argument);
    EXPECT_THROW(transform.Translate({INFINITY, 0, 0}), std::invalid_argument);

    transform.LookAt({0, 0, -5}, {0, 0, 0}, {0, 1, 0});
    ExpectNear(transform.TransformPoint({0, 0, 0}), {0, 0, 5});
    ExpectNear(Geometry::ProjectToScreen(transform, 90, {0, 0, 0}), {120, 120, 5});
}

TEST(MotionCurve, StartsAndEndsWhereItShould) {
    const IntPoint start{0, 7}, bend{100, -7}, end{201, 9};
    EXPECT_EQ(MotionCurve::QuadraticInt(start, bend, end, 0), start);
    EXPECT_EQ(MotionCurve::QuadraticInt(start, bend, end, 4096), end);
    EXPECT_EQ(MotionCurve::QuadraticInt(start, bend, end, 2048), (IntPoint{100, 0}));
    ExpectNear(MotionCurve::QuadraticFloat({0, 0}, {4, 8}, {8, 0}, 2048), {4, 4});

    const int shares[] = {0, 40, 70, 90, 90};
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(MotionCurve::StepShare(0, 100, 4, i), shares[i]);
    }
    EXPECT_EQ(MotionCurve::StepShare(5, 100, 0, 1), 5);

    EXPECT_EQ(MotionCurve::EaseInt(100, 0, 4, 1, 0), 75);
    EXPECT_EQ(MotionCurve::EaseInt(0, 100, 4, 2, 100), 81);
    EXPECT_EQ(MotionCurve::EaseInt(0, 100, 4, 3, 900), 100);
    EXPECT_EQ(MotionCurve::EaseInt(0, 100, 4, -1, 0), 0);
    EXPECT_EQ(MotionCurve::EaseLong(0, int64_t{1} << 40, 0, 0, 0), int64_t{1} << 40);
    EXPECT_FLOAT_EQ(MotionCurve::EaseFloat(0, 1, 4, 1, 0), 0.25f);
}

TEST(MathUtil, PowersAndRoots) {
    EXPECT_EQ(MathUtil::IntPow(3, 0), 1);
    EXPECT_EQ(MathUtil::IntPow(-3, 3), -27);
    EXPECT_EQ(MathUtil::IntPow(3, 21), 1870418611);
    const std::pair<int, int> roots[] = {{-4, 0}, {0, 0},  {8, 3},   {10, 3},
                                         {15, 4}, {16, 4}, {99, 10}, {2147483647, 46340}};
    for (const auto& [n, root] : roots) {
        EXPECT_EQ(MathUtil::IntSqrt(n), root) << n;
    }
}

TEST(SortUtil, SortsRowsByAColumn) {
    std::vector<std::vector<int>> rows{{1, 5}, {2, 9}, {3, 7}};
    SortUtil::SortRowsByColumn(rows, 1, false);
    EXPECT_EQ(rows, (std::vector<std::vector<int>>{{2, 9}, {3, 7}, {1, 5}}));
    EXPECT_THROW(SortUtil::SortRowsByColumn(rows, 2, true), std::out_of_range);
}

}  // namespace
}  // namespace heron
