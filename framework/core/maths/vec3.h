#pragma once

#include "framework/core/bytes/input_stream.h"
#include "framework/core/bytes/output_stream.h"

namespace heron {

// A point or a direction in space.
struct Vec3 {
    float x = 0;
    float y = 0;
    float z = 0;

    // Gives it the length 1. Throws std::invalid_argument when it has none.
    void Normalize();

    // Three floats with their highest bytes first.
    void Write(OutputStream& out) const;
    static Vec3 Read(InputStream& in);

    bool operator==(const Vec3&) const = default;
};

constexpr Vec3 operator+(const Vec3& a, const Vec3& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vec3 operator-(const Vec3& a, const Vec3& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vec3 operator*(const Vec3& a, float s) {
    return {a.x * s, a.y * s, a.z * s};
}
constexpr Vec3 operator/(const Vec3& a, float s) {
    return {a.x / s, a.y / s, a.z / s};
}

constexpr float Dot(const Vec3& a, const Vec3& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec3 Cross(const Vec3& a, const Vec3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}  // namespace heron
