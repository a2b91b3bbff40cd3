#include "framework/animation/animation_tiles.h"

#include <algorithm>

#include "framework/animation/layer_painter.h"

namespace heron {

namespace {

// A piece of a covered length, and the piece of the layer that it shows.
struct Cell {
    int source = 0;
    int sourceSize = 0;
    int place = 0;
    int size = 0;
};

// Steps from cell to cell; starts with an empty one.
bool NextCell(Cell& cell, int layerSize, int length, Fit fit) {
    const int place = cell.place + cell.size;
    const int left = length - place;
    if (layerSize <= 0 || left <= 0) {
        return false;
    }
    if (fit == Fit::Stretched && place > 0) {
        cell = {layerSize - 1, 1, place, left};
    } else {
        const int size = fit == Fit::WholeTiles ? layerSize : std::min(layerSize, left);
        cell = {0, size, place, size};
    }
    return true;
}

int LengthOf(int layerSize, int length, Fit fit) {
    if (length < 0) {
        return layerSize;
    }
    return fit == Fit::Percent ? layerSize * length / 100 : length;
}

void Cover(Graphics& g, const ImageList& images, const LayerState& state, Fit fitX, Fit fitY,
           float x, float y, int w, int h) {
    if (state.kind != LayerState::FilledRect && state.kind < 0) {
        return;
    }
    Image* image = state.kind >= 0 ? &images.Get(state.kind) : nullptr;
    for (Cell row; NextCell(row, state.height, LengthOf(state.height, h, fitY), fitY);) {
        for (Cell column; NextCell(column, state.width, LengthOf(state.width, w, fitX), fitX);) {
            LayerState part = state;
            part.sourceX += column.source;
            part.sourceY += row.source;
            part.width = column.sourceSize;
            part.height = row.sourceSize;
            part.x += column.place;
            part.y += row.place;
            DrawLayerState(g, part, image, x, y, IntPoint{column.size, row.size});
        }
    }
}

// Where the three parts of a bar lie along it.
struct Bar {
    int first, middle, middleSize, last;
};

Bar MakeBar(int length, int start, int firstSize, int lastSize) {
    if (start < 0) {
        return {start, start + firstSize, length, length};
    }
    const int whole = std::max(length, firstSize + lastSize);
    return {0, firstSize, whole - firstSize - lastSize, whole - lastSize};
}

// The parts of a bar or frame: layers or frames of an animation.
class Parts {
  public:
    Parts(Graphics& graphics, const Animation& whole, int time, int firstLayer, float left,
          float top)
        : g(graphics), animation(whole), t(time), layer(firstLayer), x(left), y(top) {}

    IntRect Rect(int part) const {
        return layer == Animation::AllLayers ? animation.GetFrameBounds(t + part)
                                             : animation.GetLayerRect(t, layer + part);
    }

    // Covers w by h units from (left, top) on; -1 stands for the part's own size.
    void Draw(int part, int left, int top, int w, int h) const {
        const IntRect rect = Rect(part);
        const auto cover = [&](LayerState state) {
            state.x += left - rect.x;
            state.y += top - rect.y;
            const int width = w < 0 ? -1 : std::max(0, w - rect.width + state.width);
            const int height = h < 0 ? -1 : std::max(0, h - rect.height + state.height);
            Cover(g, animation.GetImages(), state, Fit::Tiles, Fit::Tiles, x, y, width, height);
        };
        if (layer != Animation::AllLayers) {
            cover(animation.GetLayerState(t, layer + part));
            return;
        }
        for (const LayerState& state : animation.GetFrameStates(t + part)) {
            cover(state);
        }
    }

    // Three parts from `part` on, side by side.
    void DrawRow(int part, int top, int w, int h) const {
        const IntRect left = Rect(part);
        const Bar bar = MakeBar(w, left.x, left.width, Rect(part + 2).width);
        Draw(part + 1, bar.middle, top, bar.middleSize, h);
        Draw(part, bar.first, top, -1, h);
        Draw(part + 2, bar.last, top, -1, h);
    }

  private:
    Graphics& g;
    const Animation& animation;
    const int t;
    const int layer;
    const float x;
    const float y;
};

}  // namespace

void DrawFitted(Graphics& g, const Animation& animation, int t, int layer, Fit fitX, Fit fitY,
                float x, float y, int w, int h) {
    Cover(g, animation.GetImages(), animation.GetLayerState(t, layer), fitX, fitY, x, y, w, h);
}

void DrawFrameTiled(Graphics& g, const Animation& animation, int t, float x, float y,
                    int widthPercent, int heightPercent) {
    for (int layer = 0; layer < animation.GetLayerCount(); ++layer) {
        DrawFitted(g, animation, t, layer, Fit::Percent, Fit::Percent, x, y,
                   std::max(widthPercent, 0), std::max(heightPercent, 0));
    }
}

void DrawThreeSliceH(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                     int w) {
    Parts(g, animation, t, layer, x, y).DrawRow(0, 0, w, -1);
}

void DrawThreeSliceV(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                     int h) {
    const Parts parts(g, animation, t, layer, x, y);
    const IntRect top = parts.Rect(0);
    const Bar bar = MakeBar(h, top.y, top.height, parts.Rect(2).height);
    parts.Draw(1, 0, bar.middle, -1, bar.middleSize);
    parts.Draw(0, 0, bar.first, -1, -1);
    parts.Draw(2, 0, bar.last, -1, -1);
}

void DrawNineSlice(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                   int w, int h) {
    const Parts parts(g, animation, t, layer, x, y);
    const IntRect top = parts.Rect(0);
    const Bar bar = MakeBar(h, top.y, top.height, parts.Rect(6).height);
    parts.DrawRow(3, bar.middle, w, bar.middleSize);
    parts.DrawRow(0, bar.first, w, -1);
    parts.DrawRow(6, bar.last, w, -1);
}

}  // namespace heron
