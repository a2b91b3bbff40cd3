#include "framework/core/maths/transform3d.h"

#include <cmath>
#include <stdexcept>

#include "framework/core/maths/deg_math.h"

namespace heron {

namespace {

void CheckFinite(const Vec3& numbers) {
    if (!std::isfinite(numbers.x) || !std::isfinite(numbers.y) || !std::isfinite(numbers.z)) {
        throw std::invalid_argument("a transform by a number that is not finite");
    }
}

}  // namespace

void Transform3D::Multiply(const Transform3D& other) {
    std::array<float, 16> product{};
    for (int row = 0; row < 16; row += 4) {
        for (int column = 0; column < 4; ++column) {
            for (int k = 0; k < 4; ++k) {
                product[row + column] += m[row + k] * other.m[4 * k + column];
            }
        }
    }
    m = product;
}

void Transform3D::Translate(const Vec3& way) {
    CheckFinite(way);
    Multiply({{1, 0, 0, way.x, 0, 1, 0, way.y, 0, 0, 1, way.z, 0, 0, 0, 1}});
}

void Transform3D::Scale(const Vec3& factors) {
    CheckFinite(factors);
    Multiply({{factors.x, 0, 0, 0, 0, factors.y, 0, 0, 0, 0, factors.z, 0, 0, 0, 0, 1}});
}

void Transform3D::Rotate(const Vec3& axis, float degrees) {
    CheckFinite(axis);
    CheckFinite({degrees, 0, 0});
    Vec3 u = axis;
    u.Normalize();
    const float s = DegMath::SinDeg(degrees);
    const float c = DegMath::CosDeg(degrees);
    const Vec3 l = u * (1 - c);
    Multiply({{c + u.x * l.x, u.x * l.y - s * u.z, s * u.y + u.x * l.z, 0,  //
               s * u.z + u.x * l.y, c + u.y * l.y, u.y * l.z - s * u.x, 0,  //
               u.x * l.z - s * u.y, s * u.x + u.y * l.z, c + u.z * l.z, 0,  //
               0, 0, 0, 1}});
}

void Transform3D::LookAt(const Vec3& eye, const Vec3& target, Vec3 up) {
    Vec3 forward = target - eye;
    forward.Normalize();
    up.Normalize();
    const Vec3 side = Cross(forward, up);
    const Vec3 down = Cross(side, forward) * -1;
    m = {side.x,    side.y,    side.z,    0,  //
         down.x,    down.y,    down.z,    0,  //
         forward.x, forward.y, forward.z, 0,  //
         0,         0,         0,         1};
    Translate(eye * -1);
}

Vec3 Transform3D::TransformPoint(const Vec3& point) const {
    const auto row = [&](int i) {
        return m[i] * point.x + m[i + 1] * point.y + m[i + 2] * point.z + m[i + 3];
    };
    return {row(0), row(4), row(8)};
}

std::array<float, 16> Transform3D::GetTransposed() const {
    std::array<float, 16> result{};
    for (int i = 0; i < 16; ++i) {
        result[i] = m[i % 4 * 4 + i / 4];
    }
    return result;
}

}  // namespace heron
