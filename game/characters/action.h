#pragma once

#include <variant>
#include <vector>

#include "game/characters/map/cell_pos.h"
#include "game/data/balloon.h"

namespace heron {

class Agent;
class FieldStream;
struct Shop;

// What became of an action in this tick. Whatever it answers, it goes when it has cleared the
// queue.
enum class Progress {
    Done,   // it goes, and the next one follows in the same tick
    Lasts,  // it goes on in the next tick
    Gone,   // he leaves the map
};

// All that people do, each with what it needs:
//
//     guest.QueueAction(act::Say{Balloon::Hello});
//
// Step does one tick of it. While an action lasts it counts in its own fields, so a queue of them
// can be saved at any moment; `ticks` are those since it began.
namespace act {

// --- Walking. Points in pixels of the map; speed in pixels a tick, 0 = as usual, below 0 = at once

struct Walk {  // straight on
    IntPoint to{};
    int32_t speed = 0;

    Progress Step(Agent& person, Shop& shop);
};

enum Way : int32_t { AsHeLooks = -1, AlongRows, AlongColumns };

struct WalkRoundCorner {
    IntPoint to{};
    int32_t speed = 0;
    int32_t first = AsHeLooks;

    Progress Step(Agent& person, Shop& shop);
};

struct WalkPath {  // round whatever stands in the way
    IntPoint to{};
    int32_t speed = 0;
    int32_t snap = 0;  // see WalkWishes

    Progress Step(Agent& person, Shop& shop);
};

struct LeaveMap {
    Progress Step(Agent& person, Shop& shop);
};

struct Leave {  // the shop; see heron::Leave
    Progress Step(Agent& person, Shop& shop);
};

// --- Lines and places

struct JoinLine {           // at his target
    int32_t patience = -1;  // ticks, -1 = for ever
    int32_t delay = 0;      // until he moves up

    Progress Step(Agent& person, Shop& shop);
};

struct TakePlace {  // at his target
    int32_t place = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct DropTarget {
    Progress Step(Agent& person, Shop& shop);
};

struct DropNextTarget {
    Progress Step(Agent& person, Shop& shop);
};

// --- What he is and shows

struct SetActivity {
    int32_t activity = 0;
    bool begins = true;  // with all that belongs to it; else only the word changes

    Progress Step(Agent& person, Shop& shop);
};

struct Wait {
    int32_t ticks = 0;  // that are left
    bool resetsPose = false;

    Progress Step(Agent& person, Shop& shop);
};

struct Say {
    Balloon balloon{};
    int32_t ticks = 20;
    int32_t delay = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct AddFlags {
    int32_t flags = 0;

    Progress Step(Agent& person, Shop& shop);
};

// --- Guests

struct AskForSeat {  // at the reception; the clerk does it too
    int32_t ticks = 0;
    int32_t waited = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct Settle {
    int32_t ticks = 0;

    Progress Step(Agent& guest, Shop& shop);
};

struct SetPace {  // of eating
    int32_t pace = 0;

    Progress Step(Agent& guest, Shop& shop);
};

// His hand: it waits while the plate still rides, then moves on with each tick.
enum Hand : int32_t { Empty = -1, Waits, Lifts, Pays = 6, PutsDown };

struct TakePlate {
    int32_t hand = Waits;

    Progress Step(Agent& guest, Shop& shop);
};

struct AwaitOrder {
    int32_t ticks = 0;
    bool isKnown = false;  // to the kitchen
    int32_t hand = Empty;

    Progress Step(Agent& guest, Shop& shop);
};

struct EatQuickly {
    int32_t ticks = 0;

    Progress Step(Agent& guest, Shop& shop);
};

struct EatSlowly {
    int32_t ticks = 0;

    Progress Step(Agent& guest, Shop& shop);
};

struct EatBowl {
    int32_t ticks = 0;

    Progress Step(Agent& guest, Shop& shop);
};

struct GoToExit {  // by way of the till
    Progress Step(Agent& guest, Shop& shop);
};

struct Pay {  // the clerk does it too
    enum Plates : int32_t { Many, Some, Few };

    int32_t ticks = 0;
    int32_t plates = Many;

    Progress Step(Agent& person, Shop& shop);
};

struct Stay {  // at an amusement
    int32_t ticks = 0;
    int32_t end = -1;  // -1 = never
    int32_t pays = -1;
    int32_t reacts = -1;
    bool singsWell = false;

    Progress Step(Agent& guest, Shop& shop);
};

// --- Staff

struct Rise {  // out of the floor
    int32_t ticks = 0;

    Progress Step(Agent& employee, Shop& shop);
};

struct Sink {
    int32_t ticks = 0;

    Progress Step(Agent& employee, Shop& shop);
};

struct Cook {
    int32_t ticks = 0;
    bool isOrder = false;

    Progress Step(Agent& cook, Shop& shop);
};

struct Serve {  // a plate from his station
    int32_t ticks = 0;
    int32_t waited = 0;

    Progress Step(Agent& cook, Shop& shop);
};

struct ClearPlates {
    int32_t ticks = 0;

    Progress Step(Agent& cook, Shop& shop);
};

struct EndRest {
    int32_t ticks = 0;

    Progress Step(Agent& employee, Shop& shop);
};

struct Sparkle {  // he finds something for the new dish
    int32_t ticks = -1;
    int32_t value = 0;  // of the dish
    int32_t amount = 0;

    Progress Step(Agent& developer, Shop& shop);
};

// --- No rule queues these. A saved game may hold them, and whoever does one of them goes on

struct Turn {
    int32_t facing = Direction::Down;
    int32_t delay = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct GoToCell {  // to the piece there; see heron::GoToCell
    int32_t mode = 0;
    CellPos cell{};
    int32_t patience = -1;
    CellPos from{};  // not set: where he stands

    Progress Step(Agent& person, Shop& shop);
};

struct EnterPlaceLine {  // of a single place at his target
    int32_t place = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct AdvancePlaceLine {
    int32_t place = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct SetTargetFromCell {  // if a piece of that type stands there
    CellPos cell{};
    int32_t type = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct SetTargetItem {  // leaves a number at a place of his target
    int32_t place = 0;
    int32_t number = 0;
    int32_t value = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct ShowPicture {
    int32_t animation = -1;
    int32_t pose = 0;
    int32_t ticks = 0;  // that are left

    Progress Step(Agent& person, Shop& shop);
};

struct SetFlags {  // exactly these
    int32_t flags = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct RemoveFlags {
    int32_t flags = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct SetTag {
    int32_t tag = -1;

    Progress Step(Agent& person, Shop& shop);
};

struct ClearActions {
    Progress Step(Agent& person, Shop& shop);
};

struct StartAnew {  // without actions, on the way
    Progress Step(Agent& person, Shop& shop);
};

struct MarkA {  // nothing happens: for whoever looks for it
    Progress Step(Agent& person, Shop& shop);
};

struct MarkB {
    Progress Step(Agent& person, Shop& shop);
};

struct Unknown {  // nobody can do it, and it goes
    Progress Step(Agent& person, Shop& shop);
};

struct SetRecordState {  // of his character
    int32_t state = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct PostEvent {
    int32_t event = 0;

    Progress Step(Agent& person, Shop& shop);
};

struct RunCommand {  // of a script
    std::vector<int32_t> command{};

    Progress Step(Agent& person, Shop& shop);
};

struct ActAtCounter {  // looks at the lane; see heron::ActAtCounter
    Progress Step(Agent& guest, Shop& shop);
};

struct Store {  // a plate in his station
    int32_t ticks = 0;

    Progress Step(Agent& cook, Shop& shop);
};

struct FinishShift {
    bool atOnce = false;  // whatever else he does ends

    Progress Step(Agent& employee, Shop& shop);
};

}  // namespace act

// One thing that a person does. Saved games know it by its place in this list.
struct Action
    : std::variant<act::Walk, act::WalkRoundCorner, act::WalkPath, act::Unknown, act::Turn,
                   act::SetActivity, act::LeaveMap, act::Wait, act::ShowPicture, act::Say,
                   act::MarkA, act::MarkB, act::JoinLine, act::Leave, act::SetRecordState,
                   act::PostEvent, act::SetFlags, act::AddFlags, act::RemoveFlags,
                   act::ClearActions, act::StartAnew, act::RunCommand, act::ActAtCounter, act::Stay,
                   act::TakePlace, act::AwaitOrder, act::SetTargetItem, act::EnterPlaceLine,
                   act::AdvancePlaceLine, act::SetTag, act::GoToCell, act::TakePlate, act::Settle,
                   act::EatQuickly, act::EatSlowly, act::EatBowl, act::Cook, act::Serve, act::Store,
                   act::AskForSeat, act::Pay, act::DropTarget, act::SetPace, act::DropNextTarget,
                   act::Rise, act::Sink, act::ClearPlates, act::FinishShift, act::Sparkle,
                   act::EndRest, act::SetTargetFromCell, act::GoToExit> {
    using variant::variant;

    int32_t Code() const { return static_cast<int32_t>(index()); }
    // The same as numbers: its code and what it needs.
    void Fields(FieldStream& fields);
};

}  // namespace heron
