#include <gtest/gtest.h>

#include <limits>

#include "framework/core/maths/deg_math.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/values/direction.h"

namespace heron {
namespace {

constexpr int32_t Lowest = std::numeric_limits<int32_t>::min();
constexpr int32_t Highest = std::numeric_limits<int32_t>::max();
constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

TEST(MathUtil, WholeNumbersNeverFail) {
    EXPECT_EQ(SafeDiv(-7, 2), -3);
    EXPECT_EQ(SafeDiv(7, 0), 0);
    EXPECT_EQ(SafeDiv(Lowest, -1), Lowest);
    EXPECT_EQ(SafeDiv(int64_t{1} << 40, 1024), int64_t{1} << 30);
    EXPECT_EQ(SafeMod(-7, 3), -1);
    EXPECT_EQ(SafeMod(7, 0), 0);
    EXPECT_EQ(SafeMod(Lowest, -1), 0);
    EXPECT_EQ(WrapAdd(Highest, 1), Lowest);
    EXPECT_EQ(WrapMultiply(65536, 65536), 0);
    EXPECT_EQ(MathUtil::Abs(Lowest), Lowest);
    EXPECT_EQ(Truncate(-1.9), -1);
    EXPECT_EQ(Truncate(NaN), 0);
    EXPECT_EQ(Truncate(1e20), Highest);
    EXPECT_EQ(Truncate(-1e20), Lowest);
    EXPECT_EQ(Truncate<int64_t>(1e30), std::numeric_limits<int64_t>::max());
}

TEST(MathUtil, NaNLosesOnTheLeft) {
    EXPECT_EQ(MathUtil::Max(NaN, 1.0f), 1);
    EXPECT_NE(MathUtil::Max(1.0f, NaN), 1);
    EXPECT_EQ(MathUtil::ToDegrees(std::numbers::pi), 180);
}

TEST(DegMath, Angles) {
    EXPECT_EQ(DegMath::RoundAway(-2.5f), -3);
    EXPECT_EQ(DegMath::RoundAway(2.4f), 2);
    EXPECT_EQ(DegMath::SinScaled(210, 5), -3);
    EXPECT_EQ(DegMath::SinScaled(180, 5), 0);
    EXPECT_FLOAT_EQ(DegMath::SinDeg(30), 0.5f);
    EXPECT_EQ(DegMath::TanDeg(NaN), 0);
    EXPECT_FLOAT_EQ(DegMath::AsinDeg(-1), -90);
    EXPECT_THROW(DegMath::AsinDeg(1.5f), std::invalid_argument);
    EXPECT_THROW(DegMath::AsinDeg(NaN), std::invalid_argument);
    EXPECT_FLOAT_EQ(DegMath::Atan2Deg(1, 1), 45);
    EXPECT_FLOAT_EQ(DegMath::Atan2Deg(-1, -1), 45);
}

TEST(DegMath, FixedPoint) {
    EXPECT_EQ(DegMath::ToFixed(1.5f), 6144);
    EXPECT_EQ(DegMath::FromFixed(6144), 1.5f);
    EXPECT_EQ(DegMath::ToFixed(524288), Lowest);
    EXPECT_THROW(DegMath::ToFixed(600000), std::out_of_range);
    EXPECT_THROW(DegMath::ToFixed(NaN), std::out_of_range);
}

TEST(GeometryValues, NoValueEqualsOnlyNoValue) {
    EXPECT_EQ(IntVector4::Null(), IntVector4::Null());
    EXPECT_FALSE(IntVector4::Null() == IntVector4{});
    EXPECT_EQ((IntVector4{{1, 2, 3}, 4}), (IntVector4{{1, 2, 3}, 4}));
    EXPECT_FALSE((IntVector4{{1, 2, 3}, 4}) == (IntVector4{{1, 9, 3}, 4}));
}

TEST(GeometryValues, ConversionCutsOffFractions) {
    EXPECT_EQ(ToInt(FloatVector{1.9f, -1.9f, 0.5f}), (IntVector{1, -1, 0}));
    EXPECT_EQ(ToFloat(IntRect{1, 2, 3, 4}), (FloatRect{1, 2, 3, 4}));
    EXPECT_TRUE(ToFloat(IntRect::Null()).isNull);
}

TEST(GeometryValues, RectanglesKnowTheirFarCorner) {
    EXPECT_EQ((IntRect{10, 20, 30, 40}).Corner(), (IntPoint{40, 60}));
}

TEST(Direction, OppositeStepsCancelOut) {
    for (int i = 0; i < Direction::Count; ++i) {
        const int opposite = (i + 2) % Direction::Count;
        for (const auto& table : {Direction::GridOffsets, Direction::ScreenSteps}) {
            EXPECT_EQ(table[i].x, -table[opposite].x);
            EXPECT_EQ(table[i].y, -table[opposite].y);
        }
    }
}

TEST(FrameworkConfig, SetsFieldsByName) {
    EXPECT_TRUE(FrameworkConfig::Set("slowKeyDebug", "true"));
    EXPECT_TRUE(FrameworkConfig::slowKeyDebug);
    EXPECT_TRUE(FrameworkConfig::Set("slowKeyDebug", "0"));
    EXPECT_FALSE(FrameworkConfig::slowKeyDebug);
    EXPECT_TRUE(FrameworkConfig::Set("languageSetting", "-1"));
    EXPECT_EQ(FrameworkConfig::languageSetting, -1);
    EXPECT_FALSE(FrameworkConfig::Set("noSuchThing", "1"));
    EXPECT_THROW(FrameworkConfig::Set("slowKeyDebug", "maybe"), std::invalid_argument);
    EXPECT_THROW(FrameworkConfig::Set("appId", "25x"), std::invalid_argument);
    EXPECT_EQ(FrameworkConfig::appId, 25);
}

}  // namespace
}  // namespace heron
