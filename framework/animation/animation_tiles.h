#pragma once

#include "framework/animation/animation.h"

// Draws parts of an animation over areas of any size: bars, panels and frames of windows. (x, y) is
// the area's left top corner; sizes are in canvas units.
namespace heron {

// How a layer covers a length that is not its own.
enum class Fit {
    Tiles = 0,       // again and again, the last one cut
    WholeTiles = 2,  // the last one stands out
    Percent = 3,     // as Tiles, with the length in percent of the layer's own
    Stretched = 4,   // once, then its last row or column of pixels
};

// Covers w by h units with one layer; -1 stands for its own size. The layer keeps its place: its
// origin is at (x, y).
void DrawFitted(Graphics& g, const Animation& animation, int t, int layer, Fit fitX, Fit fitY,
                float x, float y, int w = -1, int h = -1);
inline void DrawTiled(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                      int w = -1, int h = -1) {
    DrawFitted(g, animation, t, layer, Fit::Tiles, Fit::Tiles, x, y, w, h);
}
// Every layer of a frame, each over so many percent of its own size.
void DrawFrameTiled(Graphics& g, const Animation& animation, int t, float x, float y,
                    int widthPercent, int heightPercent);

// A bar: an end, a middle that is repeated, and the other end. A bar that is too short for its ends
// gets their length. Where the first end begins before its origin, the ends stand outside the given
// length.
//
// The three parts are layers from `layer` on, or with Animation::AllLayers frames from `t` on.
void DrawThreeSliceH(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                     int w);
void DrawThreeSliceV(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                     int h);

// The same in both directions: four corners, four edges and a middle, row by row.
void DrawNineSlice(Graphics& g, const Animation& animation, int t, int layer, float x, float y,
                   int w, int h);

}  // namespace heron
