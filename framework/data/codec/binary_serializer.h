#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "framework/core/bytes/input_stream.h"
#include "framework/core/bytes/output_stream.h"
#include "framework/core/maths/geometry_values.h"
#include "framework/core/maths/vec3.h"
#include "framework/data/codec/byte_order.h"
#include "framework/data/codec/serializable.h"

namespace heron {

// The one form in which values are stored in saves, archives, tables and server records: numbers
// with their highest byte first, no names, no tags. A reader calls the same operations in the same
// order as the writer; field_stream.h does both from one list. Arrays are in typed_serializer.h.
//
// Data that end too early or announce more than there is throw StreamEndException, before much
// memory is taken.
class BinarySerializer {
  public:
    template <class T>
    static T ReadNumber(InputStream& in, std::endian order = std::endian::big) {
        std::array<uint8_t, sizeof(T)> bytes;
        in.ReadFully(bytes);
        return ByteOrder::To<T>(bytes, order);
    }
    template <class T>
    static void WriteNumber(OutputStream& out, T value) {
        out.Write(ByteOrder::GetBytes(value));
    }

    static int8_t ReadSByte(InputStream& in) { return ReadNumber<int8_t>(in); }
    static uint8_t ReadByte(InputStream& in) { return ReadNumber<uint8_t>(in); }
    static int16_t ReadInt16(InputStream& in) { return ReadNumber<int16_t>(in); }
    static uint16_t ReadUInt16(InputStream& in) { return ReadNumber<uint16_t>(in); }
    static int32_t ReadInt32(InputStream& in) { return ReadNumber<int32_t>(in); }
    static uint32_t ReadUInt32(InputStream& in) { return ReadNumber<uint32_t>(in); }
    static int64_t ReadInt64(InputStream& in) { return ReadNumber<int64_t>(in); }
    static uint64_t ReadUInt64(InputStream& in) { return ReadNumber<uint64_t>(in); }
    static float ReadFloat(InputStream& in) { return ReadNumber<float>(in); }
    static double ReadDouble(InputStream& in) { return ReadNumber<double>(in); }
    static bool ReadBool(InputStream& in) { return ReadByte(in) == 1; }  // only 1 is true
    static float ReadFixed(InputStream& in);  // an int32 that counts ten-thousandths

    static void WriteSByte(OutputStream& out, int8_t value) { WriteNumber(out, value); }
    static void WriteByte(OutputStream& out, uint8_t value) { WriteNumber(out, value); }
    static void WriteInt16(OutputStream& out, int16_t value) { WriteNumber(out, value); }
    static void WriteUInt16(OutputStream& out, uint16_t value) { WriteNumber(out, value); }
    static void WriteInt32(OutputStream& out, int32_t value) { WriteNumber(out, value); }
    static void WriteUInt32(OutputStream& out, uint32_t value) { WriteNumber(out, value); }
    static void WriteInt64(OutputStream& out, int64_t value) { WriteNumber(out, value); }
    static void WriteUInt64(OutputStream& out, uint64_t value) { WriteNumber(out, value); }
    static void WriteFloat(OutputStream& out, float value) { WriteNumber(out, value); }
    static void WriteDouble(OutputStream& out, double value) { WriteNumber(out, value); }
    static void WriteBool(OutputStream& out, bool value) { WriteByte(out, value ? 1 : 0); }

    // Exactly `count` bytes; everything that is left.
    static Bytes ReadBytes(InputStream& in, int64_t count);
    static Bytes ReadToEnd(InputStream& in);

    // Bytes behind their int32 number, which is -1 for none.
    static std::optional<Bytes> ReadByteArray(InputStream& in);
    static void WriteByteArray(OutputStream& out, std::optional<ByteView> bytes);

    // Texts are stored as byte arrays. ReadString reads a missing one as empty.
    static std::string ReadString(InputStream& in);
    static std::optional<std::string> ReadOptionalString(InputStream& in);
    static void WriteString(OutputStream& out, std::optional<std::string_view> text);

    // Points, vectors, rectangles: their numbers and nothing else. Writing one that stands for "no
    // value" is std::invalid_argument.
    template <GeometryValue Record>
    static Record ReadGeometry(InputStream& in) {
        Record record;
        std::apply(
            [&](auto&... number) { ((number = ReadNumber<typename Record::Number>(in)), ...); },
            Record::Numbers(record));
        return record;
    }
    template <GeometryValue Record>
    static void WriteGeometry(OutputStream& out, const Record& record) {
        if (record.isNull) {
            throw std::invalid_argument("a record without a value cannot be stored");
        }
        std::apply([&](const auto&... number) { (WriteNumber(out, number), ...); },
                   Record::Numbers(record));
    }

    // An object behind a byte that tells whether there is one. ReadSerializable answers false when
    // there was none. Where the data have ended already the object stays as it is: older data end
    // before fields that were added later.
    static bool ReadSerializable(InputStream& in, ISerializable& object);
    static void WriteSerializable(OutputStream& out, const ISerializable* object);

    // --- Forms that only other programs use ---

    // Numbers with their lowest byte first.
    static int16_t ReadInt16LE(InputStream& in) {
        return ReadNumber<int16_t>(in, std::endian::little);
    }
    static int32_t ReadInt32LE(InputStream& in) {
        return ReadNumber<int32_t>(in, std::endian::little);
    }
    static int64_t ReadInt64LE(InputStream& in) {
        return ReadNumber<int64_t>(in, std::endian::little);
    }

    static Vec3 ReadVector3Fixed(InputStream& in);  // of three that ReadFixed reads

    // Rows of numbers behind a byte that is 1 when there is no matrix.
    using IntMatrix = std::vector<std::vector<int32_t>>;
    static void WriteIntMatrix(OutputStream& out, const std::optional<IntMatrix>& matrix);
};

}  // namespace heron
