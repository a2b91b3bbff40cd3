#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace heron {

class Agent;
struct Shop;

// One thing that a person does: {code, arguments..., counters}. While it lasts it counts in its own
// elements, so a queue of actions can be saved at any moment.
using Action = std::vector<int32_t>;

// The codes, and behind each what follows it in the action. t counts ticks and starts at 0.
struct Act {
    enum Code : int32_t {
        Walk,             // x, y, speed: straight on; speed 0 = as usual, below 0 = at once
        WalkRoundCorner,  // x, y, speed, 1 = along the columns first, 0 = the rows, -1 = as he
                          // looks
        WalkPath,         // x, y, speed, WalkWishes::snap: round whatever stands in the way
        Spare3,
        Turn,               // facing, 0
        SetActivity,        // activity, 1; with 0 nothing but the number changes
        LeaveMap,           //
        Wait,               // ticks, 1 = his pose begins anew
        ShowPicture,        // animation, pose, ticks
        Say,                // balloon, ticks, delay
        MarkA,              // nothing happens: for whoever looks for it
        MarkB,              //
        JoinLine,           // patience in ticks or -1, delay
        Leave,              //
        SetRecordState,     // state of his character
        PostEvent,          // event
        SetFlags,           // flags: exactly these
        AddFlags,           // flags
        RemoveFlags,        // flags
        ClearActions,       //
        StartAnew,          // clears his actions, activity 0
        RunCommand,         // command of a script
        ActAtCounter,       //
        Stay,               // t, end, pays at, reacts at, variant: at an amusement
        TakePlace,          // place at his target
        AwaitOrder,         // t, 1 = the kitchen knows, hand
        SetTargetItem,      // place, number, value
        EnterPlaceLine,     // place
        AdvancePlaceLine,   // place
        SetTag,             // value
        GoToCell,           // mode, column, row, 0, patience, from column or -1, from row
        TakePlate,          // hand
        Settle,             // t
        EatQuickly,         // t
        EatSlowly,          // t
        EatBowl,            // t
        Cook,               // t, 1 = an order
        Serve,              // t, ticks waited
        Store,              // t
        AskForSeat,         // t, ticks waited
        Pay,                // t, kind: 2 few plates, 1 some, 0 many
        DropTarget,         //
        SetPace,            // pace
        DropNextTarget,     //
        Rise,               // t
        Sink,               // t
        ClearPlates,        // t
        FinishShift,        // 1 = whatever else he does ends
        Sparkle,            // t from -1, value of the dish, amount, 0
        EndRest,            // t, 0
        SetTargetFromCell,  // column, row, type
        GoToExit,           //
        Count
    };
};

// What became of an action in this tick. Whatever it answers, it goes when it has cleared the
// queue.
enum class Progress {
    Done,   // it goes, and the next one follows in the same tick
    Lasts,  // it goes on in the next tick
    Gone,   // he leaves the map
};

struct ActionKind {
    size_t length;  // elements that it has at least
    Progress (*run)(Agent& person, Action& action, Shop& shop);
};

// What is no code is as Spare3: nobody can do it, and it goes.
const ActionKind& KindOf(int32_t code);

}  // namespace heron
