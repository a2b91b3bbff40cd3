/*
 * Follows pictures from single pixels through loading, caching and cutting up to the atlas pages
 * they share. Counted gives each pixel its own level, so a wrong offset or row shows up as a wrong
 * number. Loading tests encode such a picture as PNG and hand the bytes back through a loader.
 * Frame::End moves time on for the caches, which judge pictures by the frames since their last
 * use. ImageCache and the resource reader are shared by all tests, so those that change them set
 * them back at the end.
 */
#include "framework/graphics/image.h"

#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

#include "canvas.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/maths/geometry.h"
#include "framework/core/maths/random_source.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/graphics/frame.h"
#include "framework/graphics/image_cache.h"
#include "framework/graphics/image_parts.h"
#include "framework/graphics/image_tools.h"
#include "framework/graphics/text_image_cache.h"
#include "framework/graphics/texture_atlas.h"

namespace heron {
namespace {

constexpr int WithAlpha = engine::Texture::FormatAlpha;

// Each pixel has a grey level of its own, counted from the left top.
std::shared_ptr<Image> Counted(int width, int height) {
    auto image = Image::CreateBlank(width, height, WithAlpha);
    // Starts at 1, so that no pixel equals a black ground. The levels stay unique only up to 255
    // pixels.
    for (int i = 0; i < width * height; ++i) {
        image->SetPixel(i % width, i / width, Grey(i + 1));
    }
    return image;
}

TEST(Image, ReadsAndWritesPixelsFromTheTop) {
    const auto image = Counted(4, 3);
    EXPECT_EQ(image->GetPixel(1, 0), Grey(2));
    EXPECT_EQ(image->GetPixels(2, 1, 2, 2),
              (std::vector<Argb>{Grey(7), Grey(8), Grey(11), Grey(12)}));
    // Places outside are moved to the nearest pixel, here the left bottom one at (0, 2).
    EXPECT_EQ(image->GetPixel(-5, 99), Grey(9));
    // Whole coordinates are pixels here, so 0.5 lies midway between four of them: 14 / 4 = 3.5,
    // rounded up to 4.
    EXPECT_EQ(image->GetPixelBilinear(0.5f, 0.5f), Grey(4));  // of 1, 2, 5 and 6
    // Reaches one pixel beyond the right edge. That part is dropped without an error, and so is
    // what FillRect would paint outside.
    image->SetPixels(3, 2, 2, 1, std::vector<Argb>{White, White});
    image->FillRect(-3, -3, 4, 4, Black);
    EXPECT_EQ(image->GetPixel(3, 2), White);
    EXPECT_EQ(image->GetPixel(0, 0), Black);
    EXPECT_EQ(image->GetPixel(1, 0), Grey(2));
    // The number of colours must match the area, and a picture needs a width.
    EXPECT_THROW(image->SetPixels(0, 0, 2, 2, std::vector<Argb>{White}), std::invalid_argument);
    EXPECT_THROW(Image::CreateBlank(0, 5), std::invalid_argument);

    image->Dispose();
    // A disposed picture still answers: it reads as white, ignores writes and has no size.
    EXPECT_EQ(image->GetPixel(0, 0), White);
    image->SetPixel(0, 0, Black);
    EXPECT_EQ(image->GetWidth(), 0);
    EXPECT_EQ(image->GetGraphics(), nullptr);
}

TEST(Image, LoadsWhenNeeded) {
    int loads = 0;
    const std::vector<uint8_t> png = Counted(5, 2)->GetTexture()->EncodePng();
    const auto image = Image::CreateDeferred("fish.png", [&] {
        ++loads;
        return png;
    });
    // Asking for the width does not load the picture, which would be 5 wide. Drawing does.
    EXPECT_EQ(image->GetWidth(), 240);
    Canvas canvas(8, 8, 0);
    canvas.g.DrawImage(image.get(), 1, 1);
    EXPECT_EQ(canvas.Painted(0), (IntRect{1, 1, 5, 2}));
    image->Unload();
    canvas.g.DrawImage(image.get(), 1, 1);
    // One load for each of the two draws, as Unload lies between them.
    EXPECT_EQ(loads, 2);

    // What somebody changed must not be lost.
    image->SetPixel(0, 0, White);
    image->Unload();
    EXPECT_EQ(image->GetPixel(0, 0), White);
}

TEST(Image, LoadsInTheBackground) {
    const std::vector<uint8_t> png = Counted(5, 2)->GetTexture()->EncodePng();
    // The loaded picture is handed over on the thread that attached itself, when this thread
    // serves the queue. Without ServeUntil the texture would not arrive.
    Dispatcher::Attach();
    const auto image = Image::LoadAsync([&] { return png; });
    Dispatcher::ServeUntil([&] { return image->GetTexture() != nullptr; });
    EXPECT_EQ(image->GetPixel(4, 1), Grey(10));

    auto dropped = Image::LoadAsync([&] { return png; });
    // Nobody holds the picture any more when its load completes. The queued work must cope with
    // that, and the test only asks that nothing breaks.
    dropped = nullptr;
    Dispatcher::RunQueued();
}

TEST(Image, TakesNothingButSoundPngFiles) {
    const std::vector<uint8_t> png = Counted(5, 2)->GetTexture()->EncodePng();
    // Nothing at all, a PNG that ends soon after its header, and a file of another kind. None of
    // them throws: the picture just has no texture, and drawing it paints nothing.
    for (const auto& bytes :
         {std::vector<uint8_t>(), std::vector<uint8_t>(png.begin(), png.begin() + 40),
          std::vector<uint8_t>{'G', 'I', 'F', '8', '9', 'a', 5, 0, 2, 0}}) {
        const auto image = Image::CreateFromBytes(bytes);
        EXPECT_EQ(image->GetTexture(), nullptr);
        Canvas canvas(2, 2, Black);
        canvas.g.DrawImage(image.get(), 0, 0);
        EXPECT_EQ(canvas.Painted(Black), IntRect());
    }
    EXPECT_EQ(Image::CreateFromBytes(png)->GetPixel(4, 1), Grey(10));
    ByteReader stream(png);
    EXPECT_EQ(Image::CreateFromStream(stream)->GetPixel(4, 1), Grey(10));
}

TEST(Image, KnowsItsTransparency) {
    const auto classOf = [](std::initializer_list<int> alphas) {
        const auto image = Image::CreateBlank(static_cast<int>(alphas.size()), 1, WithAlpha);
        int x = 0;
        for (const int alpha : alphas) {
            image->SetPixel(x++, 0, GetColorOfARGB(9, 9, 9, alpha));
        }
        return image->GetTransparency();
    };
    // Cutout knows only alpha 0 and 255. Soft has partly transparent pixels but no opaque ones,
    // and Mixed has both.
    EXPECT_EQ(classOf({255, 255}), Transparency::Opaque);
    EXPECT_EQ(classOf({255, 0}), Transparency::Cutout);
    EXPECT_EQ(classOf({0, 100}), Transparency::Soft);
    EXPECT_EQ(classOf({255, 100}), Transparency::Mixed);
    const auto image = Plain(1, 1, White);
    // The alpha of the whole picture counts too, although its only pixel is opaque.
    image->alpha = 100;
    EXPECT_EQ(image->GetTransparency(), Transparency::Soft);

    const Bytes png = Plain(1, 1, GetColorOfARGB(9, 9, 9, 100))->GetTexture()->EncodePng();
    const auto later = Image::CreateDeferred("later", [&] { return png; });
    EXPECT_EQ(later->GetTransparency(), Transparency::Opaque);  // nobody knows yet
    later->EnsureLoaded();
    EXPECT_EQ(later->GetTransparency(), Transparency::Soft);
}

TEST(ImageCache, DropsWhatWasNotUsedForLongest) {
    ImageCache& cache = ImageCache::Get();
    const std::vector<uint8_t> png = Counted(5, 2)->GetTexture()->EncodePng();
    const auto make = [&] { return Image::CreateDeferred("x", [&] { return png; }); };
    const auto a = make(), b = make(), c = make();
    // Other pictures may already be held, so the test compares with this count and not with fixed
    // numbers.
    const int64_t before = cache.GetPixelCount();
    cache.SetImageLimit(2);
    a->EnsureLoaded();
    Frame::End();
    b->EnsureLoaded();
    Frame::End();
    // Uses a again in the third frame. That leaves b, last used in the second, as the oldest when
    // c goes beyond the limit of two.
    a->EnsureLoaded();
    c->EnsureLoaded();
    EXPECT_TRUE(a->GetTexture());
    EXPECT_FALSE(b->GetTexture());
    EXPECT_TRUE(c->GetTexture());
    // Two pictures of 5 by 2 pixels are held, 20 in all.
    EXPECT_EQ(cache.GetPixelCount(), before + 20);
    // 0 switches a limit off, so from here on only age decides.
    cache.SetImageLimit(0);
    cache.SetKeepFrames(3);
    // Four frames are more than the three allowed: c goes, while a stays because each round uses
    // it.
    for (int frame = 0; frame < 4; ++frame) {
        a->EnsureLoaded();
        Frame::End();
    }
    EXPECT_TRUE(a->GetTexture());
    EXPECT_FALSE(c->GetTexture());

    // Some have a time of their own, or stay for ever.
    a->SetCacheable(true, 7);
    b->SetCacheable(false);
    b->EnsureLoaded();
    const int64_t held = DebugLog::GetTexturePixels();
    for (int frame = 0; frame < 6; ++frame) {
        Frame::End();
    }
    EXPECT_TRUE(a->GetTexture());
    Frame::End();
    EXPECT_FALSE(a->GetTexture());
    EXPECT_TRUE(b->GetTexture());
    // Only the 10 pixels of a are gone. b may not be dropped and still counts.
    EXPECT_EQ(DebugLog::GetTexturePixels(), held - 10);
    cache.SetKeepFrames(0);

    // There is room for two more pictures of 10 pixels, but loading c brings the count right up to
    // the limit, and a has to go for it. b is older still and stays, as it is not cacheable.
    cache.SetPixelLimit(cache.GetPixelCount() + 20);
    a->EnsureLoaded();
    EXPECT_TRUE(a->GetTexture());
    c->EnsureLoaded();
    EXPECT_FALSE(a->GetTexture());
    EXPECT_TRUE(b->GetTexture() && c->GetTexture());
    cache.SetPixelLimit(0);
}

TEST(ImageTools, MakeNewPictures) {
    const auto image = Counted(4, 4);
    EXPECT_EQ(Crop(*image, 1, 1, 2, 1)->GetPixels(0, 0, 2, 1),
              (std::vector<Argb>{Grey(6), Grey(7)}));

    const auto target = Plain(3, 3, 0);
    // Only one column of the 2 by 2 picture fits at x = 2, which makes the bounds 1 by 2. The
    // pixels are replaced and not blended, so even the alpha of 4 arrives unchanged.
    CopyPixels(*Plain(2, 2, GetColorOfARGB(1, 2, 3, 4)), *target, 2, 1);
    EXPECT_EQ(FindOpaqueBounds(*target), (IntRect{2, 1, 1, 2}));
    // The search keeps to the given area, but the answer is in the coordinates of the whole
    // picture.
    EXPECT_EQ(FindOpaqueBounds(*target, {1, 0, 2, 2}), (IntRect{2, 1, 1, 1}));
    EXPECT_EQ(FindOpaqueBounds(*target, {0, 0, 2, 3}), std::nullopt);
    EXPECT_EQ(target->GetPixel(2, 1), GetColorOfARGB(1, 2, 3, 4));
    EXPECT_EQ(FindOpaqueBounds(*Plain(3, 3, 0)), std::nullopt);

    const auto half = Counted(4, 4);
    // Without smoothing, the left top pixel of each 2 by 2 block is taken: 1, 3, 9 and 11.
    ScaleImage(*half, 2, 2, false);
    EXPECT_EQ(half->GetPixels(0, 0, 2, 2),
              (std::vector<Argb>{Grey(1), Grey(3), Grey(9), Grey(11)}));
    // Works on the picture itself: rows 1 and 2 remain, with the levels 5 to 12. The next call
    // starts from this smaller picture.
    ResampleImage(*image, 4, 2, {0, 1, 4, 2});
    EXPECT_EQ(image->GetPixel(0, 0), Grey(5));
    EXPECT_EQ(image->GetPixel(3, 1), Grey(12));
    // Row 1 now starts with 9. Stretched to two rows, it must not mix with the 5 above it.
    ResampleImage(*image, 1, 2, {0, 1, 1, 1});  // enlarged, it keeps to its region
    EXPECT_EQ(image->GetPixels(0, 0, 1, 2), (std::vector<Argb>{Grey(9), Grey(9)}));

    const auto keyed = Image::CreateBlank(2, 1);
    keyed->SetPixel(1, 0, White);
    MakeColorTransparent(*keyed, Black);
    EXPECT_EQ(keyed->GetPixels(0, 0, 2, 1), (std::vector<Argb>{0, White}));
    RemoveAlpha(*keyed);
    EXPECT_EQ(keyed->GetPixel(0, 0), Black);
}

// The way in which the game outlines its pictures: grow the black silhouette, keep the outline's
// colour only there, cut the silhouette out again, and make black transparent.
TEST(Image, OutlinesAPixel) {
    const auto pixel = Plain(1, 1, GetColorOfRGB(250, 100, 50));
    const Argb red = GetColorOfRGB(255, 0, 0);
    Canvas grown(3, 3, White, 3);
    // With a source of 0 anything drawn turns black, so the picture serves as a mere silhouette.
    grown.g.SetBlendMode(0, 0, 0);
    for (int i = 0; i < 9; ++i) {
        // The eight neighbours are drawn and the middle is left white.
        if (i != 4) {
            grown.g.DrawImage(pixel.get(), static_cast<float>(i % 3), static_cast<float>(i / 3));
        }
    }
    Canvas outline(3, 3, red, 3);
    // Taking white away from red leaves black in the middle, and taking black away leaves the red
    // of the neighbours as it is.
    outline.g.SetBlendMode(2, 255, 255);
    outline.g.DrawImage(grown.image.get(), 0, 0);
    outline.g.SetBlendMode(0, 0, 0);
    outline.g.DrawImage(pixel.get(), 1, 1);
    // Must come last: up to here black marks the places that do not belong to the outline.
    MakeColorTransparent(*outline.image, Black);
    for (int i = 0; i < 9; ++i) {
        EXPECT_EQ(outline.At(i % 3, i / 3), i == 4 ? 0 : red);
    }
}

TEST(ImageParts, PutAPictureTogether) {
    // One cell of 4 by 2: its left half is piece 0 of the picture itself, its right half sub-image
    // 0.
    Bytes file{1, 1, 2, 0, 4, 0, 2, 0, 2};
    // Appends each number as two bytes, the high one first, so -1 becomes two bytes of 255.
    const auto add = [&](std::initializer_list<int> numbers) {
        for (const int number : numbers) {
            file.push_back(static_cast<uint8_t>(number >> 8));
            file.push_back(static_cast<uint8_t>(number));
        }
    };
    add({-1, 0, 0, 2, 0, 2, 2});
    add({0, 2, 0, 0, 0, 2, 2});
    add({0, 2, 0, 1});
    const std::map<std::string, Bytes> files{
        {"map.png", Counted(4, 2)->GetTexture()->EncodePng()},
        {"map_0", Plain(2, 2, White)->GetTexture()->EncodePng()},
        {"map.parts", file}};
    // A name that is not in the map gives empty bytes, which stands for a missing file.
    Image::SetResourceReader([&](const std::string& name) {
        const auto found = files.find(name);
        return found == files.end() ? Bytes() : found->second;
    });
    const auto image = Image::CreateFromResource("map.png");
    Canvas canvas(8, 2, Black);
    canvas.g.DrawImage(image.get(), 1, 0);
    // The left half shows columns 2 and 3 of the picture, levels 3 and 4, and the right half the
    // white sub-image.
    EXPECT_EQ(canvas.image->GetPixels(0, 0, 6, 1),
              (std::vector<Argb>{Black, Grey(3), Grey(4), White, White, Black}));
    canvas.image->Fill(Black);
    // The region starts in the left piece and ends in the right one, so each gives one column:
    // level 4, then white.
    canvas.g.DrawImageRegion(image.get(), 1, 0, 2, 2, 0, 0);
    EXPECT_EQ(canvas.image->GetPixels(0, 0, 3, 1), (std::vector<Argb>{Grey(4), White, Black}));

    // A file cut off at any length must be refused, without reading past its end.
    for (size_t length = 0; length < file.size(); ++length) {
        EXPECT_THROW(ImageParts::Read(ByteView(file).first(length), [](int) { return nullptr; }),
                     std::invalid_argument);
    }
    // The reader set above refers to the local map, so it has to be replaced before the map is
    // gone.
    Image::SetResourceReader([](const std::string&) { return Bytes(); });
}

TEST(TextureAtlas, PagesAreFilledToTheirEdges) {
    AtlasPage page(32, 32, -1, -1);
    const auto whole = Plain(32, 32, White);
    const auto wider = Plain(33, 1, White);
    // The refused picture must leave no trace, or the next one, as large as the page, would not
    // fit. Pictures also need no margin at the page's edge.
    EXPECT_FALSE(page.Add(*wider));
    EXPECT_TRUE(page.Add(*whole));
}

TEST(TextureAtlas, PacksPicturesWithoutChangingThem) {
    AtlasPage page(64, 64, -1, -1);
    std::vector<std::shared_ptr<Image>> images;
    for (int i = 0; i < 12; ++i) {
        images.push_back(Counted(5 + i, 12 - i));
        images.back()->name = "picture" + std::to_string(i);
        ASSERT_TRUE(page.Add(*images.back()));
    }
    // Drawing a picture must show just what its own GetPixels returns, wherever it lies on the
    // page.
    const auto expectSame = [&] {
        for (const auto& image : images) {
            Canvas canvas(20, 20, Black);
            canvas.g.DrawImage(image.get(), 0, 0);
            EXPECT_EQ(canvas.image->GetPixels(0, 0, image->GetWidth(), image->GetHeight()),
                      image->GetPixels(0, 0, image->GetWidth(), image->GetHeight()));
        }
    };
    expectSame();
    // As long as a picture lies on a page its pixels cannot be set, since the page holds them too.
    EXPECT_THROW(images[0]->SetPixel(0, 0, Black), std::invalid_argument);
    EXPECT_FALSE(page.Add(*Plain(64, 10, White)));
    images[0]->GetTexture()->Row(0)[0] = ToColor8(White);
    // The line before writes to the picture's texture directly. Update carries that change over to
    // the page.
    page.Update(*images[0]);
    expectSame();

    // A picture of the size of a hole takes it.
    const IntPoint hole = images[3]->GetAtlasCorner();
    page.Remove(*images[3]);
    // Allowed again, because the picture was taken off the page.
    images[3]->SetPixel(0, 0, Black);
    ASSERT_TRUE(page.Add(*images[3]));
    EXPECT_EQ(images[3]->GetAtlasCorner(), hole);

    // The list holds the only reference, so this destroys the picture, and the page must forget it
    // by itself: 12 become 11.
    images.erase(images.begin() + 5);
    EXPECT_EQ(page.GetCount(), 11u);
    page.Rebuild();
    expectSame();

    const IntPoint corner = images[4]->GetAtlasCorner();
    const std::string layout = page.SaveLayout();
    // Loading a layout empties the page. The places are kept by name and size and given out when
    // such a picture is added again.
    page.LoadLayout(layout);
    EXPECT_EQ(page.GetCount(), 0u);
    ASSERT_TRUE(page.Add(*images[4]));
    EXPECT_EQ(images[4]->GetAtlasCorner(), corner);

    // Of two pictures with one name and size the second takes the next place.
    const auto twin = Counted(images[4]->GetWidth(), images[4]->GetHeight());
    twin->name = images[4]->name;
    EXPECT_TRUE(page.Add(*twin));
}

TEST(TextureAtlas, NoPictureLiesOnAnother) {
    const auto pixelsOf = [](const Image& image) {  // up to the last ones
        const IntPoint corner = image.GetAtlasCorner();
        // The far edge is the last pixel and not the one after it: a picture 5 wide at 0 ends at
        // 4, and a neighbour that starts at 5 does not count as overlapping.
        return IntRect{corner.x, corner.y, image.GetWidth() - 1, image.GetHeight() - 1};
    };
    AtlasPage page(64, 64, -1, -1);
    // The fixed seed gives the same pictures in each run, so a failing step i can be repeated.
    RandomSource random(1);
    std::vector<std::shared_ptr<Image>> images;
    for (int i = 0; i < 1000; ++i) {
        const auto added = Plain(1 + random.NextInt(20), 1 + random.NextInt(20), White);
        if (page.Add(*added)) {
            for (const auto& image : images) {
                ASSERT_FALSE(Geometry::RectsOverlap(pixelsOf(*image), pixelsOf(*added))) << i;
            }
            images.push_back(added);
        } else if (!images.empty()) {
            // When the page is full, a random picture is destroyed. This keeps tearing holes that
            // later ones must fill correctly.
            images.erase(images.begin() + random.NextInt(static_cast<int>(images.size())));
        }
    }
}

TEST(TextureAtlas, WhoFindsNoRoomWaitsForIt) {
    AtlasPage page(32, 32, -1, -1);
    auto first = Plain(32, 20, White);
    const auto second = Plain(32, 20, Grey(7));
    second->name = "second";
    ASSERT_TRUE(page.Add(*first));
    // Two heights of 20 do not fit into 32. The second picture is remembered all the same, and the
    // layout lists it with -1 for its place.
    EXPECT_FALSE(page.Add(*second));
    second->SetPixel(0, 0, Grey(8));  // it still goes its own way
    const std::string layout = page.SaveLayout();
    EXPECT_NE(layout.find("second,-1,-1,32,20"), std::string::npos);
    EXPECT_EQ(page.GetCount(), 1u);
    // Destroying the first picture makes room, and Rebuild then places the waiting one without
    // another call of Add.
    first = nullptr;
    page.Rebuild();
    EXPECT_EQ(second->GetAtlasPage(), &page);

    page.LoadLayout(layout);
    // The page is empty now, yet the layout decides: it knows this picture by name as one without
    // a place.
    EXPECT_FALSE(page.Add(*second));  // the layout has no place for it
    // A layout that cannot be read counts as none, and the picture is placed freely.
    page.LoadLayout("64\nnonsense");
    EXPECT_TRUE(page.Add(*second));
}

TEST(TextureAtlas, ARebuiltPageKeepsThePlacesOfItsLayout) {
    AtlasPage page(32, 32, -1, -1);
    const auto known = Plain(32, 8, White), other = Plain(32, 4, White);
    known->name = "known";
    ASSERT_TRUE(page.Add(*known));
    page.LoadLayout(page.SaveLayout());
    // One picture comes from the layout and one is new to it. Rebuilding must find room for both.
    ASSERT_TRUE(page.Add(*known) && page.Add(*other));
    page.Rebuild();
    EXPECT_EQ(page.GetCount(), 2u);
}

TEST(TextureAtlas, SpreadsPicturesOverItsPages) {
    TextureAtlas atlas;
    const auto first = Plain(32, 20, White), second = Plain(32, 20, White);
    const auto small = Plain(8, 8, White);
    // The comma is also what separates the fields of a layout line. The name must survive being
    // saved and read, or the place would not be found again below.
    small->name = "menu, small";
    const std::vector<Image*> all{small.get(), first.get(), second.get()};
    atlas.enabled = false;
    // While the atlas is disabled, building it makes no pages.
    atlas.Build(1, 2, 32, all);
    EXPECT_EQ(atlas.GetPageCount(), 0u);
    atlas.enabled = true;
    atlas.Build(1, 2, 32, all);
    // Page numbers start at the first argument, so there is a page 1 and a page 2, but no page 0.
    EXPECT_FALSE(atlas.GetPage(0));
    ASSERT_TRUE(first->GetAtlasPage() && second->GetAtlasPage());
    EXPECT_NE(first->GetAtlasPage(), second->GetAtlasPage());
    // 32 * 20 + 8 * 8 = 704 of 1024 pixels are used, which is 68.75 percent with the fraction cut
    // off.
    EXPECT_EQ(atlas.GetPage(1)->Stats(), "atlas-1: 2 of 2, 68%");

    std::map<std::string, std::string> files;
    atlas.Save([&](const std::string& file, ByteView content) { files[file] = AsText(content); });
    EXPECT_EQ(files.size(), 4u);
    // The escape ends before the P, which is no hexadecimal digit.
    EXPECT_TRUE(files.at("atlas-2.png").starts_with("\x89PNG"));

    // With a layout it takes the same place, though there is room before it.
    const IntPoint corner = small->GetAtlasCorner();
    atlas.Clear();
    atlas.Build(0, 1, 32, {small.get()}, files.at("atlas-1.txt"));
    EXPECT_EQ(small->GetAtlasCorner(), corner);
    atlas.Rebuild();
    EXPECT_EQ(small->GetAtlasCorner(), corner);
    atlas.Clear();
    // A size of 0 stands for the usual one of 512.
    atlas.Build(0, 1, 0, {small.get()});
    EXPECT_EQ(atlas.GetPage(0)->GetImage().GetWidth(), 512);
}

TEST(TextImageCache, RendersEachTextOnce) {
    int renders = 0;
    TextImageCache cache;
    // Without a renderer nothing is found, and the failure is not stored either.
    EXPECT_EQ(cache.Find({"a", Black, 12}), nullptr);
    EXPECT_EQ(cache.GetCount(), 0u);
    cache.SetRenderer([&](const TextImageCache::Request&) {
        ++renders;
        return Plain(1, 1, White);
    });
    cache.Find({"a", Black, 12});
    // Differs from the first request in alpha alone, so the same picture serves both.
    cache.Find({"a", GetColorOfARGB(0, 0, 0, 90), 12});
    EXPECT_EQ(renders, 1);
    // Another colour needs a picture of its own, and so do other values in the last two fields.
    cache.Find({"a", White, 12});
    cache.Find({"a", Black, 12, 1, 1});
    EXPECT_EQ(renders, 3);

    for (int i = 0; i < 99; ++i) {
        cache.Find({std::to_string(i), Black, 12});
    }
    // 3 pictures from above and 99 new ones. Nothing is dropped while it was used in the current
    // frame.
    EXPECT_EQ(cache.GetCount(), 102u);  // all are in use
    for (int frame = 0; frame < 6; ++frame) {
        Frame::End();
    }
    cache.Find({"new", Black, 12});
    // Six frames later the others are no longer in use, so one of them makes way for the new
    // picture.
    EXPECT_EQ(cache.GetCount(), 102u);
    for (int frame = 0; frame < 35; ++frame) {
        Frame::End();
    }
    // By now "new" has not been used for 35 frames and the others for 41, and a single picture
    // survives.
    cache.Purge();
    EXPECT_EQ(cache.GetCount(), 1u);
}

}  // namespace
}  // namespace heron
