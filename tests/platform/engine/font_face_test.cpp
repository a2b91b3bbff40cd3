#include "platform/engine/font_face.h"

#include <gtest/gtest.h>

#include <string>

#include "tests/folders.h"

using namespace engine;

namespace {

const std::string Folder = "/usr/share/fonts/truetype/";

TEST(FontFaceTest, MeasuresInFontUnits) {
    const auto face = FontFace::Open(Folder + "dejavu/DejaVuSansCondensed.ttf");
    ASSERT_TRUE(face);
    double units = 0;
    for (const char character : std::string("The shop opens at eleven.")) {
        units += face->Advance(character == ' ' ? U'.' : static_cast<char32_t>(character));
    }
    EXPECT_EQ(static_cast<int>(10 * units / face->UnitsPerEm() + 0.01), 118);
    EXPECT_TRUE(face->Has(U'A'));
    EXPECT_FALSE(face->Has(U'\u5BFF'));
    EXPECT_GT(face->Glyph(U'\u5BFF', 20).width, 0);  // the missing letter's box
}

TEST(FontFaceTest, DrawsLettersAboutTheirBaseline) {
    const auto face = FontFace::Open(Folder + "vlgothic/VL-PGothic-Regular.ttf");
    ASSERT_TRUE(face);
    const GlyphBitmap& bar = face->Glyph(U'|', 40);
    EXPECT_GT(bar.top, 25);
    EXPECT_GT(bar.height, bar.top);  // reaches below the line
    EXPECT_EQ(bar.coverage.size(), static_cast<size_t>(bar.width * bar.height));
    EXPECT_EQ(face->Glyph(U' ', 40).width, 0);
    EXPECT_TRUE(face->Has(U'\u5BFF'));

    // A bitmap in use stays where it is, however often the others are dropped.
    const uint8_t* pixels = bar.coverage.data();
    for (int i = 0; i < 2000; i++) {
        face->DropUnused();
        ASSERT_EQ(face->Glyph(U'|', 40).coverage.data(), pixels);
    }
}

TEST(FontFaceTest, MissingOrDamagedFilesGiveNone) {
    EXPECT_FALSE(FontFace::Open("/nowhere/font.ttf"));
    EXPECT_FALSE(FontFace::Open(std::string(SOURCE_DIR) + "/CMakeLists.txt"));
    EXPECT_FALSE(FontFace::Open(SOURCE_DIR));
}

}  // namespace
