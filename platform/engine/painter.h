#pragma once

#include <array>
#include <vector>

#include "platform/engine/column_map.h"
#include "platform/engine/device.h"
#include "platform/engine/shape.h"

namespace engine {

// Paints single shapes and letters into a texture. It keeps its working rows, so that painting
// allocates nothing once they have grown.
class Painter {
  public:
    // The box lies inside the target.
    void Paint(const Shape& shape, const PassState& pass, const PixelBox& box, Texture& target);

    // Grey levels in one colour; x and y are the bitmap's top left corner.
    void PaintGlyph(const GlyphBitmap& glyph, int x, int y, Color8 color, Mask mask,
                    const PixelBox& box, Texture& target);

  private:
    struct Job;

    void Grow(int pixels);
    void PaintUpright(const Job& job);
    void PaintPlain(const Job& job, const PixelBox& area);
    void PaintPicture(const Job& job, const PixelBox& area, const Corner& from, const Corner& to);
    void PaintUnscaled(const Job& job, const PixelBox& area, const Color8* texel);
    void PaintScaled(const Job& job, const PixelBox& area, const Corner& from, const Corner& to,
                     const TexelReader& reader);
    void PaintSmooth(const Job& job, const PixelBox& area, const Corner& from, const Corner& to,
                     const TexelReader& reader);
    void PaintTriangle(const Job& job, std::array<size_t, 3> corners);
    void PaintLine(const Job& job);
    const Color8* Color(const Job& job, const Color8* row, int count);
    const Color8* ColorEach(const Job& job, const Color8* row, int count,
                            std::array<EvenStep, 4> channels);
    void Put(const Job& job, const PixelBox& area, const Color8* from, ptrdiff_t fromStep,
             bool isSolid = false);

    // Rows as wide as the target, on their way into it.
    std::vector<Color8> texels;
    std::vector<Color8> colored;
    std::vector<Color8> masked;
    ColumnMap columns;
};

}  // namespace engine
