#include "platform/engine/pixel_row.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <functional>
#include <random>
#include <vector>

using namespace engine;

namespace {

// The row loops work on several channels at once and never divide. These tests hold them to the
// plain formulas, for every value that can occur.

using Row = std::array<Color8, 256>;

// Red, green and blue lie apart in the words that the loops use, so each takes every value.
Row EveryColor(uint8_t alpha) {
    Row row;
    for (size_t i = 0; i < row.size(); i++) {
        row[i] = {static_cast<uint8_t>(i), static_cast<uint8_t>(255 - i),
                  static_cast<uint8_t>(i * 7), alpha};
    }
    return row;
}

int Over(int d, int c, int a) {
    return (d * (255 - a) + c * a + 127) / 255;
}

TEST(PixelRowTest, BlendsEveryValueByTheFormula) {
    struct Case {
        Blend blend;
        int (*formula)(int d, int c, int a);
    };
    const Case cases[]{
        {Blend::Over, Over},
        {Blend::Add,
         [](int d, int c, int a) { return std::min(255, (255 * d + c * a + 127) / 255); }},
        {Blend::Darken, [](int d, int, int a) { return (d * (255 - a) + 127) / 255; }},
        {Blend::Subtract,
         [](int d, int c, int a) { return std::max(0, 255 * d - c * a + 127) / 255; }},
        {Blend::OverSubtract,
         [](int d, int c, int a) { return std::max(0, d * (255 - a) - c * a + 127) / 255; }},
    };
    for (const Case& c : cases) {
        const BlendBlock blend = FindBlend(c.blend, false);
        int faults = 0;
        for (int alpha = 0; alpha < 256; alpha++) {
            const Row row = EveryColor(static_cast<uint8_t>(alpha));
            for (int under = 0; under < 256; under++) {
                const uint8_t d = static_cast<uint8_t>(under);
                Row target;
                target.fill({d, d, d, 255});
                blend({row.data(), 0, target.data(), 0, 256, 1});
                for (size_t i = 0; i < row.size(); i++) {
                    faults += target[i].r != c.formula(d, row[i].r, alpha) ||
                              target[i].g != c.formula(d, row[i].g, alpha) ||
                              target[i].b != c.formula(d, row[i].b, alpha) || target[i].a != 255;
                }
            }
        }
        EXPECT_EQ(faults, 0) << "blend " << static_cast<int>(c.blend);
    }
}

TEST(PixelRowTest, BlendsOverTranslucentTargets) {
    std::mt19937 random(5);
    const auto pick = [&] {
        const uint32_t bits = random();
        const uint32_t alpha = bits & 0x700 ? bits >> 24 : bits & 0x800 ? 255 : 0;
        return Color8{static_cast<uint8_t>(bits), static_cast<uint8_t>(bits >> 12),
                      static_cast<uint8_t>(bits >> 16), static_cast<uint8_t>(alpha)};
    };
    for (int round = 0; round < 2000; round++) {
        std::array<Color8, 150> row, target, expected;
        const bool solidGround = round % 3 == 0;
        for (size_t i = 0; i < row.size(); i++) {
            row[i] = pick();
            target[i] = pick();
            target[i].a = solidGround ? 255 : target[i].a;
            const Color8 c = row[i], d = target[i];
            const int sum = c.a + (d.a * (255 - c.a) + 127) / 255;
            const auto mix = [&](int under, int color) {
                return static_cast<uint8_t>(
                    (255 * color * c.a + under * d.a * (255 - c.a) + 127 * sum) / (255 * sum));
            };
            expected[i] = sum == 0 ? d
                                   : Color8{mix(d.r, c.r), mix(d.g, c.g), mix(d.b, c.b),
                                            static_cast<uint8_t>(sum)};
        }
        FindBlend(Blend::Over, true)({row.data(), 0, target.data(), 0, 150, 1});
        ASSERT_EQ(target, expected) << "round " << round;
    }
}

TEST(PixelRowTest, ColorsEveryValueByTheFormula) {
    int faults = 0;
    for (int value = 0; value < 256; value++) {
        const uint8_t v = static_cast<uint8_t>(value);
        for (int amount = 0; amount < 256; amount++) {
            const uint8_t alpha = static_cast<uint8_t>(amount);
            const Row row = EveryColor(alpha);
            Row tinted, multiplied;
            ColorRow({.tint = {v, v, v, alpha}}, row.data(), tinted.data(), 256);
            ColorRow({.factor = {v, alpha, v, v}}, row.data(), multiplied.data(), 256);
            for (size_t i = 0; i < row.size(); i++) {
                faults += tinted[i].r != Over(row[i].r, v, alpha) ||
                          tinted[i].g != Over(row[i].g, v, alpha) ||
                          tinted[i].b != Over(row[i].b, v, alpha) || tinted[i].a != alpha;
                faults += multiplied[i].r != Over(0, row[i].r, v) ||
                          multiplied[i].g != Over(0, row[i].g, alpha) ||
                          multiplied[i].b != Over(0, row[i].b, v) ||
                          multiplied[i].a != Over(0, alpha, v);
            }
        }
    }
    EXPECT_EQ(faults, 0);
}

TEST(PixelRowTest, BlocksOfEveryWidthStayInTheirPlace) {
    const Row row = EveryColor(255);
    for (int width = 1; width < 40; width++) {
        for (const BlendBlock put : {CopyBlock, FillBlock}) {
            std::array<Color8, 150> target{};
            put({row.data() + 1, 50, target.data() + 3, 50, width, 2});
            for (int i = 0; i < 150; i++) {
                const int x = i % 50 - 3;
                const bool inside = i < 100 && x >= 0 && x < width;
                const int from = put == FillBlock ? 1 : 1 + i / 50 * 50 + x;
                ASSERT_EQ(target[static_cast<size_t>(i)],
                          inside ? row[static_cast<size_t>(from)] : Color8{})
                    << width << " wide, pixel " << i;
            }
        }
    }
}

}  // namespace
