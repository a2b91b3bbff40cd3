#pragma once

#include <cstdint>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "game/data/record_tables.h"
#include "game/screens/base/draw/map_layer.h"
#include "game/screens/base/game_pictures.h"

namespace heron {

// The things of one picture of the map, and how much of somebody is behind them. Holds until the
// layer changes.
class HidingThings {
  public:
    HidingThings(const MapLayer& shown, const RecordTables& itsRecords,
                 const GamePictures& itsPictures);

    // 0 when they cover only a foot or a hand, 255 when they cover half of him. Between that it
    // grows in small steps, so that nobody flickers who walks by.
    int Hide(const MapCommand& person) const;

  private:
    struct Thing {
        int32_t depth;
        IntPoint corner;
        const MapCommand* command;
    };

    const RecordTables& records;
    const GamePictures& pictures;
    std::vector<Thing> things;
};

}  // namespace heron
