/*
 * Advances a person by one tick and gets his next decision. Step ages his speech, stamina and
 * impatience, runs his action, and only then counts the pose and moves him, since the pose reads
 * the velocity and Move uses it up. When he has been removed or RunAction answers false, the rest
 * of the tick is dropped and the caller gets false. DecideNext hands over to the guest or staff
 * code.
 */
#include <cmath>

#include "game/characters/agent.h"
#include "game/characters/guest.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/shop.h"
#include "game/characters/staff.h"
#include "game/data/character_record.h"

namespace heron {

namespace {

// A guest grows the more impatient the longer nothing has happened to him.
int32_t ImpatienceOfTick(int32_t idleSteps) {
    constexpr std::array<int32_t, 5> Steps = {0, 101, 201, 301, 401};
    return IndexOfThreshold(Steps, idleSteps) + 1;
}

}  // namespace

void Agent::Tire(const CharacterRecord& record, bool isNight) {
    const int32_t most = record.skills[CharacterRecord::Stamina];
    const bool rests = activity == AtHome || activity == Resting || activity == StandingBy;
    if (isNight) {
        stamina = most;
        workTick = 0;
    } else if (rests && stamina < most) {
        // workTick serves both directions: here it falls to earn a point, below it rises to cost
        // one. With most at 50 it drops 25 a tick, so a point comes back every four ticks; max
        // keeps it falling when most is 1.
        workTick -= std::max(1, most / 2);
        if (workTick < 1) {
            workTick = 100;
            stamina++;
        }
    } else if (stamina > 0) {
        // From 0 it takes fifty ticks to reach 100 and cost a point.
        workTick += 2;
        if (workTick > 99) {
            workTick = 0;
            stamina--;
        }
    }
}

void Agent::CountPose() {
    if (animation != -1) {
        return;  // the action that shows a picture counts for itself
    }
    const bool moves = velX != 0 || velY != 0;
    switch (activity) {
        case OnTheWay:
        case AtStation:
            pose = moves ? pose + 1 : 0;
            break;
        case Inventing:
        case Resting:
        case StandingBy:
            pose++;
            break;
        case AtFacility:
            pose = target ? pose + 1 : 0;
            break;
        default:
            pose = 0;
    }
}

void Agent::Move(Shop& shop) {
    const CellPos before = Cell();
    constexpr float SlowestTurn = 1.243225f;  // square of a speed
    if (velX * velX + velY * velY >= SlowestTurn) {
        facing = FacingOf(FloatPoint{velX, velY}, facing);
    }
    posX += velX;
    posY += velY;
    // Velocity lasts for one tick and must be set anew for each tick in which he is to move.
    velX = 0;
    velY = 0;
    RecordTrail();
    if (IsGuest() && before != Cell() && shop.words[StateWord::Phase] == Open) {
        EnterCell(*this, shop, before);
    }
}

bool Agent::Step(Shop& shop) {
    if (activity == Removed) {
        return false;
    }
    // Cleared before RunAction, so that CountPose sees whether a picture was set in this tick.
    animation = -1;
    CharacterRecord& record = Record(shop.records);
    speech.Step();
    const bool isInside = HasFlag(TurnedIn) && !HasFlag(IsLeaving);
    if (IsGuest() && isInside && phase == InRestaurant) {
        record.hoursAway = 0;
    }
    if (effectTimer > 0 && --effectTimer == 0) {
        DropPlate(shop);
    }
    if (activity == AtLane && nextTarget && HasFlag(HasSat) && !HasFlag(IsLeaving)) {
        impatience += ImpatienceOfTick(idleSteps);
    }
    Tire(record, shop.words[StateWord::Phase] == Closed);

    if (!RunAction(shop)) {
        return false;
    }
    CountPose();
    Move(shop);
    if (salePending > 0 && ++salePending > 40) {
        salePending = 0;
    }
    StepGauges(*this, shop);
    return true;
}

bool Agent::DecideNext(Shop& shop) {
    if (IsGuest()) {
        DecideGuest(*this, shop);
        return true;
    }
    return DecideStaff(*this, shop);
}

}  // namespace heron
