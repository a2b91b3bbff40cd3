#include "platform/uikit/painter.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "framework/core/text/utf8.h"
#include "platform/uikit/look.h"
#include "platform/uikit/text_lines.h"

namespace uikit {

namespace {

using engine::Device;

constexpr float BaselineShare = 0.86f;  // of the letters' size, below their top

int Round(float pixels) {
    return static_cast<int>(std::floor(pixels + 0.5f));
}

// The top left corner of a ring, or of a disc when `width` reaches the middle: how much of each
// pixel it covers.
engine::GlyphBitmap MakeCorner(int radius, int width) {
    constexpr int Steps = 4;  // samples to a pixel's side
    engine::GlyphBitmap corner;
    corner.width = corner.height = radius;
    corner.coverage.reserve(static_cast<size_t>(radius) * radius);
    const int outer = radius * 2 * Steps;
    const int inner = std::max(radius - width, 0) * 2 * Steps;
    for (int i = 0; i < radius * radius; ++i) {
        int inside = 0;
        for (int j = 0; j < Steps * Steps; ++j) {
            const int x = outer - ((i % radius) * Steps + j % Steps) * 2 - 1;
            const int y = outer - ((i / radius) * Steps + j / Steps) * 2 - 1;
            const int distance = x * x + y * y;
            inside += distance <= outer * outer && distance >= inner * inner ? 1 : 0;
        }
        corner.coverage.push_back(static_cast<uint8_t>(inside * 255 / (Steps * Steps)));
    }
    return corner;
}

void FlipColumns(engine::GlyphBitmap& corner) {
    for (int y = 0; y < corner.height; ++y) {
        const auto row = corner.coverage.begin() + static_cast<ptrdiff_t>(y) * corner.width;
        std::reverse(row, row + corner.width);
    }
}

}  // namespace

Painter::Painter(engine::Texture& picture, float pixelsPerPoint)
    : target(picture), scale(pixelsPerPoint), clips{{0, 0, picture.width, picture.height}} {
    Device::Get().Begin(&target);
    Device::Get().SetPass(pass);
    Clip();
}

Painter::~Painter() {
    clips.resize(1);
    Clip();
    Device::Get().Begin(nullptr);
}

void Painter::PushOrigin(Point origin) {
    const Point outer = origins.back();
    origins.push_back({outer.x + origin.x, outer.y + origin.y});
}

void Painter::PopOrigin() {
    origins.pop_back();
}

void Painter::PushClip(const Rect& area, float radius) {
    const Pixels inner = ToPixels(area);
    const Pixels outer = clips.back();
    clips.push_back({std::max(inner.left, outer.left), std::max(inner.top, outer.top),
                     std::min(inner.right, outer.right), std::min(inner.bottom, outer.bottom)});
    Clip();
    if (radius > 0 && roundClip == 0) {
        roundClip = clips.size() - 1;
        UseMask(engine::Mask::Write);
        FillRound(area, radius, White);
        UseMask(engine::Mask::Inside);
    }
}

void Painter::PopClip() {
    if (roundClip == clips.size() - 1) {
        roundClip = 0;
        pass.clearMask = true;
        UseMask(engine::Mask::Off);
        FillPixels(clips.back(), White);
        pass.clearMask = false;
        UseMask(engine::Mask::Off);
    }
    clips.pop_back();
    Clip();
}

void Painter::UseMask(engine::Mask mask) {
    pass.mask = mask;
    Device::Get().SetPass(pass);
}

void Painter::Clip() {
    const Pixels& clip = clips.back();
    Device::Get().SetClip(clip.left, clip.top, clip.right, clip.bottom);
}

Painter::Pixels Painter::ToPixels(const Rect& area) const {
    const Point origin = origins.back();
    const float x = origin.x + area.x, y = origin.y + area.y;
    return {Round(x * scale), Round(y * scale), Round((x + area.width) * scale),
            Round((y + area.height) * scale)};
}

void Painter::FillPixels(const Pixels& area, Color color) {
    const auto left = static_cast<float>(area.left), right = static_cast<float>(area.right);
    const auto top = static_cast<float>(target.height - area.top);
    const auto bottom = static_cast<float>(target.height - area.bottom);
    const std::array<engine::Vertex, 4> corners{engine::Vertex{left, top, 0, 0, 1, color},
                                                engine::Vertex{right, top, 0, 1, 1, color},
                                                engine::Vertex{right, bottom, 0, 1, 0, color},
                                                engine::Vertex{left, bottom, 0, 0, 0, color}};
    static constexpr std::array<uint32_t, 6> Quad{0, 1, 2, 0, 2, 3};
    Device::Get().Triangles(corners, Quad, {});
}

void Painter::Fill(const Rect& area, Color color) {
    FillPixels(ToPixels(area), color);
}

void Painter::Corners(const Pixels& area, int radius, int width, Color color) {
    engine::GlyphBitmap corner = MakeCorner(radius, width);
    const int right = area.right - radius, bottom = area.bottom - radius;
    Device& device = Device::Get();
    device.Glyph(corner, area.left, area.top, color);
    FlipColumns(corner);
    device.Glyph(corner, right, area.top, color);
    std::reverse(corner.coverage.begin(), corner.coverage.end());
    device.Glyph(corner, area.left, bottom, color);
    FlipColumns(corner);
    device.Glyph(corner, right, bottom, color);
}

void Painter::FillRound(const Rect& area, float radius, Color color) {
    const Pixels all = ToPixels(area);
    const int r = Round(radius * scale);
    FillPixels({all.left + r, all.top, all.right - r, all.top + r}, color);
    FillPixels({all.left, all.top + r, all.right, all.bottom - r}, color);
    FillPixels({all.left + r, all.bottom - r, all.right - r, all.bottom}, color);
    Corners(all, r, r, color);
}

void Painter::StrokeRound(const Rect& area, float radius, float width, Color color) {
    const Pixels all = ToPixels(area);
    const int w = std::max(Round(width * scale), 1);
    const int r = std::max(Round(radius * scale), w);
    FillPixels({all.left + r, all.top, all.right - r, all.top + w}, color);
    FillPixels({all.left, all.top + r, all.left + w, all.bottom - r}, color);
    FillPixels({all.right - w, all.top + r, all.right, all.bottom - r}, color);
    FillPixels({all.left + r, all.bottom - w, all.right - r, all.bottom}, color);
    if (radius > 0) {
        Corners(all, r, w, color);
    } else {
        for (const int x : {all.left, all.right - w}) {
            for (const int y : {all.top, all.bottom - w}) {
                FillPixels({x, y, x + w, y + w}, color);
            }
        }
    }
}

void Painter::Text(const Rect& box, std::string_view text, const Font& font, Color color,
                   Align align, int lines) {
    const std::vector<std::string_view> all =
        lines == 1 ? std::vector{text} : BreakLines(text, font, box.width);
    Point at{box.x, box.y};
    for (size_t i = 0; i < all.size() && (lines == 0 || i < static_cast<size_t>(lines)); ++i) {
        const float left = box.width - font.TextWidth(all[i]);
        at.x = box.x + (align == Align::Left ? 0 : align == Align::Right ? left : left / 2);
        Line(at, all[i], font, color);
        at.y += LineHeight(font);
    }
}

float Painter::TextHeight(std::string_view text, const Font& font, float width) {
    return static_cast<float>(BreakLines(text, font, width).size()) * LineHeight(font);
}

void Painter::Line(Point start, std::string_view line, const Font& font, Color color) {
    const Point origin = origins.back();
    const int pixels = std::max(Round(font.size * scale), 1);
    const float left = (origin.x + start.x) * scale;
    const float top = origin.y + start.y + (LineHeight(font) - font.size) / 2;
    const int baseline = Round((top + font.size * BaselineShare) * scale);
    float along = 0;  // font heights
    while (!line.empty()) {
        const Font::Letter letter = font.Find(heron::Utf8::Take(line));
        if (letter.face) {
            const engine::GlyphBitmap& glyph = letter.face->Glyph(letter.character, pixels);
            const int x = Round(left + along * font.size * scale);
            Device::Get().Glyph(glyph, x, baseline, color);
            if (letter.isDouble) {
                Device::Get().Glyph(glyph, x + std::max(1, pixels / 16), baseline, color);
            }
        }
        along += letter.advance;
    }
}

void Painter::Image(const Rect& area, const uikit::Image& image) {
    pass.texture = image.pixels.get();
    Device::Get().SetPass(pass);
    FillPixels(ToPixels(area), White);
    pass.texture = nullptr;
    Device::Get().SetPass(pass);
}

}  // namespace uikit
