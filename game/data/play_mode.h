#pragma once

#include <cstdint>

namespace heron {

// What the play screen is there for at the moment. The clock runs while the player browses.
enum class PlayMode : int32_t {
    Browse,    // look, select, inspect
    Place,     // put a new thing down
    Lay,       // lay floor or lanes between two corners
    Clear,     // take things away, open land
    Move,      // move or turn what stands there
    Follow,    // the camera glides to a person or a thing
    OpenLand,  // a plot becomes part of the shop
    Contest,   // the show
};

}  // namespace heron
