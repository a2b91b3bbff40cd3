#include <gtest/gtest.h>

#include <array>
#include <stdexcept>

#include "framework/core/spare/edge_rect.h"
#include "framework/core/spare/geometry_text.h"
#include "framework/core/spare/transform2d.h"
#include "framework/core/spare/vector_math.h"

namespace heron {
namespace {

TEST(VectorMath, WorksNumberByNumber) {
    const IntVector a{3, 4, 100};
    EXPECT_EQ(a + a * 2 - 1, (IntVector{8, 11, 299}));
    EXPECT_EQ((-a / IntVector{2, 2, 3}), (IntVector{-1, -2, -33}));
    EXPECT_THROW((a / IntVector{1, 0, 1}), std::invalid_argument);
    EXPECT_EQ(Magnitude(a), 5);
    EXPECT_EQ(Dot(a, IntVector{1, 2, 9}), 11);
    EXPECT_EQ(Cross(a, IntVector{1, 2, 9}), 2);
    EXPECT_EQ(Normalized(a), (FloatVector{0.6f, 0.8f, 100}));
    EXPECT_EQ(Normalized(IntVector{0, 0, 7}), (FloatVector{0, 0, 7}));
}

TEST(Transform2D, TurnsAboutItsPivot) {
    EXPECT_EQ((Transform2D{.position = {3, 4}}.ToMatrix()),
              (std::array<int32_t, 6>{4096, 0, 3 * 4096, 0, 4096, 4 * 4096}));
    const Transform2D turned{.position = {10, 10}, .scaleX = 2, .angle = 90, .pivot1 = {5, 0}};
    EXPECT_EQ(turned.TransformOrigin(), (IntPoint{10, 20}));
}

TEST(EdgeRect, HasASize) {
    const RectI edges{.left = 10, .bottom = 20, .right = 40, .top = 60};
    EXPECT_EQ(edges.ToRect(), (FloatRect{10, 20, 30, 40}));
    EXPECT_EQ(ToFloat(edges).Height(), 40);
}

TEST(GeometryText, ShowsTheNumbers) {
    EXPECT_EQ(ToString(IntVector4{{1, -2, 3}, 4}), "(1, -2, 3, 4)");
    EXPECT_EQ(ToString(FloatPoint{0.5f, 2}), "(0.5, 2)");
    EXPECT_EQ(ToString(IntRect::Null()), "(none)");
}

}  // namespace
}  // namespace heron
