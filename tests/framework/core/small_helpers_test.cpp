#include <gtest/gtest.h>

#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bit_stream.h"
#include "framework/core/bytes/bit_util.h"
#include "framework/core/bytes/chunked_buffer.h"
#include "framework/core/maths/random_source.h"
#include "framework/core/maths/sort_util.h"
#include "framework/core/maths/weighted_pick.h"

namespace heron {
namespace {

TEST(RandomSource, SameSeedSameNumbers) {
    const struct {
        int64_t seed;
        std::array<int32_t, 4> numbers;
    } cases[] = {{0, {1896895516, 926699317, 56766092, 2084953172}},
                 {1, {1216681718, 1601554128, 2085212535, 954254152}},
                 {-1, {1919727803, 1959787571, 471333926, 915331510}}};
    RandomSource random(5);
    for (const auto& [seed, numbers] : cases) {
        random.SetSeed(seed);
        for (const int32_t number : numbers) {
            EXPECT_EQ(random.Next(), number) << seed;
        }
    }

    random.SetSeed(0);
    EXPECT_EQ(random.NextInt(-1), 0);
    EXPECT_EQ(random.NextInt(0), 926699317) << "a range of -1 uses up a number too";
    EXPECT_EQ(random.NextInt(100), 92);
}

TEST(WeightedPick, FollowsTheWeights) {
    RandomSource random(5);
    std::array<int, 3> picked{};
    for (int i = 0; i < 4000; i++) {
        picked[WeightedPick(random, {1, 0, 3})]++;
    }
    EXPECT_EQ(picked[1], 0);
    EXPECT_NEAR(picked[2], 3000, 150);
    // Without any weight no number is drawn.
    RandomSource same(9);
    RandomSource other(9);
    EXPECT_EQ(WeightedPick(same, {0, 0}), -1);
    EXPECT_EQ(same.Next(), other.Next());
}

TEST(BitUtil, FlagsAndHalves) {
    EXPECT_TRUE(BitUtil::HasFlag(6, 3));
    EXPECT_FALSE(BitUtil::HasFlag(6, 0));
    EXPECT_TRUE(BitUtil::HasFlag(int64_t{1} << 40, int64_t{1} << 40));
    EXPECT_EQ(BitUtil::SetFlag(uint8_t{0x80}, 1), 0x81);
    EXPECT_EQ(BitUtil::ClearFlag(7, 5), 2);

    EXPECT_EQ(BitUtil::PackInts(-1, -1), -1);
    EXPECT_EQ(BitUtil::PackInts(0, -1), 4294967295);
    EXPECT_EQ(BitUtil::PackInts(1, 0), 4294967296);
    EXPECT_EQ(BitUtil::PackShorts(1, -1), 131071);
    EXPECT_EQ(BitUtil::PackBytes(0x7F, 0xFF), 32767);
    EXPECT_EQ(BitUtil::PackBytes(0x80, 0), -32768);
    EXPECT_EQ(BitUtil::PackBytesUnsigned(0x80, 0), 32768);

    EXPECT_EQ(BitUtil::SplitLong(BitUtil::PackInts(-5, 6)), (std::array<int32_t, 2>{-5, 6}));
    EXPECT_EQ(BitUtil::SplitInt(65538), (std::array<int16_t, 2>{1, 2}));
    EXPECT_EQ(BitUtil::SplitShort(-2), (std::array<uint8_t, 2>{0xFF, 0xFE}));
}

TEST(SortUtil, FarthestFromZero) {
    EXPECT_EQ(SortUtil::IndexOfLargestAbs(std::vector{1, -5, 5}), 1);
    EXPECT_EQ(SortUtil::IndexOfSmallestAbs(std::vector{7, -2, 2}), 1);
    EXPECT_EQ(SortUtil::IndexOfLargestAbs({}), -1);
}

TEST(SortUtil, QuickSort) {
    RandomSource random(3);
    for (int size = 0; size < 40; size++) {
        std::vector<int> list;
        for (int i = 0; i < size; i++) {
            list.push_back(random.NextInt(12));
        }
        std::vector<int> sorted = list;
        std::sort(sorted.begin(), sorted.end());
        SortUtil::QuickSort(list);
        EXPECT_EQ(list, sorted);
    }

    // Where equal elements end up is part of the promise.
    using Pair = std::pair<int, char>;
    std::vector<Pair> pairs{{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}, {0, 'e'}, {1, 'f'}};
    SortUtil::QuickSort(pairs, [](const Pair& a, const Pair& b) { return a.first < b.first; });
    std::string order;
    for (const Pair& pair : pairs) {
        order += pair.second;
    }
    EXPECT_EQ(order, "ebfdca");
}

TEST(SortUtil, BubbleSortKeepsTheOrderOfEquals) {
    using Pair = std::pair<int, char>;
    const auto byNumber = [](const Pair& a, const Pair& b) { return a.first < b.first; };
    std::vector<Pair> pairs{{1, 'a'}, {0, 'b'}, {1, 'c'}};
    SortUtil::BubbleSort(pairs, byNumber);
    EXPECT_EQ(pairs, (std::vector<Pair>{{0, 'b'}, {1, 'a'}, {1, 'c'}}));

    std::vector<int> part{9, 3, 2, 1, 0};
    SortUtil::BubbleSort(std::span(part).subspan(1, 3));
    EXPECT_EQ(part, (std::vector<int>{9, 1, 2, 3, 0}));
}

TEST(SortUtil, CallbackKeepsASecondListInStep) {
    std::vector<int> keys{3, 1, 2};
    std::string names = "cab";
    const auto swapBoth = [&](size_t i, size_t k) {
        std::swap(keys[i], keys[k]);
        std::swap(names[i], names[k]);
    };
    SortUtil::QuickSort(keys, std::less<>(), swapBoth);
    EXPECT_EQ(keys, (std::vector<int>{1, 2, 3}));
    EXPECT_EQ(names, "abc");
    SortUtil::BubbleSort(keys, std::greater<>(), swapBoth);
    EXPECT_EQ(names, "cba");
}

TEST(ChunkedBuffer, RangesAcrossPieces) {
    Bytes bytes(300);
    for (size_t i = 0; i < bytes.size(); i++) {
        bytes[i] = static_cast<uint8_t>(i * 7);
    }
    ChunkedBuffer buffer;
    buffer.Write(ByteView(bytes).first(200));
    buffer.Write(ByteView(bytes).subspan(200));
    EXPECT_EQ(buffer.ToArray(), bytes);
    EXPECT_EQ(buffer.CopyTo(250, 10), Bytes(bytes.begin() + 250, bytes.begin() + 260));
    EXPECT_EQ(buffer.CopyTo(300, 0), Bytes());
    EXPECT_EQ(buffer.CopyTo(295, 6), Bytes(bytes.begin() + 295, bytes.end()));
    EXPECT_EQ(buffer.CopyTo(301, 6), Bytes());

    buffer.Reset();
    buffer.Write(0x105);
    EXPECT_EQ(buffer.ToArray(), Bytes{5});
}

TEST(BitStream, LowestBitFirst) {
    BitWriter writer;
    for (const int bit : {1, 0, 1}) {
        writer.WriteBit(bit);
    }
    EXPECT_EQ(writer.ToArray(), Bytes{5});
    writer.Reset();
    for (int i = 0; i < 8; i++) {
        writer.WriteBit(3);
    }
    EXPECT_EQ(writer.ToArray(), (Bytes{0xFF, 0})) << "stored files have this last byte";
    writer.WriteBit(1);
    EXPECT_EQ(writer.CopyTo(1, 2), (Bytes{0, 1}));

    const Bytes bytes{5};
    BitReader reader(bytes);
    for (const int bit : {1, 0, 1, 0}) {
        EXPECT_EQ(reader.ReadBit(), bit);
    }
    EXPECT_EQ(reader.Skip(9), 4);
    EXPECT_EQ(reader.ReadBit(), -1);
}

}  // namespace
}  // namespace heron
