#include "platform/engine/painter.h"

#include <algorithm>
#include <optional>

#include "platform/engine/pixel_row.h"

namespace engine {

namespace {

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

// Which texels of a row or column a shape may show: those between its own smallest and largest
// coordinate, so that no neighbour in the picture bleeds in; or all, again and again.
class Axis {
  public:
    Axis(int from, int to, int side, bool isRepeated) : size(side), repeat(isRepeated) {
        first = std::clamp(from >> 8, 0, side - 1);
        last = std::clamp((to + 255) / 256 - 1, first, side - 1);
    }

    int Find(int64_t index) const {
        if (repeat) {
            const int64_t rest = index % size;
            return static_cast<int>(rest < 0 ? rest + size : rest);
        }
        return static_cast<int>(std::clamp<int64_t>(index, first, last));
    }

  private:
    int first, last, size;
    bool repeat;
};

template <class Get>
Axis MakeAxis(const Shape& shape, int side, bool repeat, Get get) {
    int from = get(shape.corners[0]);
    int to = from;
    for (int i = 1; i < shape.count; i++) {
        from = std::min(from, get(shape.corners[static_cast<size_t>(i)]));
        to = std::max(to, get(shape.corners[static_cast<size_t>(i)]));
    }
    return Axis(from, to, side, repeat);
}

}  // namespace

// Reads a picture at points in 1/256 texel.
class Painter::Texels {
  public:
    Texels(const Texture& source, const Shape& shape)
        : texture(source),
          columns(
              MakeAxis(shape, source.width, source.repeat, [](const Corner& c) { return c.u; })),
          rows(MakeAxis(shape, source.height, source.repeat, [](const Corner& c) { return c.v; })) {
    }

    bool IsSmooth() const { return texture.filter != 0; }
    int Column(int64_t u) const { return columns.Find(u >> 8); }
    int Row(int64_t v) const { return rows.Find(v >> 8); }

    Color8 At(int64_t u, int64_t v) const {
        return IsSmooth() ? Mix(u - 128, v - 128) : texture.Row(Row(v))[Column(u)];
    }

  private:
    Color8 Mix(int64_t u, int64_t v) const {
        const int right = static_cast<int>(u & 255);
        const int below = static_cast<int>(v & 255);
        const int x0 = columns.Find(u >> 8);
        const int x1 = columns.Find((u >> 8) + 1);
        const Color8* above = texture.Row(rows.Find(v >> 8));
        const Color8* under = texture.Row(rows.Find((v >> 8) + 1));
        const auto mix = [&](uint8_t Color8::*channel) {
            const int upper = above[x0].*channel * (256 - right) + above[x1].*channel * right;
            const int lower = under[x0].*channel * (256 - right) + under[x1].*channel * right;
            return static_cast<uint8_t>((upper * (256 - below) + lower * below + 32768) >> 16);
        };
        return {mix(&Color8::r), mix(&Color8::g), mix(&Color8::b), mix(&Color8::a)};
    }

    const Texture& texture;
    Axis columns;
    Axis rows;
};

// What stays the same for all rows of one shape.
struct Painter::Job {
    Job(const Shape& aShape, const PassState& pass, const PixelBox& aBox, Texture& aTarget)
        : shape(aShape),
          box(aBox),
          target(aTarget),
          texture(aShape.count > 2 ? pass.texture : nullptr),
          mask(pass.mask),
          coloring{aShape.color, pass.tinted && texture ? pass.tint : Color8{0, 0, 0, 0},
                   pass.pixels},
          isOver(pass.blend == Blend::Over),
          blend(FindBlendRow(pass.blend, aTarget.HasAlpha())) {}

    const Shape& shape;
    const PixelBox& box;
    Texture& target;
    const Texture* texture;
    Mask mask;
    Coloring coloring;
    bool isOver;
    BlendRow blend;
};

void Painter::Paint(const Shape& shape, const PassState& pass, const PixelBox& box,
                    Texture& target) {
    if (!target.IsAlive() || (pass.texture && !pass.texture->IsAlive())) {
        return;
    }
    const Job job(shape, pass, box, target);
    const size_t width = static_cast<size_t>(target.width);
    if (texels.size() < width) {
        texels.resize(width);
        colored.resize(width);
        masked.resize(width);
        columns.resize(width);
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
    const int width = area.right - area.left;
    std::fill_n(texels.begin(), width, White);
    const Color8* row = Color(job, texels.data(), width);
    const bool isSolid = row->a == 255 && job.isOver && job.mask == Mask::Off;
    for (int y = area.top; y < area.bottom; y++) {
        if (isSolid) {
            std::fill_n(job.target.Row(y) + area.left, width, *row);
        } else {
            Put(job, area.left, y, row, width);
        }
    }
}

void Painter::PaintPicture(const Job& job, const PixelBox& area, const Corner& from,
                           const Corner& to) {
    const int width = area.right - area.left;
    const Texels source(*job.texture, job.shape);
    const auto along = [](int start, int end, int u0, int u1, int pixel) {
        const int64_t length = int64_t{end} - start;
        const int64_t run = int64_t{u1} - u0;
        return EvenStep(run * (int64_t{pixel} * 256 + 128 - start) + u0 * length, run * 256,
                        length);
    };
    EvenStep u = along(from.x, to.x, from.u, to.u, area.left);
    EvenStep v = along(from.y, to.y, from.v, to.v, area.top);
    if (source.IsSmooth()) {
        for (int y = area.top; y < area.bottom; y++, v.Next()) {
            EvenStep across = u;
            for (int i = 0; i < width; i++, across.Next()) {
                texels[static_cast<size_t>(i)] = source.At(across.Value(), v.Value());
            }
            Put(job, area.left, y, Color(job, texels.data(), width), width);
        }
        return;
    }

    for (int i = 0; i < width; i++, u.Next()) {
        columns[static_cast<size_t>(i)] = source.Column(u.Value());
    }
    const int first = columns[0];
    const bool isUnscaled = to.x - from.x == to.u - from.u && job.texture != &job.target &&
                            columns[static_cast<size_t>(width - 1)] == first + width - 1;
    const Color8* row = nullptr;
    int lastLine = -1;
    for (int y = area.top; y < area.bottom; y++, v.Next()) {
        const int line = source.Row(v.Value());
        if (line != lastLine) {
            const Color8* texture = job.texture->Row(line);
            if (isUnscaled) {
                row = texture + first;
            } else {
                for (int i = 0; i < width; i++) {
                    texels[static_cast<size_t>(i)] = texture[columns[static_cast<size_t>(i)]];
                }
                row = texels.data();
            }
            row = Color(job, row, width);
            lastLine = line;
        }
        Put(job, area.left, y, row, width);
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
                        byX * 256, area * sign);
    };

    std::optional<Texels> source;
    if (job.texture) {
        source.emplace(*job.texture, job.shape);
    } else {
        std::fill_n(texels.begin(), job.target.width, White);
    }
    WalkTriangle(a, b, c, job.box, [&](int y, int left, int right) {
        const int width = right - left;
        if (source) {
            EvenStep u = along(a.u, ux, uy, left, y);
            EvenStep v = along(a.v, vx, vy, left, y);
            for (int i = 0; i < width; i++, u.Next(), v.Next()) {
                texels[static_cast<size_t>(i)] = source->At(u.Value(), v.Value());
            }
        }
        Put(job, left, y, Color(job, texels.data(), width), width);
    });
}

void Painter::PaintLine(const Job& job) {
    const Color8* pixel = Color(job, &White, 1);
    WalkLine(job.shape.corners[0], job.shape.corners[1], job.box,
             [&](int x, int y) { Put(job, x, y, pixel, 1); });
}

void Painter::PaintGlyph(const GlyphBitmap& glyph, int x, int y, Color8 color, Mask mask,
                         const PixelBox& box, Texture& target) {
    const PixelBox area = Intersect(box, {x, y, x + glyph.width, y + glyph.height});
    if (area.IsEmpty() || !target.IsAlive()) {
        return;
    }
    const int width = area.right - area.left;
    const Shape shape{{}, 0, color, 0};
    PassState pass;
    pass.mask = mask;
    const Job job(shape, pass, box, target);
    for (int row = area.top; row < area.bottom; row++) {
        const uint8_t* coverage =
            glyph.coverage.data() + static_cast<size_t>(row - y) * glyph.width + (area.left - x);
        for (int i = 0; i < width; i++) {
            texels[static_cast<size_t>(i)] = {255, 255, 255, coverage[i]};
        }
        Put(job, area.left, row, Color(job, texels.data(), width), width);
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

void Painter::Put(const Job& job, int x, int y, const Color8* row, int count) {
    if (job.mask != Mask::Off) {
        std::vector<uint8_t>& mask = job.target.target.mask;
        if (mask.empty()) {
            mask.assign(static_cast<size_t>(job.target.width) * job.target.height, 0);
        }
        uint8_t* maskRow = mask.data() + static_cast<size_t>(y) * job.target.width + x;
        if (job.mask == Mask::Write) {
            WriteMask(row, maskRow, count);
            return;
        }
        MaskRow(maskRow, job.mask == Mask::Inside, row, masked.data(), count);
        row = masked.data();
    }
    job.blend(row, job.target.Row(y) + x, count);
}

}  // namespace engine
