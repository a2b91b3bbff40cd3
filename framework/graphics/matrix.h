#pragma once

#include <array>
#include <span>

#include "framework/core/maths/geometry_values.h"

namespace heron {

// A 2D transform. Points are row vectors: x' = x*m[0] + y*m[3] + m[6], y' = x*m[1] + y*m[4] + m[7].
// Angles are in degrees and turn clockwise on the screen.
//
// Translate, Scale, Rotate and Multiply append: a point passes the old transform first, then the
// new one. Their Pre forms put the new one in front. A matrix is a value; making one costs nothing.
//
// A NaN in a distance, factor or angle throws std::invalid_argument and changes nothing.
class Matrix {
  public:
    Matrix() = default;  // changes nothing
    static Matrix CreateTranslate(float dx, float dy);
    static Matrix CreateScale(float sx, float sy, float centreX = 0, float centreY = 0);
    static Matrix CreateRotate(float degrees, float centreX = 0, float centreY = 0);

    Matrix& Translate(float dx, float dy);
    Matrix& Scale(float sx, float sy, float centreX = 0, float centreY = 0);
    Matrix& Rotate(float degrees, float centreX = 0, float centreY = 0);
    Matrix& Multiply(const Matrix& after);

    Matrix& PreTranslate(float dx, float dy);
    Matrix& PreScale(float sx, float sy, float centreX = 0, float centreY = 0);
    Matrix& PreRotate(float degrees, float centreX = 0, float centreY = 0);
    Matrix& PreMultiply(const Matrix& before);

    void MapPoint(float& x, float& y) const;
    void MapPoints(std::span<FloatPoint> points) const;
    bool IsIdentity() const { return *this == Matrix(); }
    bool operator==(const Matrix&) const = default;

    std::array<float, 9> m{1, 0, 0, 0, 1, 0, 0, 0, 1};
};

}  // namespace heron
