#include "platform/engine/texture.h"

#include <gtest/gtest.h>

#include <random>
#include <stdexcept>

using namespace engine;

namespace {

std::shared_ptr<Texture> Sample(int format) {
    const auto texture = Texture::Create(5, 3, format, 0);
    for (int i = 0; i < 15; i++) {
        const auto shade = static_cast<uint8_t>(i * 17);
        texture->Row(0)[i] = {shade, 200, static_cast<uint8_t>(255 - shade),
                              texture->HasAlpha() ? shade : uint8_t{255}};
    }
    return texture;
}

std::vector<Color8> Pixels(const Texture& texture) {
    return {texture.Row(0), texture.Row(texture.height)};
}

TEST(TextureTest, PngKeepsEveryPixel) {
    for (const int format : {Texture::FormatAlpha, Texture::FormatOpaque}) {
        const auto texture = Sample(format);
        const auto copy = Texture::Decode(texture->EncodePng(), format, 1);
        ASSERT_TRUE(copy);
        EXPECT_EQ(copy->width, 5);
        EXPECT_EQ(copy->filter, 1);
        EXPECT_EQ(Pixels(*copy), Pixels(*texture));
    }
    const auto opaque = Texture::Decode(Sample(Texture::FormatAlpha)->EncodePng(), 3, 0);
    EXPECT_EQ(opaque->Row(0)[0], (Color8{0, 200, 255, 255}));
}

TEST(TextureTest, ReadsPngOfOtherKinds) {
    const std::vector<uint8_t> deepGrey{
        137, 80,  78,  71,  13,  10, 26, 10,  0,   0,  0,   13,  73,  72,  68, 82,  0,
        0,   0,   1,   0,   0,   0,  1,  16,  0,   0,  0,   0,   106, 238, 71, 22,  0,
        0,   0,   11,  73,  68,  65, 84, 120, 156, 99, 112, 112, 0,   0,   0,  195, 0,
        129, 223, 223, 130, 230, 0,  0,  0,   0,   73, 69,  78,  68,  174, 66, 96,  130};
    const std::vector<uint8_t> palette{
        137, 80,  78,  71,  13,  10,  26,  10, 0,  0,   0,   13, 73,  72,  68,  82,  0,  0,  0,  1,
        0,   0,   0,   1,   8,   3,   0,   0,  0,  40,  203, 52, 187, 0,   0,   0,   6,  80, 76, 84,
        69,  9,   9,   9,   10,  20,  30,  43, 70, 170, 28,  0,  0,   0,   2,   116, 82, 78, 83, 0,
        77,  126, 254, 240, 21,  0,   0,   0,  10, 73,  68,  65, 84,  120, 156, 99,  96, 4,  0,  0,
        3,   0,   2,   75,  245, 221, 234, 0,  0,  0,   0,   73, 69,  78,  68,  174, 66, 96, 130};
    EXPECT_EQ(Pixels(*Texture::Decode(deepGrey, 5, 0)), (std::vector<Color8>{{64, 64, 64, 255}}));
    EXPECT_EQ(Pixels(*Texture::Decode(palette, 5, 0)), (std::vector<Color8>{{10, 20, 30, 77}}));
}

TEST(TextureTest, DamagedPngGivesNoPicture) {
    const std::vector<uint8_t> png = Sample(Texture::FormatAlpha)->EncodePng();
    for (size_t length = 0; length + 13 < png.size(); length++) {
        EXPECT_FALSE(Texture::Decode(std::span(png).first(length), 5, 0)) << length << " bytes";
    }
    // Whatever comes out of changed bytes must be a whole picture or none.
    std::mt19937 random(3);
    for (int round = 0; round < 5000; round++) {
        std::vector<uint8_t> bytes = png;
        for (uint32_t i = 0; i <= random() % 3; i++) {
            bytes[random() % bytes.size()] = static_cast<uint8_t>(random());
        }
        const auto texture = Texture::Decode(bytes, 5, 0);
        EXPECT_TRUE(!texture || texture->IsAlive());
    }
}

// A few bytes with a right checksum may name any size; no memory is taken for what can't follow.
TEST(TextureTest, PngMustBeLargeEnoughForItsSides) {
    std::vector<uint8_t> png = Sample(Texture::FormatAlpha)->EncodePng();
    const auto setSides = [&](uint32_t side) {
        for (size_t i = 0; i < 4; i++) {
            png[16 + i] = png[20 + i] = static_cast<uint8_t>(side >> (24 - 8 * i));
        }
        uint32_t sum = ~0u;
        for (size_t i = 12; i < 29; i++) {
            sum ^= png[i];
            for (int bit = 0; bit < 8; bit++) {
                sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320u : 0);
            }
        }
        for (size_t i = 0; i < 4; i++) {
            png[29 + i] = static_cast<uint8_t>(~sum >> (24 - 8 * i));
        }
    };
    for (const uint32_t side : {0u, 8u, 8192u, 8193u, 0x7fffffffu, 0xffffffffu}) {
        setSides(side);
        EXPECT_FALSE(Texture::Decode(png, 5, 0)) << side;
    }
}

TEST(TextureTest, SidesAreLimitedAndPixelsCanGo) {
    for (const auto& [width, height] : {std::pair{0, 4}, {4, -1}, {8193, 1}}) {
        EXPECT_THROW(Texture::Create(width, height, 5, 0), std::invalid_argument);
    }
    const auto texture = Texture::Create(1, 1, Texture::FormatOpaque, 0);
    EXPECT_EQ(texture->Row(0)[0], (Color8{0, 0, 0, 255}));
    texture->Destroy();
    EXPECT_FALSE(texture->IsAlive());
    EXPECT_THROW(texture->EncodePng(), std::invalid_argument);
}

}  // namespace
