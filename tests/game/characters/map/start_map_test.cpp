/*
 * Tests what the start map gives: its area, view and street ends, the errors for bad lines, and
 * the weights by which people choose an exit. The tests with a shop look at the map as loaded or
 * after land is opened, while the parser and BuildAreaNodes are called directly with small inputs.
 */
#include <gtest/gtest.h>

#include "framework/data/codec/data_format_exception.h"
#include "tests/game/characters/map/test_map.h"

namespace heron {
namespace {

TEST(StartMap, GivesTheDrawnAreaAndTheStreet) {
    const TestMap shop;
    const MapGrid& map = shop.map;
    EXPECT_EQ(map.CellSpan(), (MapGrid::Span{7, 5, 16, 14}));
    EXPECT_EQ(map.ViewRect(), (IntRect{-300, 105, 780, 420}));
    EXPECT_EQ(map.Exits(), (std::vector<StreetEnd>{{{25, 16}, 1}, {{1, 17}, 3}}));
}

TEST(StartMap, NobodyComesOrGoesInSight) {
    TestMap shop;
    shop.words[StateWord::Plots] = 2;
    for (const CellPos land : {CellPos{20, 14}, {6, 14}}) {
        shop.map.OpenArea(*shop.map.cells.FacilityAt(land));
    }
    // The exits and the view are asked for only now, so they belong to the shop with land opened
    // on both sides.
    std::vector<StreetEnd> ends = shop.map.Exits();
    for (const AreaNode& entrance : shop.map.AreaNodes()) {
        ends.push_back(entrance.area);
    }
    for (const StreetEnd& end : ends) {
        constexpr int HalfWidth = 20, Height = 32;  // of people, and they walk a little aside
        const IntPoint feet = CellCenter(end.cell);
        // The feet are at the middle of the lower edge: feet at x 500 give a person from 480 to
        // 520.
        const IntRect person{feet.x - HalfWidth, feet.y - Height, 2 * HalfWidth, Height};
        const IntRect seen = Shared(person, shop.map.ViewRect());
        // One side below 1 is enough to show that the person and the view don't overlap.
        EXPECT_TRUE(seen.width < 1 || seen.height < 1) << feet.x << " " << feet.y;
    }
}

TEST(StartMap, NamesTheLineThatIsWrong) {
    const std::vector<std::string> good{"size\t24\t24", "stored\t3\t5\t20\t14", "in\t11\t16\t1",
                                        "out\t11\t16\t1"};
    EXPECT_NO_THROW(StartMap::Parse(good, *SourceTables()));
    for (const std::string line :
         {"put\t18\t1\t0\t14", "put\t99\t0\t5\t5", "put\t18\t1\t12", "fill\t10\t0\t20\t20\t5\t5",
          "ring\t6\t5\t5\t1\t9", "in\t24\t0\t1", "in\tx\t0\t1", "out\t3\t3\t4", "hill\t1\t1",
          "stored\t9\t9\t8\t9", "size\t24\t100", ""}) {
        std::vector<std::string> lines = good;
        // The good lines number four, so the bad one is the fifth, and the message must say so.
        lines.push_back(line);
        try {
            StartMap::Parse(lines, *SourceTables());
            // Reached only when Parse accepts the line. An exception of another type is not caught
            // below and fails the test as well.
            ADD_FAILURE() << line;
        } catch (const DataFormatException& error) {
            EXPECT_NE(std::string(error.what()).find("line 5"), std::string::npos) << error.what();
        }
    }
    // A size alone is not enough, and neither is an entrance without a size.
    EXPECT_THROW(StartMap::Parse({"size\t24\t24"}, *SourceTables()), DataFormatException);
    EXPECT_THROW(StartMap::Parse({"in\t1\t1\t1"}, *SourceTables()), DataFormatException);
}

TEST(AreaNode, NearExitsAheadAreLikelier) {
    // Distances are columns plus rows from {0, 10}: 20 and 10 make 30, 5 and 20 make 25, and the
    // 40 straight ahead are halved to 20. The last exit is the entrance itself.
    const std::vector<StreetEnd> exits{{{20, 0}, 0}, {{40, 10}, 1}, {{5, 30}, 2}, {{0, 10}, 3}};
    const std::vector<AreaNode> nodes = BuildAreaNodes({{{0, 10}, 1}}, exits);
    // Back to where he came from leads no way; straight on counts half: 30, 20 and 25.
    EXPECT_EQ(nodes[0].exits, (std::vector<StreetEnd>{exits[0], exits[1], exits[2]}));
    EXPECT_EQ(nodes[0].weights, (std::vector<int32_t>{1, 1, 1}));
    // Straight ahead at 4 counts as 2, against 40 and 10 making 50 for the other, so nearly all
    // the weight goes to the first.
    const std::vector<StreetEnd> near{{{4, 10}, 1}, {{40, 20}, 1}};
    EXPECT_EQ(BuildAreaNodes({{{0, 10}, 1}}, near)[0].weights, (std::vector<int32_t>{110, 1}));
}

}  // namespace
}  // namespace heron
