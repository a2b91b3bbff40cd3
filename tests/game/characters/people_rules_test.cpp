/*
 * Plays single rules of the shop on small test floors: how people walk, queue, run actions, eat,
 * pay, tip, grow loyal and are counted. Each test makes its own TestFloor, so changes to records,
 * state words or the map end with it. A test sets the floor up by hand, then either calls a rule
 * directly or lets the people act through RunAction, StepPersons or floor.Tick, and reads the
 * agents, records and words afterwards. Within a test the order counts, because later checks often
 * build on the pieces, flags and hours that earlier ones left behind.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "game/characters/half_above.h"
#include "game/characters/map/walk_path.h"
#include "game/characters/payments.h"
#include "game/characters/reactions.h"
#include "tests/game/characters/test_floor.h"

namespace heron {
namespace {

// Sets a guest straight onto the middle of a cell, facing up, without any walk or door. He belongs
// to floor.people, so the reference must not be used once he has left or been removed.
Agent& GuestAt(TestFloor& floor, CellPos cell, CharacterId character = 0) {
    Agent& guest = floor.people.SpawnAgent(Agent::Guest, character);
    guest.SetPosition(Direction::Up, CellCenter(cell));
    return guest;
}

// GoToCell only queues the errand; the first RunAction unfolds it into two straight walks, the
// line and the new activity. The 200 given to GoToCell must arrive as the patience of the line.
TEST(Walking, GoesAlongColumnsAndRowsWithFewTurns) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 16});
    Facility& reception = *floor.map.cells.FacilityAt({10, 12});
    GoToCell(guest, floor.shop, Agent::ToAskForSeat, reception, 200);
    guest.RunAction(floor.shop);
    ASSERT_EQ(guest.actions.size(), 4u);
    EXPECT_EQ(std::get<act::Walk>(guest.actions[0]).to, (IntPoint{-60, 390}));
    EXPECT_EQ(std::get<act::Walk>(guest.actions[1]).to, (IntPoint{0, 360}));
    EXPECT_EQ(std::get<act::JoinLine>(guest.actions[2]).patience, 200);
    EXPECT_EQ(std::get<act::SetActivity>(guest.actions[3]).activity, Agent::AtFacility);

    // Both legs must keep the slope of the grid, two across to one down. From 30, 15 the first way
    // goes 60 by 30 to 90, 45 and then -90 by 45 to 0, 90. The second way takes the same two legs
    // in the other order.
    EXPECT_EQ(CornerPoint({30, 15}, {0, 90}, true), (IntPoint{90, 45}));
    EXPECT_EQ(CornerPoint({30, 15}, {0, 90}, false), (IntPoint{-60, 60}));
}

// Both want the same reception, and the one who starts two rows nearer gets there first.
TEST(Walking, WhoeverComesSecondStandsInLine) {
    TestFloor floor;
    Facility& reception = *floor.map.cells.FacilityAt({10, 12});
    Agent& first = GuestAt(floor, {11, 13});
    Agent& second = GuestAt(floor, {11, 15});
    for (Agent* guest : {&first, &second}) {
        GoToCell(*guest, floor.shop, Agent::ToAskForSeat, reception);
        // The wait is queued behind the walk and the line. It keeps the first guest at the
        // reception, so the second cannot move up before the texts are read.
        guest->QueueWait(1000);
    }
    floor.Tick(60);
    EXPECT_STREQ(first.DoingText(), "Has fun");
    EXPECT_STREQ(second.DoingText(), "Stands in line");
}

// Sitting down may itself move the guest, so his position from before the step in which he becomes
// AtLane is what gets compared. It must be at most 3 from the seat point, or he would be seen to
// jump.
TEST(Walking, GoesAllTheWayToHisSeat) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 12});
    Facility& seat = *floor.map.cells.FacilityAt({11, 9});
    GoToCell(guest, floor.shop, Agent::ToUse, seat);
    IntPoint before = guest.Position();
    // The limit of 200 ticks turns a guest who never arrives into a failed check and not an
    // endless loop.
    for (int tick = 0; tick < 200 && guest.activity != Agent::AtLane; tick++) {
        before = guest.Position();
        floor.people.StepPersons();
    }
    EXPECT_EQ(guest.activity, Agent::AtLane);
    const IntPoint seatPoint = seat.SeatPoint();
    EXPECT_LE(std::hypot(before.x - seatPoint.x, before.y - seatPoint.y), 3);  // one step
}

// Watches a busy floor for 9000 ticks and checks every change of cell against the open sides of
// the cell that was left. Bench and stage are put in the way to make detours necessary.
TEST(Walking, NobodyWalksThroughClosedSides) {
    TestFloor floor;
    floor.map.PlaceObject(FurnitureType::Bench, 0, {9, 12}, true);
    floor.map.PlaceObject(FurnitureType::SingingStage, 0, {15, 12}, true);
    std::map<int32_t, CellPos> cells;
    int steps = 0;
    for (int tick = 0; tick < 9000; tick++) {
        floor.Tick();
        for (const std::shared_ptr<Agent>& guest : floor.people.Guests()) {
            const CellPos now = guest->Cell();
            // For a guest seen for the first time emplace stores the present cell and hands it
            // back, so he counts as not having moved. For a known guest it leaves the old cell
            // alone and returns that.
            const CellPos before = cells.emplace(guest->id, now).first->second;
            if (before != now) {
                const int side = DirectionOf(before.StepsTo(now));
                // A distance of 1 rules out steps across a corner, for which no single side could
                // be checked.
                ASSERT_EQ(before.Distance(now), 1);
                ASSERT_TRUE(floor.map.cells.At(before).IsOpen(side))
                    << before.column << ", " << before.row << ", " << side;
                ASSERT_LT(now.row, 18) << "the sea begins there";
                steps++;
            }
            cells[guest->id] = now;
        }
    }
    // Without enough steps the checks above would pass on a floor where nobody walks.
    EXPECT_GT(steps, 1000);
}

// From the kitchen there is no open way out, so he may cross the lane, but never a wall, and must
// still leave over the door cell.
TEST(Walking, WhoIsShutInClimbsOverTheLaneAndLeavesByTheDoor) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {12, 8});  // in the kitchen
    Leave(guest, floor.shop);
    CellPos last = guest.Cell();
    int climbed = 0;
    bool hasLeft = false;
    // Whether he is still there is asked before his cell is read, since the reference is of no use
    // after he has left.
    for (int tick = 0; tick < 1000 && !floor.people.Guests().empty(); tick++) {
        if (const CellPos now = guest.Cell(); now != last) {
            ASSERT_NE(floor.map.cells.GroupAt(now), FurnitureType::Wall);
            // Counts cells entered and not ticks spent, because last changes only with the cell.
            // One crossing thus gives exactly 1, however long it takes.
            climbed += floor.map.cells.GroupAt(now) == FurnitureType::Lane ? 1 : 0;
            hasLeft |= floor.map.cells.TypeAt(now) == FurnitureType::Door;
            last = now;
        }
        floor.people.StepPersons();
    }
    EXPECT_TRUE(floor.people.Guests().empty());
    EXPECT_EQ(climbed, 1);
    EXPECT_TRUE(hasLeft);
}

// Nearness is judged against the other pieces: the same stone counts as near while it stands
// alone, and no longer does once the bell stands closer to the door.
TEST(Amusements, FromTheStreetOnlyWhatIsNearADoorIsSeen) {
    TestFloor floor;
    const Facility& stone = *floor.map.PlaceObject(FurnitureType::WishingStone, 0, {8, 6}, true);
    EXPECT_TRUE(IsNearDoor(floor.shop, stone)) << "there is nothing else";
    const Facility& bell = *floor.map.PlaceObject(FurnitureType::WindBell, 0, {12, 12}, true);
    EXPECT_TRUE(IsNearDoor(floor.shop, bell));
    EXPECT_FALSE(IsNearDoor(floor.shop, stone));
}

TEST(Amusements, AFineOneMakesHungryAndACashMachineGivesMoney) {
    TestFloor floor;
    floor.words[StateWord::FacilityGuests] = 6;
    // Lets a new guest use a newly placed piece of the given quality. The quality goes into the
    // furniture record, so it holds for every piece of that type on this floor until the next call
    // changes it.
    const auto visit = [&](int32_t type, int32_t quality) -> Agent& {
        floor.records.Furniture(type).stats[FurnitureType::Quality] = {quality, quality};
        Agent& guest = GuestAt(floor, {14, 12});
        guest.phase = Agent::AtAmusement;
        guest.target = floor.map.PlaceObject(type, 0, {15, 12}, true);
        // The stay is over at 40, and 75 runs leave time for the payment at 30, the reaction at 20
        // and whatever the end of the visit sets off.
        guest.QueueAction(act::Stay{.end = 40, .pays = 30, .reacts = 20});
        for (int i = 0; i < 75; i++) {
            guest.RunAction(floor.shop);
        }
        return guest;
    };
    // The limit lies between 9 and 10: with 9 he stays at his amusement, with 10 he goes in to eat
    // and heads for the reception.
    EXPECT_EQ(visit(FurnitureType::Swing, 9).phase, Agent::AtAmusement);
    const Agent& hungry = visit(FurnitureType::Swing, 10);
    EXPECT_EQ(hungry.phase, Agent::InRestaurant);
    EXPECT_EQ(hungry.target->type, FurnitureType::Reception);

    const Agent& rich = visit(FurnitureType::CashMachine, 0);
    // GuestAt spawns character 0 unless told otherwise, hence the money of record 0 as the base.
    EXPECT_GE(rich.wallet, floor.records.characters[0].money + 1000);
}

TEST(Walking, GoesRoundTheClosedPartsOfAPiece) {
    TestFloor floor;
    // A piece that can be walked on, but not in its middle.
    FurnitureType& type = floor.records.Furniture(FurnitureType::NoteDesk);
    // The mask splits the cell into three by three parts and closes only the middle one, while the
    // sides cost nothing. The straight way from row 13 to row 10 leads through that middle, so the
    // path has to bend.
    type.sideCosts = {{{0, 0, 0, 0}}};
    type.walkMasks = {{{1, 1, 1}, {1, 0, 1}, {1, 1, 1}}};
    floor.map.PlaceObject(FurnitureType::NoteDesk, 0, {12, 11}, true);
    const std::vector<IntPoint> turns =
        FindTurns(floor.map, CellCenter({12, 13}), CellCenter({12, 10}), Direction::Up);
    // A single turn would mean that he went straight through the closed middle.
    EXPECT_GT(turns.size(), 1u);
    for (const IntPoint turn : turns) {
        EXPECT_TRUE(floor.map.cells.IsWalkableAt(turn)) << turn.x << ", " << turn.y;
    }
    EXPECT_EQ(turns.back(), CellCenter({12, 10}));

    // Before a thing he may stop, and he turns for what comes next unless it lies ahead.
    const IntPoint reception = CellCenter({10, 12});
    const IntPoint beside = CellCenter({11, 12});
    const IntPoint ahead = CellCenter({8, 12});
    const IntPoint aside = CellCenter({11, 11});
    // Walks left along row 12 to the reception and returns only the last turn, the one point in
    // which the wishes below differ.
    const auto last = [&](const WalkWishes& wishes) {
        return FindTurns(floor.map, CellCenter({14, 12}), reception, Direction::Left, wishes)
            .back();
    };
    EXPECT_EQ(last({}), reception);
    EXPECT_EQ(last({.snap = -15}), beside);
    // Seen from 11, 12 the cell 8, 12 lies straight on in the same row, so no further turn is
    // needed. The cell 11, 11 lies to the side, and there the path already ends on the next point.
    EXPECT_EQ(last({.snap = -15, .next = ahead}), beside);
    EXPECT_EQ(last({.snap = -15, .next = aside}), aside);
    EXPECT_EQ(last({.nodes = &floor.map.ways.FindPath({14, 12})}), reception);

    // Who has come off the map finds back.
    const IntPoint edge = CellCenter({0, 11});
    // Column -1 lies outside the grid, so the search must cope with a start that has no cell.
    EXPECT_EQ(FindTurns(floor.map, CellCenter({-1, 11}), edge, Direction::Up).back(), edge);
}

TEST(Actions, RunOneAfterTheOther) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 16});
    const auto run = [&] { return guest.RunAction(floor.shop); };

    // What follows a wait happens in its last tick.
    guest.QueueAction(act::Wait{3});
    guest.QueueAction(act::AddFlags{Agent::OnErrand});
    guest.QueueAction(act::Say{.balloon = Balloon::Hello, .delay = 5});
    // Two of the three ticks of the wait pass here, and the flag must not be set yet. The third
    // run ends the wait and goes straight on to the actions behind it.
    EXPECT_TRUE(run() && run());
    EXPECT_FALSE(guest.HasFlag(Agent::OnErrand));
    EXPECT_TRUE(run());
    EXPECT_TRUE(guest.HasFlag(Agent::OnErrand));
    // The delay of 5 holds back the balloon but not the queue: Say is done and gone while nothing
    // is shown yet.
    EXPECT_FALSE(guest.speech.IsShown());
    EXPECT_TRUE(guest.actions.empty());

    EXPECT_STREQ(guest.DoingText(), "On the way");
    guest.QueueAction(act::AwaitOrder{});
    // The text follows the action at the head of the queue, even before that action has run for
    // the first time.
    EXPECT_STREQ(guest.DoingText(), "Waits for a plate");
    guest.ClearActions();

    // What an action adds comes before what was there.
    guest.QueueAction(act::WalkRoundCorner{.to = {0, 420}, .first = act::AlongColumns});
    guest.QueueAction(act::SetTag{7});
    run();
    // The walk round the corner is replaced by two plain walks, to the corner and on to 0, 420.
    // Both have to stand before the tag, or he would be tagged before he arrives.
    ASSERT_EQ(guest.actions.size(), 3u);
    EXPECT_EQ(std::get<act::Walk>(guest.actions[1]).to, (IntPoint{0, 420}));
    EXPECT_EQ(std::get<act::SetTag>(guest.actions[2]).tag, 7);

    // Half turns go by way of a side.
    guest.ClearActions();
    guest.facing = Direction::Up;
    guest.QueueAction(act::Turn{Direction::Down});
    run();
    // Up to Down shows Right first and needs three runs in all, so a person never flips round in
    // one tick.
    EXPECT_EQ(guest.facing, Direction::Right);
    run();
    run();
    EXPECT_EQ(guest.facing, Direction::Down);

    // Nobody can do this; the next action is carried out all the same.
    guest.QueueAction(act::Unknown{});
    guest.QueueAction(act::LeaveMap{});
    // The runs above returned true while he stayed on the map; here the unknown action is logged
    // and skipped, and LeaveMap behind it makes the run return false.
    EXPECT_FALSE(run());
    EXPECT_NE(floor.index.Log().find("cannot do 3"), std::string::npos);
}

// The tag shows who has got the place: SetTag stands behind EnterPlaceLine, so it stays at -1
// until its owner is let in.
TEST(Actions, APlaceHasALineOfItsOwn) {
    TestFloor floor;
    Facility& machine = *floor.map.PlaceObject(28, 0, {12, 11}, true);
    Agent& second = GuestAt(floor, {12, 13});
    Agent& first = GuestAt(floor, {11, 13});  // whoever came last moves first
    for (Agent* guest : {&first, &second}) {
        guest->target = &machine;
        guest->QueueAction(act::EnterPlaceLine{0});
        guest->QueueAction(act::SetTag{1});
        guest->QueueWait(1000);
    }
    floor.Tick(100);
    EXPECT_EQ(first.tag, 1);
    EXPECT_EQ(second.tag, -1);
    EXPECT_TRUE(first.StepTowards(machine.PlacePoint(0)));
    // With the first one gone the place is free, and 20 ticks must be enough for the second to
    // take it.
    floor.people.RemovePerson(first);
    floor.Tick(20);
    EXPECT_EQ(second.tag, 1);
}

TEST(Actions, HomeTakesFortyOneTicks) {
    TestFloor floor;
    floor.Tick(100);
    Agent& cook = *floor.StaffAt(FurnitureType::KitchenStation);
    // The plate is put down before the shift ends, so that the 41 ticks hold nothing but the way
    // home.
    cook.DropPlate(floor.shop);
    floor.words[StateWord::Phase] = Closing;
    FinishShift(cook, floor.shop, true);
    EXPECT_EQ(floor.TickUntil([&] { return cook.activity == Agent::AtHome; }), 41);
}

// The guest is bound for the piece at 12, 7, but the plate starts on the neighbouring cell 11, 7
// and has to ride up to him.
TEST(Guests, APlateIsLiftedOffTheSecondHalfOfTheirPiece) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {12, 6});
    guest.nextTarget = floor.map.cells.FacilityAt({12, 7});
    Plate& plate = floor.map.lanes.MakePlate(floor.dishes.Find(-1), Plate::New, Plate::HasFood);
    floor.map.lanes.PutOnLane(plate, *floor.map.cells.FacilityAt({11, 7}), 6);
    guest.heldPlate = &plate;
    guest.QueueAction(act::TakePlate{});
    int ticks = 0;
    // The lane moves before the guest looks, and the tick in which he takes the plate is counted
    // too. Turning the two calls round could shift the 16; a result of 50 would mean that he never
    // took it.
    for (; plate.state == Plate::Riding && ticks < 50; ticks++) {
        floor.map.lanes.Tick();
        guest.RunAction(floor.shop);
    }
    EXPECT_EQ(ticks, 16);
}

TEST(Guests, PayForWhatTheyLike) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 16});
    const auto dish = std::make_shared<Dish>();
    CharacterRecord& record = guest.Record(floor.records);
    dish->rows[0] = {{.ingredient = -1}};
    // This is a reference into the dish, so liking++ below changes what PayForDish reads in the
    // next round.
    int32_t& liking = dish->likings[record.LookIndex()];

    // Price 300 by liking 1 to 6, in tens.
    const std::array<int32_t, 6> prices = {180, 240, 300, 340, 390, 450};
    for (const int32_t price : prices) {
        liking++;
        // The purse is filled up again each round, because the six prices add up to 1900 and an
        // empty purse would cut the later ones short.
        const int32_t wallet = guest.wallet = 2000;
        PayForDish(guest, floor.shop, dish);
        EXPECT_EQ(wallet - guest.wallet, price) << liking;
    }
    // The same payments are booked in several places: dishes and money of the shop, the bills of
    // the guest and the day's takings of the dish. They must never drift apart.
    EXPECT_EQ(floor.words[StateWord::OpenDishes], 6);
    EXPECT_EQ(guest.MoneySpent(), floor.words[StateWord::OpenMoney]);
    EXPECT_EQ(dish->dayMoney, guest.MoneySpent());

    // He still likes the dish at 450 but has only 100. He gives what he has, and the purse stops
    // at 0 and does not go below it.
    guest.wallet = 100;
    PayForDish(guest, floor.shop, dish);
    EXPECT_EQ(guest.wallet, 0);
}

TEST(Guests, PayTheWholeFeeAsLongAsTheyHaveIt) {
    TestFloor floor;
    const Facility& machine = *floor.map.PlaceObject(28, 0, {15, 8}, true);
    Agent& guest = GuestAt(floor, {11, 16});
    CharacterRecord& record = guest.Record(floor.records);
    ASSERT_EQ(machine.Stat(FurnitureType::Fee), 520);
    // Sets both the usual money of the character and what this guest has left in his purse, since
    // a fee can depend on either.
    const auto fee = [&](int32_t money, int32_t wallet) {
        record.money = money;
        guest.wallet = wallet;
        return FeeOf(guest, floor.shop, machine);
    };
    // Much more money does not raise the fee of 520, while a purse of 300 caps it at 300.
    EXPECT_EQ(fee(1000, 1000), 520);
    EXPECT_EQ(fee(60000, 60000), 520);
    EXPECT_EQ(fee(1000, 300), 300);
    // The flag stays in the record, so this has to come after the checks for ordinary guests. With
    // it the fee rises from 520 to 780, and the purse still sets the limit.
    record.flags |= CharacterRecord::Premium;
    EXPECT_EQ(fee(2600, 2600), 780);
    EXPECT_EQ(fee(2600, 600), 600);
}

// Draws 2000 times for the same guest, who has one bill of 1990. A tip of -1 stands for none; any
// other lies between 90 and 190 and is a multiple of ten.
TEST(Guests, TipWhenTheyArePleased) {
    constexpr int Guests = 2000;
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 16});
    guest.bills.push_back({.dish = nullptr, .price = 1990});
    const auto countTips = [&](int32_t pleased, int32_t loyalty) {
        guest.wanted = pleased;
        guest.Record(floor.records).loyalty = loyalty;
        int tips = 0;
        for (int i = 0; i < Guests; i++) {
            DecideTip(guest, floor.shop);
            tips += guest.tip != -1 ? 1 : 0;
            EXPECT_TRUE(guest.tip == -1 || (guest.tip >= 90 && guest.tip <= 190)) << guest.tip;
            EXPECT_TRUE(guest.tip == -1 || guest.tip % 10 == 0) << guest.tip;
        }
        return tips;
    };
    // A guest who is not pleased gives nothing, even at full loyalty.
    EXPECT_EQ(countTips(0, 100), 0);
    // The margins are about five times the usual scatter. With 2000 draws at one in ten that is
    // about 13 around 200, at six in ten about 22 around 1200, so chance alone hardly fails the
    // test.
    EXPECT_NEAR(countTips(1, 0), Guests / 10, 70);
    EXPECT_NEAR(countTips(1, 100), Guests * 6 / 10, 110);
}

TEST(Guests, StandInTheLineThatIsOverSoonest) {
    constexpr int Longest = 4;
    TestFloor floor;
    Facility& near = *floor.map.FacilitiesOfKind(FurnitureType::Reception).at(0);
    Agent& guest = GuestAt(floor, {11, 13});
    const auto choose = [&] {
        return ChooseReception(guest, floor.shop, Agent::ToAskForSeat, Longest);
    };
    // Puts guests in a line on paper only: target and reservation make them count, though they
    // stand elsewhere at 11, 16.
    const auto join = [&](Facility& piece, int count) {
        for (int i = 0; i < count; i++) {
            Agent& other = GuestAt(floor, {11, 16});
            other.target = &piece;
            other.reservation = {.type = piece.type, .mode = Agent::ToAskForSeat};
        }
    };
    // Three wait at the near one, which leaves room for one more. The new reception is empty and
    // wins, then at three each the near one wins again. A fourth fills the near one, a fourth
    // fills the far one, and with both full there is no choice left.
    join(near, Longest - 1);
    EXPECT_EQ(choose(), &near);
    Facility& far = *floor.map.PlaceObject(FurnitureType::Reception, near.frame, {13, 12}, true);
    EXPECT_EQ(choose(), &far);
    join(far, Longest - 1);
    EXPECT_EQ(choose(), &near);
    join(near, 1);
    EXPECT_EQ(choose(), &far);
    join(far, 1);
    EXPECT_EQ(choose(), nullptr);
}

// Two are served in the time that he needs to go round a bench.
TEST(Guests, GoALittleFartherToAFreeReception) {
    TestFloor floor;
    Facility& near = *floor.map.FacilitiesOfKind(FurnitureType::Reception).at(0);
    const Facility& far =
        *floor.map.PlaceObject(FurnitureType::Reception, Direction::Right, {13, 13}, true);
    floor.map.PlaceObject(FurnitureType::Bench, 2, {14, 12}, true);
    Agent& guest = GuestAt(floor, {12, 13});
    // The next one in line is added after the choice, so the three rounds see 0, 1 and 2 waiting.
    // Only the second person in line makes the way round worth it.
    for (const int waiting : {0, 1, 2}) {
        const Facility* chosen = ChooseReception(guest, floor.shop, Agent::ToAskForSeat, 6);
        EXPECT_EQ(chosen, waiting < 2 ? &near : &far) << waiting;
        Agent& other = GuestAt(floor, {11, 12});
        other.target = &near;
        other.reservation = {.type = near.type, .mode = Agent::ToAskForSeat};
    }
}

TEST(Guests, OfAKindLookDifferent) {
    TestFloor floor;
    std::map<int32_t, int> seen;
    for (int i = 0; i < 6; i++) {
        seen[GuestAt(floor, {11, 16}).looks]++;
    }
    // The size is checked first because seen[0] would add an entry if no guest had look 0.
    EXPECT_EQ(seen.size(), 3u);
    EXPECT_EQ(seen[0], 2);  // as on her page in the guest book
}

// Two things are kept apart here: the points in the record, which change at once, and the gauge of
// the guest, which StepGauges moves after them and which brings the rise in level.
TEST(Guests, GrowLoyalStepByStep) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 16});
    CharacterRecord& record = guest.Record(floor.records);
    record.loyalty = 10;
    record.loyaltyPoints = 20;
    ASSERT_EQ(record.LoyaltyNeed(), 30);
    const auto tick = [&](int count) {
        for (int i = 0; i < count; i++) {
            StepGauges(guest, floor.shop);
        }
    };
    // The record changes at once, the gauge over his head little by little.
    ChangeMood(guest, floor.shop, 8);
    EXPECT_EQ(record.loyaltyPoints, 28);
    EXPECT_EQ(guest.mood.points, 20);
    tick(22);
    EXPECT_GT(guest.mood.points, 20);
    EXPECT_LT(guest.mood.points, 28);
    // After 62 ticks in all the gauge has caught up and rests, which ticks at 0 shows.
    tick(40);
    EXPECT_EQ(guest.mood.points, 28);
    EXPECT_EQ(guest.wanted, 8);
    EXPECT_EQ(guest.mood.ticks, 0);

    // A full gauge raises the level, and the rest is lost.
    ChangeMood(guest, floor.shop, 9);
    // 28 and 9 would be 37 where 30 are needed, yet the level waits until the gauge has run full.
    // Then it rises by one and starts at 0, not at 7.
    EXPECT_EQ(record.loyalty, 10);
    tick(60);
    EXPECT_EQ(record.loyalty, 11);
    EXPECT_EQ(record.loyaltyPoints, 0);
    EXPECT_EQ(guest.wanted, 10);

    // At level 100 there is nothing left to fill, so the points stay at 0.
    record.loyalty = 100;
    ChangeMood(guest, floor.shop, 9);
    tick(60);
    EXPECT_EQ(record.loyaltyPoints, 0);

    // Two guests of one character fill the same gauge once.
    Agent& twin = GuestAt(floor, {11, 16});
    record.loyalty = 10;
    record.loyaltyPoints = 29;
    // One point is missing and both guests bring one. Without care each gauge would raise the
    // level when it runs full, and the character would end at 12.
    ChangeMood(guest, floor.shop, 1);
    ChangeMood(twin, floor.shop, 1);
    for (int i = 0; i < 60; i++) {
        StepGauges(guest, floor.shop);
        StepGauges(twin, floor.shop);
    }
    EXPECT_EQ(record.loyalty, 11);

    // The second of two quick changes fills the next gauge, which is longer.
    record.loyalty = 50;
    ChangeMood(guest, floor.shop, 1000);
    ChangeMood(guest, floor.shop, 1000);
    // The second call does not wait for the gauge: it settles the first rise at once, and only its
    // own rise is left for the ticks below.
    EXPECT_EQ(record.loyalty, 51);
    tick(60);
    EXPECT_EQ(record.loyalty, 52);
}

TEST(Guests, DearThingsImpressThem) {
    TestFloor floor;
    Agent& guest = GuestAt(floor, {11, 16});
    CharacterRecord& record = guest.Record(floor.records);
    record.spending = 2;
    record.loyaltyPoints = 0;
    // With spending at 2 a price of 499 leaves no impression at all, while 700 is worth 4 points.
    AwardMood(guest, floor.shop, 499);
    EXPECT_EQ(record.loyaltyPoints, 0);
    AwardMood(guest, floor.shop, 700);
    EXPECT_EQ(record.loyaltyPoints, 4);
    // The more there is, the less the rest counts: up to 20 in full, the next 10 add 5, the next
    // 30 add 15, and the last 140 add only 35.
    for (const auto& [value, rest] : std::map<int, int>{{20, 20}, {30, 25}, {60, 40}, {200, 75}}) {
        EXPECT_EQ(DiminishedValue(record, value), rest) << value;
    }

    const auto costOf = [](int32_t step) { return 20 * (step + 1); };
    // Steps cost 20, 40, 60 and so on, and each full step gives 100. 30 pays the first and a
    // quarter of the second, so 125. Starting at step 1, 70 pays the 40 and half of the 60, so
    // 150. An end at 3 leaves two steps, so 1000 gives no more than 200.
    EXPECT_EQ(PercentOfSteps(30, costOf), 125);
    EXPECT_EQ(PercentOfSteps(70, costOf, 1), 150);
    EXPECT_EQ(PercentOfSteps(1000, costOf, 1, 3), 200);

    const ValueCurve curve{100, 40};
    // The curve leaves 100 as it is and lifts 20 to 36. Prices shown to the player come from the
    // rounded forms, which end in 0.
    EXPECT_EQ(curve.Plain(100), 100);
    EXPECT_EQ(curve.Plain(20), 36);
    EXPECT_EQ(curve.ToTens(20) % 10, 0);
    EXPECT_EQ(curve.ForItem(floor.records.Furniture(FurnitureType::Swing), FurnitureType::Fee) % 10,
              0);
}

TEST(People, AreCountedInside) {
    TestFloor floor;
    // No guests may come in by themselves, or the counts below would not be exact. The 100 ticks
    // let the staff reach the floor.
    floor.walkIns = false;
    floor.Tick(100);
    EXPECT_EQ(floor.people.CountStaffOnFloor(), std::ssize(floor.people.Staff()));
    Agent& guest = GuestAt(floor, {11, 12});
    guest.nextTarget = floor.map.cells.FacilityAt({11, 9});
    guest.SetFlag(Agent::OnErrand | Agent::TurnedIn);
    guest.phase = Agent::InRestaurant;
    EXPECT_EQ(floor.people.CountPersonsOnFloor(), floor.people.CountStaffOnFloor() + 1);
    EXPECT_EQ(floor.people.CountReadyCustomers(), 1);
    // He is bound for a seat at this lane but not sitting there, so he counts as a customer of it
    // and not as seated.
    EXPECT_EQ(floor.people.CountCustomersAtChain(*guest.nextTarget, false), 1);
    EXPECT_EQ(floor.people.CountSeatedAtChain(*guest.nextTarget), 0);

    EXPECT_FALSE(People::IsFirstWaitingForPlate(floor.people.Guests()));
    // The empty queue was not enough. He needs the order action, and target is set to his seat as
    // it would be once he sits.
    guest.target = guest.nextTarget;
    guest.QueueAction(act::AwaitOrder{});
    EXPECT_TRUE(People::IsFirstWaitingForPlate(floor.people.Guests()));

    EXPECT_EQ(floor.people.SumPlacedObjectScore(), 0);
    const int32_t places = floor.map.SumForKind(FurnitureType::Thing);
    const Facility& swing = *floor.map.PlaceObject(FurnitureType::Swing, 0, {15, 12}, true);
    // A piece counts with its number of places, not as one.
    EXPECT_EQ(floor.map.SumForKind(FurnitureType::Thing), places + std::ssize(swing.Places()));
    guest.SetPosition(Direction::Up, CellCenter(swing.anchor));
    EXPECT_EQ(floor.people.SumPlacedObjectScore(),
              swing.Stat(FurnitureType::Fun) + swing.Stat(FurnitureType::Quality));

    Agent& cook = *floor.StaffAt(FurnitureType::KitchenStation);
    cook.Record(floor.records).skills[CharacterRecord::Speed] = 30;
    // A speed of 30 is worth 15 at the station, and nothing while the cook is busy inventing.
    EXPECT_EQ(ValueOfStation(*cook.seat, floor.records), 15);
    cook.activity = Agent::Inventing;
    EXPECT_EQ(ValueOfStation(*cook.seat, floor.records), 0);
}

TEST(Guests, GiveOrKeepPointsThreeTimesInARowAtMost) {
    TestFloor floor;
    EXPECT_FALSE(LuckyRoll(floor.shop));  // nobody knows of points yet
    floor.events.SetFeature(PointsFeature);
    std::string answers;
    for (int i = 0; i < 300; i++) {
        // The points change each round, so the answers cover 300 different states. Three equal
        // answers in a row are allowed, four are not, and runs of two must occur, which a plain
        // back and forth would not give.
        floor.words[StateWord::Points] = i;
        answers += LuckyRoll(floor.shop) ? 'y' : 'n';
    }
    EXPECT_EQ(answers.find("yyyy"), std::string::npos);
    EXPECT_EQ(answers.find("nnnn"), std::string::npos);
    EXPECT_NE(answers.find("yy"), std::string::npos);
    EXPECT_NE(answers.find("nn"), std::string::npos);
}

TEST(Guests, LeavePointsThatAreLostAndThatIsSaidOnce) {
    TestFloor floor;
    floor.events.SetFeature(PointsFeature);
    Agent& guest = GuestAt(floor, {11, 12});
    floor.words[StateWord::Points] = 990;
    // 990 and 9 just reach the top of 999, and nothing is lost. One more point is over it: the
    // points stay put and the event is counted, but not a second time.
    AddReputation(guest, floor.shop, 9);
    EXPECT_FALSE(floor.events.EventSeen(GameEvent::PointsLost));
    for (int i = 0; i < 2; i++) {
        AddReputation(guest, floor.shop, 1);
        EXPECT_EQ(floor.words[StateWord::Points], 999);
        EXPECT_EQ(floor.events.counts[GameEvent::PointsLost], 1);
    }
}

TEST(People, GiveEachTheirOwnId) {
    TestFloor floor;
    int32_t& next = floor.words[StateWord::NextPersonId];
    next = 6;
    GuestAt(floor, {11, 16});
    GuestAt(floor, {11, 16});
    // The two guests hold 6 and 7. Set back to 5, the counter gives out 5 and then has to pass
    // over both to 8.
    next = 5;
    EXPECT_EQ(GuestAt(floor, {11, 16}).id, 5);
    EXPECT_EQ(next, 8);
    // Near the largest int32_t the counter goes back to 0, before adding one could overflow.
    next = std::numeric_limits<int32_t>::max() - 1;
    GuestAt(floor, {11, 16});
    EXPECT_EQ(next, 0);
}

TEST(People, OneInTroubleDoesNotStopTheOthers) {
    TestFloor floor;
    Agent& broken = GuestAt(floor, {11, 16});
    Agent& other = GuestAt(floor, {11, 17});
    // The link tells whether the agent is still there; the plain reference broken must not be used
    // after the step.
    const Link<Agent> link = &broken;
    // He never took 99 plates, so paying for them throws. The other guest has to be stepped in the
    // same round nevertheless.
    broken.QueueAction(act::Pay{.plates = 99});
    broken.target = floor.map.cells.FacilityAt({10, 12});
    other.QueueAction(act::SetTag{3});
    other.QueueWait(5);
    std::string survived;
    floor.people.surviveError = [&](const std::string& where, const std::exception&) {
        survived += where;
    };
    floor.people.StepPersons();
    EXPECT_EQ(survived, "Hana in action 40 (Has the plates counted) at 11, 16");
    EXPECT_FALSE(link);
    EXPECT_EQ(other.tag, 3);
    EXPECT_NE(floor.index.Log().find("Removed Hana"), std::string::npos);

    // With no handler set the error is passed on to the caller, so it cannot vanish unseen.
    floor.people.surviveError = nullptr;  // nobody would hear of it
    Agent& next = GuestAt(floor, {11, 16});
    next.QueueAction(act::Pay{.plates = 99});
    next.target = floor.map.cells.FacilityAt({10, 12});
    EXPECT_THROW(floor.people.StepPersons(), std::exception);
}

TEST(Rating, FollowsTheShopAndTheHour) {
    TestFloor floor;
    const int32_t start = floor.rating.ComputeRating();
    // Shifts the base by whatever is missing, so the test starts from a rating of 60 whatever the
    // pieces of the test map add up to.
    floor.words[StateWord::RatingBase] += 60 - start;
    ASSERT_EQ(floor.rating.ComputeRating(), 60);
    // A day of 24 hours is spread over four weeks of six hours, with 14400 ticks to the hour. Hour
    // 15 is thus week 2 and 43200 ticks.
    const auto capacityAt = [&](int hour) {
        floor.words[StateWord::Week] = hour / 6;
        floor.words[StateWord::Ticks] = hour % 6 * 14400;
        return floor.rating.DetourCapacity();
    };
    EXPECT_EQ(capacityAt(10), 10);
    EXPECT_EQ(capacityAt(15), 12);
    EXPECT_EQ(capacityAt(23), 8);
    // The crowd stays at 2 from here on, and so does the hour set by the last call, for the checks
    // that follow.
    floor.words[StateWord::Crowd] = 2;
    EXPECT_EQ(capacityAt(10), 16);

    EXPECT_EQ(floor.rating.SecondTargetCapacity(), 2);
    floor.map.PlaceObject(FurnitureType::Carousel, 0, {15, 12}, true);
    EXPECT_GT(floor.rating.ComputeRating(), 80);
    floor.map.PlaceObject(28, 0, {15, 8}, true);
    EXPECT_GT(floor.rating.SecondTargetCapacity(), 2);
}

// The part-timer alone feeds a fifth of the guests who would like to eat. With two of him fewer
// stay hungry.
TEST(People, ASeasonFeedsAsManyAsThereAreCooks) {
    // Plays one whole season with one or two kitchen stations and returns the dishes sold.
    const auto platesOfSeason = [](int cooks) {
        TestFloor floor(4);
        if (cooks == 2) {
            floor.map.PlaceObject(FurnitureType::KitchenStation, 2, {10, 8}, true);
        }
        for (GrowthRecord& record : floor.records.growth) {
            record.seasons = {};
        }
        // Runs to the end of the season already begun, so that the one that counts is played from
        // Open to Closed in full.
        floor.TickUntilPhase(Closed);
        floor.TickUntilPhase(Open);
        floor.accounts.BeginBusinessDay(true);
        floor.TickUntilPhase(Closed);
        EXPECT_EQ(floor.guestsRemoved, 0);
        return floor.words[StateWord::OpenDishes];
    };
    const int32_t one = platesOfSeason(1);
    EXPECT_NEAR(one, 35, 10);
    // Multiplies before it divides: with 35 dishes from one cook the limit is 46, so two must sell
    // at least 47.
    EXPECT_GT(platesOfSeason(2), one * 4 / 3);
}

}  // namespace
}  // namespace heron
