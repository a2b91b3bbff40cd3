#include "game/characters/map/cell_pos.h"

namespace heron {

CellPos PixelToCell(IntPoint point) {
    // From a corner that lies left of and above every map, so that the divisions always cut towards
    // the same side.
    const IntPoint skewed = ToSkewed(point);
    const int32_t across = skewed.x + 2970;
    const int32_t down = skewed.y + 1515;
    const auto halves = [](int32_t count) {
        return (count >= 100 ? count - 100 : count - 99) >> 1;
    };
    return {halves(across / 30), halves(down / 15)};
}

}  // namespace heron
