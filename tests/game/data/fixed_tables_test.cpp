#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <set>

#include "game/data/balloon.h"
#include "game/data/furniture_picture.h"
#include "game/data/game_tables.h"
#include "game/data/lane_shape.h"
#include "game/data/pose.h"
#include "game/data/saved_section.h"

using namespace heron;

// A plate that has come to the end of a piece stands where the next piece begins, whatever shapes
// follow one another.
TEST(LaneShape, PlatesRideFromPieceToPiece) {
    for (int shape = 0; shape < LaneShape::Count; shape++) {
        const IntPoint next = LaneShape::Next(shape);
        EXPECT_EQ(LaneShape::Find(LaneShape::Previous(shape), next), shape);
        const IntPoint end = LaneShape::PlatePoint(shape, LaneShape::Length);
        const IntPoint inNextCell{end.x - (next.x - next.y) * 30, end.y - (next.x + next.y) * 15};
        int followers = 0;
        for (int other = 0; other < LaneShape::Count; other++) {
            if (LaneShape::Previous(other) == IntPoint{-next.x, -next.y}) {
                EXPECT_EQ(LaneShape::PlatePoint(other, 0), inNextCell) << shape << " " << other;
                followers++;
            }
        }
        EXPECT_EQ(followers, 3) << shape;
    }
    EXPECT_EQ(LaneShape::Find({0, 1}, {0, 1}), -1);
    EXPECT_EQ(LaneShape::FacingRemap(LaneShape::TopRight), -1);
}

TEST(GameTables, StepsBelongToTheirThresholds) {
    for (const auto& [rating, level] :
         std::map<int, int>{{0, 0}, {59, 0}, {60, 1}, {419, 4}, {420, 5}, {999, 5}}) {
        EXPECT_EQ(GameTables::ShopLevelOf(rating), level) << rating;
    }
    for (const auto& [quality, tier] :
         std::map<int, int>{{0, 0}, {19, 0}, {20, 1}, {179, 4}, {180, 5}}) {
        EXPECT_EQ(GameTables::SizeTier(quality), tier) << quality;
    }
    EXPECT_EQ(IndexOfThreshold(std::array<int32_t, 2>{5, 9}, 4), -1);
}

TEST(GameTables, SmallSums) {
    EXPECT_EQ(GameTables::ScoreA({0, 0, 0, 0}), 1);
    EXPECT_EQ(GameTables::ScoreA({30, 30, 30, 30}), 4);
    EXPECT_EQ(GameTables::ScoreB({0, 0, 0, 0}), 40);
    EXPECT_EQ(GameTables::ScoreB({10, 10, 10, 10}), 66);
    EXPECT_EQ(GameTables::KindPoints(std::array{0, 5, 9, 12}), 300);
}

TEST(Balloon, EachHasItsOwnText) {
    std::set<std::string> texts;
    for (int balloon = 0; balloon < BalloonCount; balloon++) {
        EXPECT_TRUE(texts.insert(StyleOf(static_cast<Balloon>(balloon)).text).second) << balloon;
    }
    EXPECT_STREQ(StyleOf(Balloon::LastOrders).text, "Last orders!");
    EXPECT_TRUE(StyleOf(Balloon::NoWayIn).red);
}

TEST(Pose, TurnsWithinItsRow) {
    EXPECT_EQ(Pose::Turned(17, 1), 15);
    EXPECT_EQ(Pose::Turned(38, 1), 38);
    EXPECT_EQ(Pose::TicksPerFrame(5), 4);
    EXPECT_EQ(Pose::TicksPerFrame(83), 2);
    EXPECT_EQ(Pose::TicksPerFrame(6), 1);
}

TEST(FurnitureFrame, IsCutWhereTheDepthChanges) {
    const FurnitureFrame frame({{PictureLayer::Place},
                                {3},
                                {PictureLayer::LampPoint},
                                {PictureLayer::DepthMarker, 30},
                                {PictureLayer::DepthMarker, -1000},
                                {4},
                                {PictureLayer::Place},
                                {5}});
    EXPECT_EQ(frame.runs, (std::vector<LayerRun>{{1, 3, 15}, {5, 8, -1000}}));
    EXPECT_EQ(frame.lampPoints, 1);
    EXPECT_TRUE(FurnitureFrame(PictureFrame{{PictureLayer::Place}}).runs.empty());
}

TEST(SaveTemplate, HasTheSizeOfAStoredGame) {
    DataTable table = MakeSaveTemplate();
    EXPECT_EQ(table.ToBytes().size(), 4620u);
    EXPECT_EQ(table.ints[40], -1);
}
