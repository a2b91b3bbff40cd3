#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "canvas.h"
#include "framework/graphics/mesh/draw_target.h"
#include "framework/graphics/mesh/offscreen_layer.h"
#include "framework/graphics/mesh/shape_clipper.h"

namespace heron {
namespace {

OffscreenLayer::Size Small() {
    return {64, 64};
}

// Solid, soft and clear texels, no two alike.
std::shared_ptr<Image> Speckled(int soft = 90) {
    auto image = Image::CreateBlank(16, 12, engine::Texture::FormatAlpha);
    for (int i = 0; i < 16 * 12; ++i) {
        const int alpha = i % 3 == 0 ? 255 : i % 3 == 1 ? soft : 0;
        image->SetPixel(i % 16, i / 16, GetColorOfARGB(i, 255 - i, i * 7 % 256, alpha));
    }
    return image;
}

void DrawScene(Graphics& g, Image& picture) {
    g.SetColor(GetColorOfRGB(90, 120, 60));
    g.FillRect(0, 0, 64, 40);
    g.DrawImage(&picture, 3, 3);
    g.SetColor(GetColorOfARGB(200, 40, 40, 130));
    g.FillArc(10, 5, 30, 30, 0, 300);
    g.DrawImageScaled(&picture, 2, 2, 10, 8, 20, 10, 35, 21);
    for (int mode = 1; mode <= 2; ++mode) {
        g.PushBlendMode(mode, 100, 200);
        g.DrawImage(&picture, 12.0f * static_cast<float>(mode), 20);
        g.PopBlend();
    }
    for (int tint = 1; tint <= 3; ++tint) {
        g.PushTintMode(tint, GetColorOfARGB(250, 200, 100, 128));
        g.DrawImage(&picture, 15.0f * static_cast<float>(tint), 44);
        g.PopTint();
    }
    g.ClipRect(true, 5, 30, 20, 9);
    g.DrawImage(&picture, 0, 28);
    g.PushTransform(Matrix::CreateRotate(25, 8, 6));
    g.DrawImage(&picture, 12, 30);
    g.PopTransform();
    g.SetColor(White);
    g.DrawLine(0, 30, 60, 50, 2);
    g.PopClip();
    g.BeginMask(false);
    g.FillArc(40, 40, 20, 20, 0, 360);
    g.EndMask();
    g.SetMaskInside(false);
    g.DrawImageScaled(&picture, 0, 0, 16, 12, 38, 38, 26, 26);
    g.ClearMask();
    g.ClipRect(true, 0, 50, 10, 10);
    g.BeginMask(true);
    g.FillRect(0, 44, 30, 16);
    g.EndMask();
    g.PopClip();
    g.FillRect(0, 40, 64, 14);
    g.ClearMask();
    g.DrawRect(1, 1, 60, 60);
}

TEST(OffscreenLayer, PaintsLikeAPicture) {
    for (const auto& picture : {Speckled(), Speckled(0)}) {
        Canvas direct(64, 64, 0);
        DrawScene(direct.g, *picture);
        ASSERT_EQ(direct.Painted(0), (IntRect{0, 0, 64, 64}));

        OffscreenLayer layer(
            [&](Graphics& g, OffscreenLayer&) {
                DrawScene(g, *picture);
                return true;
            },
            nullptr, Small);
        layer.RenderCamera();
        EXPECT_EQ(layer.GetImage()->GetPixels(0, 0, 64, 64), direct.image->GetPixels(0, 0, 64, 64));

        const auto copy = Image::CreateBlank(64, 64, engine::Texture::FormatAlpha);
        OffscreenLayer::RenderToImage(
            *copy, [&](Graphics& g, OffscreenLayer&) { DrawScene(g, *picture); });
        EXPECT_EQ(copy->GetPixels(0, 0, 64, 64), direct.image->GetPixels(0, 0, 64, 64));
    }
}

TEST(Graphics, CollectsForTheWindowToo) {
    engine::Device::Get().ResizeWindow(80, 70);
    const auto picture = Speckled();
    const auto draw = [&](Graphics& g) {
        g.ClearTarget(White);
        DrawScene(g, *picture);
        g.DrawStringColored("H", Anchor(), Black, 66, 30);
    };
    const auto pixels = [] {
        const engine::Texture& window = engine::Device::Get().Window();
        return std::vector(window.Row(0), window.Row(window.height));
    };
    Graphics direct;
    draw(direct);
    const auto expected = pixels();
    direct.ClearTarget(Black);

    Graphics g(Graphics::Road::Collect);
    g.BeginPaint();
    draw(g);
    g.EndPaint();
    EXPECT_FALSE(g.IsImmediate());
    EXPECT_EQ(pixels(), std::vector(80 * 70, ToColor8(Black)));
    g.GetMesh().RenderImmediate();
    EXPECT_NE(pixels(), expected);
    g.GetTasks().Replay(direct, {});
    EXPECT_EQ(pixels(), expected);
}

TEST(OffscreenLayer, SortsWhatStaysAndWhatMoves) {
    int paintings = 0;
    float x = 0;
    bool isNew = true;
    const auto rect = [](Graphics& g, int level, Argb color, float left) {
        g.SetDepth(static_cast<float>(level));
        g.SetColor(color);
        g.FillRect(left, 2, 10, 10);
    };
    OffscreenLayer layer(
        [&](Graphics& g, OffscreenLayer&) {
            rect(g, 20, Grey(20), x);
            rect(g, 5, Grey(5), x);
            return isNew;
        },
        [&](Graphics& g, OffscreenLayer&) {
            ++paintings;
            rect(g, 30, Grey(30), 8);
            rect(g, 10, Grey(10), 0);
        },
        Small);
    const auto red = [&](int at) { return ToColor8(layer.GetImage()->GetPixel(at, 5)).r; };
    layer.RenderCamera();
    EXPECT_EQ(red(0), 20);
    EXPECT_EQ(red(9), 30);

    x = 30;
    layer.RenderCamera();
    EXPECT_EQ(red(0), 10);
    EXPECT_EQ(red(30), 20);
    EXPECT_EQ(paintings, 1);

    // Both sources scroll, and stay sorted.
    x = 8;
    layer.SetTransform(-4, 0, -1000, 1, 1);
    layer.SetLayerTransform(-4, 0, -1000, 1, 1);
    layer.RenderCamera();
    EXPECT_EQ(red(5), 30);
    EXPECT_EQ(red(0), 10);

    x = 50;
    isNew = false;
    layer.RenderCamera();
    EXPECT_EQ(red(46), 0);
    isNew = true;
    layer.SetClearColor(Grey(99));
    layer.RenderCamera();
    EXPECT_EQ(red(46), 20);
    EXPECT_EQ(red(30), 99);
}

TEST(OffscreenLayer, PaintsPicturesOfOneDepthWholeOneAfterTheOther) {
    const auto picture = Speckled();
    const auto drawTwo = [&](Graphics& g) {
        for (const float x : {0.0F, 1.0F}) {
            g.SetDepth(7);
            g.DrawImage(picture.get(), x, 0);
        }
    };
    Canvas direct(64, 64, 0);
    drawTwo(direct.g);
    const auto layered = Image::CreateBlank(64, 64, engine::Texture::FormatAlpha);
    OffscreenLayer::RenderToImage(*layered, [&](Graphics& g, OffscreenLayer&) { drawTwo(g); });
    EXPECT_EQ(layered->GetPixels(0, 0, 64, 64), direct.image->GetPixels(0, 0, 64, 64));
}

TEST(OffscreenLayer, TellsLevelsApartThatLieCloserThanOne) {
    const auto seen = [](float scale) {
        OffscreenLayer layer(
            [scale](Graphics& g, OffscreenLayer&) {
                g.SetDepthScale(scale);
                g.SetDepth(0.5F);
                g.Fill(White, 0, 0, 8, 8);
                g.SetDepth(0.2F);
                g.Fill(Grey(9), 0, 0, 8, 8);
                return true;
            },
            nullptr, Small);
        layer.RenderCamera();
        return layer.GetImage()->GetPixel(1, 1);
    };
    EXPECT_EQ(seen(1), Grey(9)) << "the last one";
    EXPECT_EQ(seen(10), White) << "the nearer one";
}

TEST(OffscreenLayer, HasPartsAndTakesWhatIsDrawnAtOnce) {
    const auto rect = [](Argb color, float left) {
        return [=](Graphics& g, OffscreenLayer&) { g.Fill(color, left, 2, 10, 10); };
    };
    OffscreenLayer layer(nullptr, rect(Grey(10), 0), Small);
    const auto row = [&] {
        std::vector<int> reds;
        for (const int x : {5, 25, 45}) {
            reds.push_back(ToColor8(layer.GetImage()->GetPixel(x, 5)).r);
        }
        return reds;
    };
    layer.RenderCamera();
    layer.PaintPart(2, rect(Grey(20), 0));
    layer.SetPartTransform(2, 20, 0, 0, 1, 1);
    layer.RenderCamera();
    EXPECT_EQ(row(), (std::vector{10, 20, 0}));
    layer.PaintPart(2, rect(Grey(30), 20));
    layer.RenderCamera();
    EXPECT_EQ(row(), (std::vector{10, 0, 30}));
    layer.DrawNow(rect(Grey(40), 20));
    EXPECT_EQ(row(), (std::vector{10, 40, 30}));
    layer.RenderCamera();
    EXPECT_EQ(row(), (std::vector{10, 0, 30}));
}

TEST(OffscreenLayer, KeepsPicturesAndTextsScaled) {
    engine::Device::Get().ResizeWindow(128, 128);
    Graphics window;
    window.ClearTarget(White);
    OffscreenLayer layer(
        [](Graphics& g, OffscreenLayer&) {
            g.SetColor(GetColorOfRGB(255, 0, 0));
            g.FillRect(10, 10, 20, 20);
            g.SetColor(Black);
            g.DrawString("H", 32, 32);
            return true;
        },
        nullptr, Small);
    layer.SetLayerTransform(5, 0, 0, 1, 1);
    layer.RenderCamera();
    window.DrawImageScaled(layer.GetImage().get(), 0, 0, 64, 64, 0, 0, 128, 128);
    const engine::Texture& pixels = engine::Device::Get().Window();
    EXPECT_EQ(pixels.Row(20)[30], (engine::Color8{255, 0, 0, 255}));
    EXPECT_EQ(pixels.Row(20)[29], (engine::Color8{255, 255, 255, 255}));
    int black = 0;
    for (int y = 64; y < 90; ++y) {
        for (int x = 74; x < 94; ++x) {
            black += pixels.Row(y)[x].r < 40;
        }
    }
    EXPECT_GT(black, 30);
}

TEST(OffscreenLayer, GetsSidesOfPowersOfTwo) {
    OffscreenLayer::Size size{20, 300};
    OffscreenLayer layer(nullptr, nullptr, [&] { return size; });
    EXPECT_EQ(layer.GetImage()->GetWidth(), 32);
    EXPECT_EQ(layer.GetImage()->GetHeight(), 512);
    layer.RenderCamera();
    EXPECT_FALSE(layer.RepaintRequested());
    OffscreenLayer::RequestRepaints();
    EXPECT_TRUE(layer.RepaintRequested());
    layer.RenderCamera();
    size = {40, 40};
    layer.UpdateSize();
    EXPECT_EQ(layer.GetImage()->GetWidth(), 64);
    EXPECT_TRUE(layer.RepaintRequested());

    size = {1500, 800};
    OffscreenLayer large(
        nullptr, [](Graphics& g, OffscreenLayer&) { g.Fill(White, 0, 0, 1000, 500); },
        [&] { return size; }, 0, 4);
    large.RenderCamera();
    EXPECT_EQ(large.GetImage()->GetWidth(), 4096);
    EXPECT_EQ(large.GetImage()->GetDisplaySize(), (IntPoint{2048, 1024}));
    size = {1000, 500};
    large.UpdateSize();
    large.RenderCamera();
    EXPECT_EQ(large.GetImage()->GetWidth(), 4096);
    EXPECT_EQ(large.GetImage()->GetDisplaySize(), (IntPoint{1024, 512}));
    EXPECT_EQ(large.GetImage()->GetPixel(3999, 1999), White);
}

// Half of the pixel at x = 1 is white.
TEST(OffscreenLayer, MixesTheSamplesOfAPixel) {
    for (const int samples : {0, 2, 4}) {
        FrameworkConfig::antiAliasing = samples;
        OffscreenLayer layer(
            nullptr, [](Graphics& g, OffscreenLayer&) { g.Fill(White, 0, 0, 1.5f, 64); }, Small);
        FrameworkConfig::antiAliasing = 0;
        layer.SetClearColor(Black);
        layer.RenderCamera();
        Canvas canvas(8, 8, Black);
        canvas.g.DrawImageScaled(layer.GetImage().get(), 0, 0, 8, 8, 0, 0, 8, 8);
        EXPECT_EQ(canvas.Red(0, 4), 255);
        EXPECT_EQ(canvas.Red(2, 4), 0);
        const int mixed = canvas.Red(1, 4);
        EXPECT_EQ(mixed > 100 && mixed < 156, samples == 4) << mixed;
    }
}

// Two triangles over one edge may cover each other, or cross.
TEST(ShapeClipper, LeavesOfTwoTrianglesWhatItLeavesOfEach) {
    std::vector<engine::Vertex> corners(4);
    const auto areaLeft = [&](std::vector<uint32_t> triangles) {
        std::vector<engine::Vertex> left = corners;
        ShapeClipper().Clip({0, 0, 10, 10}, left, triangles);
        float area = 0;
        for (size_t i = 0; i < triangles.size(); i += 3) {
            const engine::Vertex &a = left[triangles[i]], &b = left[triangles[i + 1]],
                                 &c = left[triangles[i + 2]];
            area += std::abs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x));
        }
        return area;
    };
    std::mt19937 random(1);
    for (int i = 0; i < 1000; ++i) {
        for (engine::Vertex& corner : corners) {
            corner.x = static_cast<float>(random() % 40) - 15;
            corner.y = static_cast<float>(random() % 40) - 15;
        }
        EXPECT_NEAR(areaLeft({0, 1, 2, 0, 2, 3}), areaLeft({0, 1, 2}) + areaLeft({0, 2, 3}), 0.01f);
    }
}

TEST(DrawTarget, TakesRecordedPrimitivesOut) {
    Canvas canvas(40, 10, Black);
    Graphics g(*canvas.image, Graphics::Road::Collect);
    g.BeginPaint();
    g.SetColor(White);
    g.FillRect(0, 0, 5, 10);
    g.GetMesh().StartRecording();
    g.FillRect(10, 0, 5, 10);
    const auto first = g.GetMesh().StopRecording();
    g.GetMesh().StartRecording();
    g.FillRect(20, 0, 5, 10);
    const auto second = g.GetMesh().StopRecording();
    g.EndPaint();

    const auto render = [&] {
        canvas.image->Fill(Black);
        engine::Device::Get().Begin(canvas.image->EditTexture());
        engine::Matrix4x4 place;
        place.m[13] = 10;
        g.GetMesh().Render(place);
        return canvas.Painted(Black);
    };
    EXPECT_EQ(render(), (IntRect{0, 0, 25, 10}));
    EXPECT_TRUE(first->RemoveAll());
    EXPECT_TRUE(g.GetMesh().NeedsRebuild());
    g.GetMesh().SweepAndPrepare();
    EXPECT_EQ(canvas.At(12, 5), White);
    render();
    EXPECT_EQ(canvas.At(12, 5), Black);
    EXPECT_TRUE(second->RemoveAll());
    g.GetMesh().SweepAndPrepare();
    EXPECT_EQ(render(), (IntRect{0, 0, 5, 10}));
}

TEST(DrawRecorder, TakesOverWhatAnotherHas) {
    const auto record = [](size_t start) {
        auto recorder = std::make_shared<DrawRecorder>();
        recorder->Record(std::make_shared<MeshChunk>(), start, 6);
        return recorder;
    };
    const auto first = record(0), second = record(6);
    EXPECT_EQ(DrawRecorder::Combine(nullptr, second), second);
    EXPECT_EQ(DrawRecorder::Combine(first, nullptr), first);
    EXPECT_EQ(DrawRecorder::Combine(first, second), first);
    ASSERT_EQ(first->ranges.size(), 2u);
    EXPECT_EQ(first->ranges[1].chunk, second->ranges[0].chunk);
}

TEST(DrawTarget, CountsLevelsFromTheMiddleOrFromTheFarEnd) {
    DrawTarget target;
    MeshBatcher& batcher =
        target.GetBatcher(MaterialCache::Get().GetMaterial(ShaderState(), nullptr, 0, 0));
    const std::array<engine::Vertex, 1> corner{};
    const auto distance = [&] {
        batcher.Add(corner, std::array<uint32_t, 1>{0});
        target.SweepAndPrepare();
        return std::lround(target.GetEntries()[0].chunks->front()->GetVertices().back().z);
    };
    target.SetDepth(0);
    EXPECT_EQ(distance(), 750000);
    target.SetDepth(DrawTarget::NearestLevel);
    EXPECT_EQ(distance(), 0);
    for (const int level : {1, 300}) {
        target.SetDepthFromFar(level);
        EXPECT_EQ(distance(), 1500000 - level);
    }
    target.SetDepth(DrawTarget::FarthestLevel);
    EXPECT_EQ(distance(), 1500000 - 1);
    target.RestoreDepth();
    EXPECT_EQ(distance(), 0);
}

TEST(OffscreenLayer, ShowsNoMoreWhatWasTakenOut) {
    std::shared_ptr<DrawRecorder> part;
    OffscreenLayer layer(
        nullptr,
        [&](Graphics& g, OffscreenLayer&) {
            g.SetColor(White);
            g.FillRect(0, 0, 5, 10);
            g.GetMesh().StartRecording();
            g.FillRect(10, 0, 5, 10);
            part = g.GetMesh().StopRecording();
        },
        Small);
    const auto isShown = [&](int x) { return layer.GetImage()->GetPixel(x, 5) == White; };
    layer.RenderCamera();
    EXPECT_TRUE(isShown(12));
    EXPECT_TRUE(part->RemoveAll());
    layer.RenderCamera();
    EXPECT_FALSE(isShown(12));
    EXPECT_TRUE(isShown(2));

    // After a new painting the old record means nothing.
    const auto old = part;
    layer.PaintOnce();
    EXPECT_FALSE(old->RemoveAll());
    layer.RenderCamera();
    EXPECT_TRUE(isShown(12));
}

TEST(DrawTarget, StartsNewChunksAndDropsIdleMaterials) {
    DrawTarget target;
    const auto material = MaterialCache::Get().GetMaterial(ShaderState(), nullptr, 0, 7);
    const std::vector<engine::Vertex> corners(MeshChunk::FullVertices - 1);
    const std::array<uint32_t, 3> triangle{0, 1, 2};
    for (const size_t chunks : {1, 1, 2}) {
        target.GetBatcher(material).Add(corners, triangle);
        target.SweepAndPrepare();
        ASSERT_EQ(target.GetEntries().size(), 1u);
        EXPECT_EQ(target.GetEntries()[0].chunks->size(), chunks);
    }
    EXPECT_EQ(target.GetBatcher(material).VertexCount(), 3 * corners.size());
    EXPECT_EQ(target.GetBatcher(material).TriangleCount(), 3u);
    target.Clear();
    const uint32_t generation = target.GetGeneration();
    for (int sweep = 0; sweep < 99; ++sweep) {
        target.SweepAndPrepare();
    }
    EXPECT_EQ(target.GetGeneration(), generation);
    target.SweepAndPrepare();
    EXPECT_NE(target.GetGeneration(), generation);
}

}  // namespace
}  // namespace heron
