#include "game/screens/online/boxes.h"

#include <algorithm>
#include <utility>

namespace heron {

void DrawFramedBox(Graphics& g, const IntRect& box, std::initializer_list<Argb> frames,
                   Argb filling) {
    IntRect inner = box;
    for (const Argb frame : frames) {
        g.SetColor(frame);
        g.DrawRectExact(inner.x, inner.y, inner.width, inner.height);
        inner = {inner.x + 1, inner.y + 1, inner.width - 2, inner.height - 2};
    }
    g.Fill(filling, inner);
}

void DrawGradientBox(Graphics& g, const IntRect& box, Argb from, Argb to, int phase) {
    constexpr int Band = 4;
    const int bands = box.height / Band + 1;
    const auto mixed = [&](int shift, int band) {
        const int first = static_cast<int>(from >> shift & 0xFF);
        const int last = static_cast<int>(to >> shift & 0xFF);
        return std::clamp(first + (last - first) * band / bands, 0, 0xFF);
    };
    int band = phase / Band;
    int height = phase % Band == 0 ? Band : phase % Band;
    for (int y = 0; y < box.height; y += std::exchange(height, Band), ++band) {
        g.Fill(GetColorOfRGB(mixed(16, band), mixed(8, band), mixed(0, band)), box.x, box.y + y,
               box.width, std::min(height, box.height - y));
    }
}

void DrawShadedBox(Graphics& g, const IntRect& box, Argb frame, Argb shadow, Argb filling) {
    DrawFramedBox(g, box, {frame}, filling);
    g.Fill(shadow, box.x + 1, box.Bottom() - 2, box.width - 2, 1);
    g.Fill(shadow, box.Right() - 2, box.y + 1, 1, box.height - 2);
}

void DrawLinedBar(Graphics& g, const IntRect& bar, Argb line, Argb filling) {
    g.Fill(line, bar);
    g.Fill(filling, bar.x, bar.y + 1, bar.width, bar.height - 2);
}

void DrawEdgedBar(Graphics& g, const IntRect& bar, Argb edge, Argb seam, Argb filling) {
    constexpr int Edge = 5;
    const int lower = bar.y + bar.height - Edge;
    if (bar.height <= Edge) {
        return;
    }
    if (bar.height > 2 * Edge + 2) {
        g.Fill(filling, bar.x, bar.y + Edge + 1, bar.width, bar.height - 2 * Edge - 2);
    }
    if (bar.height > Edge + 1) {
        g.Fill(seam, bar.x, bar.y + Edge, bar.width, 1);
        g.Fill(seam, bar.x, lower - 1, bar.width, 1);
    }
    g.Fill(edge, bar.x, bar.y, bar.width, Edge);
    g.Fill(edge, bar.x, lower, bar.width, Edge);
}

void DrawDottedLine(Graphics& g, int left, int right, int y, Argb color) {
    for (int x = left; x < right; x += 3) {
        g.Fill(color, x, y, 1, 1);
    }
}

}  // namespace heron
