#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "canvas.h"
#include "framework/graphics/mesh/offscreen_layer.h"
#include "framework/graphics/text_box.h"
#include "framework/graphics/text_source.h"
#include "tests/folders.h"

// One picture with everything that a context can draw, as the player's window shows it. When it
// changes on purpose, look at the new one in the build folder and copy it over the old.

namespace heron {
namespace {

constexpr Argb Ink = GetColorOfRGB(59, 43, 51);
constexpr Argb Paper = GetColorOfRGB(249, 239, 216);
constexpr Argb Coral = GetColorOfRGB(216, 90, 80);
constexpr Argb Leaf = GetColorOfRGB(111, 153, 72);

// A fish that looks to the left, 16 by 12, with a soft shadow below it.
std::shared_ptr<Image> MakeFish() {
    auto fish = Image::CreateBlank(16, 12, engine::Texture::FormatAlpha);
    Graphics& g = *fish->GetGraphics();
    g.SetColor(GetColorOfARGB(0, 0, 0, 60));
    g.FillRect(2, 10, 12, 2);
    g.SetColor(Coral);
    g.FillArc(0, 1, 12, 9, 0, 360);
    g.FillTriangle(9, 5, 16, 1, 16, 10);
    g.SetColor(White);
    g.FillRect(2, 4, 2, 2);
    g.SetColor(Leaf);
    g.FillRect(6, 2, 3, 2);
    return fish;
}

void DrawShapes(Graphics& g) {
    g.SetColor(Ink);
    g.FillRect(4, 4, 16, 16);
    g.DrawRect(24, 4, 15, 15);
    g.FillRoundRect(44, 4, 16, 16, 5);
    g.DrawLine(64, 4, 79, 4);
    g.DrawLine(79, 8, 64, 19);
    g.DrawLine(64, 8, 79, 19, 3);
    g.FillArc(84, 4, 16, 16, 30, 300);
    g.DrawArc(104, 4, 16, 16, 0, 360);
    g.DrawArcBand(124, 4, 16, 16, 0, 270, 4);
    g.FillTriangle(144, 20, 152, 4, 160, 20);
}

// Each setting over a light and a dark stripe.
void DrawBlends(Graphics& g, Image& fish) {
    g.SetColor(Leaf);
    g.FillRect(4, 24, 232, 7);
    g.SetColor(Ink);
    g.FillRect(4, 31, 232, 7);
    float x = 6;
    for (const auto& [mode, source, destination] :
         std::initializer_list<std::array<int, 3>>{{0, 255, 0},
                                                   {0, 128, 0},
                                                   {1, 96, 159},
                                                   {1, 255, 255},
                                                   {1, 100, 200},
                                                   {2, 128, 127},
                                                   {2, 255, 255},
                                                   {2, 100, 200}}) {
        g.PushBlendMode(mode, source, destination);
        g.DrawImage(&fish, x, 25);
        g.SetColor(Coral);
        g.FillRect(x + 18, 25, 6, 12);
        g.PopBlend();
        x += 28;
    }
}

void DrawPictures(Graphics& g, Image& fish) {
    float x = 4;
    const auto next = [&] { return std::exchange(x, x + 20); };
    for (int tint = 0; tint <= 3; ++tint) {
        g.PushTintMode(tint, GetColorOfARGB(255, 255, 120, 160));
        g.DrawImage(&fish, next(), 44);
        g.PopTint();
    }
    for (int flip = 1; flip <= 4; ++flip) {
        g.SetFlipMode(flip);
        g.DrawImage(&fish, next(), 44);
    }
    g.SetFlipMode(0);
    g.DrawImageWedge(&fish, next(), 44, 200, 220);
    g.DrawImageRegion(&fish, 0, 0, 8, 12, next(), 44);
    g.DrawImageScaled(&fish, 0, 0, 16, 12, x, 41, 32, 18);
}

void DrawClipsAndTransforms(Graphics& g, Image& fish) {
    g.ClipRect(true, 6, 66, 10, 8);
    g.DrawImage(&fish, 4, 64);
    g.PopClip();
    g.PushImageClip(28, 64, 8, 20);
    g.DrawImage(&fish, 24, 64);
    g.PopImageClip();

    for (const bool inside : {true, false}) {
        const float x = inside ? 44 : 64;
        g.BeginMask(false);
        g.FillArc(x + 2, 62, 12, 12, 0, 360);
        g.EndMask();
        g.SetMaskInside(inside);
        g.SetColor(Leaf);
        g.FillRect(x, 60, 16, 16);
        g.DrawImage(&fish, x, 62);
        g.ClearMask();
    }

    g.PushTransform(Matrix::CreateRotate(30, 8, 6));
    g.DrawImage(&fish, 88, 62);
    g.PushTransform(Matrix::CreateScale(0.5f, 0.5f));
    g.DrawImage(&fish, 112, 62);
    g.PopTransform();
    g.PopTransform();

    const Matrix saved = g.GetSelectedMatrix();
    g.SetSelectedMatrix(Matrix(saved).PreScale(1.5f, 1.5f, 136, 60));
    g.DrawImage(&fish, 136, 60);
    g.DrawString("x1.5", 154, 60);
    g.SetSelectedMatrix(saved);
}

// Two fish, the lower in front, and a text, all in a layer that is shown at one and a half its
// size.
void DrawLayer(Graphics& g, Image& fish) {
    OffscreenLayer layer(
        [&](Graphics& pond, OffscreenLayer&) {
            pond.SetColor(Leaf);
            pond.FillRect(0, 0, 27, 15);
            pond.SetDepth(2);
            pond.DrawImage(&fish, 8, 3);
            pond.SetDepth(1);
            pond.SetFlipMode(1);
            pond.DrawImage(&fish, 2, 0);
            pond.SetDepth(3);
            pond.SetColor(White);
            pond.DrawString("1", 21, 0);
            return true;
        },
        nullptr,
        [] {
            return OffscreenLayer::Size{32, 32};
        });
    layer.RenderCamera();
    g.DrawImageScaled(layer.GetImage().get(), 0, 0, 27, 15, 196, 60, 40, 20);
}

void DrawAnchors(Graphics& g) {
    int row = 0;
    for (const int vertical : {Anchor::Top, Anchor::Middle, Anchor::Bottom}) {
        int column = 0;
        for (const int horizontal : {Anchor::Left, Anchor::Centre, Anchor::Right}) {
            const float x = 24.0f + 44.0f * static_cast<float>(column++);
            const float y = 88.0f + 22.0f * static_cast<float>(row);
            g.SetColor(Coral);
            g.FillRect(x - 3, y, 7, 1);
            g.FillRect(x, y - 3, 1, 7);
            g.SetColor(Ink);
            g.DrawString("Egg", Anchor(vertical | horizontal), x, y);
        }
        ++row;
    }
}

void DrawFonts(Graphics& g) {
    g.SetColor(Ink);
    float y = 82;
    for (const int size : {0, 1, 2, 8, 10}) {
        g.PushFontSize(size);
        g.DrawString("Tuna 480, すし", 146, y);
        y += static_cast<float>(g.GetFont().GetPixelSize());
        g.PopFont();
    }
    float x = 4;
    for (const FontStyle style : {FontStyle::Plain, FontStyle::Bold, FontStyle::Italic}) {
        Font font;
        font.SetStyle(style);
        g.PushFont(font);
        g.DrawString("Fresh eel 鰻", x, 142);
        g.PopFont();
        x += 80;
    }
    g.SetColor(White);
    g.DrawStringOutlined("Open till nine", Anchor(), Ink, 4, 156);
    g.DrawString("<co=FFC9B0><ed=1>Rich</ed></co> <ed=2,3B2B33>shadow</ed> <co=59,43,51>a<b</co>",
                 84, 156);
    g.SetColor(Ink);
    g.PushBlendMode(1, 110, 145);
    g.DrawString(-1234567, Anchor(), 164, 156);
    g.PopBlend();
}

void DrawTextBoxes(Graphics& g) {
    const char* english = "The shop opens at eleven. Guests who wait too long will leave.";
    const char* japanese = "いらっしゃい。お店は十一時に開きます。";
    g.SetColor(Ink);
    g.DrawRectExact(4, 172, 112, 50);
    g.DrawRectExact(124, 172, 112, 50);
    g.DrawRectExact(4, 226, 112, 50);
    g.DrawRectExact(124, 226, 112, 50);
    TextBox::Draw(g, 7, 174, 106, 46, english, Ink, 1);
    TextBox::Draw(g, 127, 174, 106, 46, english, Coral, 0, Anchor(0x42));

    const TextSource saved = TextSource::Get();
    TextSource::Get().languageIndex = [] { return 0; };
    TextSource::Get().languageTag = [] { return "ja"; };
    TextBox::Draw(g, 7, 228, 106, 46, japanese, Ink, 3);
    g.PushFontSize(10);
    TextBox::Draw(g, 127, 228, 106, 46, japanese, Ink, 2, Anchor(0x24));
    g.PopFont();
    TextSource::Get() = saved;
}

std::vector<uint8_t> ReadFile(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

TEST(Sheet, LooksAsStored) {
    engine::Device::Get().ResizeWindow(720, 840);
    const auto fish = MakeFish();
    Graphics g;
    g.ClearTarget(Paper);
    g.SetFontScale(300);
    DrawShapes(g);
    DrawBlends(g, *fish);
    DrawPictures(g, *fish);
    DrawClipsAndTransforms(g, *fish);
    DrawLayer(g, *fish);
    DrawAnchors(g);
    DrawFonts(g);
    DrawTextBoxes(g);

    const std::filesystem::path drawnPath = std::filesystem::path(BUILD_DIR) / "graphics_sheet.png";
    const auto drawn = engine::Device::Get().Window().EncodePng();
    std::ofstream(drawnPath, std::ios::binary)
        .write(reinterpret_cast<const char*>(drawn.data()),
               static_cast<std::streamsize>(drawn.size()));

    const auto stored = engine::Texture::Decode(
        ReadFile(std::filesystem::path(SOURCE_DIR) / "tests/framework/graphics/sheet.png"),
        engine::Texture::FormatOpaque, 0);
    ASSERT_TRUE(stored);
    const engine::Texture& window = engine::Device::Get().Window();
    ASSERT_EQ(stored->width, window.width);
    int different = 0;
    for (int y = 0; y < window.height; ++y) {
        for (int x = 0; x < window.width; ++x) {
            different += window.Row(y)[x] != stored->Row(y)[x];
        }
    }
    EXPECT_EQ(different, 0) << "compare with " << drawnPath;
}

}  // namespace
}  // namespace heron
