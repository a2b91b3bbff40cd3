#include <gtest/gtest.h>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/hex.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/data/codec/typed_serializer.h"

namespace heron {
namespace {

using Serializer = BinarySerializer;
using Ints = std::vector<int32_t>;
using Texts = std::vector<std::optional<std::string>>;

template <class Write>
std::string Written(Write write) {
    ByteWriter out;
    write(out);
    return Hex::Encode(std::move(out).ToArray());
}

ByteReader From(std::string_view hex) {
    return ByteReader(Hex::Decode(hex));
}

struct Plate : ISerializable {
    int32_t dish = 7;
    void Write(OutputStream& out) const override { Serializer::WriteInt32(out, dish); }
    void Read(InputStream& in) override { dish = Serializer::ReadInt32(in); }
};

// A stream that cannot tell how many bytes it has.
class Pipe : public ByteReader {
  public:
    using ByteReader::ByteReader;
    int64_t Available() const override { return 0; }
};

TEST(BinarySerializer, Numbers) {
    EXPECT_EQ(Written([](auto& out) {
                  Serializer::WriteInt32(out, -2);
                  Serializer::WriteSByte(out, -1);
                  Serializer::WriteByte(out, 255);
                  Serializer::WriteBool(out, true);
                  Serializer::WriteInt16(out, 258);
                  Serializer::WriteInt64(out, 1);
                  Serializer::WriteFloat(out, 1);
              }),
              "fffffffeffff0101020000000000000001"
              "3f800000");
    ByteReader in = From("fffffffe ff ff 02 0102 0000000000000001 3f800000 00002710 ffffffff 0000");
    EXPECT_EQ(Serializer::ReadInt32(in), -2);
    EXPECT_EQ(Serializer::ReadSByte(in), -1);
    EXPECT_EQ(Serializer::ReadByte(in), 255);
    EXPECT_FALSE(Serializer::ReadBool(in)) << "only 1 is true";
    EXPECT_EQ(Serializer::ReadInt16(in), 258);
    EXPECT_EQ(Serializer::ReadInt64(in), 1);
    EXPECT_EQ(Serializer::ReadFloat(in), 1);
    EXPECT_EQ(Serializer::ReadFixed(in), 1);
    EXPECT_EQ(Serializer::ReadFixed(in), -0.0001f);
    EXPECT_THROW(Serializer::ReadInt32(in), StreamEndException);
}

TEST(BinarySerializer, NumbersInOtherForms) {
    ByteReader in = From("feff fffffffe 0200000000000000 00002710 00004e20 ffffd8f0");
    EXPECT_EQ(Serializer::ReadInt16LE(in), -2);
    EXPECT_EQ(Serializer::ReadInt32LE(in), -16777217);
    EXPECT_EQ(Serializer::ReadInt64LE(in), 2);
    EXPECT_EQ(Serializer::ReadVector3Fixed(in), (Vec3{1, 2, -1}));

    const std::pair<std::optional<Serializer::IntMatrix>, const char*> cases[] = {
        {std::nullopt, "01"},
        {Serializer::IntMatrix{}, "0000000000"},
        {Serializer::IntMatrix{{7}, {}}, "0000000002000000010000000700000000"},
    };
    for (const auto& [matrix, stored] : cases) {
        EXPECT_EQ(Written([&](auto& out) { Serializer::WriteIntMatrix(out, matrix); }), stored);
    }
}

TEST(BinarySerializer, TextsAndBytesKnowMissingFromEmpty) {
    const std::string stored = Written([](auto& out) {
        Serializer::WriteString(out, std::nullopt);
        Serializer::WriteString(out, "");
        Serializer::WriteString(out, "é");
        Serializer::WriteByteArray(out, std::nullopt);
        Serializer::WriteByteArray(out, Bytes{5});
    });
    EXPECT_EQ(stored, "ffffffff0000000000000002c3a9ffffffff0000000105");
    ByteReader in = From(stored);
    EXPECT_EQ(Serializer::ReadOptionalString(in), std::nullopt);
    EXPECT_EQ(Serializer::ReadOptionalString(in), "");
    EXPECT_EQ(Serializer::ReadString(in), "é");
    EXPECT_EQ(Serializer::ReadByteArray(in), std::nullopt);
    EXPECT_EQ(Serializer::ReadByteArray(in), Bytes{5});
}

TEST(BinarySerializer, LengthsBeyondTheDataEndEarly) {
    for (const char* stored : {"7fffffff00", "fffffffe00", "00000002 00"}) {
        ByteReader in = From(stored);
        EXPECT_THROW(Serializer::ReadByteArray(in), StreamEndException) << stored;
        in.SetPosition(0);
        Ints ints{1};
        EXPECT_THROW(TypedSerializer::ReadArray(in, ints), StreamEndException) << stored;
        EXPECT_EQ(ints, Ints{1});
    }
}

TEST(BinarySerializer, StreamsThatCannotTellTheirLength) {
    Bytes data(10000);
    data[9999] = 1;
    Pipe first(data);
    EXPECT_EQ(Serializer::ReadToEnd(first), data);
    Pipe second(data);
    EXPECT_EQ(Serializer::ReadBytes(second, 10000), data);
    EXPECT_THROW(Serializer::ReadBytes(second, 1), StreamEndException);
}

TEST(BinarySerializer, GeometryIsItsNumbers) {
    const std::string stored = Written([](auto& out) {
        Serializer::WriteGeometry(out, IntVector4{{1, -1, 3}, 4});
    });
    EXPECT_EQ(stored, "00000001ffffffff0000000300000004");
    ByteReader in = From(stored);
    EXPECT_EQ(Serializer::ReadGeometry<IntVector4>(in), (IntVector4{{1, -1, 3}, 4}));
    ByteWriter out;
    EXPECT_THROW(Serializer::WriteGeometry(out, IntPoint::Null()), std::invalid_argument);
    EXPECT_EQ(out.Size(), 0u);
}

TEST(BinarySerializer, ObjectsThatMayBeMissing) {
    Plate plate;
    EXPECT_EQ(Written([&](auto& out) { Serializer::WriteSerializable(out, &plate); }),
              "0100000007");
    EXPECT_EQ(Written([](auto& out) { Serializer::WriteSerializable(out, nullptr); }), "00");
    ByteReader in = From("0100000009 00");
    EXPECT_TRUE(Serializer::ReadSerializable(in, plate));
    EXPECT_EQ(plate.dish, 9);
    EXPECT_FALSE(Serializer::ReadSerializable(in, plate));
    EXPECT_TRUE(Serializer::ReadSerializable(in, plate)) << "older data end here";
    EXPECT_EQ(plate.dish, 9);
}

TEST(TypedSerializer, ArraysInTheirStoredForm) {
    const auto check = [](const auto& array, const std::string& stored) {
        EXPECT_EQ(Written([&](auto& out) { TypedSerializer::WriteArray(out, array); }), stored);
        ByteReader in = From(stored);
        std::remove_cvref_t<decltype(array)> loaded;
        TypedSerializer::ReadArray(in, loaded);
        EXPECT_TRUE(loaded == array) << stored;
        EXPECT_EQ(in.Available(), 0);
    };
    check(std::optional<Ints>(), "ffffffff");
    check(Ints{1, -1}, "0000000200000001ffffffff");
    check(std::vector<bool>{true, false}, "000000020100");
    check(Texts{"A", std::nullopt}, "000000020000000141ffffffff");
    check(std::vector<std::optional<Ints>>{Ints{5}, std::nullopt},
          "000000020000000100000005ffffffff");
}

TEST(TypedSerializer, CountsOfOtherWidths) {
    const std::vector<std::vector<uint8_t>> rows{{5}};
    const std::pair<int, std::string> cases[] = {
        {1, "01"}, {2, "0001"}, {4, "00000001"}, {8, "0000000000000001"}};
    for (const auto& [width, count] : cases) {
        const std::string stored =
            Written([&](auto& out) { TypedSerializer::WriteArray(out, rows, width); });
        EXPECT_EQ(stored, count + "0000000105");
        ByteReader in = From(stored);
        std::vector<std::vector<uint8_t>> loaded;
        TypedSerializer::ReadArray(in, loaded, width);
        EXPECT_EQ(loaded, rows);
    }
    EXPECT_EQ(
        Written([](auto& out) { TypedSerializer::WriteArray(out, std::optional<Ints>(), 1); }),
        "ff");
    ByteWriter out;
    TypedSerializer::WriteArray(out, std::vector<uint8_t>(126), 1);
    EXPECT_EQ(out.Size(), 127u);
    EXPECT_THROW(TypedSerializer::WriteArray(out, std::vector<uint8_t>(127), 1),
                 std::invalid_argument);
    EXPECT_THROW(TypedSerializer::WriteArray(out, rows, 3), std::invalid_argument);
    EXPECT_EQ(out.Size(), 127u);
}

TEST(TypedSerializer, ObjectsInArrays) {
    ByteReader in = From("00000002 01 00000009 00");
    std::vector<std::optional<Plate>> plates;
    TypedSerializer::ReadArray(in, plates);
    ASSERT_EQ(plates.size(), 2u);
    EXPECT_EQ(plates[0]->dish, 9);
    EXPECT_FALSE(plates[1]);
    EXPECT_EQ(Written([&](auto& out) { TypedSerializer::WriteArray(out, plates); }),
              "00000002010000000900");
}

TEST(TypedSerializer, ExistingArraysKeepTheirLength) {
    const std::pair<const char*, Ints> cases[] = {
        {"00000005 00000001 00000002 00000003 00000004 00000005", {1, 2, 3}},
        {"00000002 00000001 00000002", {1, 2, 9}},
        {"", {7, 8, 9}},
        {"ffffffff", {}},
    };
    for (const auto& [stored, expected] : cases) {
        ByteReader in = From(stored);
        Ints array{7, 8, 9};
        TypedSerializer::ReadArrayInto(in, array);
        EXPECT_EQ(array, expected) << stored;
        EXPECT_EQ(in.Available(), 0);
    }
}

TEST(TypedSerializer, SingleArraysStandBehindAByte) {
    const std::pair<std::optional<Ints>, std::string> cases[] = {{std::nullopt, "00"},
                                                                 {Ints{}, "0100000000"}};
    for (const auto& [array, stored] : cases) {
        EXPECT_EQ(Written([&](auto& out) { TypedSerializer::WriteValue(out, array); }), stored);
        ByteReader in = From(stored);
        std::optional<Ints> loaded;
        TypedSerializer::ReadValue(in, loaded);
        EXPECT_EQ(loaded, array);

        // One that is never missing is stored alike, and reads that as empty.
        if (array) {
            EXPECT_EQ(Written([&](auto& out) { TypedSerializer::WriteValue(out, *array); }),
                      stored);
        }
        ByteReader again = From(stored);
        Ints plain{1};
        TypedSerializer::ReadValue(again, plain);
        EXPECT_EQ(plain, Ints());
    }
    EXPECT_EQ(Written([](auto& out) { TypedSerializer::WriteValue(out, std::string("A")); }),
              "0000000141");
}

}  // namespace
}  // namespace heron
