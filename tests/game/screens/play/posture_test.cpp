/*
 * Checks which picture, a pose and a frame, PostureOf picks for a person from his activity, his
 * current action and the facility he uses. Most tests set up one person by hand, put him at a
 * chosen tick of an action through Doing and compare the result. One test runs a whole world
 * instead, to watch how the pictures follow each other over time.
 */
#include "game/screens/play/posture.h"

#include <gtest/gtest.h>

#include "game/characters/action.h"
#include "game/data/pose.h"
#include "tests/game/simulation/test_world.h"

namespace heron {
namespace {

class PostureTest : public testing::Test {
  protected:
    // Facing left is what adds the 3 to many expected poses below. Poses without it, such as Swing
    // or Perform, have the same picture whatever the direction.
    PostureTest() { person.facing = Direction::Left; }

    // Of somebody who is that far into an action.
    Posture Doing(const Action& action) {
        // Replaces all earlier actions but leaves activity, seat and target alone, so those carry
        // over from one call to the next within a test. The action also stays set, and PostureOf
        // can be asked again for the same tick.
        person.actions = {action};
        return PostureOf(person, world.records);
    }

    // The caller has to hold on to the result, since the person gets only a plain pointer to it as
    // seat or target.
    std::shared_ptr<Facility> Stand(int32_t type) {
        return std::make_shared<Facility>(world.records, type, 0, CellPos{9, 9});
    }

    TestWorld world;
    const std::shared_ptr<Agent> owner =
        std::make_shared<Agent>(Agent::Guest, world.records.characters[0], 1);
    // Refers into owner and therefore has to be declared after it.
    Agent& person = *owner;
};

TEST_F(PostureTest, FollowsFromWhatGuestsDoAtTheLane) {
    person.activity = Agent::AtLane;
    EXPECT_EQ(PostureOf(person, world.records), (Posture{Pose::Sit + 3, 0}));
    struct Case {
        Action action;
        int pose, frame;
    };
    // The first number is how far the action has come. Pictures may return: TakePlate shows frame
    // 1, then 2 at tick 2, then 1 again at tick 5, and EatBowl is back at frame 0 by tick 120.
    for (const auto& [action, pose, frame] : {
             Case{act::AwaitOrder{0, true}, Pose::Sit, 10},  // looks for his plate
             {act::AwaitOrder{30, true}, Pose::Sit, 0},
             {act::AwaitOrder{30, true, 2}, Pose::Sit, 2},
             {act::TakePlate{0}, Pose::Sit, 1},
             {act::TakePlate{2}, Pose::Sit, 2},
             {act::TakePlate{5}, Pose::Sit, 1},
             {act::Settle{14}, Pose::EatSmall, 1},
             {act::Settle{75}, Pose::EatSmall, 3},
             {act::EatQuickly{32}, Pose::EatSmall, 2},
             {act::EatSlowly{12}, Pose::EatPlate, 4},
             {act::EatSlowly{21}, Pose::EatPlate, 5},
             {act::EatSlowly{83}, Pose::EatPlate, 5},
             {act::EatBowl{14}, Pose::EatBowl, 0},
             {act::EatBowl{107}, Pose::EatBowl, 2},
             {act::EatBowl{120}, Pose::EatBowl, 0},
         }) {
        EXPECT_EQ(Doing(action), (Posture{pose + 3, frame})) << action.Code() << " " << frame;
    }
}

TEST_F(PostureTest, KeepsTheWalkUnderAPictureOfItsOwn) {
    person.pose = 9;
    EXPECT_EQ(PostureOf(person, world.records), (Posture{Pose::Walk + 3, 2}));
    // The animation replaces the row and drops the direction, while the frame is still the 2 that
    // came from pose 9.
    person.animation = Pose::Hope;
    EXPECT_EQ(PostureOf(person, world.records), (Posture{Pose::Hope, 2}));
}

TEST_F(PostureTest, CooksStandStillUntilThereIsRoomOnTheLane) {
    person.group = Agent::Staff;
    person.activity = Agent::AtStation;
    for (const int32_t type : {FurnitureType::KitchenStation, FurnitureType::FastStation}) {
        const auto station = Stand(type);
        person.seat = station.get();
        // The last tick that shows the first frame of putting a plate down; the kitchen station
        // takes longer over it than the fast one.
        const int last = type == FurnitureType::KitchenStation ? 5 : 1;
        EXPECT_EQ(Doing(act::Serve{-1, 50}), (Posture{Pose::Stand + 3, 0}));
        EXPECT_EQ(Doing(act::Serve{last}), (Posture{Pose::PutOnLane + 3, 0}));
        EXPECT_EQ(Doing(act::Serve{last + 1}), (Posture{Pose::PutOnLane + 3, 1}));
    }
}

// Between two plates he has to look for the next one, which takes him a tick.
TEST_F(PostureTest, CooksDontTwitch) {
    world.isUnattended = true;
    std::map<int32_t, int> stoodFor;  // by cook, in ticks
    int works = 0;
    for (int tick = 0; tick < 6000; ++tick) {
        world.Tick();
        // The count is of ticks stood in a row. When a cook works again, 0 means he never paused
        // and 2 or more is a real rest; exactly 1 would be a single standing picture flashing
        // between two plates.
        for (const auto& cook : world.people.Staff()) {
            int& stood = stoodFor[cook->id];
            if (cook->activity != Agent::AtStation || !cook->seat || !cook->seat->IsStation()) {
                // Away from a station nothing is judged, and a pause begun before does not count
                // on his return.
                stood = 0;
            } else if (Pose::RowOf(PostureOf(*cook, world.records).pose) == Pose::Stand) {
                stood++;
            } else {
                EXPECT_NE(stood, 1) << tick;
                stood = 0;
                works++;
            }
        }
    }
    // Makes sure the check above was reached often; a shop where nobody cooks would pass it
    // otherwise.
    EXPECT_GT(works, 1000);
}

TEST_F(PostureTest, ClerksCountThePlates) {
    person.group = Agent::Staff;
    person.activity = Agent::AtStation;
    struct Case {
        int32_t tick, kind;
        int pose;
    };
    // The kind decides as much as the tick: at 30 a clerk of kind 0 stands, while at 29 one of
    // kind 2 hands something over.
    for (const auto& [tick, kind, pose] : {Case{17, 0, Pose::HandOver},
                                           {30, 0, Pose::Stand},
                                           {51, 0, Pose::Stand},
                                           {75, 0, Pose::Greet},
                                           {38, 1, Pose::Stand},
                                           {5, 2, Pose::HandOver},
                                           {13, 2, Pose::Stand},
                                           {29, 2, Pose::HandOver}}) {
        EXPECT_EQ(Doing(act::Pay{tick, kind}), (Posture{pose + 3, 0})) << tick << " " << kind;
    }
}

TEST_F(PostureTest, PeoplePlayWithThingsAndStop) {
    const auto swing = Stand(FurnitureType::Swing);
    person.target = swing.get();
    person.routeIndex = 0;
    for (const int32_t end : {100, 130}) {  // the second grows hungry
        int32_t tick = 4;
        EXPECT_EQ(Doing(act::Stay{.ticks = tick, .end = end}).pose, Pose::Stand + 3);
        int last = -1;
        // The condition itself moves the tick on and sets the action, so the body looks at the
        // same tick. The loop ends at the first tick off the swing.
        for (; Doing(act::Stay{.ticks = ++tick, .end = end}).pose == Pose::Swing;) {
            const int frame = PostureOf(person, world.records).frame;
            EXPECT_TRUE(frame == last || frame == last + 1) << tick;
            last = frame;
        }
        // Four frames make one swing, and he may leave only on the last of them. Had he never
        // swung, last would still be -1 and this would fail too.
        EXPECT_EQ(last % 4, 3) << "he gets off while it is in the air";
        // He may not stop much too early either: with an end of 100 he has to swing until tick 65
        // at least.
        EXPECT_GT(tick, end - 35);
    }

    const auto capsules = Stand(FurnitureType::CapsuleMachine);
    person.target = capsules.get();
    const Posture waits = Doing(act::Stay{.ticks = 4, .end = 60});
    EXPECT_EQ(waits.frame, 0);
    EXPECT_EQ(Doing(act::Stay{.ticks = 5, .end = 60}).pose, Pose::HandOver + 3);
    // Seven ticks before the end he is back in the very posture he waited in at tick 4.
    EXPECT_EQ(Doing(act::Stay{.ticks = 53, .end = 60}), waits);

    const auto stage = Stand(FurnitureType::SingingStage);
    person.target = stage.get();
    EXPECT_EQ(Doing(act::Stay{.ticks = 48, .end = 160, .singsWell = true}),
              (Posture{Pose::Perform, 2}));
    // Near the end the picture depends on how well he sang: frame 6 if he did, frame 5 if not.
    EXPECT_EQ(Doing(act::Stay{.ticks = 140, .end = 160, .singsWell = true}),
              (Posture{Pose::Perform, 6}));  // cheers
    EXPECT_EQ(Doing(act::Stay{.ticks = 120, .end = 160}),
              (Posture{Pose::Perform, 5}));  // is ashamed
}

// Both stand behind their guest.
TEST_F(PostureTest, StargazersAndWritersLookAtTheirThing) {
    for (const int32_t type : {FurnitureType::Telescope, FurnitureType::GuestBook}) {
        // The direction comes from the first place the facility offers, not from PostureOf.
        EXPECT_EQ(Stand(type)->Places().at(0).facing, Direction::Up) << type;
    }
}

}  // namespace
}  // namespace heron
