#include "game/screens/online/boxes.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "tests/framework/graphics/canvas.h"

namespace heron {
namespace {

constexpr Argb A = GetColorOfRGB(10, 0, 0), B = GetColorOfRGB(20, 0, 0),
               C = GetColorOfRGB(30, 0, 0);

// The colours from top to bottom, a letter each; `.` is what was there before.
template <class Draw>
std::string Column(int height, Draw draw) {
    constexpr int Width = 8;
    Canvas canvas(Width, height, White);
    draw(canvas.g, IntRect{0, 0, Width, height});
    const std::map<Argb, char> names{{A, 'a'}, {B, 'b'}, {C, 'c'}, {White, '.'}};
    std::string letters;
    for (const Argb color : canvas.image->GetPixels(3, 0, 1, height)) {
        const auto name = names.find(color);
        letters += name == names.end() ? '?' : name->second;
    }
    return letters;
}

TEST(OnlineBoxes, LowBarsAreAllEdge) {
    const auto edged = [](Graphics& g, const IntRect& bar) { DrawEdgedBar(g, bar, A, B, C); };
    EXPECT_EQ(Column(5, edged), ".....");
    EXPECT_EQ(Column(6, edged), "aaaaaa");
    EXPECT_EQ(Column(12, edged), "aaaaabbaaaaa");
    EXPECT_EQ(Column(14, edged), "aaaaabccbaaaaa");
    EXPECT_EQ(Column(4, [](Graphics& g, const IntRect& bar) { DrawLinedBar(g, bar, A, B); }),
              "abba");
    EXPECT_EQ(Column(5, [](Graphics& g, const IntRect& box) { DrawShadedBox(g, box, A, B, C); }),
              "accba");
}

TEST(OnlineBoxes, GradientsGoInBandsOfFour) {
    const auto gradient = [](int phase) {
        return [phase](Graphics& g, const IntRect& box) {
            DrawGradientBox(g, box, A, GetColorOfRGB(40, 0, 0), phase);
        };
    };
    EXPECT_EQ(Column(3, gradient(0)), "aaa");
    EXPECT_EQ(Column(10, gradient(0)), "aaaabbbbcc");
    EXPECT_EQ(Column(10, gradient(6)), "bbcccc????");
}

}  // namespace
}  // namespace heron
