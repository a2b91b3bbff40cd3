#pragma once

#include <array>
#include <memory>
#include <variant>
#include <vector>

#include "game/characters/gauge.h"
#include "game/characters/map/facility.h"
#include "game/characters/map/plate.h"
#include "game/data/balloon.h"

namespace heron {

struct Action;
struct Shop;

// One person on the map: a guest or somebody of the staff. People owns all of them; everybody else
// keeps a Link.
//
// A person does one thing after the other: the actions in his queue (see namespace act), each for
// as many ticks as it takes. When the queue is empty he decides what comes next, guests as told in
// guest.h, staff as in staff.h. His activity says in a word what he is up to meanwhile.
class Agent : public std::enable_shared_from_this<Agent> {
  public:
    enum Group : int32_t { Staff, Guest, GroupCount };

    enum Activity : int32_t {
        OnTheWay,
        AtHome,      // not on the map
        AtStation,   // works
        Inventing,   // a dish, in the test kitchen
        AtFacility,  // a guest, with something that is not a lane
        AtLane,      // a guest on his seat
        Resting,
        StandingBy,  // the lane is full enough
        Removed,
    };

    enum Flag : int32_t {
        HasSat = 0x1,        // at a lane
        IsLeaving = 0x2,     // since he got up to go; his shift is over
        TurnedIn = 0x8,      // at a door, from the street
        HasFinished = 0x10,  // next he goes to pay
        OnErrand = 0x20,     // and comes back to his seat
        GoesToPay = 0x40,
        CameOver = 0x80,    // from an amusement
        IsCounted = 0x100,  // among the guests that entered
    };

    enum Phase : int32_t { PassingBy, InRestaurant, AtAmusement };

    // What a line is for. Only a reception has one for each.
    enum LineMode : int32_t { ToUse = 0, ToAskForSeat = 2 };

    Agent();
    ~Agent();
    Agent(Group newGroup, const CharacterRecord& record, int32_t newId);

    int32_t id = 0;
    CharacterId typeIndex = 0;
    CharacterId looks = 0;  // whose; mostly his own, see People::GiveLooks
    int32_t group = Staff;
    int32_t activity = OnTheWay;
    int32_t stateFlags = 0;

    bool IsGuest() const { return group == Guest; }
    bool HasFlag(int32_t mask) const { return (stateFlags & mask) != 0; }
    void SetFlag(int32_t mask) { stateFlags |= mask; }
    void ClearFlag(int32_t mask) { stateFlags &= ~mask; }
    CharacterRecord& Record(RecordTables& records) const { return records.characters[typeIndex]; }
    // Posts an event about him when it has never happened before, to anybody.
    void PostFirst(int event, Shop& shop, const std::string& text = {}) const;

    // Where he stands, in pixels of the map, and how he moves in this tick.
    float posX = 0;
    float posY = 0;
    float velX = 0;
    float velY = 0;
    int32_t facing = Direction::Down;
    IntPoint Position() const { return {Truncate(posX), Truncate(posY)}; }
    CellPos Cell() const { return PixelToCell(posX, posY); }

    void SetPosition(int32_t newFacing, IntPoint point);
    // True when he is there. Speed in pixels a tick; 0 = as usual, below 0 = at once.
    bool StepTowards(IntPoint point, int32_t speed = 0);
    void RecordTrail();
    // Where he is drawn: the mean of his last positions, so that he goes smoothly round corners.
    IntPoint display{};

    int32_t pose = 0;        // counts ticks for his picture
    int32_t animation = -1;  // a picture of its own for this tick, -1 = as he is

    // What he says. The balloon waits for its delay first.
    struct Speech {
        int32_t icon = -1;
        int32_t ticks = 0;
        int32_t duration = 0;
        int32_t delay = 0;

        bool IsShown() const { return icon != -1 && delay <= 0; }
        void Step();
    };
    Speech speech;
    void ShowBalloon(Balloon balloon, int32_t ticks = 20, int32_t delay = 0);

    // The queue. While an action runs, new ones come right behind it, before the older ones.
    std::vector<Action> actions;
    void QueueAction(Action action);
    void QueueWait(int32_t ticks);
    void ClearActions();
    bool RunAction(Shop& shop);  // one tick; false: he leaves the map

    // What he does now, if it is that: `guest.Doing<act::Pay>()`. Needs action.h.
    template <class Act>
    Act* Doing() {
        return std::get_if<Act>(actions.empty() ? nullptr : actions.data());
    }
    template <class Act>
    const Act* Doing() const {
        return std::get_if<Act>(actions.empty() ? nullptr : actions.data());
    }
    int32_t ActionCode() const;     // -1 = nothing
    const char* DoingText() const;  // what he is up to, in words

    // Once a tick; false: he leaves the map.
    bool Step(Shop& shop);
    bool DecideNext(Shop& shop);

    void SetActivity(int32_t value, Shop& shop);

    // The piece that he goes to or uses, and his place there. -1 = none.
    struct Reservation {
        int32_t type = -1;       // of the piece
        int32_t mode = -1;       // LineMode
        CellPos cell{};          // its lowest one
        int32_t facing = -1;     // from the piece to him
        int32_t linePos = -1;    // 0 = the next
        int32_t seatIndex = -1;  // place that he has got
        int32_t slotIndex = -1;  // place for whose line he stands
    };
    Link<Facility> target;
    Reservation reservation;
    int32_t stayMode = 0;     // 1 once he has his place at the target
    int32_t routeIndex = -1;  // the place on which he is drawn

    void SetSeat(int32_t place);  // takes a place at the target

    // A guest's visit.
    int32_t phase = PassingBy;
    int32_t guestMode = 0;      // 1 = announced: he always turns in
    Link<Facility> nextTarget;  // his seat: a lane piece, his until he has left
    int32_t wallet = 0;
    int32_t tip = -1;
    int32_t visitCount = 0;  // ticks in activity AtFacility
    int32_t idleSteps = 0;   // ticks at the lane in which he did nothing
    int32_t impatience = 0;  // grows while he sits, the faster the longer nothing happens
    int32_t patienceBonus = 0;
    int32_t fullness = 0;         // 100 a plate, up to Full
    int32_t pace = 0;             // of eating, 0 quick to 2 slow
    int32_t servedCount = 0;      // how often he has settled
    bool hasReacted = false;      // he has shown how he likes what he has now
    std::vector<bool> seenFlags;  // types that he has used in this visit
    Link<Plate> heldPlate;        // chosen, held or eaten; a cook's too
    int32_t effectTimer = 0;      // ticks until the empty plate joins the stack
    // A plate that still rides is free for others, an empty one joins the stack, any other is
    // thrown away.
    void DropPlate(Shop& shop);
    std::vector<int32_t> emptyPlates;  // the stack beside him: their colours
    DishPtr currentDish;               // that he has paid for last
    DishPtr orderedDish;
    struct Bill {
        DishPtr dish;
        int32_t liking = 0;  // only saved
        int32_t price = 0;
        int32_t loyaltyGain = 0;  // only saved
    };
    std::vector<Bill> bills;  // one a plate
    int64_t MoneySpent() const;

    // A guest's gauges and what moves them.
    int32_t wanted = 0;  // loyalty gained in this visit
    Gauge mood;          // loyalty
    Gauge meter;         // spending
    int32_t lastSale = 0;
    int32_t salePending = 0;  // ticks since, 0 = over

    // Staff.
    Link<Facility> seat;      // his station
    Link<Facility> seatPart;  // the test kitchen while he invents a dish
    int32_t stamina = 0;      // that is left
    int32_t workTick = 0;     // up to the next change of it
    int32_t restDelay = 0;    // ticks until he looks at the lane again
    DishPtr order;            // what he makes
    int32_t portionsLeft = 0;
    int32_t timeUnit = 0;  // a twelfth of the time it takes

    // How well he is, in percent: a guest has eaten, staff are rested.
    int32_t Satisfaction(const RecordTables& records) const;
    static constexpr int32_t Full = 600;
    int32_t RemainingValue() const { return Full - fullness; }  // that a guest can still eat

    int32_t tag = -1;  // a mark for scripts, only saved

    // Troubles that he has had, for logs. The first tells most: others may follow from it.
    struct StatusRow {
        int32_t action = -1;
        int32_t activity = OnTheWay;
        CellPos cell{};
    };
    std::vector<StatusRow> statusRows;
    StatusRow& AddStatusRow(int32_t action);  // with what he is up to now, and where
    std::string DescribeStatus() const;       // of the first; empty without any

  private:
    void StackPlate(Plate& plate, Shop& shop);
    void Tire(const CharacterRecord& record, bool isNight);
    void CountPose();
    void Move(Shop& shop);

    size_t insertCursor = 0;  // place in the queue for new actions while one runs
    bool isRunning = false;
    bool wasCleared = false;  // since the action that runs began
    std::array<FloatPoint, 4> trail{};
    size_t trailCount = 0;
};

}  // namespace heron
