#pragma once

#include <cstdint>

namespace heron {

// What people and things say in a balloon above them. Those without a name of their own here are
// chosen by a thing's row, for guests who liked it.
enum class Balloon : int32_t {
    Nice = 0,
    Great = 1,
    ThatsAll = 2,
    Done = 3,
    NoLane = 4,
    Yum = 5,
    Hmm = 6,
    NoSeat = 7,
    IGiveUp = 8,
    GoodNight = 9,
    NoCook = 12,
    Phew = 13,
    Refreshed = 14,
    Tasty = 16,
    Delicious = 17,
    IDidIt = 19,
    OnePlease = 20,
    NeverMind = 21,
    NothingILike = 24,
    OffToHelp = 30,
    Farewell = 31,
    OhNo = 32,
    Hungry = 33,
    New = 34,
    Better = 35,
    Lovely = 36,
    Thanks = 37,
    PlatesEaten = 38,  // a number stands in front of its text
    NoWayIn = 39,
    WellDone = 40,
    LetsGo = 41,
    Ahh = 51,
    Welcome = 52,
    SoFull = 53,
    TimeToGo = 54,
    TooDear = 55,
    Hello = 56,
    LastOrders = 57,
};
constexpr int BalloonCount = 58;

struct BalloonStyle {
    const char* text;
    int32_t movement = 0;  // 0 to 4
    bool red = false;      // something is wrong
};
const BalloonStyle& StyleOf(Balloon balloon);

}  // namespace heron
