#pragma once

#include <cstdint>

namespace heron {

// Tells how often the top window is updated in a frame, so that its updates come at their own rate,
// whatever the frame rate.
class UpdatePace {
  public:
    // Updates for this frame. Rates are a second, an update rate of -1 means one for each frame.
    // What is left over is carried to the next frame.
    int Next(int updateRate, int frameRate);

    // Updates that make up for a frame that came late: `elapsed` ms after the one before. A long
    // stop is not made up for.
    static int CatchUp(int64_t elapsed, int updateRate, int frameRate);

    // How long so many frames of the game last, 20 in a second.
    static constexpr int64_t FramesToMs(int64_t frames) { return frames * 1000 / 20; }

    void Reset() { remainder = 0; }  // for another window

  private:
    int remainder = 0;  // ms
};

}  // namespace heron
