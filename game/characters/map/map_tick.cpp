/*
 * Moves the map on with time: counters, the street, building work, signs, doors, seasons and
 * light. TickPieces hands busy pieces to TickPiece, which calls Finish when the building time runs
 * out; Finish queues the piece until TakeFinished collects it. Much of the timing lies in the
 * counters of words, which several methods share, as Finish and RemindOfWorkers do with
 * JobRefresh.
 */
#include <algorithm>
#include <utility>

#include "framework/core/maths/motion_curve.h"
#include "game/characters/map/map_grid.h"
#include "game/data/furniture_type.h"
#include "game/data/furniture_use.h"
#include "game/data/game_tables.h"
#include "game/data/notices.h"

namespace heron {

namespace {

// Signs over pieces stay for so many ticks.
constexpr int32_t ShortMark = 20;
constexpr int32_t LongMark = 40;

constexpr int32_t WorkerReminder = 200;  // ticks
constexpr int32_t DoorOpen = 40;

// Goes back to 0 instead of reaching the largest number, so adding 1 cannot overflow.
void CountUp(int32_t& counter) {
    counter = (counter + 1) % std::numeric_limits<int32_t>::max();
}

}  // namespace

void MapGrid::BeginTick() {
    CountUp(words[StateWord::ColourTick]);
    CountUp(words[StateWord::LaneTick]);
    int32_t& refresh = words[StateWord::LinkRefresh];
    // A value of 0 means that nothing is due; the reset runs once, on the step from 1 to 0.
    if (refresh > 0 && --refresh == 0) {
        lanes.ResetFacilityLinks(pieces.All());
    }
    // In a crowd the entrances come free twice as fast: a patience of 100 lasts 50 ticks.
    const int32_t haste = words[StateWord::Crowd] > 0 ? 2 : 1;
    for (AreaNode& node : areaNodes) {
        node.patience = std::max(0, node.patience - haste);
    }
}

void MapGrid::StepStreet() {
    if (passerCountdown > 0) {
        passerCountdown--;
        return;
    }
    // Makes sure that front() exists. Its number seeds a source of its own for the next wait, so
    // the street draws nothing from random, and a loaded game goes on with the same waits.
    passersBy.resize(std::max<size_t>(passersBy.size(), 1));
    CountUp(passersBy.front());
    // The chance of the rules is theirs.
    passerCountdown = 40 + RandomSource(passersBy.front()).NextInt(40);
}

void MapGrid::RemindOfWorkers() {
    int32_t& wait = words[StateWord::JobRefresh];
    // Runs through on the 200th call after a reminder, or on the 80th after Finish has set the
    // wait for a new piece that needs a cook.
    if (--wait >= 1) {
        return;
    }
    wait = WorkerReminder;
    for (const std::shared_ptr<Facility>& piece : pieces.All()) {
        if (piece->Record().NeedsOwnCook() && piece->IsFinished() && !piece->worker) {
            piece->StartMark(Balloon::NoCook, LongMark, false);
        }
    }
}

void MapGrid::TickPieces(std::span<const IntPoint> walkers) {
    for (const std::shared_ptr<Facility>& piece : pieces.All()) {
        if (piece->IsBusy()) {
            TickPiece(*piece, walkers);
        }
    }
}

void MapGrid::TickPiece(Facility& piece, std::span<const IntPoint> walkers) {
    // Finished pieces are not counted down, so Finish runs once, on the step to 0.
    if (!piece.IsFinished() && --piece.buildTicks == 0) {
        Finish(piece);
        piece.StartMark(Balloon::Done, ShortMark, true);
        RefreshRect(piece.Footprint(), {});
        if (piece.Record().HasFlag(FurnitureType::ForGuests)) {
            events.PostFirst(GameEvent::FirstThing, piece.Record().name);
        }
    }
    for (Facility::Mark* mark : {&piece.markA, &piece.markB}) {
        // Compares before it counts: a mark of 20 ticks is cleared on the 21st pass.
        if (mark->icon && mark->elapsed++ >= mark->duration) {
            *mark = {};
        }
    }
    if (piece.type == FurnitureType::Door) {
        SwingDoor(piece, walkers);
    } else if (piece.type == FurnitureType::FestiveLights && piece.frame != 0) {
        // Changes between 1 and 2 after 8 ticks: tick 7 gives 1, tick 8 gives 2, tick 16 gives 1.
        // Frame 0 is left alone, so lights that are off stay off.
        piece.frame = words[StateWord::ColourTick] / 8 % 2 + 1;
    }
}

void MapGrid::SwingDoor(Facility& door, std::span<const IntPoint> walkers) const {
    for (Facility::Swing& swing : door.swings) {
        swing.open = std::clamp(swing.open + swing.change, 0, DoorOpen);
        // A fully open swing turns round and then loses 1 a tick. While somebody stands in the
        // door, the end of this method sets change back to 1, and the clamp holds it at 40.
        swing.change = swing.open == DoorOpen ? -1 : swing.change;
    }
    std::erase_if(door.swings, [](const Facility::Swing& swing) { return swing.open <= 0; });

    const int32_t phase = words[StateWord::Phase];
    const bool isUsed = (phase == Open || phase == Closing) &&
                        std::ranges::any_of(walkers, [&](const IntPoint& walker) {
                            return door.Covers(PixelToCell(walker));
                        });
    if (!isUsed) {
        return;
    }
    if (door.swings.empty()) {
        door.swings.emplace_back();
    } else {
        door.swings.front().change = 1;
    }
}

void MapGrid::UpdateFacilityTiers() {
    for (const std::shared_ptr<Facility>& piece : pieces.All()) {
        const int32_t tier = GameTables::SizeTier(piece->Stat(FurnitureType::Quality));
        if (tier > piece->tier && piece->IsFinished()) {
            const IntPoint center = piece->Center();
            notices.AddFallingEffect(center.x, center.y, 0, 0.5f, 0, 2);
            piece->StartMark(Balloon::Better, LongMark, true);
            events.PostFirst(GameEvent::BetterThing);
        }
        // Set on a fall as well, so that a later rise is shown again.
        piece->tier = tier;
    }
}

void MapGrid::Finish(Facility& piece) {
    piece.buildTicks = 0;
    // Set here so that UpdateFacilityTiers does not take the first tier of a new piece for a rise.
    piece.tier = GameTables::SizeTier(piece.Stat(FurnitureType::Quality));
    piece.items.assign(piece.Places().size(), {0});
    finished.emplace_back(&piece);
    if (piece.Record().NeedsOwnCook()) {
        words[StateWord::JobRefresh] = 80;
    } else if (piece.Record().HasVariants()) {
        const Amusement& looks = *piece.Record().amusement;
        // With a rarity of 0, each variant is drawn alike. Otherwise the draw is between two: a
        // rarity of 20 gives variant 1 once in 20 times and variant 0 the rest.
        piece.variant = looks.rarity == 0                   ? random.NextInt(looks.variants)
                        : random.NextInt(looks.rarity) == 0 ? 1
                                                            : 0;
    }
    if (piece.Record().HasFlag(FurnitureType::ForGuests)) {
        piece.StartMark(Balloon::New, ShortMark, true);
    }
    UpdateSeason(piece);
}

// Hands each finished piece over once, since the queue is emptied; pieces removed in the meantime
// are left out.
std::vector<Facility*> MapGrid::TakeFinished() {
    std::vector<Facility*> ready;
    for (const Link<Facility>& piece : finished) {
        if (piece) {
            ready.push_back(piece.Get());
        }
    }
    finished.clear();
    return ready;
}

void MapGrid::UpdateSeason() {
    for (const std::shared_ptr<Facility>& piece : pieces.All()) {
        UpdateSeason(*piece);
    }
    MarkChanged();
}

void MapGrid::UpdateSeason(Facility& piece) const {
    const int32_t month = words[StateWord::Month];
    switch (piece.type) {
        case FurnitureType::Tree:
            piece.frame = GameCalendar::SeasonOfMonth(month);
            break;
        case FurnitureType::FestiveLights:
            // Keeps a 2 in December, so that an update does not disturb the blinking in TickPiece.
            piece.frame = month == GameCalendar::December ? std::max(piece.frame, 1) : 0;
            break;
        case FurnitureType::FlagPole:
            piece.frame = month == GameCalendar::July ? 1 : 0;
            break;
        default:
            break;
    }
}

// Pieces that are not lanes get a sign each. For a lane, the parts of the same chain that can be
// reached from beside it are struck from the list, so one cut-off stretch shows one sign.
void MapGrid::MarkUnreachable() {
    std::vector<Facility*> left = Unreachable();
    while (!left.empty()) {
        Facility& first = *left.front();
        first.StartMark(Balloon::NoWayIn, LongMark, false);
        if (!first.IsLane()) {
            left.erase(left.begin());
            continue;
        }
        const PathNodes& nodes =
            ways.FindPath(first.anchor.Neighbour(Opposite(first.SeatFacing())));
        std::erase_if(left, [&](const Facility* piece) {
            return piece->IsLane() && piece->counter->chain == first.counter->chain &&
                   IsReached(*piece, nodes);
        });
    }
}

int32_t MapGrid::LightAt(int32_t clockTime) {
    constexpr int32_t Hour = 3600;
    constexpr int32_t Dim = 128;
    const auto blend = [](int32_t darkness) {
        return MotionCurve::EaseInt(255, Dim, 100, darkness, 0);
    };
    // Darkness falls from 100 to 0 between 5 and 9 o'clock and rises again from 17 to 20. At 7 it
    // is 100 - 7200 * 100 / 14400 = 50. Multiplying first keeps the integer division from losing
    // the steps.
    if (clockTime >= 5 * Hour && clockTime < 9 * Hour) {
        return blend(100 - (clockTime - 5 * Hour) * 100 / (4 * Hour));
    }
    if (clockTime >= 17 * Hour && clockTime < 20 * Hour) {
        return blend((clockTime - 17 * Hour) * 100 / (3 * Hour));
    }
    return clockTime >= 9 * Hour && clockTime < 17 * Hour ? 255 : Dim;
}

// Reads belongsToShop, so it has to run again when the land changes, as in OpenArea. A closed shop
// follows the daylight but not below 196; otherwise it is fully lit.
void MapGrid::ApplyDaylight() {
    constexpr int32_t NightInside = 196;
    const int32_t outside = LightAt(calendar.GetClockTime());
    const bool isClosed = words[StateWord::Phase] == Closed;
    const int32_t inside = isClosed ? std::max(outside, NightInside) : 255;
    for (MapCell& cell : cells.All()) {
        cell.light = cell.belongsToShop ? inside : outside;
    }
}

}  // namespace heron
