#include "framework/input/touch_area_options.h"

#include "framework/input/record_pool.h"

namespace heron {

std::shared_ptr<TouchAreaOptions> TouchAreaOptions::Obtain(uint32_t withFlags) {
    static RecordPool<TouchAreaOptions> pool;
    std::shared_ptr<TouchAreaOptions> options = pool.Obtain();
    options->flags = withFlags;
    return options;
}

void TouchAreaOptions::Reset() {
    flags = mask = exclusiveKinds = 0;
    cellWidth = cellHeight = 0;
    grid = Grid();
    bounds = IntRect::Null();
    data.clear();
    keys.clear();
    extraIds.clear();
    handler = nullptr;
}

}  // namespace heron
