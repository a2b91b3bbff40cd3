#include "game/screens/play/posture.h"

#include <gtest/gtest.h>

#include "game/data/pose.h"
#include "tests/game/simulation/test_world.h"

namespace heron {
namespace {

class PostureTest : public testing::Test {
  protected:
    PostureTest() { person.facing = Direction::Left; }

    // Of somebody who is that far into an action.
    Posture Doing(const Action& action) {
        person.actions = {action};
        return PostureOf(person, world.records);
    }

    std::shared_ptr<Facility> Stand(int32_t type) {
        return std::make_shared<Facility>(world.records, type, 0, CellPos{9, 9});
    }

    TestWorld world;
    const std::shared_ptr<Agent> owner =
        std::make_shared<Agent>(Agent::Guest, world.records.characters[0], 1);
    Agent& person = *owner;
};

TEST_F(PostureTest, FollowsFromWhatGuestsDoAtTheLane) {
    person.activity = Agent::AtLane;
    EXPECT_EQ(PostureOf(person, world.records), (Posture{Pose::Sit + 3, 0}));
    struct Case {
        Action action;
        int pose, frame;
    };
    for (const auto& [action, pose, frame] : {
             Case{{Act::AwaitOrder, 0, 1, -1}, Pose::Sit, 10},  // looks for his plate
             {{Act::AwaitOrder, 30, 1, -1}, Pose::Sit, 0},
             {{Act::AwaitOrder, 30, 1, 2}, Pose::Sit, 2},
             {{Act::TakePlate, 0}, Pose::Sit, 1},
             {{Act::TakePlate, 2}, Pose::Sit, 2},
             {{Act::TakePlate, 5}, Pose::Sit, 1},
             {{Act::Settle, 14}, Pose::EatSmall, 1},
             {{Act::Settle, 75}, Pose::EatSmall, 3},
             {{Act::EatQuickly, 32}, Pose::EatSmall, 2},
             {{Act::EatSlowly, 12}, Pose::EatPlate, 4},
             {{Act::EatSlowly, 21}, Pose::EatPlate, 5},
             {{Act::EatSlowly, 83}, Pose::EatPlate, 5},
             {{Act::EatBowl, 14}, Pose::EatBowl, 0},
             {{Act::EatBowl, 107}, Pose::EatBowl, 2},
             {{Act::EatBowl, 120}, Pose::EatBowl, 0},
         }) {
        EXPECT_EQ(Doing(action), (Posture{pose + 3, frame})) << action[0] << " " << action[1];
    }
}

TEST_F(PostureTest, KeepsTheWalkUnderAPictureOfItsOwn) {
    person.pose = 9;
    EXPECT_EQ(PostureOf(person, world.records), (Posture{Pose::Walk + 3, 2}));
    person.animation = Pose::Hope;
    EXPECT_EQ(PostureOf(person, world.records), (Posture{Pose::Hope, 2}));
}

TEST_F(PostureTest, CooksStandStillUntilThereIsRoomOnTheLane) {
    person.group = Agent::Staff;
    person.activity = Agent::AtStation;
    for (const int32_t type : {FurnitureType::KitchenStation, FurnitureType::FastStation}) {
        const auto station = Stand(type);
        person.seat = station.get();
        const int last = type == FurnitureType::KitchenStation ? 5 : 1;
        EXPECT_EQ(Doing({Act::Serve, -1, 0}), (Posture{Pose::Stand + 3, 0}));
        EXPECT_EQ(Doing({Act::Serve, last, 0}), (Posture{Pose::PutOnLane + 3, 0}));
        EXPECT_EQ(Doing({Act::Serve, last + 1, 0}), (Posture{Pose::PutOnLane + 3, 1}));
    }
}

TEST_F(PostureTest, ClerksCountThePlates) {
    person.group = Agent::Staff;
    person.activity = Agent::AtStation;
    struct Case {
        int32_t tick, kind;
        int pose, frame;
    };
    for (const auto& [tick, kind, pose, frame] : {Case{17, 0, Pose::HandOver, 0},
                                                  {30, 0, Pose::CountPlates, 1},
                                                  {51, 0, Pose::Stand, 0},
                                                  {75, 0, Pose::Greet, 0},
                                                  {38, 1, Pose::CountPlates, 1},
                                                  {5, 2, Pose::CountPlates, 0},
                                                  {13, 2, Pose::Stand, 0},
                                                  {29, 2, Pose::HandOver, 0}}) {
        const int turned = pose == Pose::CountPlates ? pose : pose + 3;
        EXPECT_EQ(Doing({Act::Pay, tick, kind}), (Posture{turned, frame})) << tick << " " << kind;
    }
}

TEST_F(PostureTest, PeoplePlayWithThingsAndStop) {
    const auto swing = Stand(FurnitureType::Swing);
    person.target = swing.get();
    person.routeIndex = 0;
    EXPECT_EQ(Doing({Act::Stay, 4, 100, 0, 0, 0}).pose, Pose::Stand + 3);
    EXPECT_EQ(Doing({Act::Stay, 30, 100, 0, 0, 0}), (Posture{Pose::Swing, 10}));
    EXPECT_EQ(Doing({Act::Stay, 90, 100, 0, 0, 0}).pose, Pose::Stand + 3);

    const auto capsules = Stand(FurnitureType::CapsuleMachine);
    person.target = capsules.get();
    const Posture waits = Doing({Act::Stay, 4, 60, 0, 0, 0});
    EXPECT_EQ(waits.frame, 0);
    EXPECT_EQ(Doing({Act::Stay, 5, 60, 0, 0, 0}).pose, Pose::HandOver + 3);
    EXPECT_EQ(Doing({Act::Stay, 53, 60, 0, 0, 0}), waits);

    const auto stage = Stand(FurnitureType::SingingStage);
    person.target = stage.get();
    EXPECT_EQ(Doing({Act::Stay, 48, 160, 0, 0, 1}), (Posture{Pose::Perform, 2}));
    EXPECT_EQ(Doing({Act::Stay, 140, 160, 0, 0, 1}), (Posture{Pose::Perform, 6}));  // cheers
    EXPECT_EQ(Doing({Act::Stay, 120, 160, 0, 0, 0}), (Posture{Pose::Perform, 5}));  // is ashamed
}

}  // namespace
}  // namespace heron
