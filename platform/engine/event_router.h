#pragma once

#include <map>
#include <string>

#include "platform/engine/overlay.h"

namespace engine {

// Leads each event of the host to the overlay or, when that leaves it, to the game's Input. A touch
// or a held key stays on the side that took its beginning.
class EventRouter {
  public:
    void Pointer(const PointerEvent& event);
    void Key(const KeyPress& press);
    void Text(const TypedText& typed);

    // During a wait inside a frame the game gets no new touches and keys.
    void SetGameWaits(bool waits) { gameWaits = waits; }

  private:
    enum class Side { Nobody, Overlay, Game };

    Side Offer(bool taken) const;
    template <typename Id>
    static Side SideOf(const std::map<Id, Side>& sides, Id id);

    std::map<int, Side> fingers;
    std::map<KeyCode, Side> keys;
    bool gameWaits = false;
};

}  // namespace engine
