#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "platform/engine/device.h"

namespace heron {

struct Place {
    float x, y;
};

// Paints flat shapes on a canvas whose shorter side holds 240 units, from the top left. Colours are
// 0xRRGGBB.
class Brush {
  public:
    Brush();  // begins a picture in the window's buffer

    static float Units();  // pixels to a unit
    static float Width();  // of the canvas
    static float Height();

    void Fill(float x, float y, float width, float height, uint32_t color);
    void Shape(const std::vector<Place>& corners, uint32_t color);  // convex
    void Oval(Place middle, float radiusX, float radiusY, uint32_t color);
    void Line(const std::vector<Place>& along, float width, uint32_t color);
    void Text(engine::FontFace& font, std::string_view text, Place middle, float size,
              uint32_t color);

  private:
    std::vector<engine::Vertex> vertices;  // kept, so that shapes need no new memory
    std::vector<uint32_t> indices;
};

}  // namespace heron
