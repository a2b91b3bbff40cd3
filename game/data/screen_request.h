#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/data/menu_mode.h"
#include "game/data/play_mode.h"
#include "game/data/script.h"

namespace heron {

// What the rules ask the screens to do: open a window, show a place or play something. It goes by
// way of Notices.
struct ScreenRequest {
    enum What { Window, Camera, Play };

    What what = Window;
    MenuMode mode = MenuMode::Message;     // of a window
    PlayMode playMode = PlayMode::Browse;  // of the play screen
    // Ids that it needs, as the mode has them; for Place and Lay the type of furniture. The
    // camera goes to a point of the map.
    std::vector<int32_t> about{};
    std::vector<CharacterId> People() const;  // `about` of a window that has only people
    std::string text{};
    CharacterId subject{};                         // whom a conversation is about
    std::optional<ScheduledContinuation> rest{};   // runs when the window has closed
    std::optional<ScheduledContinuation> saved{};  // runs after a load, when it had not
    int32_t number = 0;                            // its own, given by Notices::OpenNotice
    bool isOpen = false;
};

}  // namespace heron
