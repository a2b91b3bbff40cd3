#pragma once

#include <cstdint>

namespace heron {

// What people and things say in a balloon above them. A thing's row chooses what guests say who
// liked it.
enum class Balloon : int32_t {
    // 0
    Nice,
    Great,
    ThatsAll,
    Done,
    NoLane,
    Yum,
    Hmm,
    NoSeat,
    IGiveUp,
    GoodNight,

    // 10
    Fun,
    Pretty,
    NoCook,
    Phew,
    Refreshed,
    Cosy,
    Tasty,
    Delicious,
    Cute,
    IDidIt,

    // 20
    OnePlease,
    NeverMind,
    Warm,
    Cool,
    NothingILike,
    Sweet,
    Clever,
    Lucky,
    Tidy,
    Quick,

    // 30
    OffToHelp,
    Farewell,
    OhNo,
    Hungry,
    New,
    Better,
    Lovely,
    Thanks,
    PlatesEaten,  // a number stands in front of its text
    NoWayIn,

    // 40
    WellDone,
    LetsGo,
    Big,
    Loud,
    Soft,
    Fresh,
    Shiny,
    Funny,
    Calm,
    Old,

    // 50
    Wow,
    Ahh,
    Welcome,
    SoFull,
    TimeToGo,
    TooDear,
    Hello,
    LastOrders,
    TooLate,

    Count
};
constexpr auto BalloonCount = static_cast<int32_t>(Balloon::Count);

struct BalloonStyle {
    const char* text;
    int32_t movement = 0;  // 0 to 4
    bool red = false;      // something is wrong
};
const BalloonStyle& StyleOf(Balloon balloon);

}  // namespace heron
