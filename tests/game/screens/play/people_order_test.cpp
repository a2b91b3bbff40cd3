/*
 * Checks the drawing order of two people who pass each other. Arrange sorts the list from back to
 * front, spreads depths that are too close, and remembers the last order, so results depend on
 * earlier calls.
 */
#include "game/screens/play/people_order.h"

#include <gtest/gtest.h>

#include "game/data/character_record.h"

namespace heron {
namespace {

class PeopleOrderTest : public testing::Test {
  protected:
    PeopleOrderTest() {
        walks.id = 1;
        stands.id = 2;
    }

    static ShownPerson At(const Agent& person, int32_t x, int32_t y) {
        return {&person, 0, {{}, {x, y}, y * DepthPerPixel, {}}};
    }

    // The next picture: somebody walks that far down before another one, who stands at (0, 100).
    // Whoever comes first in the list of people must not matter.
    bool IsBefore(int32_t y) {
        people = {At(stands, 0, 100), At(walks, 8, y)};
        // Even values of y put the walker first in the list, odd ones last.
        if (y % 2 == 0) {
            std::swap(people[0], people[1]);
        }
        order.Arrange(people);
        EXPECT_GE(people[1].look.depth, people[0].look.depth + 2) << "they would mix";
        return people[1].person == &walks;
    }

    Agent walks, stands;
    PeopleOrder order;
    std::vector<ShownPerson> people;
};

TEST_F(PeopleOrderTest, WhoeverPassesByDoesSoOnce) {
    std::string before;
    // The order flips only at two pixels past the other: at 102 the walker comes to the front, and
    // he stays there through 99 until 98 sends him back.
    for (const int32_t y : {97, 99, 100, 101, 100, 101, 101, 102, 101, 100, 99, 100, 99, 98, 99}) {
        before += IsBefore(y) ? '1' : '0';
    }
    EXPECT_EQ(before, "000000011111100");
}

TEST_F(PeopleOrderTest, BeginsWithWhoIsNearer) {
    EXPECT_TRUE(IsBefore(101));
    // Forgets the earlier order; otherwise 99 would still leave the walker in front.
    order = {};
    EXPECT_FALSE(IsBefore(99));
}

// His plate goes with him; nobody far away is moved.
TEST_F(PeopleOrderTest, MovesOnlyWhoCoversSomebody) {
    Agent waits;
    waits.id = 3;
    // Puts the walker behind, so at 101 he stays there and the other rises from 100000 to 101002.
    // The plate gains the same 1002.
    IsBefore(98);
    people = {At(walks, 8, 101), At(stands, 0, 100), At(waits, 300, 100)};
    people[1].look.plate = PersonLook::Plate{{}, 104000};
    order.Arrange(people);
    for (const ShownPerson& one : people) {
        const int32_t expected = one.person == &walks    ? 101000
                                 : one.person == &stands ? 101002
                                                         : 100000;
        EXPECT_EQ(one.look.depth, expected) << one.person->id;
        if (one.look.plate) {
            EXPECT_EQ(one.look.plate->depth, 105002);
        }
    }
}

}  // namespace
}  // namespace heron
