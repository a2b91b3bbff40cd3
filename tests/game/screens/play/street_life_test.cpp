#include "game/screens/play/street_life.h"

#include <gtest/gtest.h>

#include <set>

#include "assets/art_ids.h"
#include "tests/game/simulation/test_world.h"

namespace heron {
namespace {

// Who passes in a few minutes, frame by frame, while somebody looks at a part of the shop. The
// clock of the shop stands still.
std::vector<std::optional<MapCommand>> Watch(World& world, const IntRect& view, int frames = 6000) {
    StreetLife street(world);
    std::vector<std::optional<MapCommand>> seen;
    for (int i = 0; i < frames; i++) {
        world.map.StepStreet();
        street.Update(view);
        seen.push_back(street.Picture());
    }
    return seen;
}

// In each season and by night, wherever the player looks: they are never inside, nor where guests
// walk, and somebody comes again and again.
TEST(StreetLife, PassesWhereNobodyIsHidden) {
    struct Case {
        int32_t month, hour;
        std::set<SeasonArt> expected;
    };
    const std::set<SeasonArt> all{SeasonArt::Cat, SeasonArt::Gull, SeasonArt::SeasonVisitor};
    for (const Case& each :
         {Case{3, 13, all}, {6, 13, all}, {9, 13, all}, {0, 13, all}, {0, 23, {SeasonArt::Cat}}}) {
        TestWorld world;
        world.words[StateWord::Month] = each.month;
        world.words[StateWord::Week] = each.hour / 6;
        world.words[StateWord::Ticks] = each.hour % 6 * 3600 * 4;
        world.map.ApplyDaylight();
        std::set<SeasonArt> came;
        int visits = 0;
        bool wasHere = false;
        for (const auto& shown : Watch(world, world.map.ViewRect())) {
            visits += shown && !wasHere ? 1 : 0;
            wasHere = shown.has_value();
            if (!shown) {
                continue;
            }
            const auto who = static_cast<SeasonArt>(shown->picture);
            came.insert(who);
            const CellPos cell = PixelToCell({shown->x, shown->y});
            if (who == SeasonArt::Cat) {
                EXPECT_FALSE(world.map.cells.IsCellTaken(cell)) << cell.column << " " << cell.row;
                EXPECT_EQ(world.map.cells.FacilityAt(cell), nullptr);
                EXPECT_LT(cell.row, 18) << "the sea begins there";
                for (const StreetEnd& end : world.map.Exits()) {
                    EXPECT_NE(cell.row, end.cell.row);
                }
            }
        }
        EXPECT_EQ(came, each.expected) << each.month << " " << each.hour;
        EXPECT_GT(visits, 5);
    }
}

TEST(StreetLife, TheHeronComesWhenHisStoryHasHimHere) {
    TestWorld world;
    const auto framesOfHeron = [&] {
        constexpr int LongTime = 60000;
        return std::ranges::count_if(
            Watch(world, world.map.ViewRect(), LongTime), [](const auto& shown) {
                return shown && shown->picture == static_cast<int32_t>(SeasonArt::Heron);
            });
    };
    EXPECT_EQ(framesOfHeron(), 0);
    world.events.PostEvent(StoryEvent::HeronCame);
    EXPECT_GT(framesOfHeron(), 0);
    world.events.PostEvent(StoryEvent::HeronLeft);
    EXPECT_EQ(framesOfHeron(), 0);
    world.events.PostEvent(StoryEvent::HeronCameBack);
    EXPECT_GT(framesOfHeron(), 0);
}

TEST(StreetLife, IsTheSameForTheSameGame) {
    const auto watch = [] {
        TestWorld world;
        return Watch(world, world.map.ViewRect());
    };
    const auto once = watch();
    const auto again = watch();
    const auto isSame = [](const auto& a, const auto& b) {
        return a.has_value() == b.has_value() &&
               (!a ||
                (a->picture == b->picture && a->frame == b->frame && a->x == b->x && a->y == b->y));
    };
    EXPECT_TRUE(std::ranges::equal(once, again, isSame));
}

// Inside there is no bare ground.
TEST(StreetLife, NobodyComesIn) {
    TestWorld world;
    const IntPoint middle = CellCenter({12, 11});
    for (const auto& shown : Watch(world, {middle.x - 40, middle.y - 40, 80, 80})) {
        EXPECT_FALSE(shown);
    }
}

}  // namespace
}  // namespace heron
