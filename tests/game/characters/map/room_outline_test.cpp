/*
 * Tests the tracing of room outlines, first on small pictures and then on random plans. PlanOf
 * turns a picture into a plan, and Draw writes the shapes of the traced outlines into a second
 * picture that can be compared as text. The random test has no expected pictures; it strikes off
 * the cells that the outlines claim and looks at what remains.
 */
#include <gtest/gtest.h>

#include "framework/core/maths/random_source.h"
#include "game/characters/map/room_outline.h"
#include "game/data/lane_shape.h"

namespace heron {
namespace {

using Picture = std::vector<std::string>;

// A dot is no room; any other character is a cell of the room with that name.
RoomPlan PlanOf(const Picture& picture) {
    // The first line sets the width, so there must be one and the others must not be shorter.
    RoomPlan plan(static_cast<int>(picture[0].size()), static_cast<int>(picture.size()));
    for (int32_t row = 0; row < plan.Rows(); row++) {
        for (int32_t column = 0; column < plan.Columns(); column++) {
            const char name = picture[static_cast<size_t>(row)][static_cast<size_t>(column)];
            // The character code serves as the room number, so equal letters are the same room
            // even where they don't touch.
            plan.At({column, row}) = name == '.' ? RoomPlan::None : name;
        }
    }
    return plan;
}

// The shapes of all outlines as hexadecimal digits.
Picture Draw(const RoomPlan& plan) {
    Picture picture(static_cast<size_t>(plan.Rows()),
                    std::string(static_cast<size_t>(plan.Columns()), '.'));
    for (const RoomOutline& outline : TraceRoomOutlines(plan)) {
        for (size_t i = 0; i < outline.size(); i++) {
            char& place = picture[static_cast<size_t>(outline[i].row)]
                                 [static_cast<size_t>(outline[i].column)];
            // Each place is still a dot when it is first drawn, so a cell used twice shows up
            // here.
            EXPECT_EQ(place, '.');
            // The 1 makes room for a shape of -1, which is drawn as a question mark. Shape 0 gives
            // the digit 0 and shape 10 the letter a.
            place = "?0123456789ab"[ShapeInOutline(outline, i) + 1];
        }
    }
    return picture;
}

TEST(RoomOutline, GoesRoundEveryForm) {
    // Rooms stand on the left, expected shapes on the right. In the first case 7, 4, 5 and 6 are
    // the corners, 3 and 0 the top and bottom edges, 2 and 1 the left and right ones. In the later
    // forms 9, a and b mark corners that turn inwards.
    const std::vector<std::pair<Picture, Picture>> cases{
        {{"xxxxx", "xxxxx", "xxxxx"}, {"73334", "2...1", "50006"}},
        {{"xxxxx", "xxxxx", "xx...", "xx..."}, {"73334", "2a006", "21...", "56..."}},
        {{"xxxxx", "xxxxx", "xxx..", "xx..."}, {"73334", "2.a06", "2a6..", "56..."}},
        {{"xx..xx", "xx..xx", "xxxxxx", "xxxxxx"}, {"74..74", "21..21", "2933b1", "500006"}},
        {{"xx", "xx"}, {"74", "56"}},
        {{"xxxx", "x..x", "xxxx"}, {"7334", "2..1", "5006"}},  // a hole changes nothing
        {{"xxxxx", ".....", "xx.xx"}, {".....", ".....", "....."}},
        {{"xxaa", "xxaa"}, {"7474", "5656"}},
        // Narrow ends are left out, and don't hide what lies behind them.
        {{"xxxx..", "..xx..", ".....x", "xx...x", "xx...."},
         {"..74..", "..56..", "......", "74....", "56...."}},
        {{"xx.xx", "xxxxx", "xx.xx"}, {"74.74", "21.21", "56.56"}}};
    for (const auto& [rooms, shapes] : cases) {
        EXPECT_EQ(Draw(PlanOf(rooms)), shapes) << ::testing::PrintToString(rooms);
    }
}

// Whatever the rooms look like, each outline is a proper loop inside its room, no two share a cell,
// and nothing two cells wide is forgotten.
TEST(RoomOutline, EveryRoomHasOne) {
    RandomSource random(5);
    for (int round = 0; round < 2000; round++) {
        RoomPlan plan(12, 9);
        // Two to six rectangles are laid over each other, and later ones cover earlier ones, which
        // gives notches, holes and split rooms.
        for (int i = 2 + random.NextInt(5); i > 0; i--) {
            const int32_t room = random.NextInt(3) - 1;
            const CellPos corner{random.NextInt(11), random.NextInt(8)};
            const CellPos size{1 + random.NextInt(6), 1 + random.NextInt(5)};
            // Rectangles are cut off at the edge of the plan: one that starts in column 10 and is
            // 6 wide ends with column 11.
            for (int32_t row = corner.row; row < std::min(9, corner.row + size.row); row++) {
                for (int32_t column = corner.column;
                     column < std::min(12, corner.column + size.column); column++) {
                    plan.At({column, row}) = room;
                }
            }
        }
        // Holds the cells that no outline has claimed yet.
        RoomPlan rest = plan;
        const auto take = [&](CellPos cell) { rest.At(cell) = RoomPlan::None; };
        for (const RoomOutline& outline : TraceRoomOutlines(plan)) {
            const int32_t room = plan.At(outline[0]);
            for (size_t i = 0; i < outline.size(); i++) {
                ASSERT_EQ(plan.At(outline[i]), room);
                // The cell was struck off already if this outline or an earlier one passed over it
                // or enclosed it.
                ASSERT_NE(rest.At(outline[i]), RoomPlan::None);
                ASSERT_NE(ShapeInOutline(outline, i), -1);
                take(outline[i]);
            }
            // Enclosed cells are struck off without asking for their room, since an outline may go
            // round a hole.
            for (const CellPos cell : CellsInside(outline)) {
                take(cell);
            }
        }
        // No square of two by two cells of one room may be left over. Both loops stop one short
        // because the next row and column are read as well; narrower remains are allowed.
        for (int32_t row = 0; row + 1 < 9; row++) {
            for (int32_t column = 0; column + 1 < 12; column++) {
                const int32_t room = rest.At({column, row});
                ASSERT_FALSE(room != RoomPlan::None && room == rest.At({column + 1, row}) &&
                             room == rest.At({column, row + 1}) &&
                             room == rest.At({column + 1, row + 1}))
                    << round;
            }
        }
    }
}

}  // namespace
}  // namespace heron
