#include <gtest/gtest.h>

#include <string>

#include "tools/packer/animation_file.h"
#include "tools/packer/archive_file.h"
#include "tools/packer/set_writer.h"

namespace heron {
namespace {

std::string Hex(const Bytes& bytes) {
    std::string text;
    for (const uint8_t byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

Bytes Text(std::string_view text) {
    return {text.begin(), text.end()};
}

const AnimationData OneFrame{1, {{{0, -8, -16, 16, 16}}}, {}};
constexpr const char* OneFrameHex = "ff00010001000100000000fff8fff000000000000010001000";

TEST(AnimationFile, HoldsAStateForEachFrame) {
    EXPECT_EQ(Hex(WriteAnimation(OneFrame)), OneFrameHex);

    AnimationData two{2, {{{3, 0, -6, 60, 30}, {3, 0, -6, 60, 30, 60, 0, true, 1, 128}}}, {}};
    two.rectangles = {{0, 0, 60, 24}};
    EXPECT_EQ(Hex(WriteAnimation(two)),
              "ff000100020002000000030000fffa0000000000003c001e00000100030000fffa0180000000003c0000"
              "003c001e010000000e52454354000100000000003c0018");

    two.layers[0].pop_back();
    EXPECT_THROW(WriteAnimation(two), std::invalid_argument);
    EXPECT_THROW(WriteAnimation({1, {{{0, 40000, 0, 1, 1}}}, {}}), std::invalid_argument);
}

TEST(ArchiveFile, KeepsNamesInFrontOfContents) {
    const auto joined = [](std::string hex) {
        std::erase(hex, ' ');
        return hex;
    };
    EXPECT_EQ(Hex(WriteArchive({})), joined("00000000 00000000 00000000"));
    EXPECT_EQ(Hex(WriteArchive({{"a.txt", Text("Hi")}, {"b", {}}})),
              joined("00000000 0000000a 00000002 00000005 612e747874 00000001 62 "
                     "00000000 00000006 00000002 00000000 00 00 00000002 4869 00000000"));
    EXPECT_EQ(Hex(WriteArchive({{"images", Text("0\tp.png")},
                                {"animations", Text("2\ta")},
                                {"p.png", {0x89}},
                                {"a", WriteAnimation(OneFrame)}})),
              joined("00000000 00000034 00000004 00000006 696d61676573 "
                     "0000000a 616e696d6174696f6e73 00000005 702e706e67 00000001 61 "
                     "00000000 0000000b 00000012 00000017 00000007 00000003 00000001 00000019 "
                     "00000000 00000007 3009702e706e67 00000003 320961 00000001 89 00000019 ") +
                  OneFrameHex);
}

TEST(SetWriter, GivesImagesFreeSlotsAndSortsTheLists) {
    SetWriter set;
    set.AddAnimation(7, "NextArrow", OneFrame);
    EXPECT_EQ(set.AddImage("Sky", Bitmap(1, 1), 5), 5);
    set.ReserveImages(2);
    EXPECT_EQ(set.AddImage("MarketItem", Bitmap(1, 1)), 2);
    EXPECT_EQ(set.AddImage("Plate", Bitmap(1, 1)), 3);
    EXPECT_THROW(set.AddImage("Second", Bitmap(1, 1), 5), std::invalid_argument);
    EXPECT_THROW(set.AddImage("Wide", Bitmap(1025, 1)), std::invalid_argument);

    const Bytes archive = set.ToArchive();
    const std::string text(archive.begin(), archive.end());
    EXPECT_NE(text.find("2\tmarket-item.png\n3\tplate.png\n5\tsky.png"), std::string::npos);
    EXPECT_NE(text.find("7\tnext-arrow"), std::string::npos);
}

}  // namespace
}  // namespace heron
