#pragma once

#include <array>

#include "framework/core/maths/vec3.h"

namespace heron {

// Moves, turns and scales points in space. Each operation acts before those that were called
// earlier. Numbers that are not finite throw std::invalid_argument.
class Transform3D {
  public:
    // Row by row; the way that points are moved stands at 3, 7 and 11.
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    void Multiply(const Transform3D& other);
    void Translate(const Vec3& way);
    void Scale(const Vec3& factors);

    // Throws std::invalid_argument for an axis without length.
    void Rotate(const Vec3& axis, float degrees);

    // Replaces the whole: seen from `eye`, `target` lies straight ahead.
    void LookAt(const Vec3& eye, const Vec3& target, Vec3 up);

    Vec3 TransformPoint(const Vec3& point) const;

    // Column by column.
    std::array<float, 16> GetTransposed() const;
};

}  // namespace heron
