#include "platform/engine/painter.h"

#include <algorithm>
#include <bit>
#include <optional>

#include "platform/engine/pixel_row.h"
#include "platform/engine/texel_reader.h"

namespace engine {

namespace {

constexpr Color8 NoTint{0, 0, 0, 0};
constexpr Color8 White{255, 255, 255, 255};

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
          isPlain(aShape.HasOneColor()),
          coloring{aShape.colors[0], pass.tinted && texture ? pass.tint : NoTint, pass.pixels},
          isOver(pass.blend == Blend::Over),
          covers(shape.count > 0 && isPlain && isOver && mask == Mask::Off &&
                 shape.colors[0].a == 255 && pass.pixels != Pixels::Soft),
          replaces(covers && !(texture && texture->HasAlpha())),
          blend(FindBlend(pass.blend, target.HasAlpha())) {
        if (replaces) {
            blend = CopyBlock;
        } else if (covers && pass.isCutout && texture->filter == 0) {
            blend = CopySolid;
        }
    }

    const Shape& shape;
    const PixelBox& box;
    Texture& target;
    const Texture* texture;
    Mask mask;
    bool isPlain;  // all corners have one colour, that of `coloring`
    Coloring coloring;
    bool isOver;
    bool covers;    // solid texels hide what was there
    bool replaces;  // and all texels are solid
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
    if (job.isPlain && IsUpright(shape, job.texture)) {
        PaintUpright(job);
    } else if (shape.count == 2) {
        PaintLine(job);
    } else {
        PaintTriangle(job, {0, 1, 2});
        if (shape.count == 4) {
            PaintTriangle(job, {0, 2, 3});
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
    const Color8& color = job.shape.colors[0];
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

void Painter::PaintTriangle(const Job& job, std::array<size_t, 3> corners) {
    using Wide = EvenStep::Wide;
    const Corner& a = job.shape.corners[corners[0]];
    const Corner& b = job.shape.corners[corners[1]];
    const Corner& c = job.shape.corners[corners[2]];
    const int64_t abx = int64_t{b.x} - a.x, aby = int64_t{b.y} - a.y;
    const int64_t acx = int64_t{c.x} - a.x, acy = int64_t{c.y} - a.y;
    const int64_t area = abx * acy - acx * aby;
    if (area == 0) {
        return;
    }

    // A value that grows evenly with x and y, by so much times the area.
    struct Slope {
        int64_t start, byX, byY;
    };
    const int64_t sign = area < 0 ? -1 : 1;
    const auto slope = [&](int64_t atA, int64_t atB, int64_t atC) {
        return Slope{atA, ((atB - atA) * acy - (atC - atA) * aby) * sign,
                     ((atC - atA) * abx - (atB - atA) * acx) * sign};
    };
    const auto along = [&](const Slope& value, int x, int y) {
        const int64_t right = int64_t{x} * 256 + 128 - a.x;
        const int64_t down = int64_t{y} * 256 + 128 - a.y;
        return EvenStep(
            Wide{value.byX} * right + Wide{value.byY} * down + Wide{value.start} * (area * sign),
            Wide{value.byX} * 256, area * sign);
    };
    const Slope slopeU = slope(a.u, b.u, c.u);
    const Slope slopeV = slope(a.v, b.v, c.v);
    const auto channel = [&](uint8_t Color8::*part) {
        const auto at = [&](size_t i) { return job.shape.colors[corners[i]].*part * 256 + 128; };
        return slope(at(0), at(1), at(2));
    };
    const std::array channels{channel(&Color8::r), channel(&Color8::g), channel(&Color8::b),
                              channel(&Color8::a)};

    std::optional<TexelReader> reader;
    if (job.texture) {
        reader.emplace(*job.texture, job.shape);
    } else {
        std::fill_n(texels.begin(), job.target.width, job.isPlain ? job.shape.colors[0] : White);
    }
    WalkTriangle(a, b, c, job.box, [&](int y, int left, int right) {
        const Color8* row = texels.data();
        const int width = right - left;
        if (reader) {
            EvenStep u = along(slopeU, left, y);
            EvenStep v = along(slopeV, left, y);
            for (int i = 0; i < width; i++, u.Next(), v.Next()) {
                texels[static_cast<size_t>(i)] = reader->At(u.Value(), v.Value());
            }
        }
        if (!job.isPlain) {
            row = ColorEach(job, row, width,
                            {along(channels[0], left, y), along(channels[1], left, y),
                             along(channels[2], left, y), along(channels[3], left, y)});
        } else if (reader) {
            row = Color(job, row, width);
        }
        Put(job, {left, y, right, y + 1}, row, 0);
    });
}

void Painter::PaintLine(const Job& job) {
    WalkLine(job.shape.corners[0], job.shape.corners[1], job.box, [&](int x, int y) {
        Put(job, {x, y, x + 1, y + 1}, &job.shape.colors[0], 0);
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

// The same, with a colour for each of them.
const Color8* Painter::ColorEach(const Job& job, const Color8* row, int count,
                                 std::array<EvenStep, 4> channels) {
    Coloring coloring = job.coloring;
    for (int i = 0; i < count; i++) {
        std::array<uint8_t, 4> factor{};
        for (size_t part = 0; part < factor.size(); part++) {
            factor[part] = static_cast<uint8_t>(channels[part].Value() >> 8);
            channels[part].Next();
        }
        coloring.factor = std::bit_cast<Color8>(factor);
        ColorRow(coloring, row + i, &colored[static_cast<size_t>(i)], 1);
    }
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
