/*
 * Runs one person's tick-level state: his queue of actions, his place and drawn position, his
 * balloon and the plate he holds. RunAction takes the front action, lets its Step work on this
 * person and the shop, and then keeps, removes or abandons it. Steps call back into QueueAction
 * and ClearActions, which share a cursor and a flag with RunAction so that the queue can change
 * under a running action. StepTowards only sets a velocity, while SetPosition moves him at once
 * and restarts the trail from which he is drawn.
 */
#include "game/characters/agent.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "framework/core/maths/deg_math.h"
#include "framework/core/values/keyed_table.h"
#include "game/characters/action.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/shop.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/small_records.h"

namespace heron {

namespace {

// Pixels a tick, for a speed of 0.
constexpr float UsualSpeed = 2.23f;

// Some actions say more than the activity to which they belong.
const char* TextOf(int32_t activity, int32_t action) {
    struct Doing {
        Action action;
        const char* text;
    };
    // Only the codes are compared, so the default fields here don't matter. An action not listed,
    // or -1 for an empty queue, falls back to the word for the activity.
    static const std::array<Doing, 9> Actions{{{act::AwaitOrder{}, "Waits for a plate"},
                                               {act::JoinLine{}, "Stands in line"},
                                               {act::TakePlate{}, "Takes a plate"},
                                               {act::Cook{}, "Makes a dish"},
                                               {act::Serve{}, "Fills the lane"},
                                               {act::Store{}, "Stores a dish"},
                                               {act::AskForSeat{}, "At the reception"},
                                               {act::Pay{}, "Has the plates counted"},
                                               {act::ClearPlates{}, "Clears away"}}};
    constexpr auto Activities = KeyedTable<Agent::Activity, const char*, Agent::Removed + 1>({
        {Agent::OnTheWay, "On the way"},
        {Agent::AtHome, "At home"},
        {Agent::AtStation, "At work"},
        {Agent::Inventing, "Invents a dish"},
        {Agent::AtFacility, "Has fun"},
        {Agent::AtLane, "At the lane"},
        {Agent::Resting, "Rests"},
        {Agent::StandingBy, "Stands by"},
        {Agent::Removed, "Gone"},
    });
    const auto found =
        std::ranges::find(Actions, action, [](const Doing& doing) { return doing.action.Code(); });
    return found != Actions.end() ? found->text : Activities.at(static_cast<size_t>(activity));
}

}  // namespace

// Defined here, like the destructor, because the header only declares Action and the queue needs
// the whole type.
Agent::Agent() = default;

Agent::Agent(Group newGroup, const CharacterRecord& record, int32_t newId)
    : id(newId),
      typeIndex(record.id),
      looks(record.id),
      group(newGroup),
      wallet(record.money),
      stamina(record.skills[CharacterRecord::Stamina]) {}

Agent::~Agent() = default;

void Agent::PostFirst(int event, Shop& shop, const std::string& text) const {
    if (!shop.events.EventSeen(event)) {
        shop.events.SetSubject(looks);
        shop.events.PostEvent(event, text);
    }
}

// A guest with a fullness of 300 out of 600 gives 50. Staff are measured against the stamina in
// their own record, not that of the character whose looks they have.
int32_t Agent::Satisfaction(const RecordTables& records) const {
    const int32_t most = records.characters[typeIndex].skills[CharacterRecord::Stamina];
    return IsGuest() ? std::min(100, fullness * 100 / Full) : SafeDiv(stamina * 100, most);
}

Agent::StatusRow& Agent::AddStatusRow(int32_t action) {
    return statusRows.emplace_back(action, activity, Cell());
}

std::string Agent::DescribeStatus() const {
    if (statusRows.empty()) {
        return {};
    }
    const auto& [action, doing, cell] = statusRows.front();
    return "in action " + std::to_string(action) + " (" + TextOf(doing, action) + ") at " +
           std::to_string(cell.column) + ", " + std::to_string(cell.row);
}

void Agent::SetPosition(int32_t newFacing, IntPoint point) {
    posX = static_cast<float>(point.x);
    posY = static_cast<float>(point.y);
    facing = newFacing;
    // Forgets the old points, so the mean is the new point alone and he isn't drawn gliding there
    // from the old one.
    trailCount = 0;
    RecordTrail();
}

// Sets the velocity for this tick without moving him, and leaves it as it was on arrival. With 3
// and 4 pixels to go and a speed of 2, the distance is 5 and the velocity 1.2 and 1.6.
bool Agent::StepTowards(IntPoint point, int32_t speed) {
    if (speed < 0) {
        SetPosition(facing, point);
        return true;
    }
    const float x = static_cast<float>(point.x) - posX;
    const float y = static_cast<float>(point.y) - posY;
    const float square = x * x + y * y;
    // Less than half a pixel counts as there, which also keeps the distance below from being zero.
    if (square < 0.25f) {
        return true;
    }
    const float distance = std::sqrt(square);
    // The last step is cut to what is left, so he doesn't overshoot.
    const float length = std::min(speed == 0 ? UsualSpeed : static_cast<float>(speed), distance);
    velX = x * length / distance;
    velY = y * length / distance;
    return false;
}

void Agent::RecordTrail() {
    std::shift_right(trail.begin(), trail.end(), 1);
    trail[0] = {posX, posY};
    trailCount = std::min(trailCount + 1, trail.size());
    float x = 0;
    float y = 0;
    for (size_t i = 0; i < trailCount; i++) {
        x += trail[i].x;
        y += trail[i].y;
    }
    x /= static_cast<float>(trailCount);
    y /= static_cast<float>(trailCount);
    // When the mean lags too far behind, he is drawn where he really is. Walking level at 2.23 a
    // tick, four points lag about 3.3 pixels, which still counts as near.
    const bool isFar = std::abs(x - posX) > 6 || std::abs(y - posY) > 3;
    display = isFar ? IntPoint{DegMath::RoundAway(posX), DegMath::RoundAway(posY)}
                    : IntPoint{DegMath::RoundAway(x), DegMath::RoundAway(y)};
}

void Agent::Speech::Step() {
    if (icon == -1) {
        return;
    }
    if (delay > 0) {
        // Ticks of delay don't count towards the duration: with a delay of 3 and a duration of 20,
        // the balloon goes at the 23rd call.
        delay--;
    } else if (++ticks >= duration) {
        icon = -1;
    }
}

void Agent::ShowBalloon(Balloon balloon, int32_t ticks, int32_t delay) {
    speech = {static_cast<int32_t>(balloon), 0, ticks, delay};
}

void Agent::QueueAction(Action action) {
    // The cursor moves on with each insertion, so new actions keep their order: if A runs before B
    // and queues X and Y, the queue becomes A, X, Y, B.
    const size_t place = isRunning ? insertCursor++ : actions.size();
    actions.insert(actions.begin() + static_cast<ptrdiff_t>(place), std::move(action));
}

void Agent::QueueWait(int32_t ticks) {
    QueueAction(act::Wait{ticks, true});
}

void Agent::ClearActions() {
    actions.clear();
    orderedDish.reset();
    // The slot of the running action is gone too, so whatever it queues after this starts at the
    // front.
    insertCursor = 0;
    wasCleared = true;
}

int32_t Agent::ActionCode() const {
    return actions.empty() ? -1 : actions.front().Code();
}

const char* Agent::DoingText() const {
    return TextOf(activity, ActionCode());
}

bool Agent::RunAction(Shop& shop) {
    while (!actions.empty()) {
        // What it does may change the queue, so it works on an action of its own.
        Action action = std::move(actions[0]);
        // Slot 0 stays in place while the action runs. A variant that was moved from keeps its
        // index, so ActionCode still answers with the running action.
        insertCursor = 1;
        wasCleared = false;
        isRunning = true;
        const Progress progress =
            std::visit([&](auto& doing) { return doing.Step(*this, shop); }, action);
        isRunning = false;
        // After a clearing, slot 0 is missing or holds a new action, so it must be neither
        // overwritten nor erased. The new actions wait for the next tick.
        if (progress == Progress::Gone || wasCleared) {
            return progress != Progress::Gone;
        }
        if (progress == Progress::Lasts) {
            actions[0] = std::move(action);
            return true;
        }
        actions.erase(actions.begin());
    }
    return true;
}

void Agent::SetActivity(int32_t value, Shop& shop) {
    pose = 0;
    animation = -1;
    // Tests the old activity, so this must come before the new one is stored.
    if (activity == AtLane) {
        DropPlate(shop);
        idleSteps = 0;
    }
    if (value == AtFacility) {
        visitCount = 0;
    }
    if (value == AtLane) {
        SetFlag(HasSat);
        ClearFlag(OnErrand);
        PostFirst(GameEvent::FirstSeated, shop);
    }
    activity = value;
}

void Agent::SetSeat(int32_t place) {
    // Kept even without a target or such a place; then only his position stays as it was.
    routeIndex = place;
    const Facility* piece = target.Get();
    if (piece && place >= 0 && place < static_cast<int32_t>(piece->Places().size())) {
        SetPosition(piece->Places()[static_cast<size_t>(place)].facing, piece->PlacePoint(place));
    }
}

void Agent::DropPlate(Shop& shop) {
    Plate* plate = heldPlate.Get();
    heldPlate = nullptr;
    effectTimer = 0;
    if (!plate) {
        return;
    }
    // Others can take it again, so it stays on the lane and only the promise is withdrawn.
    if (plate->state == Plate::Riding) {
        plate->promisedTo = nullptr;
    } else if (plate->state == Plate::Served && !plate->Has(Plate::HasFood)) {
        StackPlate(*plate, shop);
    } else {
        shop.map.lanes.Discard(*plate);
    }
}

void Agent::StackPlate(Plate& plate, Shop& shop) {
    const Dish& dish = *plate.dish;
    const ContainerRecord& container = shop.records.containers[dish.container];
    // Copies the colour first: the dish is reached through the plate, which must not be used once
    // removed.
    emptyPlates.push_back(container.plateColours.at(dish.Band()));
    shop.map.lanes.Remove(plate);
}

int64_t Agent::MoneySpent() const {
    // The 64-bit start value makes the whole sum 64 bits wide; without bills it is 0.
    return std::accumulate(bills.begin(), bills.end(), int64_t{0},
                           [](int64_t sum, const Bill& bill) { return sum + bill.price; });
}

}  // namespace heron
