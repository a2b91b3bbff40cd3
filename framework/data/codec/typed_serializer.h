#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/stream_exception.h"
#include "framework/data/codec/binary_serializer.h"

namespace heron {

// Stores arrays, and single values by their C++ type. An element is a number, a std::string, an
// object that is ISerializable, or another std::vector. std::optional around any of them but
// numbers keeps "missing" and "empty" apart; without it a missing one reads as empty.
class TypedSerializer {
  public:
    // An array: the number of its elements, -1 for none, then the elements. The number takes
    // `width` bytes, 1, 2, 4 or 8; one that has no room there is std::invalid_argument. Arrays
    // within the array always have 4.
    template <class T>
    static void WriteArray(OutputStream& out, const std::vector<T>& array, int width = 4) {
        WriteCount(out, static_cast<int64_t>(array.size()), width);
        for (const T& element : array) {
            Write(out, element);
        }
    }
    template <class T>
    static void WriteArray(OutputStream& out, const std::optional<std::vector<T>>& array,
                           int width = 4) {
        if (array) {
            WriteArray(out, *array, width);
        } else {
            WriteCount(out, -1, width);
        }
    }

    // Leaves `array` as it is where the data have ended already: older data end before fields that
    // were added later.
    template <class T>
    static void ReadArray(InputStream& in, std::optional<std::vector<T>>& array, int width = 4) {
        if (in.Available() > 0) {
            std::vector<T> loaded;
            const bool present = Read(in, loaded, width);
            array = present ? std::optional(std::move(loaded)) : std::nullopt;
        }
    }
    template <class T>
    static void ReadArray(InputStream& in, std::vector<T>& array, int width = 4) {
        if (in.Available() > 0) {
            std::vector<T> loaded;
            Read(in, loaded, width);
            array = std::move(loaded);
        }
    }

    // The same, but `array` keeps its length: surplus elements are read and dropped, missing ones
    // keep their value. A stored "none" empties it.
    template <class T>
    static void ReadArrayInto(InputStream& in, std::vector<T>& array) {
        std::optional<std::vector<T>> loaded(array);
        ReadArray(in, loaded);
        if (loaded) {
            const size_t count = std::min(loaded->size(), array.size());
            std::move(loaded->begin(), loaded->begin() + static_cast<std::ptrdiff_t>(count),
                      array.begin());
        } else {
            array.clear();
        }
    }

    // A single value. Unlike elements, an array stands behind a byte that tells whether there is
    // one.
    template <class T>
    static void WriteValue(OutputStream& out, const T& value) {
        Write(out, value);
    }
    template <class T>
    static void WriteValue(OutputStream& out, const std::vector<T>& array) {
        BinarySerializer::WriteBool(out, true);
        Write(out, array);
    }
    template <class T>
    static void WriteValue(OutputStream& out, const std::optional<std::vector<T>>& array) {
        BinarySerializer::WriteBool(out, array.has_value());
        if (array) {
            Write(out, *array);
        }
    }
    template <class T>
    static void ReadValue(InputStream& in, T& value) {
        Read(in, value);
    }
    template <class T>
    static void ReadValue(InputStream& in, std::vector<T>& array) {
        std::optional<std::vector<T>> loaded;
        ReadValue(in, loaded);
        array = std::move(loaded).value_or(std::vector<T>());
    }
    template <class T>
    static void ReadValue(InputStream& in, std::optional<std::vector<T>>& array) {
        array.reset();
        if (BinarySerializer::ReadBool(in)) {
            Read(in, array);
        }
    }

  private:
    static void WriteCount(OutputStream& out, int64_t count, int width);
    static int64_t ReadCount(InputStream& in, int width);

    template <class T>
    requires std::is_arithmetic_v<T>
    static void Write(OutputStream& out, T number) { BinarySerializer::WriteNumber(out, number); }
    static void Write(OutputStream& out, const std::string& text) {
        BinarySerializer::WriteString(out, text);
    }
    static void Write(OutputStream& out, const ISerializable& object) {
        BinarySerializer::WriteSerializable(out, &object);
    }
    template <class T>
    static void Write(OutputStream& out, const std::vector<T>& array) {
        WriteArray(out, array);
    }
    template <class T>
    static void Write(OutputStream& out, const std::optional<T>& value) {
        if (value) {
            Write(out, *value);
        } else if constexpr (std::is_base_of_v<ISerializable, T>) {
            BinarySerializer::WriteSerializable(out, nullptr);
        } else {
            BinarySerializer::WriteInt32(out, -1);
        }
    }

    // These answer false for a missing value, and leave theirs as it was.
    template <class T>
    requires std::is_arithmetic_v<T>
    static bool Read(InputStream& in, T& number) {
        if constexpr (std::is_same_v<T, bool>) {
            number = BinarySerializer::ReadBool(in);
        } else {
            number = BinarySerializer::ReadNumber<T>(in);
        }
        return true;
    }
    static bool Read(InputStream& in, std::string& text) {
        std::optional<std::string> loaded = BinarySerializer::ReadOptionalString(in);
        if (loaded) {
            text = std::move(*loaded);
        }
        return loaded.has_value();
    }
    static bool Read(InputStream& in, ISerializable& object) {
        const bool present = BinarySerializer::ReadBool(in);
        if (present) {
            object.Read(in);
        }
        return present;
    }
    template <class T>
    static bool Read(InputStream& in, std::vector<T>& array, int width = 4) {
        const int64_t count = ReadCount(in, width);
        if (count < -1 || count > std::max<int64_t>(in.Available(), 0)) {
            throw StreamEndException("the data announce an array of " + std::to_string(count));
        }
        for (int64_t i = 0; i < count; i++) {
            T element{};
            Read(in, element);
            array.push_back(std::move(element));
        }
        return count >= 0;
    }
    template <class T>
    static bool Read(InputStream& in, std::optional<T>& value) {
        if (!Read(in, value.emplace())) {
            value.reset();
        }
        return value.has_value();
    }
};

}  // namespace heron
