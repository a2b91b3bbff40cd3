/*
 * Paints flat shapes into a bitmap, pixel by pixel. The functions share no state and each walks
 * its own rows and columns. Boxes and lines count in whole pixels, while ovals, polygons and bars
 * ask whether a pixel's centre, at + 0.5, lies inside. AddOutline and ReplaceColor work on what
 * the bitmap already holds, so they belong after the shapes that they should affect.
 */
#include "tools/packer/sketch/flat.h"

#include <algorithm>
#include <cmath>

namespace heron {

void FillBox(Bitmap& target, const Box& box, Color8 color) {
    for (int y = box.y; y < box.y + box.height; y++) {
        for (int x = box.x; x < box.x + box.width; x++) {
            Put(target, x, y, color);
        }
    }
}

void FillBoxWithNothing(Bitmap& target, const Box& box) {
    Copy(Bitmap(box.width, box.height), target, box.x, box.y);
}

void DrawFrame(Bitmap& target, const Box& box, Color8 color) {
    FillBox(target, {box.x, box.y, box.width, 1}, color);
    FillBox(target, {box.x, box.y + box.height - 1, box.width, 1}, color);
    // The sides leave out the top and bottom rows, so no corner is painted twice: with y 2 and
    // height 5 the level lines take rows 2 and 6, the sides rows 3 to 5.
    FillBox(target, {box.x, box.y + 1, 1, box.height - 2}, color);
    FillBox(target, {box.x + box.width - 1, box.y + 1, 1, box.height - 2}, color);
}

void FillOval(Bitmap& target, double x, double y, double radiusX, double radiusY, Color8 color) {
    for (int row = 0; row < target.Height(); row++) {
        for (int column = 0; column < target.Width(); column++) {
            const double across = (column + 0.5 - x) / radiusX;
            const double down = (row + 0.5 - y) / radiusY;
            // Measured in radii the oval is a circle of radius 1. A radius of 0 makes the sum
            // infinite or not a number, and nothing is painted.
            if (across * across + down * down <= 1) {
                Put(target, column, row, color);
            }
        }
    }
}

void FillShape(Bitmap& target, const std::vector<FlatPoint>& corners, Color8 color) {
    for (int row = 0; row < target.Height(); row++) {
        const double y = row + 0.5;
        std::vector<double> crossings;
        for (size_t i = 0; i < corners.size(); i++) {
            const FlatPoint& a = corners[i];
            const FlatPoint& b = corners[(i + 1) % corners.size()];
            // One end counts as above only if strictly so. A corner on the scan line is thus not
            // counted twice where the outline passes through it, and level edges drop out before
            // the division by b.y - a.y.
            if ((a.y > y) != (b.y > y)) {
                crossings.push_back(a.x + (y - a.y) * (b.x - a.x) / (b.y - a.y));
            }
        }
        std::sort(crossings.begin(), crossings.end());
        for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
            for (int x = 0; x < target.Width(); x++) {
                if (x + 0.5 >= crossings[i] && x + 0.5 < crossings[i + 1]) {
                    Put(target, x, row, color);
                }
            }
        }
    }
}

void DrawLine(Bitmap& target, FlatPoint from, FlatPoint to, Color8 color) {
    const double x = std::floor(from.x);
    const double y = std::floor(from.y);
    const double width = std::floor(to.x) - x;
    const double height = std::floor(to.y) - y;
    // At least 1, or a line within one pixel would divide by zero. From (0, 0) to (4, 2) there are
    // 4 steps, through (1, 1), (2, 1) and (3, 2).
    const double steps = std::max({std::abs(width), std::abs(height), 1.0});
    for (int i = 0; i <= steps; i++) {
        Put(target, static_cast<int>(std::floor(x + width * i / steps + 0.5)),
            static_cast<int>(std::floor(y + height * i / steps + 0.5)), color);
    }
}

void DrawBar(Bitmap& target, FlatPoint from, FlatPoint to, double width, Color8 color) {
    const double across = to.x - from.x;
    const double down = to.y - from.y;
    const double square = std::max(across * across + down * down, 1e-9);
    for (int row = 0; row < target.Height(); row++) {
        for (int column = 0; column < target.Width(); column++) {
            const double x = column + 0.5 - from.x;
            const double y = row + 0.5 - from.y;
            // The nearest point of the line, as a share of its length. Holding it within 0 and 1
            // is what makes the ends round.
            const double part = std::clamp((x * across + y * down) / square, 0.0, 1.0);
            if (std::hypot(x - part * across, y - part * down) <= width / 2) {
                Put(target, column, row, color);
            }
        }
    }
}

void AddOutline(Bitmap& target, Color8 color) {
    // Neighbours are looked up in a copy, since otherwise each newly coloured pixel would count as
    // visible and the outline would spread across the bitmap.
    const Bitmap before = target;
    for (int y = 0; y < target.Height(); y++) {
        for (int x = 0; x < target.Width(); x++) {
            const bool touches = before.Get(x - 1, y).a || before.Get(x + 1, y).a ||
                                 before.Get(x, y - 1).a || before.Get(x, y + 1).a;
            if (before.Get(x, y).a == 0 && touches) {
                target.At(x, y) = color;
            }
        }
    }
}

void ReplaceColor(Bitmap& target, Color8 from, Color8 to) {
    for (int y = 0; y < target.Height(); y++) {
        for (int x = 0; x < target.Width(); x++) {
            if (target.Get(x, y) == from) {
                target.At(x, y) = to;
            }
        }
    }
}

}  // namespace heron
