#pragma once

#include <algorithm>
#include <limits>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/output_stream.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/data/codec/binary_serializer.h"

namespace heron {

// What a record saves, written down once for saving and loading:
//
//     void Plate::Fields(FieldStream& fields) {
//         fields.Int32(dish, price);
//         fields.UInt8(facing, {0, 3});
//         fields.List(orders, [&](int& order) { fields.Int32(order); });
//     }
//
// Each operation names the stored form; the field can be any number type or enum. A saving stream
// writes the fields and leaves them alone, a loading one fills them. Both check each value against
// its range and its stored form, so that nothing is saved that could not be loaded: when saving, a
// wrong one is std::out_of_range, when loading DataFormatException. Data that end too early are
// StreamEndException. After an error the record is half filled: load into a fresh one.
class FieldStream {
  public:
    // `itsForm`: of the data, for what has come into use since.
    explicit FieldStream(OutputStream& target, int64_t itsForm = Newest)
        : out(&target), form(itsForm) {}
    explicit FieldStream(ByteReader& source, int64_t itsForm = Newest)
        : in(&source), form(itsForm) {}

    bool IsLoading() const { return in != nullptr; }

    // Whether the data hold what came with a form of theirs. So a new field can stand anywhere:
    //
    //     if (fields.Since(NewForm)) {
    //         fields.UInt8(colour);  // older plates keep the one that they begin with
    //     }
    template <class Form>
    bool Since(Form wanted) const {
        return form >= static_cast<int64_t>(wanted);
    }

    struct Range {
        int64_t lowest;
        int64_t highest;
        // For amounts that may grow beyond it: the end of the range is saved for them, and they are
        // no reason to refuse.
        bool stops = false;
    };

    template <class... T>
    void Int8(T&... fields) {
        (Number<int8_t>(fields), ...);
    }
    template <class... T>
    void UInt8(T&... fields) {
        (Number<uint8_t>(fields), ...);
    }
    template <class... T>
    void Int16(T&... fields) {
        (Number<int16_t>(fields), ...);
    }
    template <class... T>
    void Int32(T&... fields) {
        (Number<int32_t>(fields), ...);
    }
    template <class... T>
    void Int64(T&... fields) {
        (Number<int64_t>(fields), ...);
    }

    // Amounts and counters: int32s that stop at a billion, so that one can go on counting.
    template <class... T>
    void Count(T&... fields) {
        (Number<int32_t>(fields, {-1000000000, 1000000000, true}), ...);
    }

    // The same with a range, whose ends belong to it.
    template <class T>
    void Int8(T& field, Range range) {
        Number<int8_t>(field, range);
    }
    template <class T>
    void UInt8(T& field, Range range) {
        Number<uint8_t>(field, range);
    }
    template <class T>
    void Int16(T& field, Range range) {
        Number<int16_t>(field, range);
    }
    template <class T>
    void Int32(T& field, Range range) {
        Number<int32_t>(field, range);
    }
    template <class T>
    void Int64(T& field, Range range) {
        Number<int64_t>(field, range);
    }

    void Bool(bool& field);
    void Float(float& field);  // finite
    void Text(std::string& field);
    void Text(std::string& field, int longest);  // characters; loading cuts off the rest
    void Blob(Bytes& field);
    void Blob(std::optional<Bytes>& field);  // a missing one stays missing

    // A list behind its length, which is stored as an int32 or as the type in List<uint8_t>(...).
    // `each` gets every element in turn, when loading a fresh one, and must store at least a byte
    // of it. A stored length of -1 is an empty list too.
    template <class Length = int32_t, class T, class Each>
    void List(std::vector<T>& list, Each each);

    // True when loading and nothing is left.
    bool AtEnd() const { return IsLoading() && in->Available() == 0; }

    // DataFormatException when loading and something is left.
    void ExpectEnd() const;

  private:
    static constexpr int64_t Newest = std::numeric_limits<int64_t>::max();
    static constexpr Range Any{std::numeric_limits<int64_t>::min(),
                               std::numeric_limits<int64_t>::max(), false};

    template <class Stored, class T>
    void Number(T& field, Range range = Any);
    void Check(int64_t value, Range range) const;
    [[noreturn]] void Refuse(const std::string& reason) const;

    OutputStream* out = nullptr;  // one of them is set
    ByteReader* in = nullptr;
    int64_t form = Newest;
};

template <class Stored, class T>
void FieldStream::Number(T& field, Range range) {
    if (IsLoading()) {
        const auto value = BinarySerializer::ReadNumber<Stored>(*in);
        Check(value, range);
        if constexpr (requires { T::Of(value); }) {  // ids of records
            field = T::Of(value);
        } else {
            field = static_cast<T>(value);
        }
        Check(static_cast<int64_t>(field), {value, value});  // a narrow field can lose something
    } else {
        using Limits = std::numeric_limits<Stored>;
        auto value = static_cast<int64_t>(field);
        if (range.stops) {
            value = std::clamp(value, std::max<int64_t>(range.lowest, Limits::min()),
                               std::min<int64_t>(range.highest, Limits::max()));
        }
        Check(value, range);
        Check(value, {Limits::min(), Limits::max()});
        BinarySerializer::WriteNumber(*out, static_cast<Stored>(value));
    }
}

template <class Length, class T, class Each>
void FieldStream::List(std::vector<T>& list, Each each) {
    auto count = static_cast<int64_t>(list.size());
    Number<Length>(count, {-1, Any.highest});
    if (IsLoading()) {
        if (count > in->Available()) {
            throw StreamEndException("a list of " + std::to_string(count) +
                                     " goes beyond the data");
        }
        list.clear();
    }
    for (int64_t i = 0; i < count; i++) {
        if (IsLoading()) {
            list.emplace_back();
        }
        if constexpr (std::is_same_v<T, bool>) {  // std::vector<bool> has no bool to hand out
            bool flag = list[i];
            each(flag);
            list[i] = flag;
        } else {
            each(list[i]);
        }
    }
}

}  // namespace heron
