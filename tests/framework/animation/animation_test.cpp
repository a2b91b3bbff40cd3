#include "framework/animation/animation.h"

#include <gtest/gtest.h>

#include "bench/allocations.h"
#include "framework/graphics/frame.h"
#include "tests/framework/graphics/canvas.h"
#include "tools/packer/animation_file.h"

namespace heron {
namespace {

constexpr Argb Paper = GetColorOfRGB(200, 200, 200);
constexpr Argb Red = GetColorOfRGB(255, 0, 0);
constexpr Argb Blue = GetColorOfRGB(0, 0, 255);

// Image 0 has a red left half and a blue right half, 8 by 4 pixels in all.
std::shared_ptr<ImageList> TwoHalves() {
    auto images = std::make_shared<ImageList>();
    images->own.Set(0, Plain(8, 4, Red));
    images->Get(0).FillRect(4, 0, 4, 4, Blue);
    return images;
}

Animation Make(const AnimationData& data) {
    return Animation(WriteAnimation(data), TwoHalves());
}

constexpr KeyState Picture(int x, int y) {
    return {0, x, y, 8, 4};
}
constexpr KeyState Nothing{KeyState::Nothing};

TEST(Animation, MirrorsAboutItsOrigin) {
    Animation animation = Make({2, {{Picture(0, 0), Picture(10, 0)}}, {}});
    EXPECT_EQ(animation.GetLayerState(1, 0).x, 10);
    const LayerState mirrored = animation.GetLayerState(10001, 0);
    EXPECT_EQ(mirrored.x, -18);
    EXPECT_TRUE(mirrored.flipX);
    EXPECT_EQ(animation.GetFrameBounds(10001), (IntRect{-18, 0, 8, 4}));

    animation.SetMirror(true, true);
    EXPECT_EQ(animation.GetLayerRect(1, 0), (IntRect{-18, -4, 8, 4}));
    EXPECT_EQ(animation.GetLayerRect(10001, 0), (IntRect{10, -4, 8, 4}));
    EXPECT_EQ(animation.GetBounds(), (IntRect{-18, -4, 18, 4}));
}

TEST(Animation, KnowsWhereItsFramesLie) {
    const Animation animation = Make({3,
                                      {{Picture(-10, -20), Nothing, Nothing},
                                       {Picture(22, 6), {KeyState::Point, 3, 4, 5, 6}, Nothing}},
                                      {{0, 0, 60, 30}}});
    EXPECT_EQ(animation.GetFrameBounds(0), (IntRect{-10, -20, 40, 30}));
    EXPECT_EQ(animation.GetFrameBounds(1), (IntRect{3, 4, 5, 6}));
    EXPECT_EQ(animation.GetFrameBounds(2), IntRect());
    EXPECT_EQ(animation.GetFrameRect(0), (IntRect{0, 0, 60, 30}));
    EXPECT_EQ(animation.GetFrameRect(1), (IntRect{3, 4, 5, 6}));
    EXPECT_EQ(animation.GetUnionRect(), (IntRect{0, 0, 60, 30}));
    EXPECT_EQ(animation.GetBounds(), (IntRect{-10, -20, 40, 30}));
    EXPECT_THROW(animation.GetFrameBounds(3), std::out_of_range);
    EXPECT_THROW(animation.GetFrameBounds(-1), std::out_of_range);
    EXPECT_FALSE(animation.IsFrameEmpty(0));
    EXPECT_TRUE(animation.IsFrameEmpty(1)) << "a box that is not drawn";

    const auto offset = [&](int anchor) {
        const FloatPoint point = animation.GetAnchorOffset(0, Anchor(anchor), 100, 100);
        return std::pair(point.x, point.y);
    };
    EXPECT_EQ(offset(0), std::pair(100.0f, 100.0f));
    EXPECT_EQ(offset(0x22), std::pair(90.0f, 105.0f));
    EXPECT_EQ(offset(0x04), std::pair(70.0f, 100.0f));
}

TEST(Animation, DrawsItsLayersInPlace) {
    const Animation animation =
        Make({2, {{Picture(1, 2), Nothing}, {Nothing, Picture(-2, 0)}}, {}});
    Canvas canvas(40, 20, Paper);
    animation.DrawLayers(canvas.g, 0, 10, 5);
    EXPECT_EQ(canvas.Painted(Paper), (IntRect{11, 7, 8, 4}));
    EXPECT_EQ(canvas.At(11, 7), Red);

    canvas.image->Fill(Paper);
    animation.DrawLooped(canvas.g, 10003, 10, 5);
    EXPECT_EQ(canvas.Painted(Paper), (IntRect{4, 5, 8, 4})) << "frame 1, mirrored";
    EXPECT_EQ(canvas.At(4, 5), Blue);

    canvas.image->Fill(Paper);
    animation.DrawAnchored(canvas.g, 0, Anchor(Anchor::Centre | Anchor::Bottom), 20, 10);
    EXPECT_EQ(canvas.Painted(Paper), (IntRect{16, 6, 8, 4}));

    // The layer's own place is scaled with it, the place of the draw is not.
    canvas.image->Fill(Paper);
    canvas.g.PushTransform(Matrix::CreateScale(2, 2));
    animation.DrawLayers(canvas.g, 0, 10, 5);
    canvas.g.PopTransform();
    EXPECT_EQ(canvas.Painted(Paper), (IntRect{12, 9, 16, 8}));
}

TEST(Animation, BlendsAsItsLayersSay) {
    struct Case {
        int blend, opacity, contextAlpha;
        int red;  // of 200, under a layer of 255
    };
    for (const Case& one : {Case{0, 255, 255, 255}, Case{1, 128, 255, 228}, Case{2, 51, 255, 251},
                            Case{3, 51, 255, 149}, Case{1, 64, 128, 207}}) {
        KeyState state = Picture(0, 0);
        state.blend = one.blend;
        state.opacity = one.opacity;
        Canvas canvas(8, 4, Paper);
        canvas.g.SetBlendMode(0, one.contextAlpha, 0);
        Make({1, {{state}}, {}}).DrawLayers(canvas.g, 0, 0, 0);
        EXPECT_EQ(canvas.Red(0, 0), one.red) << one.blend << " " << one.contextAlpha;
        EXPECT_EQ(canvas.g.GetBlendAlpha(), one.contextAlpha);
    }
}

TEST(Animation, DrawsNothingWhenAPictureIsMissing) {
    KeyState missing = Picture(0, 0);
    missing.kind = 1;
    const Animation animation = Make({1, {{Picture(0, 0)}, {missing}}, {}});
    Canvas canvas(8, 4, Paper);
    EXPECT_THROW(animation.DrawLayers(canvas.g, 0, 0, 0), std::out_of_range);
    EXPECT_EQ(canvas.At(0, 0), Paper);
}

TEST(Animation, RunsWhileItIsDrawn) {
    Animation animation = Make({3, {{Picture(0, 0), Picture(0, 0), Picture(0, 0)}}, {}});
    const auto next = [&] {
        Frame::End();
        return animation.RunningFrame();
    };
    EXPECT_EQ(next(), 0);
    EXPECT_EQ(animation.RunningFrame(), 0) << "twice in one frame of the game";
    EXPECT_EQ(next(), 1);
    animation.Advance();
    EXPECT_EQ(next(), 2);
    EXPECT_EQ(next(), 0);
    EXPECT_EQ(next(), 1);
    Frame::End();
    EXPECT_EQ(animation.GetCurrentFrame(), 2);
    EXPECT_EQ(next(), 0) << "it was not seen for a frame";

    Frame::End();
    Frame::End();
    animation.SetCurrentFrame(1);
    animation.Advance();
    EXPECT_EQ(animation.GetCurrentFrame(), 2);
    animation.Advance();
    EXPECT_EQ(animation.GetCurrentFrame(), 0);
}

TEST(Animation, AllocatesNothingOnceWarm) {
    Animation animation = Make({2, {{Picture(0, 0), Nothing}, {Picture(2, 1), Picture(3, 1)}}, {}});
    Canvas canvas(20, 20, Paper);
    const auto draw = [&] {
        for (int t = 0; t < 4; ++t) {
            animation.DrawLooped(canvas.g, t, 1, 1);
            animation.DrawAnchored(canvas.g, t + 10000, Anchor(0x22), 9, 9);
            animation.GetFrameBounds(t % 2);
        }
        animation.DrawCurrent(canvas.g, 2, 2);
    };
    draw();
    const int64_t before = bench::Allocations();
    draw();
    EXPECT_EQ(bench::Allocations(), before);
}

}  // namespace
}  // namespace heron
