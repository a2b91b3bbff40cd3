#include "game/screens/play/posture.h"

#include <algorithm>
#include <limits>
#include <span>

#include "game/characters/action.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"
#include "game/data/pose.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

constexpr int32_t End = std::numeric_limits<int32_t>::max();

// One after the other: each frame lasts up to a tick that no longer belongs to it.
struct Step {
    int32_t until;
    int frame;
};

int FrameAt(std::span<const Step> steps, int32_t tick) {
    for (const Step& step : steps) {
        if (tick < step.until) {
            return step.frame;
        }
    }
    return steps.back().frame;
}

constexpr bool IsWithin(int32_t tick, int32_t first, int32_t last) {
    return tick >= first && tick <= last;
}

// --- While somebody uses a thing ---

constexpr Step Napping[] = {{100, 3}, {104, 4}, {108, 5}, {116, 6}, {120, 5}, {132, 4},
                            {136, 5}, {144, 6}, {148, 5}, {160, 4}, {164, 5}, {172, 6},
                            {176, 5}, {188, 4}, {192, 5}, {200, 6}, {216, 7}, {End, 3}};

// Tries the ball, misses, and once it goes in.
constexpr Step PlayingMarbles[] = {{15, 1}, {18, 0}, {21, 1}, {24, 0}, {27, 1}, {29, 0}, {31, 1},
                                   {33, 0}, {35, 1}, {37, 0}, {39, 1}, {41, 0}, {43, 1}, {45, 0},
                                   {47, 1}, {49, 0}, {51, 1}, {55, 0}, {57, 1}, {61, 0}, {63, 1},
                                   {71, 0}, {75, 0}, {79, 1}, {99, 5}, {End, 0}};

constexpr Step DrinkingTea[] = {{21, 0}, {41, 1}, {43, 2},  {48, 3},  {53, 4}, {58, 3},
                                {63, 4}, {68, 3}, {73, 4},  {78, 3},  {83, 4}, {88, 3},
                                {93, 4}, {99, 3}, {101, 4}, {121, 5}, {End, 0}};

constexpr Step EatingIce[] = {{10, 0}, {20, 2}, {25, 1}, {30, 8}, {40, 9}, {60, 0},
                              {70, 2}, {75, 1}, {80, 8}, {90, 9}, {End, 0}};

constexpr Step Stargazing[] = {{20, 0}, {25, 8},  {40, 9},  {70, 0},  {75, 8},
                               {90, 9}, {120, 0}, {125, 8}, {140, 9}, {End, 0}};

constexpr Step EatingSnacks[] = {{10, 0}, {17, 1}, {24, 8}, {31, 1}, {38, 8}, {45, 1},
                                 {52, 8}, {59, 1}, {66, 8}, {73, 1}, {80, 8}, {End, 0}};

int SingingFrame(const act::Stay& stay) {
    const int32_t tick = stay.ticks;
    if (IsWithin(tick, 45, 104)) {
        return 2 + tick / 4 % 2;
    }
    constexpr Step Cheered[] = {{5, 0}, {45, 1}, {135, 0}, {End, 6}};
    constexpr Step Embarrassed[] = {{5, 0}, {45, 1}, {110, 4}, {135, 5}, {End, 7}};
    return stay.singsWell ? FrameAt(Cheered, tick) : FrameAt(Embarrassed, tick);
}

int ReadingFrame(int32_t tick) {
    const int32_t turned = (tick - 1) / 10;  // so that none begins as he leaves
    return turned < 4 ? turned : 4 + turned % 2;
}

constexpr int32_t TicksPerFrame = 3;  // of swings and rides

// Rides slow down before the stay ends.
bool IsMoving(const act::Stay& stay) {
    return stay.ticks < (stay.end - 20) / TicksPerFrame * TicksPerFrame;
}

// He gets on and off where the swing hangs down: at first, and after each half round.
Posture Swinging(const act::Stay& stay) {
    constexpr int32_t Start = 5, HalfRound = 4 * TicksPerFrame;
    const int32_t tick = stay.ticks - Start;
    const int32_t end = (stay.end - 20 - Start) / HalfRound * HalfRound;
    return tick >= 0 && tick < end ? Posture{Pose::Swing, tick / TicksPerFrame}
                                   : Posture{Pose::Stand, 0};
}

// Strikes, or turns a knob, again and again.
Posture Working(const Posture& before, int32_t tick, int32_t last, int restFrame) {
    if (!IsWithin(tick, 5, last)) {
        return before;
    }
    return (tick - 5) % 12 <= 5 ? Posture{Pose::HandOver, 0} : Posture{Pose::Walk, restFrame};
}

// Changes what the place at the thing says: its pose, with frame 0.
void PoseAtThing(Posture& posture, Pastime pastime, const act::Stay& stay) {
    const int32_t tick = stay.ticks;
    switch (pastime) {
        case Pastime::BuyDrink:
            if (IsWithin(tick, stay.reacts - 4, stay.reacts + 6)) {
                posture.pose = Pose::HandOver;
            }
            break;
        case Pastime::Touch:
            if (IsWithin(tick, stay.reacts, stay.reacts + 10)) {
                posture = {Pose::HandOver, 0};
            }
            break;
        case Pastime::Drum:
            posture = Working(posture, tick, 52, 0);
            break;
        case Pastime::TurnKnob:
            posture = Working(posture, tick, 52, 1);
            break;
        case Pastime::DrawMoney:
            posture = Working(posture, tick, 88, 1);
            break;
        case Pastime::LieDown:
            if (IsWithin(tick, 5, stay.pays + 5)) {
                posture.pose = Pose::Lie;
            }
            break;
        case Pastime::PlayMarbles:
            posture.frame = FrameAt(PlayingMarbles, tick);
            break;
        case Pastime::Sing:
            posture.frame = SingingFrame(stay);
            break;
        case Pastime::DrinkTea:
            posture.frame = FrameAt(DrinkingTea, tick);
            break;
        case Pastime::EatIce:
            posture.frame = FrameAt(EatingIce, tick);
            break;
        case Pastime::Read:
            posture.frame = ReadingFrame(tick);
            break;
        case Pastime::Swing:
            posture = Swinging(stay);
            break;
        case Pastime::Stargaze:
            posture.frame = FrameAt(Stargazing, tick);
            break;
        case Pastime::Ride:
            if (IsMoving(stay)) {
                posture.frame = tick / TicksPerFrame;
            }
            break;
        case Pastime::Write:
            if (IsWithin(tick, 40, 49)) {
                posture.pose = Pose::HandOver;
            }
            break;
        case Pastime::EatSnacks:
            posture.frame = FrameAt(EatingSnacks, tick);
            if (tick < 5 || tick >= 85) {
                posture.pose = Pose::Stand;
            }
            break;
    }
}

// --- At the lane. Whoever eats slowly does everything slowly ---

int SettlingFrame(int32_t tick, bool knowsThePlace) {
    constexpr Step First[] = {{15, 1}, {60, 0}, {75, 2}, {End, 3}};
    constexpr Step Again[] = {{10, 1}, {40, 0}, {50, 2}, {End, 3}};
    return knowsThePlace ? FrameAt(Again, tick) : FrameAt(First, tick);
}

int QuickEatingFrame(int32_t tick, int32_t pace) {
    constexpr std::array<std::array<Step, 4>, 3> Steps{{{{{8, 1}, {32, 0}, {40, 2}, {End, 3}}},
                                                        {{{10, 1}, {40, 0}, {50, 2}, {End, 3}}},
                                                        {{{12, 1}, {48, 0}, {60, 2}, {End, 3}}}}};
    return FrameAt(Steps.at(static_cast<size_t>(pace)), tick);
}

int SlowEatingFrame(int32_t tick, int32_t pace) {
    struct Rhythm {
        int32_t start, bite, bites;
    };
    constexpr std::array<Rhythm, 3> Rhythms{{{6, 9, 8}, {8, 12, 10}, {10, 15, 10}}};
    const Rhythm& rhythm = Rhythms.at(static_cast<size_t>(pace));
    if (tick < 2 * rhythm.start) {
        return tick < rhythm.start ? 0 : 2;
    }
    const int32_t bite = (tick - 2 * rhythm.start) / rhythm.bite;
    return bite < rhythm.bites ? 4 + bite % 2 : 0;
}

int BowlFrame(int32_t tick, int32_t pace) {
    constexpr int32_t Sips = 6;
    struct Rhythm {
        int32_t start, part, sip;
    };
    constexpr std::array<Rhythm, 3> Rhythms{{{15, 4, 17}, {18, 6, 24}, {22, 8, 32}}};
    const Rhythm& rhythm = Rhythms.at(static_cast<size_t>(pace));
    const int32_t since = tick - rhythm.start;
    if (since < 0 || since >= Sips * rhythm.sip) {
        return 0;
    }
    const int32_t part = since % rhythm.sip / rhythm.part;
    return part < 2 ? 1 + part : 0;
}

int HandFrame(int32_t hand) {
    return hand == act::Lifts || hand == act::Lifts + 1 ? 2 : 1;
}

int AwaitingFrame(const act::AwaitOrder& order) {
    if (order.hand >= act::Waits) {
        return HandFrame(order.hand);
    }
    const int32_t tick = order.ticks;
    const bool looks = tick < 1000 ? tick % 50 <= 24 : tick % 20 <= 9;  // back and forth
    return looks ? 10 : 0;
}

// --- At the reception ---

// The clerk greets, writes, counts the plates.
Posture ClerkAsked(const Posture& before, int32_t tick) {
    if (IsWithin(tick, 5, 14) || IsWithin(tick, 35, 46)) {
        return {Pose::Greet, 0};
    }
    return {IsWithin(tick, 20, 29) ? Pose::HandOver : before.pose, 0};
}

// How a clerk gives change and counts the plates: many, some or few of them.
Posture ClerkPaid(const Posture& before, const act::Pay& bill) {
    struct Course {
        std::array<int32_t, 2> givesAt;
        int32_t countsAt, ticksPerPlate, plates;
        int32_t greetsAt;
    };
    constexpr std::array<Course, 3> Courses{
        {{{8, 60}, 27, 3, 8, 75}, {{8, 45}, 27, 2, 6, 60}, {{20, 20}, 5, 2, 4, 35}}};
    const Course& course = Courses.at(static_cast<size_t>(bill.plates));
    const int32_t tick = bill.ticks;
    if (tick >= course.greetsAt) {
        return {Pose::Greet, 0};
    }
    for (const int32_t first : course.givesAt) {
        if (IsWithin(tick, first, first + 9)) {
            return {Pose::HandOver, 0};
        }
    }
    const int32_t counted = (tick - course.countsAt) / course.ticksPerPlate;
    if (tick >= course.countsAt && counted < course.plates) {
        return {counted % 2 == 0 ? int32_t{Pose::HandOver} : before.pose, 0};  // he takes a plate
    }
    return {before.pose, 0};
}

Posture GuestPays(const Posture& before, const act::Pay& bill) {
    constexpr std::array<std::array<int32_t, 2>, 3> GivesMoneyAt{{{5, 58}, {5, 43}, {19, 19}}};
    for (const int32_t first : GivesMoneyAt.at(static_cast<size_t>(bill.plates))) {
        if (IsWithin(bill.ticks, first, first + 9)) {
            return {Pose::HandOver, 0};
        }
    }
    return {before.pose, 0};
}

Posture GuestAsks(const Posture& before, int32_t tick) {
    if (IsWithin(tick, 10, 29)) {
        return {Pose::HandOver, tick / 4 % 2};
    }
    return IsWithin(tick, 51, 60) ? Posture{Pose::HandOver, 1} : before;
}

// --- In the kitchen ---

Posture Cooking(const Agent& cook, int32_t tick, const RecordTables& records) {
    const bool isLarge =
        cook.order && records.containers[cook.order->container].HasFlag(ContainerRecord::Large);
    const int pose = isLarge ? Pose::Ladle : Pose::Shape;
    const int32_t period = cook.timeUnit;
    if (tick <= 0 || period <= 0) {
        return {pose, 0};
    }
    if (tick < period) {
        return {pose, tick < period / 2 ? 0 : 1};
    }
    return {pose, (tick - period) % period < period / 2 ? 2 : 3};
}

// Between two plates his hand stays at the lane, unless it takes long until there is room.
Posture Serving(const Agent& cook, const act::Serve& serving) {
    constexpr int32_t StaysFor = 10;
    constexpr int32_t ServesFrom = 1;  // of the places at his station
    if (serving.ticks <= 0 && !cook.heldPlate) {
        return serving.waited < StaysFor
                   ? Posture{Pose::PutOnLane, cook.routeIndex == ServesFrom ? 1 : 0}
                   : Posture{Pose::Stand, 0};
    }
    const Workbench* bench = cook.seat ? cook.seat->Record().workbench : nullptr;
    return {Pose::PutOnLane, bench && serving.ticks < bench->putsAfter ? 0 : 1};
}

// What he would look like if he had nothing to do.
Posture AtRest(const Agent& person) {
    switch (person.activity) {
        case Agent::AtStation:
            return {Pose::Stand, person.pose};
        case Agent::Inventing:
            return {Pose::Shape, person.pose / 8 % 2 + 2};
        case Agent::AtLane:
            return {Pose::Sit, 0};
        case Agent::Resting: {
            constexpr Step NodsOff[] = {{12, 1}, {16, 2}, {24, 3}, {End, 2}};
            return {Pose::Doze, person.pose < 20 ? 0 : FrameAt(NodsOff, (person.pose - 20) % 28)};
        }
        case Agent::StandingBy:
            return {Pose::Doze, 0};
        default:
            return {Pose::Walk, person.pose / Pose::TicksPerFrame(Pose::Walk)};
    }
}

Posture AtThing(const Agent& person) {
    Posture posture{Pose::Walk, 0};
    const std::vector<Place>& places = person.target->Places();
    if (person.routeIndex >= 0 && static_cast<size_t>(person.routeIndex) < places.size()) {
        posture.pose = places[static_cast<size_t>(person.routeIndex)].pose;
    }
    const auto* stay = person.Doing<act::Stay>();
    if (person.target->type == FurnitureType::Bench) {
        posture.frame = FrameAt(Napping, (stay ? stay->ticks : person.visitCount) % 220);
    } else if (const Amusement* fun = person.target->Record().amusement; fun && stay) {
        PoseAtThing(posture, fun->pastime, *stay);
    }
    return posture;
}

// While he does something. `before` is what he would look like without it.
struct Acting {
    const Agent& person;
    const Posture before;
    const RecordTables& records;

    Posture operator()(const act::AwaitOrder& order) const {
        return {before.pose, AwaitingFrame(order)};
    }
    Posture operator()(const act::TakePlate& take) const {
        return {before.pose, HandFrame(take.hand)};
    }
    Posture operator()(const act::Settle& settle) const {
        return {Pose::EatSmall, SettlingFrame(settle.ticks, person.servedCount > 0)};
    }
    Posture operator()(const act::EatQuickly& meal) const {
        return {Pose::EatSmall, QuickEatingFrame(meal.ticks, person.pace)};
    }
    Posture operator()(const act::EatSlowly& meal) const {
        return {Pose::EatPlate, SlowEatingFrame(meal.ticks, person.pace)};
    }
    Posture operator()(const act::EatBowl& meal) const {
        return {Pose::EatBowl, BowlFrame(meal.ticks, person.pace)};
    }
    Posture operator()(const act::AskForSeat& ask) const {
        return person.IsGuest() ? GuestAsks(before, ask.ticks) : ClerkAsked(before, ask.ticks);
    }
    Posture operator()(const act::Pay& bill) const {
        return person.IsGuest() ? GuestPays(before, bill) : ClerkPaid(before, bill);
    }
    Posture operator()(const act::Cook& cooking) const {
        return Cooking(person, cooking.ticks, records);
    }
    Posture operator()(const act::Serve& serving) const { return Serving(person, serving); }
    Posture operator()(const act::Store& storing) const {
        return storing.ticks < 8 ? Posture{Pose::PutAside, storing.ticks / 4}
                                 : Posture{Pose::Stand, 0};
    }
    Posture operator()(const act::ClearPlates& clearing) const {
        return {Pose::ClearPlates, clearing.ticks / Pose::TicksPerFrame(Pose::ClearPlates)};
    }
    Posture operator()(const act::Sparkle& sparkle) const {
        return IsWithin(sparkle.ticks, 0, 7) ? Posture{Pose::PutAside, 1} : before;
    }
    Posture operator()(const act::EndRest& rest) const {
        return {Pose::Doze, rest.ticks < 16 ? 4 : 0};
    }
    Posture operator()(const act::Rise&) const { return {Pose::Stand, 0}; }
    Posture operator()(const act::Sink&) const { return {Pose::Stand, 0}; }
    Posture operator()(const auto&) const { return before; }
};

}  // namespace

Posture PostureOf(const Agent& person, const RecordTables& records) {
    Posture posture = AtRest(person);
    if (person.animation != -1) {
        return {person.animation, person.pose / Pose::TicksPerFrame(Pose::Walk)};
    }
    if (person.target && (person.Doing<act::Stay>() || person.activity == Agent::AtFacility)) {
        posture = AtThing(person);
    }
    // To take his place needs no time: he already looks like what he does there.
    const auto doing = std::ranges::find_if_not(person.actions, [](const Action& action) {
        return std::holds_alternative<act::TakePlace>(action);
    });
    if (doing != person.actions.end()) {
        posture = std::visit(Acting{person, posture, records}, *doing);
    }
    posture.pose = Pose::Turned(posture.pose, person.facing);
    return posture;
}

}  // namespace heron
