#pragma once

#include "framework/animation/animation.h"
#include "framework/animation/animation_set.h"

namespace heron {

// Draws a frame of a picture in a size of its own: strips, edges and bars. Its parts are stretched
// to the width and height, -1 being their own. Then only so many thousandths of them are shown,
// from the left and from the top.
void DrawFramePartsScaled(Graphics& g, const Animation& picture, int frame, float x, float y,
                          int width, int height, int widthPerMille = 1000,
                          int heightPerMille = 1000);

inline void DrawFramePartsPerMille(Graphics& g, const Animation& picture, int frame, float x,
                                   float y, int widthPerMille, int heightPerMille = 1000) {
    DrawFramePartsScaled(g, picture, frame, x, y, -1, -1, widthPerMille, heightPerMille);
}

// Sheets hold a picture several times, side by side or one below the other. These draw a frame with
// what lies `step` pictures farther on. Where the sheet ends, the last two draw what the frame
// says.
void DrawFrameParts(Graphics& g, const Animation& picture, int frame, float x, float y, int step);
void DrawFramePartsStacked(Graphics& g, const Animation& picture, int frame, float x, float y,
                           int step);
void DrawFramePartStepped(Graphics& g, const Animation& picture, int frame, int part, float x,
                          float y, int step);

// A frame with all its parts out of one image, as for people in other clothes.
void DrawFramePartsOneImage(Graphics& g, const Animation& picture, int frame, Image& image, float x,
                            float y);
// Each part as it is, but on the other side of the origin.
void DrawFramePartsMirrored(Graphics& g, const Animation& picture, int frame, float x, float y);

// One number for an animation and its frame: 3 of animation 12 is 1203.
inline void DrawPacked(Graphics& g, AnimationSet& set, int code, float x, float y) {
    set.DrawAt(g, code / 100, code % 100, x, y);
}

// A frame that is made smaller as a whole when it is larger than the box. (x, y) is the middle of
// its lower edge.
void DrawInBox(Graphics& g, const Animation& picture, int frame, float x, float y, int width,
               int height);

}  // namespace heron
