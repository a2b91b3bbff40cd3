/*
 * Draws into small canvases and compares single pixels, or the rectangle that was painted, with
 * results worked out by hand. A test sets state on canvas.g, such as a blend mode, tint, clip,
 * origin or transform, then draws and reads the picture back. That state lasts until it is set
 * anew or popped, so the order of the calls within a test matters. The expected numbers also fix
 * conventions: which pixels an edge covers, where angles start and which way they turn.
 */
#include "framework/graphics/graphics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <stdexcept>

#include "canvas.h"
#include "framework/core/program/framework_config.h"

namespace heron {
namespace {

// Passed as a side of an image clip, it leaves that direction unlimited.
constexpr float Free = std::numeric_limits<float>::quiet_NaN();

TEST(Graphics, BlendSettings) {
    struct Case {
        int mode, source, destination;
        int ground, color, alpha;
        int result;
    };
    // Modes 0 and 1 weigh the new colour by source / 255, and mode 1 adds the ground times
    // destination / 255: 200 * 96 / 255 + 50 * 159 / 255 is 75.3 + 31.2, which gives 106. Mode 2
    // takes the colour away from the ground: 200 - 100 * 128 / 255 gives 150.
    for (const Case& c : std::initializer_list<Case>{
             {0, 255, 0, 100, 200, 128, 150},  // plain
             {0, 128, 0, 77, 200, 255, 100},   // darker, not thinner
             {1, 96, 159, 50, 200, 255, 106},  // translucent
             {1, 128, 128, 0, 200, 255, 100},  // a pair that was rounded up
             {1, 100, 255, 200, 100, 255, 239},
             {1, 100, 200, 200, 200, 255, 235},  // darken, then add
             {1, 0, 100, 200, 200, 255, 78},
             {2, 255, 255, 200, 100, 128, 150},  // subtract
             {2, 255, 255, 255, 255, 255, 0},
             {2, 0, 255, 200, 100, 255, 200},
             {3, 255, 0, 100, 200, 255, 200},
             {0, 300, 0, 100, 200, 255, 200},  // more than all is all
             {1, 256, 0, 100, 200, 255, 200},
         }) {
        SCOPED_TRACE(testing::Message() << c.mode << " " << c.source << " " << c.destination);
        // The alpha is the last argument, after the three colour parts.
        const Argb color = GetColorOfARGB(c.color, c.color, c.color, c.alpha);
        Canvas canvas(4, 1, Grey(c.ground));
        canvas.g.SetBlendMode(c.mode, c.source, c.destination);
        canvas.g.SetColor(color);
        canvas.g.FillRect(0, 0, 1, 1);
        // A filled rectangle and a picture of the same colour must blend alike, so pixel 0 takes
        // the one and pixel 1 the other. Pixel 2 is left alone and must keep the ground.
        canvas.g.DrawImage(Plain(1, 1, color).get(), 1, 0);
        EXPECT_EQ(canvas.Red(0, 0), c.result);
        EXPECT_EQ(canvas.Red(1, 0), c.result);
        EXPECT_EQ(canvas.Red(2, 0), c.ground);
    }
}

TEST(Graphics, Tints) {
    const auto picture = Plain(1, 1, GetColorOfRGB(40, 80, 120));
    // Returns the pixel of the tinted picture first and that of the filled rectangle second, both
    // drawn from the same colour.
    const auto draw = [&](int mode, Argb tint) {
        Canvas canvas(2, 1, Black);
        canvas.g.SetTintMode(mode, tint);
        canvas.g.DrawImage(picture.get(), 0, 0);
        canvas.g.SetColor(GetColorOfRGB(40, 80, 120));
        canvas.g.FillRect(1, 0, 1, 1);
        return std::pair(canvas.At(0, 0), canvas.At(1, 0));
    };
    const Argb half = GetColorOfARGB(255, 255, 255, 128);
    EXPECT_EQ(draw(0, half), std::pair(GetColorOfRGB(40, 80, 120), GetColorOfRGB(40, 80, 120)));
    // Mode 1 moves the colour towards the tint by the tint's alpha: 40 + (255 - 40) * 128 / 255
    // gives 148.
    EXPECT_EQ(draw(1, half), std::pair(GetColorOfRGB(148, 168, 188), GetColorOfRGB(148, 168, 188)));
    // With a white tint, mode 2 only lets the alpha's share through onto the black ground: 40 *
    // 128 / 255 gives 20.
    EXPECT_EQ(draw(2, half), std::pair(GetColorOfRGB(20, 40, 60), GetColorOfRGB(20, 40, 60)));
    // Mode 3 turns the picture grey, here to 80, the mean of 40, 80 and 120.
    EXPECT_EQ(draw(3, half), std::pair(Grey(80), GetColorOfRGB(40, 80, 120)));  // pictures only

    Canvas canvas(1, 1, Black);
    EXPECT_THROW(canvas.g.SetTintMode(4, 0), std::invalid_argument);
}

TEST(Graphics, PaintsOverPicturesWithAlpha) {
    const Argb half = GetColorOfARGB(200, 200, 200, 128);
    Canvas onColor(1, 1, GetColorOfARGB(100, 100, 100, 128));
    onColor.g.SetColor(half);
    onColor.g.FillRect(0, 0, 1, 1);
    // The alphas add up to 128 + 128 * 127 / 255, about 192. The colour is the mean weighted by
    // what each layer contributes: (200 * 128 + 100 * 63.7) / 191.7 gives 167.
    EXPECT_EQ(onColor.At(0, 0), GetColorOfARGB(167, 167, 167, 192));

    Canvas onClear(1, 1, 0);
    onClear.g.SetColor(half);
    onClear.g.FillRect(0, 0, 1, 1);
    // Nothing of a clear ground may mix in, or the colour would come out darker than 200.
    EXPECT_EQ(onClear.At(0, 0), half);
}

TEST(Graphics, PlacesDrawsInCanvasUnits) {
    const auto picture = Plain(16, 16, White);
    Canvas canvas(120, 120, Black);
    canvas.g.SetFontScale(300);
    canvas.g.PushTransform(Matrix::CreateScale(0.5f, 0.5f));
    canvas.g.DrawImage(picture.get(), 10, 20);
    // The font scale of 300 percent multiplies place and size, the pushed transform the size
    // alone: 10 * 3 = 30 and 20 * 3 = 60, but 16 * 3 * 0.5 = 24.
    EXPECT_EQ(canvas.Painted(Black), (IntRect{30, 60, 24, 24}));

    canvas.image->Fill(Black);
    canvas.g.SetOrigin(5, 0);
    canvas.g.SetColor(White);
    canvas.g.FillRect(10, 20, 16, 16);
    // The origin is added before the font scale is applied: (10 + 5) * 3 = 45.
    EXPECT_EQ(canvas.Painted(Black), (IntRect{45, 60, 24, 24}));
    canvas.g.PopTransform();

    // Scaled about one canvas point, all draws keep their places to one another.
    canvas.image->Fill(Black);
    canvas.g.SetFontScale(100);
    canvas.g.SetOrigin(0, 0);
    canvas.g.SetColor(White);
    const Matrix saved = canvas.g.GetSelectedMatrix();
    // Unlike a pushed transform, the selected matrix moves places as well. Doubled about (10, 10),
    // the rectangle at 20 starts at 30 and ends at 40, so the gap between the two grows from 5 to
    // 10 pixels.
    canvas.g.SetSelectedMatrix(Matrix(saved).PreScale(2, 2, 10, 10));
    canvas.g.FillRect(10, 10, 5, 5);
    canvas.g.FillRect(20, 10, 5, 5);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{10, 10, 30, 10}));
    // Lies in that gap. If each rectangle grew in its own place, the second one would cover it.
    EXPECT_EQ(canvas.At(21, 11), Black);
    canvas.g.SetSelectedMatrix(saved);
    EXPECT_EQ(canvas.g.GetCurrentMatrix(), Matrix());
}

TEST(Graphics, CoversPixelsWhoseCentreLiesInside) {
    Canvas canvas(4, 1, Black);
    canvas.g.SetColor(White);
    // The rectangle runs from 0.5 to 2.5. A centre on the left edge counts as inside and one on
    // the right edge as outside, so pixels 0 and 1 are painted and pixel 2 is not.
    canvas.g.FillRect(0.5f, 0, 2, 1);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{0, 0, 2, 1}));
}

TEST(Graphics, Shapes) {
    const auto painted = [](auto draw) {
        Canvas canvas(40, 40, Black);
        canvas.g.SetColor(White);
        draw(canvas.g);
        return canvas.Painted(Black);
    };
    // DrawRect includes the far edge and so covers one pixel more each way than its size says.
    // DrawRectExact keeps to the size.
    EXPECT_EQ(painted([](Graphics& g) { g.DrawRect(2, 3, 10, 10); }), (IntRect{2, 3, 11, 11}));
    EXPECT_EQ(painted([](Graphics& g) { g.DrawRectExact(2, 3, 10, 10); }), (IntRect{2, 3, 10, 10}));
    // A line without a width includes both ends, 5 to 20 being 16 pixels, whichever end is named
    // first.
    EXPECT_EQ(painted([](Graphics& g) { g.DrawLine(5, 5, 5, 20); }), (IntRect{5, 5, 1, 16}));
    EXPECT_EQ(painted([](Graphics& g) { g.DrawLine(20, 5, 5, 5); }), (IntRect{5, 5, 16, 1}));
    // With a width the line becomes a strip around y = 10, from 8.5 to 11.5. By the rule for
    // centres it covers rows 8 to 10, and its far end at x = 20 is left out.
    EXPECT_EQ(painted([](Graphics& g) { g.DrawLine(5, 10, 20, 10, 3); }), (IntRect{5, 8, 15, 3}));
    // Sweeps beyond a full turn paint the full circle.
    EXPECT_EQ(painted([](Graphics& g) { g.FillArc(4, 4, 20, 20, 0, 720); }),
              (IntRect{4, 4, 20, 20}));
    // Angle 0 points to the right and a positive sweep turns against the clock, so -90 paints the
    // lower right quarter of the box.
    EXPECT_EQ(painted([](Graphics& g) { g.FillArc(4, 4, 20, 20, 0, -90); }),
              (IntRect{14, 14, 10, 10}));
    EXPECT_EQ(painted([](Graphics& g) { g.DrawArcBand(4, 4, 20, 20, 90, 90, 5); }),
              (IntRect{4, 4, 10, 10}));
    // A line as thin as the target shows it, whatever the scale.
    EXPECT_EQ(painted([](Graphics& g) {
                  // At 200 percent the band's box starts at 4 and is 20 wide, so the upper left
                  // quarter spans 4 to 14.
                  g.SetFontScale(200);
                  g.DrawArcBand(2, 2, 10, 10, 90, 90, 0);
                  g.SetColor(Black);
                  // The black disc lies half a unit, one target pixel, further in. What still
                  // shows afterwards is the outermost pixel of the band, which must have been
                  // painted although its thickness is 0.
                  g.FillArc(2.5f, 2.5f, 9, 9, 0, 360);
                  g.FillRect(8, 0, 12, 20);
              }),
              (IntRect{4, 4, 10, 10}));
    EXPECT_EQ(painted([](Graphics& g) { g.FillRoundRect(4, 4, 20, 16, 5); }),
              (IntRect{4, 4, 20, 16}));
    // On the slanted side x + y is 14. In the top row the centre 11.5 + 2.5 lies just on it and is
    // left out, which makes the bounds 9 wide instead of 10.
    EXPECT_EQ(painted([](Graphics& g) { g.FillTriangle(2, 2, 12, 2, 2, 12); }),
              (IntRect{2, 2, 9, 9}));
}

TEST(Graphics, ShapesPaintEachPixelOnce) {
    for (const auto& draw : std::initializer_list<void (*)(Graphics&)>{
             [](Graphics& g) { g.DrawRect(2, 2, 20, 20); },
             [](Graphics& g) { g.FillRoundRect(2, 2, 30, 30, 9); },
             [](Graphics& g) { g.FillArc(2, 2, 30, 30, 20, 300); },
             [](Graphics& g) { g.DrawArcBand(2, 2, 30, 30, 20, 300, 6); },
         }) {
        Canvas canvas(40, 40, Black);
        // Makes double painting visible: white over black gives 100 once, but 100 + 100 * 155 /
        // 255, about 161, where two parts of a shape overlap.
        canvas.g.SetBlendMode(1, 100, 155);
        canvas.g.SetColor(White);
        draw(canvas.g);
        for (const Argb pixel : canvas.image->GetPixels(0, 0, 40, 40)) {
            ASSERT_TRUE(pixel == Black || pixel == Grey(100)) << std::hex << pixel;
        }
    }
}

TEST(Graphics, ClipsEverythingOrPicturesAlone) {
    const auto picture = Plain(50, 5, White);
    Canvas canvas(60, 10, Black);
    canvas.g.SetColor(White);
    // The edge is rounded to the nearest pixel, 11. Cutting off the fraction would let column 10
    // through.
    canvas.g.SetClip(10.995f, 0, 5, 5);
    canvas.g.FillRect(0, 0, 60, 10);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{11, 0, 5, 5}));

    canvas.image->Fill(Black);
    canvas.g.ResetClip();
    canvas.g.ClipRect(true, 5, 0, 20, 10);
    // Each call pushes a clip that is cut with the one before: 5 to 25 and 10 to 50 leave 10 to
    // 25. Two pops are therefore needed to get back to the whole canvas.
    canvas.g.ClipRect(true, 10, 0, 40, 10);
    canvas.g.FillRect(0, 0, 60, 10);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{10, 0, 15, 10}));
    canvas.g.PopClip();
    canvas.g.PopClip();
    EXPECT_EQ(canvas.g.GetClip(), (FloatRect{0, 0, 60, 10}));

    canvas.image->Fill(Black);
    // Limits x to 10 up to 30 and leaves y free, so the picture keeps its full height of 5.
    canvas.g.SetImageClip(10, Free, 20, Free);
    canvas.g.DrawImage(picture.get(), 0, 0);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{10, 0, 20, 5}));
    // An image clip does not hold for shapes: this row is painted over the full width and widens
    // the bounds to 60 by 6.
    canvas.g.FillRect(0, 5, 60, 1);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{0, 0, 60, 6}));
}

TEST(Graphics, Masks) {
    Canvas canvas(6, 1, Black);
    canvas.g.SetColor(White);
    canvas.g.BeginMask(false);
    // Between BeginMask and EndMask shapes go into the mask and not into the picture, which is why
    // nothing is painted yet.
    canvas.g.FillRect(1, 0, 2, 1);
    EXPECT_EQ(canvas.Painted(Black), IntRect());
    canvas.g.EndMask();
    canvas.g.FillRect(0, 0, 6, 1);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{1, 0, 2, 1}));

    // Turns the same mask round without drawing it again: now pixels 1 and 2 are spared, and the
    // others take the new grey.
    canvas.g.SetMaskInside(false);
    canvas.g.SetColor(Grey(9));
    canvas.g.FillRect(0, 0, 6, 1);
    EXPECT_EQ(canvas.Red(0, 0), 9);
    EXPECT_EQ(canvas.Red(1, 0), 255);
    canvas.g.ClearMask();
    canvas.g.FillRect(0, 0, 6, 1);
    EXPECT_EQ(canvas.Red(1, 0), 9);
}

// What cannot be drawn leaves everything as it was.
TEST(Graphics, TellsDevelopersOfTheirMistakes) {
    Canvas canvas(4, 4, Black);
    // This setting is shared by the whole program, so it is switched off again once the log has
    // been fetched.
    FrameworkConfig::logExceptions = true;
    testing::internal::CaptureStderr();
    canvas.g.PopTransform();
    canvas.g.DrawImage(nullptr, 0, 0);
    canvas.g.Flush();
    for (int i = 0; i < 2; ++i) {
        canvas.g.BeginMask(false);
    }
    const std::string log = testing::internal::GetCapturedStderr();
    FrameworkConfig::logExceptions = false;
    // Each report is one line, so counting line ends counts the reports.
    EXPECT_EQ(std::ranges::count(log, '\n'), 3) << log;
    EXPECT_FALSE(canvas.g.HasTransform());
}

TEST(Graphics, RegionsAreCutFlippedAndStretched) {
    const auto picture = Image::CreateBlank(4, 2, engine::Texture::FormatAlpha);
    for (int i = 0; i < 8; ++i) {
        picture->SetPixel(i % 4, i / 4, Grey(10 + i));
    }
    // Draws with the given flip mode and returns the red levels of the top row. The picture's rows
    // hold 10 to 13 and 14 to 17, so the levels tell both the row and the direction it was read
    // in.
    const auto row = [&](int flip, auto draw) {
        Canvas canvas(8, 2, Black);
        canvas.g.SetFlipMode(flip);
        draw(canvas.g);
        std::vector<int> levels;
        for (int x = 0; x < 8; ++x) {
            levels.push_back(canvas.Red(x, 0));
        }
        return levels;
    };
    using Levels = std::vector<int>;
    const auto whole = [&](Graphics& g) { g.DrawImage(picture.get(), 1, 0); };
    EXPECT_EQ(row(0, whole), (Levels{0, 10, 11, 12, 13, 0, 0, 0}));
    // Mode 1 mirrors left and right, mode 3 turns the picture by half, and mode 6 swaps top and
    // bottom.
    EXPECT_EQ(row(1, whole), (Levels{0, 13, 12, 11, 10, 0, 0, 0}));
    EXPECT_EQ(row(3, whole), (Levels{0, 17, 16, 15, 14, 0, 0, 0}));
    EXPECT_EQ(row(6, whole), (Levels{0, 14, 15, 16, 17, 0, 0, 0}));
    EXPECT_EQ(row(7, whole), row(3, whole));
    EXPECT_EQ(row(5, whole), row(4, whole));
    EXPECT_EQ(row(0, [&](Graphics& g) { g.DrawImageRegionTriangles(picture.get(), 1, 1, 2, 1); }),
              (Levels{15, 16, 0, 0, 0, 0, 0, 0}));

    // What a clip leaves of a mirrored picture is what stood there before.
    EXPECT_EQ(row(1,
                  [&](Graphics& g) {
                      // Mirrored, the picture shows 13, 12, 11, 10 from x = 1 on. The clip from 2
                      // to 4 must leave 12 and 11, so the flip happens within the whole picture
                      // and not within the part that is left.
                      g.SetImageClip(2, Free, 2, Free);
                      g.DrawImage(picture.get(), 1, 0);
                  }),
              (Levels{0, 0, 12, 11, 0, 0, 0, 0}));
    const auto wide = Image::CreateBlank(13, 1, engine::Texture::FormatAlpha);
    for (int x = 0; x < 13; ++x) {
        wide->SetPixel(x, 0, Grey(10 + x));
    }
    EXPECT_EQ(row(1,
                  [&](Graphics& g) {
                      g.SetImageClip(0, Free, 7, Free);
                      g.DrawImage(wide.get(), 0, 0);
                  }),
              (Levels{22, 21, 20, 19, 18, 17, 16, 0}));
    // Scaled pictures are flipped in their place too.
    EXPECT_EQ(
        row(1, [&](Graphics& g) { g.DrawImageScaled(picture.get(), 0, 0, 4, 2, 0, 0, 8, 2); }),
        (Levels{13, 13, 12, 12, 11, 11, 10, 10}));
    // A region that reaches beyond the picture is cut there, and fills its place all the same.
    EXPECT_EQ(row(0, [&](Graphics& g) { g.DrawImageRegion(picture.get(), 2, 0, 4, 2, 0, 0); }),
              (Levels{12, 12, 13, 13, 0, 0, 0, 0}));
}

TEST(Graphics, ColorsChangeEvenlyBetweenCorners) {
    // The right corners are white and the left ones black. All point at the same place in the
    // picture, so its one grey only scales the colours.
    const std::array<Graphics::Corner, 4> corners{
        {{0, 0, 0, 0, Black}, {4, 0, 0, 0, White}, {4, 2, 0, 0, White}, {0, 2, 0, 0, Black}}};
    // Two triangles that share the diagonal from corner 0 to corner 2.
    const std::array<uint32_t, 6> quad{0, 1, 2, 0, 2, 3};
    for (const auto& picture : {std::shared_ptr<Image>(), Plain(1, 1, Grey(128))}) {
        Canvas canvas(4, 2, Grey(9));
        canvas.g.DrawTriangles(picture.get(), corners, quad);
        const int most = picture ? 128 : 255;
        for (int x = 0; x < 4; ++x) {
            // The centre of pixel x lies at (2x + 1) / 8 of the width: 255 / 8 gives 31 for the
            // first pixel, 128 / 8 gives 16 with the picture.
            EXPECT_NEAR(canvas.Red(x, 0), most * (2 * x + 1) / 8, 1);
            EXPECT_EQ(canvas.Red(x, 1), canvas.Red(x, 0));
        }
    }
}

TEST(Graphics, TrianglesLieAtTheirCornersAndGrowFromTheirPivot) {
    const std::array<Graphics::Corner, 4> corners{{{4, 4}, {8, 4}, {8, 8}, {4, 8}}};
    const auto painted = [&](float scale, std::optional<FloatPoint> pivot) {
        Canvas canvas(20, 20, Black);
        canvas.g.SetColor(Grey(7));
        canvas.g.PushTransform(Matrix::CreateScale(scale, scale));
        canvas.g.DrawTriangles(nullptr, corners, std::array<uint32_t, 6>{0, 1, 2, 0, 2, 3}, pivot);
        // Pixel (7, 7) lies inside the shape in all three cases. Its level shows that corners
        // without a colour of their own take the one that was set.
        EXPECT_EQ(canvas.Red(7, 7), 7);
        return canvas.Painted(Black);
    };
    EXPECT_EQ(painted(1, FloatPoint{8, 8}), (IntRect{4, 4, 4, 4}));
    // About (8, 8) the corner at 4 moves to 8 - 2 * 4 = 0. Without a pivot the shape grows from
    // its left top, and 8 moves to 12.
    EXPECT_EQ(painted(2, FloatPoint{8, 8}), (IntRect{0, 0, 8, 8}));
    EXPECT_EQ(painted(2, {}), (IntRect{4, 4, 8, 8}));
}

TEST(Graphics, Wedges) {
    const auto picture = Plain(20, 20, White);
    const auto painted = [&](float start, float sweep) {
        Canvas canvas(20, 20, Black);
        canvas.g.DrawImageWedge(picture.get(), 0, 0, start, sweep);
        return canvas.Painted(Black);
    };
    // A sweep this small paints nothing at all.
    EXPECT_EQ(painted(0, 0.05f), IntRect());
    EXPECT_EQ(painted(0, 90), (IntRect{10, 10, 10, 10}));
    // Wedges turn with the clock, the other way from FillArc: -90 gives the upper right quarter
    // here.
    EXPECT_EQ(painted(0, -90), (IntRect{10, 0, 10, 10}));
    EXPECT_EQ(painted(300, 360), (IntRect{0, 0, 20, 20}));
}

TEST(Graphics, RestoresAllStacks) {
    Canvas canvas(10, 10, Black);
    canvas.g.SetColor(White);
    // Pushed before the stacks are saved, so it must outlive RestoreStacks. The later PopOrigin
    // takes it away.
    canvas.g.PushOrigin(false, 1, 1);
    canvas.g.SaveStacks();
    canvas.g.PushOrigin(true, 2, 2);
    canvas.g.PushTransform(Matrix::CreateScale(2, 2));
    canvas.g.PushBlendMode(1, 10, 20);
    canvas.g.PushTintMode(1, White);
    canvas.g.PushFontSize(17);
    canvas.g.PushClipRect(0, 0, 1, 1);
    canvas.g.PushImageClip(0, 0, 1, 1);
    canvas.g.PushStencilClip(true);
    canvas.g.RestoreStacks();
    EXPECT_EQ(canvas.g.GetOriginX(), 1);
    EXPECT_FALSE(canvas.g.HasTransform());
    EXPECT_FALSE(canvas.g.GetStencilClip());
    EXPECT_EQ(canvas.g.GetBlendMode(), 0);
    EXPECT_EQ(canvas.g.GetTintMode(), 0);
    EXPECT_EQ(canvas.g.GetFont().GetPixelSize(), 12);
    canvas.g.PopOrigin();
    // The full white square proves that neither the small clips nor the blend mode, origin or
    // scale pushed after saving are still at work.
    canvas.g.DrawImage(Plain(10, 10, White).get(), 0, 0);
    EXPECT_EQ(canvas.Painted(Black), (IntRect{0, 0, 10, 10}));
}

}  // namespace
}  // namespace heron
