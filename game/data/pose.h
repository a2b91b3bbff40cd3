#pragma once

#include <array>

namespace heron {

// The pictures of people. Some poses have one for each facing, in a row; the others look the same
// from everywhere.
class Pose {
  public:
    static constexpr int Count = 92;

    // The first of each row, and the single ones.
    enum Id : int {
        Transform = 0,
        Face = 1,
        Walk = 2,
        Stand = 6,
        Sit = 10,
        HandOver = 14,
        EatSmall = 18,
        EatPlate = 22,
        EatBowl = 26,
        PutOnLane = 30,
        Greet = 34,
        Shape = 50,
        Ladle = 54,
        PutAside = 58,
        ClearPlates = 74,
        Doze = 78,
        Lie = 79,
        Perform = 81,
        Hope = 82,
        Jump = 83,
        Enjoy = 84,
        Swing = 88,
        Ride = 89,
    };

    // The pose that shows this one from a facing, 0 to 3.
    static int Turned(int pose, int facing);
    // The one for people of a build: small and stooped ones eat and sit in their own way.
    static int OfBuild(int pose, int build);
    // The first pose of its row, or -1.
    static int RowOf(int pose);
    // Ticks that each frame stays.
    static int TicksPerFrame(int pose);
};

}  // namespace heron
