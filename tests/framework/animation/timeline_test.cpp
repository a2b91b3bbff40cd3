#include "framework/animation/timeline.h"

#include <gtest/gtest.h>

#include "framework/core/bytes/hex.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {
namespace {

// Image 0, 16 by 16, standing on the origin.
const char* const OneFrame = "ff 0001 0001 0001 0000 0000 fff8 fff0 00 0000 0000 0010 0010 00";

// Image 3, then another region of it, mirrored and half transparent; and an area for frame 0.
const char* const TwoFrames =
    "ff 0001 0002 0002  0000 0003 0000 fffa 00 0000 0000 003c 001e 00"
    "0001 0003 0000 fffa 01 80000000 003c 0000 003c 001e 01"
    "0000000e 52454354 0001 0000 0000 003c 0018";

// One layer whose keyframes are at (0, 0) at time 0 and at (100, -7) at time 10, 5 by 4 pixels.
const char* const Moving =
    "ff 0001 0014 0002  0000 0000 0000 0000 00 0000 0000 0005 0004 00"
    "000a 0000 0064 fff9 00 0000 0000 0005 0004 00";

Timeline Read(std::string_view hex) {
    return Timeline(Hex::Decode(hex));
}

TEST(Timeline, ReadsWhatIsStored) {
    const Timeline one = Read(OneFrame);
    EXPECT_EQ(one.GetFrameCount(), 1);
    EXPECT_EQ(one.GetLayerCount(), 1);
    EXPECT_EQ(one.GetState(0, 0),
              (LayerState{.kind = 0, .width = 16, .height = 16, .x = -8, .y = -16}));
    EXPECT_EQ(one.GetState(1, 0), LayerState{.time = 1}) << "behind the last keyframe";
    EXPECT_EQ(one.GetState(-1, 0), LayerState{.time = -1});
    EXPECT_THROW(one.GetState(0, 1), std::out_of_range);

    const Timeline two = Read(TwoFrames);
    EXPECT_EQ(two.GetState(1, 0), (LayerState{.time = 1,
                                              .kind = 3,
                                              .sourceX = 60,
                                              .width = 60,
                                              .height = 30,
                                              .y = -6,
                                              .flipX = true,
                                              .blend = 1,
                                              .color = 0x80000000}));
    EXPECT_EQ(two.GetFrameRects(), (std::vector<IntRect>{{0, 0, 60, 24}}));
}

// The first version of the format keeps a colour in the places of the flips.
TEST(Timeline, ReadsOldFiles) {
    const Timeline old = Read(
        "00 03 0001"
        "0001 0000  0000 fffe 0001 0002 0003 0004 0005 0006 20ff 8040"
        "0001 0000  0000 fffe 0001 0002 0003 0004 0005 0006 00ff 0000"
        "0001 0000  0000 0007 0001 0002 0003 0004 0005 0006 0001 0000");
    EXPECT_EQ(old.GetState(0, 0), (LayerState{.kind = LayerState::FilledRect,
                                              .sourceX = 1,
                                              .sourceY = 2,
                                              .width = 3,
                                              .height = 4,
                                              .x = 5,
                                              .y = 6,
                                              .blend = 1,
                                              .color = 0x80FF8040}));
    EXPECT_EQ(old.GetState(0, 1).color, 0xFFFF0000);
    EXPECT_EQ(old.GetState(0, 1).blend, 0);
    EXPECT_TRUE(old.GetState(0, 2).flipX);
    EXPECT_FALSE(old.GetState(0, 2).flipY);
}

TEST(Timeline, MovesBetweenKeyframes) {
    const Timeline moving = Read(Moving);
    const std::tuple<int, int, int> places[] = {{0, 0, 0}, {3, 30, -2}, {5, 50, -3}, {10, 100, -7}};
    for (const auto& [time, x, y] : places) {
        const LayerState state = moving.GetState(time, 0);
        EXPECT_EQ(std::tuple(state.time, state.x, state.y), std::tuple(time, x, y));
    }
    EXPECT_EQ(moving.GetState(11, 0).kind, LayerState::Empty);

    const LayerState mirrored = moving.GetState(10, 0, {true, true});
    EXPECT_EQ(std::tuple(mirrored.x, mirrored.y), std::tuple(-104, 3)) << "4 of 5 pixels count";
    EXPECT_TRUE(mirrored.flipX && mirrored.flipY);
}

TEST(Timeline, DamageIsFound) {
    for (const char* hex : {OneFrame, TwoFrames, Moving}) {
        const Bytes file = Hex::Decode(hex);
        const size_t whole = hex == TwoFrames ? file.size() - 18 : file.size();
        for (size_t size = 0; size < file.size(); ++size) {
            if (size != whole) {
                EXPECT_THROW(Timeline(ByteView(file).first(size)), StreamEndException) << size;
            }
        }
    }
    for (const char* counts : {"ff ffff 0001", "ff 7fff 0001 0000", "ff 0001 0001 ffff",
                               "ff 0001 0001 7fff", "ff 0000 0001 00000000",
                               "ff 0000 0001 ffffffff", "ff 0000 0001 00000006 52454354 7fff"}) {
        EXPECT_THROW(Read(counts), StreamEndException) << counts;
    }
    EXPECT_THROW(Read("fe 0001 0001"), DataFormatException) << "a later version";
    EXPECT_THROW(Read("ff 0000 fffe"), DataFormatException) << "-2 frames";
    EXPECT_THROW(Read("ff 0001 0002 0002  0001 ffff 0000 0000 00 0000 0000"
                      "0000 ffff 0000 0000 00 0000 0000"),
                 DataFormatException)
        << "back in time";
}

}  // namespace
}  // namespace heron
