#include "framework/core/spare/std_stream.h"

#include <gtest/gtest.h>

#include <array>
#include <fstream>
#include <sstream>

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/stream_exception.h"

namespace heron {
namespace {

TEST(StdStreams, CarryBytesBothWays) {
    std::stringstream text;
    StdOutput out(text);
    out.Write('a');
    out.Write(Bytes{'b', 0xFF, '4', '2', ' '});
    out.Flush();
    StdInput in(text);
    EXPECT_EQ(in.Read(), 'a');
    in.Mark();
    std::array<uint8_t, 9> bytes{};
    EXPECT_EQ(in.Read(bytes), 5);
    EXPECT_EQ(bytes[1], 0xFF);
    EXPECT_EQ(in.Read(), -1);
    EXPECT_EQ(in.Read(bytes), -1);
    in.Reset();
    EXPECT_EQ(in.GetPosition(), 1);
    EXPECT_EQ(in.Skip(2), 2);
    EXPECT_THROW(in.SetPosition(7), StreamException);

    StreamBuffer reading(in);
    std::istream numbers(&reading);
    int number = 0;
    numbers >> number;
    EXPECT_EQ(number, 42);
    EXPECT_FALSE(numbers >> number);
    numbers.clear();
    EXPECT_EQ(numbers.tellg(), 6);
    EXPECT_EQ(numbers.seekg(4).peek(), '2');
    EXPECT_EQ(numbers.tellg(), 4);
    EXPECT_EQ(numbers.seekg(-1, std::ios::cur).get(), '4');
    EXPECT_FALSE(numbers.seekg(99)) << "beyond its end";

    ByteWriter written;
    StreamBuffer writing(written);
    std::ostream letters(&writing);
    letters << 12 << 'x' << std::flush;
    EXPECT_EQ(letters.tellp(), 3);
    EXPECT_FALSE(letters.seekp(0));
    EXPECT_EQ(written.ToUtf8String(), "12x");

    std::ofstream full("/dev/full");
    StdOutput refused(full);
    refused.Write(1);
    EXPECT_THROW(refused.Flush(), StreamException);
}

}  // namespace
}  // namespace heron
