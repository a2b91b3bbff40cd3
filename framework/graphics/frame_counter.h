#pragma once

namespace heron {

// Counts the drawn frames. Caches tell by it what has not been used for long.
class FrameCounter {
  public:
    static int Now() { return frame; }
    static void Next() { ++frame; }

  private:
    inline static int frame = 0;
};

}  // namespace heron
