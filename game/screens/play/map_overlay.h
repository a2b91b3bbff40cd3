#pragma once

#include "game/screens/play/map_painter.h"
#include "game/screens/play/map_scene.h"

namespace heron {

// What lies over the picture of the shop, in pixels of the map.

// What the player is about to do: marked cells, the thing or the area that he has chosen.
void DrawMarks(Graphics& g, const MapScene& scene, const MapPainter& painter);

// Money, points and hearts that rise and go.
void DrawRising(Graphics& g, const MapScene& scene);

// The arrow over what is selected, and the middle of a view that moves.
void DrawPointers(Graphics& g, const MapScene& scene);

}  // namespace heron
