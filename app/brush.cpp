#include "app/brush.h"

#include <algorithm>
#include <cmath>

#include "platform/engine/device.h"
#include "platform/engine/screen.h"

namespace heron {

namespace {

constexpr float CanvasUnits = 240;

engine::Color8 ToColor(uint32_t rgb) {
    return {static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8),
            static_cast<uint8_t>(rgb), 255};
}

// The letters are plain ASCII here.
int TextWidth(const engine::FontFace& font, std::string_view text, int pixels) {
    int advance = 0;
    for (const char c : text) {
        advance += font.Advance(static_cast<char32_t>(c));
    }
    return advance * pixels / font.UnitsPerEm();
}

}  // namespace

Brush::Brush() {
    engine::Device& device = engine::Device::Get();
    device.Begin(nullptr);
    device.SetClip(0, 0, engine::Screen::Width(), engine::Screen::Height());
    device.SetPass({});
}

float Brush::Units() {
    const int side = std::min(engine::Screen::Width(), engine::Screen::Height());
    return static_cast<float>(side) / CanvasUnits;
}

float Brush::Width() {
    return static_cast<float>(engine::Screen::Width()) / Units();
}

float Brush::Height() {
    return static_cast<float>(engine::Screen::Height()) / Units();
}

void Brush::Shape(const std::vector<Place>& corners, uint32_t color) {
    const float units = Units();
    const auto height = static_cast<float>(engine::Screen::Height());
    vertices.clear();
    indices.clear();
    for (const Place& corner : corners) {
        vertices.push_back({corner.x * units, height - corner.y * units, 0, 0, 0, ToColor(color)});
    }
    for (uint32_t i = 2; i < corners.size(); ++i) {
        indices.insert(indices.end(), {0, i - 1, i});
    }
    engine::Device::Get().Triangles(vertices, indices, {});
}

void Brush::Fill(float x, float y, float width, float height, uint32_t color) {
    Shape({{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}}, color);
}

void Brush::Oval(Place middle, float radiusX, float radiusY, uint32_t color) {
    constexpr int Corners = 32;
    std::vector<Place> corners;
    for (int i = 0; i < Corners; ++i) {
        const float angle = static_cast<float>(i) * 6.2831853f / Corners;
        corners.push_back(
            {middle.x + radiusX * std::cos(angle), middle.y + radiusY * std::sin(angle)});
    }
    Shape(corners, color);
}

void Brush::Line(const std::vector<Place>& along, float width, uint32_t color) {
    const float half = width / 2;
    for (size_t i = 0; i < along.size(); ++i) {
        Oval(along[i], half, half, color);
        if (i == 0) {
            continue;
        }
        const Place from = along[i - 1], to = along[i];
        const float length = std::hypot(to.x - from.x, to.y - from.y);
        const float sideX = -(to.y - from.y) / length * half,
                    sideY = (to.x - from.x) / length * half;
        Shape({{from.x + sideX, from.y + sideY},
               {to.x + sideX, to.y + sideY},
               {to.x - sideX, to.y - sideY},
               {from.x - sideX, from.y - sideY}},
              color);
    }
}

void Brush::Text(engine::FontFace& font, std::string_view text, Place middle, float size,
                 uint32_t color) {
    const int pixels = std::max(1, static_cast<int>(size * Units()));
    const int left = static_cast<int>(middle.x * Units()) - TextWidth(font, text, pixels) / 2;
    const int baseline = static_cast<int>(middle.y * Units()) + pixels * 36 / 100;
    for (size_t i = 0; i < text.size(); ++i) {
        engine::Device::Get().Glyph(font.Glyph(static_cast<char32_t>(text[i]), pixels),
                                    left + TextWidth(font, text.substr(0, i), pixels), baseline,
                                    ToColor(color));
    }
}

}  // namespace heron
