#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>
#include <string>

#include "framework/core/bytes/big_endian_reader.h"
#include "framework/core/bytes/big_endian_writer.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/stream_exception.h"

namespace heron {
namespace {

TEST(BigEndian, NumbersInBytes) {
    ByteWriter bytes;
    BigEndianWriter writer(bytes);
    writer.WriteInt(0x01020304);
    writer.WriteShort(0x12345);
    writer.WriteFloat(1.0f);
    writer.WriteBoolean(true);
    writer.WriteByte(-2);
    writer.WriteLong(-2);
    writer.WriteDouble(-0.5);
    EXPECT_EQ(bytes.ToArray(),
              (Bytes{1,    2,    3,    4,    0x23, 0x45, 0x3F, 0x80, 0, 0, 1, 0xFE, 0xFF, 0xFF,
                     0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFE, 0xBF, 0xE0, 0, 0, 0, 0,    0,    0}));

    ByteReader source(bytes.ToArray());
    BigEndianReader reader(source);
    EXPECT_EQ(reader.ReadIntLittleEndian(), 0x04030201);
    EXPECT_EQ(reader.ReadShort(), 0x2345);
    EXPECT_EQ(reader.ReadFloat(), 1.0f);
    EXPECT_TRUE(reader.ReadBoolean());
    EXPECT_EQ(reader.ReadByte(), -2);
    EXPECT_EQ(reader.ReadLong(), -2);
    EXPECT_EQ(reader.ReadDouble(), -0.5);

    ByteReader signs(Bytes{0xFF, 0xFE, 0xFF, 0xFE, 0xFE, 2, 0xFF, 0xFF, 0xFF, 0xFE});
    BigEndianReader signReader(signs);
    EXPECT_EQ(signReader.ReadShort(), -2);
    EXPECT_EQ(signReader.ReadUnsignedShort(), 65534);
    EXPECT_EQ(signReader.ReadUnsignedByte(), 254);
    EXPECT_TRUE(signReader.ReadBoolean()) << "every value but 0 is true";
    EXPECT_EQ(signReader.ReadInt(), -2);
}

TEST(BigEndian, Strings) {
    ByteWriter bytes;
    BigEndianWriter writer(bytes);
    writer.WriteString("");
    writer.WriteString("寿司");
    EXPECT_EQ(bytes.ToArray(), (Bytes{0, 0, 0, 6, 0xE5, 0xAF, 0xBF, 0xE5, 0x8F, 0xB8}));
    EXPECT_THROW(writer.WriteString(std::string(65536, 'a')), std::invalid_argument);
    EXPECT_EQ(bytes.Size(), 10u) << "a refused string leaves nothing behind";
    EXPECT_EQ(writer.GetPosition(), 10);

    ByteReader source(bytes.ToArray());
    BigEndianReader reader(source);
    EXPECT_EQ(reader.ReadString(), "");
    EXPECT_EQ(reader.ReadString(), "寿司");
    EXPECT_THROW(reader.ReadByte(), StreamEndException);

    ByteReader cut(Bytes{0, 3, 'a', 'b'});
    EXPECT_THROW(BigEndianReader(cut).ReadString(), StreamEndException);
}

TEST(BigEndian, SharesItsStreamWithOthers) {
    ByteReader source(Bytes{1, 2, 3, 4, 5, 6, 7});
    BigEndianReader reader(source);
    EXPECT_EQ(reader.ReadByte(), 1);
    EXPECT_EQ(source.Read(), 2);
    reader.Mark();
    EXPECT_EQ(reader.ReadShort(), 0x0304);
    EXPECT_EQ(reader.Available(), 3);
    reader.Reset();
    EXPECT_EQ(source.GetPosition(), 2);
    EXPECT_EQ(reader.Skip(1), 1);
    EXPECT_EQ(reader.ReadByte(), 4);

    reader.Close();
    EXPECT_THROW(reader.ReadByte(), StreamException);
    ByteWriter bytes;
    BigEndianWriter writer(bytes);
    writer.Close();
    EXPECT_THROW(writer.WriteInt(1), StreamException);
}

// Can only go on, and back to its mark.
class Tape : public InputStream {
  public:
    using InputStream::Read;
    int Read() override { return next++; }
    bool MarkSupported() const override { return true; }
    void Mark() override { mark = next; }
    void Reset() override { next = mark; }

  private:
    int next = 10;
    int mark = 10;
};

TEST(StreamWrapper, CountsForStreamsWithoutPosition) {
    Tape tape;
    StreamWrapper wrapper(tape);
    EXPECT_EQ(wrapper.Skip(2), 2);
    wrapper.Mark();
    EXPECT_EQ(wrapper.Read(), 12);
    EXPECT_EQ(wrapper.GetPosition(), 3);
    wrapper.SetPosition(3);
    EXPECT_EQ(wrapper.Read(), 13);
    EXPECT_THROW(wrapper.SetPosition(1), StreamException);
    wrapper.SetPosition(2);
    EXPECT_EQ(wrapper.GetPosition(), 2);
    EXPECT_EQ(wrapper.Read(), 12);
}

}  // namespace
}  // namespace heron
