#pragma once

#include <cstdint>
#include <span>

#include "framework/core/maths/geometry_values.h"
#include "game/data/record_tables.h"
#include "game/screens/base/draw/map_layer.h"
#include "game/screens/base/game_pictures.h"

namespace heron {

// Where the picture of a thing is solid, of up to 64 points that are seen from `place` on the map:
// a bit for each, the first one lowest. Shadows and light are not solid.
uint64_t SolidPoints(const MapCommand& thing, IntPoint place, std::span<const IntPoint> points,
                     const RecordTables& records, const GamePictures& pictures);

}  // namespace heron
