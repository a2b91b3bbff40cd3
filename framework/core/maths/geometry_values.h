#pragma once

#include <cstdint>
#include <tuple>

#include "framework/core/maths/math_util.h"

namespace heron {

// Points, vectors, rectangles and insets, each with whole numbers or floats. Any of them can stand
// for "no value": `isNull` is then set and the numbers are 0. Numbers lists those of a record in
// their stored order; the functions below work on every record that has it.

template <class T>
struct PointOf {
    using Number = T;
    T x = 0;
    T y = 0;
    bool isNull = false;

    static constexpr PointOf Null() { return {.isNull = true}; }
    static constexpr auto Numbers(auto& self) { return std::tie(self.x, self.y); }
};

template <class T>
struct VectorOf {
    using Number = T;
    T x = 0;
    T y = 0;
    T z = 0;
    bool isNull = false;

    static constexpr VectorOf Null() { return {.isNull = true}; }
    static constexpr auto Numbers(auto& self) { return std::tie(self.x, self.y, self.z); }
};

template <class T>
struct Vector4Of {
    using Number = T;
    VectorOf<T> xyz{};
    T w = 0;
    bool isNull = false;

    static constexpr Vector4Of Null() { return {.isNull = true}; }
    static constexpr auto Numbers(auto& self) {
        return std::tuple_cat(VectorOf<T>::Numbers(self.xyz), std::tie(self.w));
    }
};

template <class T>
struct Vector5Of {
    using Number = T;
    Vector4Of<T> xyzw{};
    T v = 0;
    bool isNull = false;

    static constexpr Vector5Of Null() { return {.isNull = true}; }
    static constexpr auto Numbers(auto& self) {
        return std::tuple_cat(Vector4Of<T>::Numbers(self.xyzw), std::tie(self.v));
    }
};

template <class T>
struct RectOf {
    using Number = T;
    T x = 0;
    T y = 0;
    T width = 0;
    T height = 0;
    bool isNull = false;

    constexpr T Right() const { return x + width; }
    constexpr T Bottom() const { return y + height; }
    constexpr PointOf<T> Corner() const { return {Right(), Bottom()}; }

    static constexpr RectOf Null() { return {.isNull = true}; }
    static constexpr auto Numbers(auto& self) {
        return std::tie(self.x, self.y, self.width, self.height);
    }
};

template <class T>
struct InsetsOf {
    using Number = T;
    T left = 0;
    T top = 0;
    T right = 0;
    T bottom = 0;
    bool isNull = false;

    static constexpr InsetsOf All(T value) { return {value, value, value, value}; }

    static constexpr InsetsOf Null() { return {.isNull = true}; }
    static constexpr auto Numbers(auto& self) {
        return std::tie(self.left, self.top, self.right, self.bottom);
    }
};

using IntPoint = PointOf<int32_t>;
using FloatPoint = PointOf<float>;
using IntVector = VectorOf<int32_t>;
using FloatVector = VectorOf<float>;
using IntPosition = IntVector;
using IntVector4 = Vector4Of<int32_t>;
using FloatVector4 = Vector4Of<float>;
using IntVector5 = Vector5Of<int32_t>;
using FloatVector5 = Vector5Of<float>;
using IntRect = RectOf<int32_t>;
using FloatRect = RectOf<float>;
using IntInsets = InsetsOf<int32_t>;
using FloatInsets = InsetsOf<float>;

template <class Record>
concept GeometryValue = requires(const Record& record) {
    typename Record::Number;
    record.isNull;
    Record::Numbers(record);
};

// Two records without a value are equal; one without a value equals none that has one.
template <GeometryValue Record>
constexpr bool operator==(const Record& a, const Record& b) {
    return a.isNull || b.isNull ? a.isNull == b.isNull : Record::Numbers(a) == Record::Numbers(b);
}

// The same record with the other kind of numbers. Fractions are cut off.
template <template <class> class Record>
constexpr Record<float> ToFloat(const Record<int32_t>& record) {
    Record<float> result;
    std::apply(
        [&](const auto&... number) {
            Record<float>::Numbers(result) = std::tuple(static_cast<float>(number)...);
        },
        Record<int32_t>::Numbers(record));
    result.isNull = record.isNull;
    return result;
}

template <template <class> class Record>
constexpr Record<int32_t> ToInt(const Record<float>& record) {
    Record<int32_t> result;
    std::apply(
        [&](const auto&... number) {
            Record<int32_t>::Numbers(result) = std::tuple(Truncate(number)...);
        },
        Record<float>::Numbers(record));
    result.isNull = record.isNull;
    return result;
}

}  // namespace heron
