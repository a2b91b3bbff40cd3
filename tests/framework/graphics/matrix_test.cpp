#include "framework/graphics/matrix.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace heron {
namespace {

void ExpectMaps(const Matrix& matrix, float x, float y, float toX, float toY) {
    matrix.MapPoint(x, y);
    EXPECT_NEAR(x, toX, 1e-5);
    EXPECT_NEAR(y, toY, 1e-5);
}

TEST(Matrix, AppendsAndPrepends) {
    const Matrix moved = Matrix::CreateTranslate(5, 7);
    ExpectMaps(Matrix(moved).Scale(2, 2), 0, 0, 10, 14);
    ExpectMaps(Matrix(moved).PreScale(2, 2), 1, 0, 7, 7);
    ExpectMaps(Matrix(moved).PreTranslate(1, 0).PreScale(3, 3), 1, 1, 9, 10);
    ExpectMaps(Matrix::CreateScale(2, 2).Multiply(moved), 1, 1, 7, 9);
    ExpectMaps(Matrix::CreateScale(2, 2).PreMultiply(moved), 1, 1, 12, 16);
}

TEST(Matrix, TurnsClockwiseAndKeepsItsCentre) {
    ExpectMaps(Matrix::CreateRotate(90), 1, 0, 0, 1);
    ExpectMaps(Matrix::CreateRotate(33, 10, 10), 10, 10, 10, 10);
    ExpectMaps(Matrix::CreateScale(2, 3, 4, 4), 5, 4, 6, 4);
    ExpectMaps(Matrix::CreateTranslate(1, 1).PreRotate(90, 2, 2), 3, 2, 3, 4);
    EXPECT_TRUE(Matrix::CreateRotate(0).IsIdentity());

    std::array<FloatPoint, 2> points{{{1, 2}, {3, 4}}};
    Matrix::CreateScale(2, 3).MapPoints(points);
    EXPECT_EQ(points, (std::array<FloatPoint, 2>{{{2, 6}, {6, 12}}}));
}

TEST(Matrix, RefusesNaN) {
    const float bad = std::numeric_limits<float>::quiet_NaN();
    Matrix matrix = Matrix::CreateScale(2, 2);
    const Matrix before = matrix;
    EXPECT_THROW(matrix.Translate(bad, 0), std::invalid_argument);
    EXPECT_THROW(matrix.PreTranslate(0, bad), std::invalid_argument);
    EXPECT_THROW(matrix.Scale(1, bad, 3, 3), std::invalid_argument);
    EXPECT_THROW(matrix.PreRotate(bad, 3, 3), std::invalid_argument);
    EXPECT_EQ(matrix, before);
}

}  // namespace
}  // namespace heron
