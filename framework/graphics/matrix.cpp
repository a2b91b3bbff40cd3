/*
 * Builds and applies 2D transforms held as nine floats, row after row. The appending methods
 * change the matrix in place and return it, so a chain of calls reads in the order in which a
 * point passes through it. The static makers append to a fresh identity, and PreScale and
 * PreRotate multiply such a fresh matrix in from the left.
 */
#include "framework/graphics/matrix.h"

#include <cmath>
#include <stdexcept>

#include "framework/core/maths/deg_math.h"

namespace heron {

namespace {

void RefuseNaN(float a, float b = 0) {
    if (std::isnan(a) || std::isnan(b)) {
        throw std::invalid_argument("a transform cannot be made from NaN");
    }
}

// Points are row vectors, so the left factor acts first: the result maps a point through a and
// then through b.
std::array<float, 9> Product(const std::array<float, 9>& a, const std::array<float, 9>& b) {
    std::array<float, 9> result{};
    for (int row = 0; row < 9; row += 3) {
        for (int column = 0; column < 3; ++column) {
            for (int k = 0; k < 3; ++k) {
                result[row + column] += a[row + k] * b[k * 3 + column];
            }
        }
    }
    return result;
}

// At 90 degrees (1, 0) becomes (0, 1), which is clockwise where y grows downwards.
Matrix AboutOrigin(float degrees) {
    const float cosine = DegMath::CosDeg(degrees);
    const float sine = DegMath::SinDeg(degrees);
    Matrix rotation;
    rotation.m = {cosine, sine, 0, -sine, cosine, 0, 0, 0, 1};
    return rotation;
}

}  // namespace

Matrix Matrix::CreateTranslate(float dx, float dy) {
    return Matrix().Translate(dx, dy);
}

Matrix Matrix::CreateScale(float sx, float sy, float centreX, float centreY) {
    return Matrix().Scale(sx, sy, centreX, centreY);
}

Matrix Matrix::CreateRotate(float degrees, float centreX, float centreY) {
    return Matrix().Rotate(degrees, centreX, centreY);
}

Matrix& Matrix::Translate(float dx, float dy) {
    RefuseNaN(dx, dy);
    for (int row = 0; row < 9; row += 3) {
        m[row] += m[row + 2] * dx;
        m[row + 1] += m[row + 2] * dy;
    }
    return *this;
}

Matrix& Matrix::Scale(float sx, float sy, float centreX, float centreY) {
    RefuseNaN(sx, sy);
    const bool aboutCentre = centreX != 0 || centreY != 0;
    if (aboutCentre) {
        // Brings the centre to the origin for the scaling. With factor 2 about 10, x = 15 becomes
        // 5, then 10, then 20. A NaN centre is unequal to 0, so Translate refuses it before m has
        // changed.
        Translate(-centreX, -centreY);
    }
    for (int row = 0; row < 9; row += 3) {
        m[row] *= sx;
        m[row + 1] *= sy;
    }
    return aboutCentre ? Translate(centreX, centreY) : *this;
}

Matrix& Matrix::Rotate(float degrees, float centreX, float centreY) {
    RefuseNaN(degrees);
    const bool aboutCentre = centreX != 0 || centreY != 0;
    if (aboutCentre) {
        Translate(-centreX, -centreY);
    }
    Multiply(AboutOrigin(degrees));
    return aboutCentre ? Translate(centreX, centreY) : *this;
}

Matrix& Matrix::Multiply(const Matrix& after) {
    m = Product(m, after.m);
    return *this;
}

Matrix& Matrix::PreTranslate(float dx, float dy) {
    RefuseNaN(dx, dy);
    for (int column = 0; column < 3; ++column) {
        // The distance passes through the old transform: after a scale by 2, dx = 5 shifts the
        // result by 10, where Translate would shift it by 5.
        m[6 + column] += m[column] * dx + m[3 + column] * dy;
    }
    return *this;
}

Matrix& Matrix::PreScale(float sx, float sy, float centreX, float centreY) {
    return PreMultiply(CreateScale(sx, sy, centreX, centreY));
}

Matrix& Matrix::PreRotate(float degrees, float centreX, float centreY) {
    return PreMultiply(CreateRotate(degrees, centreX, centreY));
}

Matrix& Matrix::PreMultiply(const Matrix& before) {
    m = Product(before.m, m);
    return *this;
}

void Matrix::MapPoint(float& x, float& y) const {
    // The line for y still needs the old x.
    const float mappedX = x * m[0] + y * m[3] + m[6];
    y = x * m[1] + y * m[4] + m[7];
    x = mappedX;
}

void Matrix::MapPoints(std::span<FloatPoint> points) const {
    for (FloatPoint& point : points) {
        MapPoint(point.x, point.y);
    }
}

}  // namespace heron
