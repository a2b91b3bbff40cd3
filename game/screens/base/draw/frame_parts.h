#pragma once

#include "framework/animation/animation.h"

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

// A frame that is made smaller as a whole when it is larger than the box. (x, y) is the middle of
// its lower edge.
void DrawInBox(Graphics& g, const Animation& picture, int frame, float x, float y, int width,
               int height);

}  // namespace heron
