#include "platform/engine/device.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>
#include <random>
#include <string>
#include <vector>

using namespace engine;

namespace engine {

void PrintTo(const Color8& color, std::ostream* out) {
    *out << int{color.r} << ',' << int{color.g} << ',' << int{color.b} << ',' << int{color.a};
}

}  // namespace engine

namespace {

constexpr Color8 White{255, 255, 255, 255};
constexpr Color8 Black{0, 0, 0, 255};
constexpr Color8 Clear{0, 0, 0, 0};
const std::vector<uint32_t> QuadIndices{0, 1, 2, 0, 2, 3};

struct Rect {
    float x, y, w, h;  // pixels, y down
};

class DeviceTest : public testing::Test {
  protected:
    void SetUp() override { NewTarget(8, 8, Texture::FormatOpaque); }

    void TearDown() override {
        device.EndDepth();
        device.SetPass({});
        device.Begin(nullptr);
    }

    void NewTarget(int width, int height, int format) {
        device.Begin(nullptr);
        target = Texture::Create(width, height, format, 0);
        device.Begin(target.get());
    }

    // A rectangle in target pixels that shows the given part of the pass's texture, in texels.
    std::vector<Vertex> Corners(Rect at, Color8 color, float z = 0, Rect part = {0, 0, 0, 0},
                                const Texture* texture = nullptr) const {
        const float top = static_cast<float>(target->height) - at.y;
        const float width = texture ? static_cast<float>(texture->width) : 1;
        const float height = texture ? static_cast<float>(texture->height) : 1;
        const float u0 = part.x / width, u1 = (part.x + part.w) / width;
        const float v0 = 1 - part.y / height, v1 = 1 - (part.y + part.h) / height;
        return {{at.x, top, z, u0, v0, color},
                {at.x + at.w, top, z, u1, v0, color},
                {at.x + at.w, top - at.h, z, u1, v1, color},
                {at.x, top - at.h, z, u0, v1, color}};
    }

    void Fill(Rect at, Color8 color, float z = 0) {
        device.Triangles(Corners(at, color, z), QuadIndices, {});
    }

    void Show(const std::shared_ptr<Texture>& picture, Rect part, Rect at, Color8 color = White,
              PassState pass = {}) {
        pass.texture = picture.get();
        device.SetPass(pass);
        device.Triangles(Corners(at, color, 0, part, picture.get()), QuadIndices, {});
    }

    // One letter a pixel: the digit of its red channel, '.' for none.
    std::string Picture() const {
        std::string text;
        for (int y = 0; y < target->height; y++) {
            for (int x = 0; x < target->width; x++) {
                const int red = target->Row(y)[x].r;
                text += red == 0 ? '.' : static_cast<char>('0' + red % 10);
            }
            text += '\n';
        }
        return text;
    }

    std::vector<Color8> Pixels() const {
        return {target->Row(0), target->Row(0) + target->width * target->height};
    }

    Device& device = Device::Get();
    std::shared_ptr<Texture> target;
};

TEST_F(DeviceTest, BlendsByOneFormula) {
    struct Case {
        Blend blend;
        uint8_t under, color, alpha, result;
    };
    for (const Case& c :
         {Case{Blend::Over, 100, 200, 128, 150}, Case{Blend::Add, 200, 100, 128, 250},
          Case{Blend::Add, 250, 100, 128, 255}, Case{Blend::Darken, 200, 9, 55, 157},
          Case{Blend::Subtract, 200, 100, 128, 150}, Case{Blend::Subtract, 255, 255, 255, 0},
          Case{Blend::OverSubtract, 200, 100, 128, 49}}) {
        Fill({0, 0, 8, 8}, {c.under, c.under, c.under, 255});
        device.SetPass({.blend = c.blend});
        Fill({0, 0, 8, 8}, {c.color, c.color, c.color, c.alpha});
        device.SetPass({});
        EXPECT_EQ(target->Row(3)[3], (Color8{c.result, c.result, c.result, 255}))
            << static_cast<int>(c.blend) << " on " << int{c.under};
    }
}

TEST_F(DeviceTest, OverMixesWithATranslucentTarget) {
    NewTarget(2, 1, Texture::FormatAlpha);
    device.SetPass({.fill = true});
    Fill({0, 0, 1, 1}, {100, 100, 100, 128});
    device.SetPass({});
    Fill({0, 0, 1, 1}, {200, 200, 200, 128});
    EXPECT_EQ(target->Row(0)[0], (Color8{167, 167, 167, 192}));
    EXPECT_EQ(target->Row(0)[1], (Color8{100, 100, 100, 128}));

    NewTarget(1, 1, Texture::FormatAlpha);
    Fill({0, 0, 1, 1}, {200, 200, 200, 0});
    EXPECT_EQ(target->Row(0)[0], Clear);
    Fill({0, 0, 1, 1}, {200, 200, 200, 128});
    EXPECT_EQ(target->Row(0)[0], (Color8{200, 200, 200, 128}));
    device.SetPass({.blend = Blend::Add});
    Fill({0, 0, 1, 1}, {10, 10, 10, 255});
    EXPECT_EQ(target->Row(0)[0], (Color8{210, 210, 210, 128}));
}

TEST_F(DeviceTest, RectanglesCoverThePixelsWhoseCentresTheyHold) {
    struct Case {
        float from, to;
        const char* columns;
    };
    for (const Case& c :
         {Case{0.5f, 2.5f, "11......"}, Case{0.51f, 2.51f, ".11....."}, Case{1, 1.4f, "........"},
          Case{-5, 1, "1......."}, Case{6, 1e9f, "......11"}, Case{3, 2, "..1....."}}) {
        NewTarget(8, 1, Texture::FormatOpaque);
        Fill({c.from, 0, c.to - c.from, 1}, {1, 1, 1, 255});
        EXPECT_EQ(Picture(), std::string(c.columns) + "\n") << c.from << " to " << c.to;
    }
}

// A ring of triangles about one point, at odd places: every pixel near the middle belongs to one.
TEST_F(DeviceTest, NeighboursNeitherOverlapNorLeaveGaps) {
    std::mt19937 random(7);
    const auto pick = [&] { return static_cast<float>(random() % 10240) / 256; };
    device.SetPass({.blend = Blend::Add});
    for (int round = 0; round < 200; round++) {
        NewTarget(40, 40, Texture::FormatOpaque);
        const Color8 one{1, 1, 1, 255};
        const float x = pick(), y = pick();
        const std::vector<Vertex> v{{x, y, 0, 0, 0, one},       {-1, -1, 0, 0, 0, one},
                                    {pick(), -1, 0, 0, 0, one}, {41, -1, 0, 0, 0, one},
                                    {41, pick(), 0, 0, 0, one}, {41, 41, 0, 0, 0, one},
                                    {pick(), 41, 0, 0, 0, one}, {-1, 41, 0, 0, 0, one}};
        device.Triangles(
            v, std::vector<uint32_t>{0, 1, 2, 3, 2, 0, 0, 3, 4, 0, 4, 5, 5, 6, 0, 0, 6, 7, 0, 7, 1},
            {});
        ASSERT_EQ(Pixels(), std::vector<Color8>(1600, one)) << "round " << round;
    }
}

// Whatever the corners are, nothing may be read or written beside the pictures.
TEST_F(DeviceTest, WildCornersStayInsideThePictures) {
    const float none = std::numeric_limits<float>::quiet_NaN();
    const float endless = std::numeric_limits<float>::infinity();
    const std::array<float, 12> values{0,    1,     0.3f,  -2,      7.7f,     300,
                                       4e5f, -4e5f, 1e30f, endless, -endless, none};
    const auto picture = Texture::Create(3, 5, Texture::FormatAlpha, 0);
    std::fill_n(picture->Row(0), 15, White);
    std::mt19937 random(17);
    for (int round = 0; round < 4000; round++) {
        std::array<Vertex, 4> corners;
        for (Vertex& corner : corners) {
            const auto pick = [&] { return values[random() % (round % 2 ? 6 : 12)]; };
            corner = {pick(), pick(), pick(), pick(), pick(), White};
        }
        if (round % 3 == 0) {  // upright
            corners[1].y = corners[0].y;
            corners[2].x = corners[1].x;
            corners[3] = {corners[0].x, corners[2].y, 0, corners[0].u, corners[2].v, White};
            corners[1].u = corners[2].u;
            corners[1].v = corners[0].v;
        }
        picture->filter = round % 5 == 0;
        picture->repeat = round % 7 == 0;
        device.SetPass({.texture = round % 11 ? picture.get() : nullptr});
        device.Triangles(corners, QuadIndices, {});
        device.Lines(corners, {});
    }
    EXPECT_NE(Pixels(), std::vector<Color8>(64, Black));
}

// The rows of an upright rectangle have loops of their own. Here the same picture goes the road of
// free triangles too.
TEST_F(DeviceTest, UprightRectanglesEqualTheirTriangles) {
    std::mt19937 random(11);
    for (int round = 0; round < 3000; round++) {
        const auto upTo = [&](uint32_t n) { return static_cast<int>(random() % n); };
        const auto picture =
            Texture::Create(1 + upTo(12), 1 + upTo(12),
                            upTo(2) ? Texture::FormatAlpha : Texture::FormatOpaque, upTo(4) == 0);
        picture->repeat = upTo(6) == 0;
        for (int i = 0; i < picture->width * picture->height; i++) {
            const uint32_t bits = random();
            const uint32_t alpha = bits >> 24 < 100 ? 0 : bits >> 24 > 180 ? 255 : bits >> 24;
            picture->Row(0)[i] = {static_cast<uint8_t>(bits), static_cast<uint8_t>(bits >> 8),
                                  static_cast<uint8_t>(bits >> 16),
                                  picture->HasAlpha() ? static_cast<uint8_t>(alpha) : uint8_t{255}};
        }
        PassState pass;
        pass.blend = static_cast<Blend>(upTo(3) ? 0 : upTo(5));
        pass.pixels = static_cast<engine::Pixels>(upTo(3) ? 0 : upTo(3));
        pass.tinted = upTo(4) == 0;
        pass.tint = {200, 10, 90, 130};
        pass.texture = upTo(8) ? picture.get() : nullptr;

        const auto texel = [&](int n) {
            return static_cast<float>(upTo(static_cast<uint32_t>(n) + 1));
        };
        const Rect part{texel(picture->width), texel(picture->height),
                        texel(picture->width) - texel(picture->width), texel(picture->height)};
        Rect at{texel(20) - 5, texel(20) - 5, part.w, part.h};
        const int scale = upTo(4);
        if (scale == 0) {
            at = {at.x + texel(256) / 256, at.y + texel(256) / 256, texel(5000) / 256,
                  texel(5000) / 256};
        } else {
            at.w *= static_cast<float>(scale);
            at.h *= static_cast<float>(scale);
        }
        const uint8_t shade = upTo(2) ? 255 : static_cast<uint8_t>(upTo(256));
        const Color8 color{255, shade, 255, upTo(2) ? uint8_t{255} : shade};
        const int format = upTo(2) ? Texture::FormatAlpha : Texture::FormatOpaque;
        const Color8 ground{90, 160, 30, static_cast<uint8_t>(upTo(256))};

        std::vector<Color8> results[2];
        for (const bool isQuad : {false, true}) {
            NewTarget(24, 24, format);
            device.SetPass({.fill = true});
            Fill({0, 0, 1, 1}, ground);
            device.SetPass(pass);
            const auto corners = Corners(at, color, 0, part, picture.get());
            device.Triangles(corners,
                             isQuad ? QuadIndices : std::vector<uint32_t>{0, 1, 2, 2, 3, 0}, {});
            results[isQuad] = Pixels();
        }
        ASSERT_EQ(results[0], results[1]) << "round " << round;
    }
}

TEST_F(DeviceTest, APictureLooksTheSameWhereverItLiesInItsSheet) {
    const auto sheet = Texture::Create(300, 300, Texture::FormatAlpha, 0);
    std::fill_n(sheet->Row(0), 300 * 300, Color8{9, 9, 9, 255});  // would show as 9
    std::string first;
    for (int place = 0; place < 290; place += 7) {
        for (int i = 0; i < 9; i++) {
            sheet->Row(place + i / 3)[290 - place + i % 3] = {static_cast<uint8_t>(1 + i % 8), 0, 0,
                                                              255};
        }
        NewTarget(8, 8, Texture::FormatOpaque);
        Show(sheet, {290.0f - static_cast<float>(place), static_cast<float>(place), 3, 3},
             {0.3f, 0.7f, 7.1f, 6.2f});
        first = first.empty() ? Picture() : first;
        ASSERT_EQ(Picture(), first) << "at " << place;
    }
    EXPECT_EQ(first.find('9'), std::string::npos);
}

TEST_F(DeviceTest, ScalesFlipsAndRepeatsPictures) {
    const auto picture = Texture::Create(2, 2, Texture::FormatAlpha, 0);
    for (int i = 0; i < 4; i++) {
        picture->Row(0)[i] = {static_cast<uint8_t>(i + 1), 0, 0, 255};
    }
    NewTarget(4, 4, Texture::FormatOpaque);
    Show(picture, {0, 0, 2, 2}, {0, 0, 4, 4});
    EXPECT_EQ(Picture(), "1122\n1122\n3344\n3344\n");
    Show(picture, {2, 0, -2, 2}, {0, 0, 4, 4});
    EXPECT_EQ(Picture(), "2211\n2211\n4433\n4433\n");
    Show(picture, {0, 2, 2, -2}, {0, 0, 4, 4});
    EXPECT_EQ(Picture(), "3344\n3344\n1122\n1122\n");

    picture->repeat = true;
    Show(picture, {-1, 0, 4, 4}, {0, 0, 4, 4});
    EXPECT_EQ(Picture(), "2121\n4343\n2121\n4343\n");
}

TEST_F(DeviceTest, PassesChooseTexelsAndTintThem) {
    const auto picture = Texture::Create(2, 1, Texture::FormatAlpha, 0);
    picture->Row(0)[0] = {40, 40, 40, 255};
    picture->Row(0)[1] = {40, 40, 40, 254};
    NewTarget(2, 1, Texture::FormatOpaque);
    Show(picture, {0, 0, 2, 1}, {0, 0, 2, 1}, White, {.pixels = engine::Pixels::Soft});
    EXPECT_EQ(Pixels(), (std::vector<Color8>{Black, {40, 40, 40, 255}}));
    Show(picture, {0, 0, 2, 1}, {0, 0, 2, 1}, White,
         {.pixels = engine::Pixels::Solid, .tinted = true, .tint = {255, 255, 255, 128}});
    EXPECT_EQ(Pixels(), (std::vector<Color8>{{148, 148, 148, 255}, {40, 40, 40, 255}}));
}

TEST_F(DeviceTest, EachTargetKeepsItsClipAndMask) {
    NewTarget(4, 2, Texture::FormatOpaque);
    const auto other = Texture::Create(4, 2, Texture::FormatOpaque, 0);
    device.SetClip(1, 0, 3, 9);
    device.SetPass({.mask = Mask::Write});
    Fill({2, 0, 2, 2}, White);
    Fill({0, 0, 4, 1}, Clear);  // alpha 0 sets no mask
    device.Begin(other.get());
    device.SetPass({});
    Fill({0, 0, 4, 2}, {5, 5, 5, 255});
    EXPECT_EQ(other->Row(1)[0].r, 5);

    device.Begin(target.get());
    device.SetPass({.mask = Mask::Inside});
    Fill({0, 0, 4, 2}, {1, 1, 1, 255});
    EXPECT_EQ(Picture(), "..1.\n..1.\n");
    device.SetPass({.mask = Mask::Outside});
    Fill({0, 0, 4, 1}, {2, 2, 2, 255});
    EXPECT_EQ(Picture(), ".21.\n..1.\n");

    device.SetPass({.clearMask = true});
    Fill({0, 0, 1, 1}, White);
    device.SetPass({.mask = Mask::Inside});
    Fill({0, 0, 4, 2}, {3, 3, 3, 255});
    EXPECT_EQ(Picture(), ".21.\n..1.\n");
    device.SetPass({.fill = true});  // knows no clip
    Fill({0, 0, 1, 1}, {4, 4, 4, 10});
    EXPECT_EQ(Picture(), "4444\n4444\n");
    EXPECT_EQ(target->Row(0)[0].a, 255);
}

TEST_F(DeviceTest, DepthListPaintsFarToNear) {
    NewTarget(4, 1, Texture::FormatOpaque);
    const auto fill = [&](float x, float w, uint8_t shade, float z) {
        Fill({x, 0, w, 1}, {shade, shade, shade, 255}, z);
    };
    device.BeginDepth();
    fill(0, 3, 1, -5);
    fill(1, 3, 2, 1498976);
    fill(2, 2, 3, 1498976);
    fill(2, 1, 4, 0);
    EXPECT_EQ(Picture(), "....\n");  // nothing yet
    device.ClearDepth();
    EXPECT_EQ(Picture(), "1113\n");
    fill(0, 1, 5, 9000000);  // far, but behind the clear
    device.SetClip(0, 0, 1, 1);
    fill(0, 4, 6, 9000001);
    device.EndDepth();
    EXPECT_EQ(Picture(), "5113\n");
    fill(0, 1, 7, 0);
    EXPECT_EQ(Picture(), "7113\n");
}

TEST_F(DeviceTest, MaskWritesComeBetweenWhatIsSorted) {
    NewTarget(4, 1, Texture::FormatOpaque);
    device.BeginDepth();
    device.SetPass({.mask = Mask::Outside});
    Fill({0, 0, 4, 1}, {1, 1, 1, 255});  // meant for the empty mask
    device.SetPass({.mask = Mask::Write});
    Fill({0, 0, 2, 1}, White);
    device.SetPass({.mask = Mask::Inside});
    Fill({0, 0, 4, 1}, {2, 2, 2, 255});
    device.EndDepth();
    EXPECT_EQ(Picture(), "2211\n");
}

TEST_F(DeviceTest, LinesTouchEachPixelOnce) {
    NewTarget(6, 4, Texture::FormatOpaque);
    device.SetPass({.blend = Blend::Add});
    const auto point = [&](float x, float y) { return Vertex{x, 4 - y, 0, 0, 0, {1, 1, 1, 255}}; };
    // Right along the top, then down and back to the left in a slope.
    device.Lines(std::vector<Vertex>{point(0, 0.5f), point(4.5f, 0.5f), point(4.5f, 0.5f),
                                     point(4.5f, 2), point(4.5f, 2.2f), point(-3.5f, 5.2f)},
                 {});
    EXPECT_EQ(Picture(), "11111.\n....1.\n..111.\n11....\n");
}

TEST_F(DeviceTest, LettersArePlacedByTheirBaseline) {
    NewTarget(4, 3, Texture::FormatOpaque);
    const GlyphBitmap glyph{
        .left = 1, .top = 2, .width = 2, .height = 2, .coverage = {255, 0, 128, 255}};
    device.Glyph(glyph, 0, 2, {100, 100, 100, 255});
    EXPECT_EQ(Picture(), ".0..\n.00.\n....\n");
    EXPECT_EQ(target->Row(1)[1].r, 50);
    device.Glyph(glyph, 2, 3, {101, 101, 101, 255});  // partly outside
    EXPECT_EQ(Picture(), ".0..\n.001\n...1\n");
}

TEST_F(DeviceTest, OddInputIsRefusedOrDrawsNothing) {
    EXPECT_THROW(device.Triangles(Corners({0, 0, 1, 1}, White), std::vector<uint32_t>{0, 1, 4}, {}),
                 std::out_of_range);
    const float none = std::numeric_limits<float>::quiet_NaN();
    Fill({none, 0, 4, 4}, White);
    EXPECT_EQ(Pixels(), std::vector<Color8>(64, Black));
    const auto picture = Texture::Create(4, 4, Texture::FormatOpaque, 0);
    picture->Destroy();
    Show(picture, {0, 0, 4, 4}, {0, 0, 4, 4});
    EXPECT_EQ(Pixels(), std::vector<Color8>(64, Black));

    target->Destroy();
    device.SetPass({});
    Fill({0, 0, 4, 4}, White);
    device.SetPass({.fill = true});
    Fill({0, 0, 4, 4}, White);
    EXPECT_FALSE(target->IsAlive());
}

}  // namespace
