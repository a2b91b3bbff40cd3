#pragma once

#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "platform/engine/device.h"

namespace heron {

// Cuts shapes before they are collected. It keeps its memory from one to the next.
class ShapeClipper {
  public:
    // Keeps the parts of all triangles that lie inside the rectangle, with their texture points.
    // Corners are in pixels, y down. A convex quad (two triangles in a row over one diagonal) stays
    // one.
    void Clip(const IntRect& limits, std::vector<engine::Vertex>& corners,
              std::vector<uint32_t>& triangles);

  private:
    std::vector<engine::Vertex> oldCorners;
    std::vector<uint32_t> oldTriangles;
};

}  // namespace heron
