#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// One letter as grey levels, 0 to 255, rows from the top. `left` and `top` lead from the pen
// position on the baseline to the bitmap's top left corner (top counts upwards).
struct GlyphBitmap {
    int left = 0;
    int top = 0;
    int width = 0;
    int height = 0;
    std::vector<uint8_t> coverage;
};

// One font file. Open may run on any thread, the rest belongs to the main thread.
class FontFace {
  public:
    static std::shared_ptr<FontFace> Open(const std::string& path);  // null when missing or damaged

    // The same for a file's name alone: looks in the folder `fonts` of the shipped data, then where
    // the system keeps its fonts.
    static std::shared_ptr<FontFace> OpenInstalled(const std::string& name);
    virtual ~FontFace() = default;

    virtual bool Has(char32_t character) const = 0;
    virtual int Advance(char32_t character) const = 0;  // font units, unhinted
    virtual int UnitsPerEm() const = 0;

    // The letter at `pixels` to the em, without hinting. It stays valid until DropUnused removes
    // it.
    virtual const GlyphBitmap& Glyph(char32_t character, int pixels) = 0;

    // Once a frame: forgets the bitmaps that nobody asked for during the last 600 calls.
    virtual void DropUnused() = 0;
};

}  // namespace engine
