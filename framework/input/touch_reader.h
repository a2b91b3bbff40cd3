#pragma once

#include <functional>
#include <map>

#include "framework/input/touch_snapshot.h"
#include "platform/engine/input.h"

namespace heron {

// Turns the engine's fingers into snapshots, once a frame.
class TouchReader {
  public:
    using Receiver = std::function<void(const TouchSnapshot&)>;

    // What began, moved, was cancelled or ended, each in a snapshot of its own and in this order.
    void Read(const Receiver& receiver);

    bool suspended = false;

    // For developers, three fingers end all touches; they count again once all are lifted.
    void Unlock() { locked = false; }

  private:
    struct Track {
        float x = 0, y = 0;
        float speedX = 0, speedY = 0;
    };

    TouchPoint Follow(const engine::Touch& touch);
    void SendCanceled(const Receiver& receiver);

    std::map<int, Track> tracks;  // of the fingers that are down
    bool locked = false;
};

}  // namespace heron
