#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <vector>

namespace heron {

// What the left and the right speaker play at a moment.
struct Frame {
    double left = 0;
    double right = 0;

    void operator+=(const Frame& other) {
        left += other.left;
        right += other.right;
    }
    Frame operator*(double volume) const { return {left * volume, right * volume}; }
    double Loudest() const { return std::max(std::abs(left), std::abs(right)); }
};
using Frames = std::vector<Frame>;

// What happens to a whole piece after its last tone was played.

// Repeats everything after so many samples, each time at `volume` of the time before.
void AddEcho(Frames& frames, size_t delay, double volume);

// A small room of wood around the players. The speakers differ in it by `width`; both together play
// the same room at any width. A piece that loops begins with what its end left there.
void AddRoom(Frames& frames, double volume, double width, bool loops);

// Presses the loudest moments down, so that all else can be louder; the loudest sample is `peak`
// then.
void Master(Frames& frames, double peak, bool loops);

}  // namespace heron
