#include "platform/engine/painter.h"

#include <algorithm>
#include <optional>

#include "platform/engine/pixel_row.h"
#include "platform/engine/texel_reader.h"

namespace engine {

namespace {

constexpr Color8 NoTint{0, 0, 0, 0};

// A quad with level and upright edges whose u follows x and whose v follows y.
bool IsUpright(const Shape& shape, bool textured) {
    const auto& [a, b, c, d] = shape.corners;
    if (shape.count != 4) {
        return false;
    }
    if (a.x == d.x && b.x == c.x && a.y == b.y && c.y == d.y) {
        return !textured || (a.u == d.u && b.u == c.u && a.v == b.v && c.v == d.v);
    }
    if (a.x == b.x && c.x == d.x && b.y == c.y && a.y == d.y) {
        return !textured || (a.u == b.u && c.u == d.u && b.v == c.v && a.v == d.v);
    }
    return false;
}

}  // namespace

// What stays the same for all rows of one shape.
struct Painter::Job {
    Job(const Shape& aShape, const PassState& pass, const PixelBox& aBox, Texture& aTarget)
        : shape(aShape),
          box(aBox),
          target(aTarget),
          texture(aShape.count > 2 ? pass.texture : nullptr),
          mask(pass.mask),
          coloring{aShape.color, pass.tinted && texture ? pass.tint : NoTint, pass.pixels},
          isOver(pass.blend == Blend::Over),
          replaces(shape.count > 0 && isOver && mask == Mask::Off && shape.color.a == 255 &&
                   pass.pixels != Pixels::Soft && !(texture && texture->HasAlpha())),
          blend(replaces ? CopyBlock : FindBlend(pass.blend, target.HasAlpha())) {}

    const Shape& shape;
    const PixelBox& box;
    Texture& target;
    const Texture* texture;
    Mask mask;
    Coloring coloring;
    bool isOver;
    bool replaces;  // the target's pixels, whatever they are
    BlendBlock blend;
};

void Painter::Paint(const Shape& shape, const PassState& pass, const PixelBox& box,
                    Texture& target) {
    Grow(target.width);
    const Job job(shape, pass, box, target);
    // Without a texture every texel is solid.
    const bool isVisible = job.texture ? job.texture->IsAlive() : pass.pixels != Pixels::Soft;
    if (!isVisible || !target.IsAlive()) {
        return;
    }
    if (IsUpright(shape, job.texture)) {
        PaintUpright(job);
    } else if (shape.count == 2) {
        PaintLine(job);
    } else {
        const auto& [a, b, c, d] = shape.corners;
        PaintTriangle(job, a, b, c);
        if (shape.count == 4) {
            PaintTriangle(job, a, c, d);
        }
    }
}

void Painter::Grow(int pixels) {
    const size_t width = static_cast<size_t>(pixels);
    if (colored.size() < width) {
        texels.resize(width + ColumnMap::Slack);
        colored.resize(width);
        masked.resize(width);
    }
}

void Painter::PaintUpright(const Job& job) {
    Corner from = job.shape.corners[0];
    Corner to = job.shape.corners[2];
    if (from.x > to.x) {
        std::swap(from.x, to.x);
        std::swap(from.u, to.u);
    }
    if (from.y > to.y) {
        std::swap(from.y, to.y);
        std::swap(from.v, to.v);
    }
    const PixelBox area = Intersect(
        job.box, {FirstPixel(from.x), FirstPixel(from.y), FirstPixel(to.x), FirstPixel(to.y)});
    if (area.IsEmpty()) {
        return;
    }
    if (job.texture) {
        PaintPicture(job, area, from, to);
    } else {
        PaintPlain(job, area);
    }
}

void Painter::PaintPlain(const Job& job, const PixelBox& area) {
    const Color8& color = job.shape.color;
    const int width = area.right - area.left;
    if (job.replaces) {
        FillBlock({&color, 0, job.target.Row(area.top) + area.left, job.target.width, width,
                   area.bottom - area.top});
    } else {
        std::fill_n(texels.begin(), width, color);
        Put(job, area, texels.data(), 0);
    }
}

void Painter::PaintPicture(const Job& job, const PixelBox& area, const Corner& from,
                           const Corner& to) {
    const TexelReader reader(*job.texture, job.shape);
    // Where the first pixel's centre lies in a picture of the same size.
    const int u = from.u + area.left * 256 + 128 - from.x;
    const int v = from.v + area.top * 256 + 128 - from.y;
    const bool isUnscaled = to.x - from.x == to.u - from.u && to.y - from.y == to.v - from.v &&
                            reader.Columns().Holds(u >> 8, area.right - area.left) &&
                            reader.Rows().Holds(v >> 8, area.bottom - area.top);
    const bool isSharp = !reader.IsSmooth() || ((u & 255) == 128 && (v & 255) == 128);
    if (isUnscaled && isSharp && job.texture != &job.target) {
        PaintUnscaled(job, area, job.texture->Row(v >> 8) + (u >> 8));
    } else if (reader.IsSmooth()) {
        PaintSmooth(job, area, from, to, reader);
    } else {
        PaintScaled(job, area, from, to, reader);
    }
}

void Painter::PaintUnscaled(const Job& job, const PixelBox& area, const Color8* texel) {
    if (job.coloring == Coloring{}) {
        Put(job, area, texel, job.texture->width);
        return;
    }
    for (int y = area.top; y < area.bottom; y++, texel += job.texture->width) {
        const Color8* row = Color(job, texel, area.right - area.left);
        Put(job, {area.left, y, area.right, y + 1}, row, 0);
    }
}

void Painter::PaintScaled(const Job& job, const PixelBox& area, const Corner& from,
                          const Corner& to, const TexelReader& reader) {
    const int width = area.right - area.left;
    columns.Set(reader.Columns(), from, to, area.left, width);
    const bool isEnlarged = columns.Count() <= width;
    EvenStep v = EvenStep::Between(from.y, to.y, from.v, to.v, area.top);
    for (int y = area.top; y < area.bottom;) {
        // An enlarged picture shows each of its rows several times.
        const int line = reader.Rows().Find(v.Value() >> 8);
        const int top = y;
        do {
            y++;
            v.Next();
        } while (y < area.bottom && reader.Rows().Find(v.Value() >> 8) == line);

        const Color8* row = job.texture->Row(line) + columns.First();
        if (!isEnlarged) {
            row = Color(job, columns.Spread(row, texels.data()), width);
            Put(job, {area.left, top, area.right, y}, row, 0);
            continue;
        }
        // The fewer texels are the ones to colour and to look at.
        row = Color(job, row, columns.Count());
        const Opacity opacity = FindOpacity(row, columns.Count());
        if (opacity != Opacity::None) {
            Put(job, {area.left, top, area.right, y}, columns.Spread(row, texels.data()), 0,
                opacity == Opacity::Full);
        }
    }
}

void Painter::PaintSmooth(const Job& job, const PixelBox& area, const Corner& from,
                          const Corner& to, const TexelReader& reader) {
    const size_t width = static_cast<size_t>(area.right - area.left);
    const EvenStep start = EvenStep::Between(from.x, to.x, from.u, to.u, area.left);
    EvenStep v = EvenStep::Between(from.y, to.y, from.v, to.v, area.top);
    for (int y = area.top; y < area.bottom; y++, v.Next()) {
        EvenStep u = start;
        for (size_t i = 0; i < width; i++, u.Next()) {
            texels[i] = reader.At(u.Value(), v.Value());
        }
        Put(job, {area.left, y, area.right, y + 1},
            Color(job, texels.data(), static_cast<int>(width)), 0);
    }
}

void Painter::PaintTriangle(const Job& job, const Corner& a, const Corner& b, const Corner& c) {
    using Wide = EvenStep::Wide;
    const int64_t abx = int64_t{b.x} - a.x, aby = int64_t{b.y} - a.y;
    const int64_t acx = int64_t{c.x} - a.x, acy = int64_t{c.y} - a.y;
    const int64_t area = abx * acy - acx * aby;
    if (area == 0) {
        return;
    }

    // How u and v grow with x and y, times the area.
    const int64_t sign = area < 0 ? -1 : 1;
    const int64_t ux = ((int64_t{b.u} - a.u) * acy - (int64_t{c.u} - a.u) * aby) * sign;
    const int64_t uy = ((int64_t{c.u} - a.u) * abx - (int64_t{b.u} - a.u) * acx) * sign;
    const int64_t vx = ((int64_t{b.v} - a.v) * acy - (int64_t{c.v} - a.v) * aby) * sign;
    const int64_t vy = ((int64_t{c.v} - a.v) * abx - (int64_t{b.v} - a.v) * acx) * sign;
    const auto along = [&](int start, int64_t byX, int64_t byY, int x, int y) {
        const int64_t right = int64_t{x} * 256 + 128 - a.x;
        const int64_t down = int64_t{y} * 256 + 128 - a.y;
        return EvenStep(Wide{byX} * right + Wide{byY} * down + Wide{start} * (area * sign),
                        Wide{byX} * 256, area * sign);
    };

    std::optional<TexelReader> reader;
    if (job.texture) {
        reader.emplace(*job.texture, job.shape);
    } else {
        std::fill_n(texels.begin(), job.target.width, job.shape.color);
    }
    WalkTriangle(a, b, c, job.box, [&](int y, int left, int right) {
        const Color8* row = texels.data();
        if (reader) {
            const int width = right - left;
            EvenStep u = along(a.u, ux, uy, left, y);
            EvenStep v = along(a.v, vx, vy, left, y);
            for (int i = 0; i < width; i++, u.Next(), v.Next()) {
                texels[static_cast<size_t>(i)] = reader->At(u.Value(), v.Value());
            }
            row = Color(job, row, width);
        }
        Put(job, {left, y, right, y + 1}, row, 0);
    });
}

void Painter::PaintLine(const Job& job) {
    WalkLine(job.shape.corners[0], job.shape.corners[1], job.box, [&](int x, int y) {
        Put(job, {x, y, x + 1, y + 1}, &job.shape.color, 0);
    });
}

void Painter::PaintGlyph(const GlyphBitmap& glyph, int x, int y, Color8 color, Mask mask,
                         const PixelBox& box, Texture& target) {
    const PixelBox area = Intersect(box, {x, y, x + glyph.width, y + glyph.height});
    if (area.IsEmpty() || !target.IsAlive()) {
        return;
    }
    Grow(std::max(target.width, glyph.width));
    Shape shape{};
    PassState pass;
    pass.mask = mask;
    const Job job(shape, pass, box, target);
    // Whole rows of the letter, as many at once as the working row holds.
    const int band = static_cast<int>(texels.size()) / glyph.width;
    for (int top = area.top; top < area.bottom; top += band) {
        const int bottom = std::min(top + band, area.bottom);
        const size_t start = static_cast<size_t>(top - y) * glyph.width;
        ColorCoverage(color, &glyph.coverage[start], texels.data(), (bottom - top) * glyph.width);
        Put(job, {area.left, top, area.right, bottom}, &texels[static_cast<size_t>(area.left - x)],
            glyph.width);
    }
}

// Gives the texels the colours of the pass.
const Color8* Painter::Color(const Job& job, const Color8* row, int count) {
    if (job.coloring == Coloring{}) {
        return row;
    }
    ColorRow(job.coloring, row, colored.data(), count);
    return colored.data();
}

void Painter::Put(const Job& job, const PixelBox& area, const Color8* from, ptrdiff_t fromStep,
                  bool isSolid) {
    Texture& target = job.target;
    const int width = area.right - area.left;
    if (job.mask == Mask::Off) {
        const BlendBlock blend = isSolid && job.isOver ? CopyBlock : job.blend;
        blend({from, fromStep, target.Row(area.top) + area.left, target.width, width,
               area.bottom - area.top});
        return;
    }

    std::vector<uint8_t>& mask = target.target.mask;
    if (mask.empty()) {
        mask.assign(static_cast<size_t>(target.width) * target.height, 0);
    }
    for (int y = area.top; y < area.bottom; y++, from += fromStep) {
        uint8_t* maskRow = mask.data() + static_cast<size_t>(y) * target.width + area.left;
        if (job.mask == Mask::Write) {
            WriteMask(from, maskRow, width);
        } else {
            MaskRow(maskRow, job.mask == Mask::Inside, from, masked.data(), width);
            job.blend({masked.data(), 0, target.Row(y) + area.left, target.width, width, 1});
        }
    }
}

}  // namespace engine
