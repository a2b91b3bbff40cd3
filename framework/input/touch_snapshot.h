#pragma once

#include <vector>

namespace heron {

// One finger of a snapshot. Positions are pixels of the screen from the top left.
struct TouchPoint {
    int id = 0;
    float x = 0, y = 0;
    float deltaX = 0, deltaY = 0;  // how it moves; up is positive
    float deltaTime = 0;           // seconds since it last changed
};

// What the fingers did in one frame, one snapshot for each kind of change.
struct TouchSnapshot {
    enum Kind {
        Began = 0,  // the first finger, unless another one moves
        Ended = 1,
        Moved = 2,
        Canceled = 3,
        AlsoBegan = 5,  // the others. Their ids are marked in the word, from bit 8 on
        AlsoEnded = 6,
    };

    int kind = Began;
    std::vector<TouchPoint> points;
    bool noTopOffset = false;           // the position is exact: no layer moves it
    std::vector<TouchPoint> resting{};  // also on the glass: while two fingers pinch, one may rest
};

// A snapshot as one layer sees it.
struct TouchFrame {
    static constexpr int Empty = -1;

    int state = Empty;  // the snapshot's kind
    TouchPoint first;   // moved by the layer's offset
    std::vector<TouchPoint> points;
    std::vector<TouchPoint> resting;
    bool noTopOffset = false;

    bool IsEmpty() const { return state == Empty; }
    bool IsDown() const { return state == TouchSnapshot::Began || state == TouchSnapshot::Moved; }
    void Clear() { state = Empty; }
};

}  // namespace heron
