#include <gtest/gtest.h>

#include <array>
#include <stdexcept>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/stream_exception.h"

namespace heron {
namespace {

// Knows nothing but how to give the next byte.
class Countdown : public InputStream {
  public:
    using InputStream::Read;
    explicit Countdown(int from) : next(from) {}
    int Read() override { return next > 0 ? next-- : -1; }

  private:
    int next;
};

// Knows nothing but how to take a byte.
class Tape : public OutputStream {
  public:
    using OutputStream::Write;
    void Write(int value) override { text += std::to_string(value) + " "; }
    std::string text;
};

TEST(InputStream, SourceThatGivesSingleBytes) {
    Countdown source(6);
    std::array<uint8_t, 4> slice{};
    EXPECT_EQ(source.Read(slice), 4);
    EXPECT_EQ(slice, (std::array<uint8_t, 4>{6, 5, 4, 3}));
    EXPECT_EQ(source.Read(slice), 2) << "bytes before the end count";
    EXPECT_EQ(source.Read(slice), -1);
    EXPECT_EQ(source.Read(std::span<uint8_t>()), 0);

    Countdown other(5);
    EXPECT_EQ(other.Skip(0), 0);
    EXPECT_EQ(other.Skip(-3), 0);
    EXPECT_EQ(other.Skip(2), 2);
    EXPECT_THROW(other.ReadFully(slice), StreamEndException);
    EXPECT_THROW(other.Reset(), StreamException);
    EXPECT_THROW(other.GetPosition(), StreamException);
}

TEST(ByteReader, ReadsItsPartOfTheArray) {
    const Bytes data{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    ByteReader reader(data, 4, 3);
    EXPECT_EQ(reader.Available(), 3);
    EXPECT_EQ(reader.Read(), 4);
    reader.Mark();
    EXPECT_EQ(reader.Read(), 5);
    EXPECT_EQ(reader.Read(), 6);
    EXPECT_EQ(reader.Read(), -1);
    EXPECT_EQ(reader.Available(), 0);

    reader.Reset();
    EXPECT_EQ(reader.Available(), 2);
    EXPECT_EQ(reader.Skip(INT64_MAX), 2);
    EXPECT_EQ(reader.GetPosition(), 3);
    EXPECT_THROW(reader.SetPosition(4), std::out_of_range);
    EXPECT_THROW(reader.SetPosition(-1), std::out_of_range);

    EXPECT_EQ(ByteReader(data, 10, 0).Read(), -1);
    EXPECT_THROW(ByteReader(data, 11, 0), std::out_of_range);
    EXPECT_THROW(ByteReader(data, 8, 3), std::out_of_range);
}

TEST(ByteWriter, CollectsWhatIsWritten) {
    ByteWriter writer;
    EXPECT_EQ(writer.ToUtf8String(), "");
    writer.Write(0x161);
    writer.Close();
    writer.Write(Bytes{'b', 0xFF});
    EXPECT_EQ(writer.Size(), 3u);
    EXPECT_EQ(writer.ToArray(), (Bytes{'a', 'b', 0xFF}));
    EXPECT_EQ(writer.ToUtf8String(), "ab\uFFFD");

    writer.Reset();
    EXPECT_EQ(writer.Size(), 0u);
    writer.Write('c');
    EXPECT_EQ(std::move(writer).ToArray(), Bytes{'c'});

    Tape tape;
    tape.Write(Bytes{7, 8, 9});
    EXPECT_EQ(tape.text, "7 8 9 ");
}

}  // namespace
}  // namespace heron
