#include "framework/core/spare/transform2d.h"

#include "framework/core/maths/deg_math.h"

namespace heron {

std::array<int32_t, 6> Transform2D::ToMatrix() const {
    const float s = DegMath::SinDeg(angle);
    const float c = DegMath::CosDeg(angle);
    const float a = scaleX * scale2X;
    const float b = scaleY * scale2Y;
    const float x = position.x + c * scaleX * pivot2.x - s * scaleY * pivot2.y +
                    c * scaleX * pivot1.x - s * scaleY * pivot1.y;
    const float y = position.y + s * scaleX * pivot2.x + c * scaleY * pivot2.y +
                    s * scaleX * pivot1.x + c * scaleY * pivot1.y;
    return {Truncate(c * a * 4096), Truncate(-s * b * 4096), Truncate(x * 4096),
            Truncate(s * a * 4096), Truncate(c * b * 4096),  Truncate(y * 4096)};
}

IntPoint Transform2D::TransformOrigin() const {
    const std::array<int32_t, 6> matrix = ToMatrix();
    return {matrix[2] / 4096, matrix[5] / 4096};
}

}  // namespace heron
