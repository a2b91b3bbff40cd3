#pragma once

#include <vector>

#include "tools/packer/sketch/bitmap.h"

namespace heron {

struct FlatPoint {
    double x;
    double y;
};

// Flat shapes. A pixel belongs to a shape when its centre lies inside.
void FillBox(Bitmap& target, const Box& box, Color8 color);
void FillBoxWithNothing(Bitmap& target, const Box& box);
void DrawFrame(Bitmap& target, const Box& box, Color8 color);  // one pixel wide
void FillOval(Bitmap& target, double x, double y, double radiusX, double radiusY, Color8 color);
void FillShape(Bitmap& target, const std::vector<FlatPoint>& corners, Color8 color);

// One pixel wide, both ends included.
void DrawLine(Bitmap& target, FlatPoint from, FlatPoint to, Color8 color);

// A line with round ends.
void DrawBar(Bitmap& target, FlatPoint from, FlatPoint to, double width, Color8 color);

// Colours the transparent pixels that touch a visible one with their sides.
void AddOutline(Bitmap& target, Color8 color);
void ReplaceColor(Bitmap& target, Color8 from, Color8 to);

}  // namespace heron
