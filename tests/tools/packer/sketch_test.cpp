/*
 * Runs small scripts through the artist and compares the pictures with rows of letters, which
 * makes a wrong pixel readable in the failure. The other tests give faulty scripts and formulas
 * and check the messages, exceptions and values that come back. Most are tables of cases, so a new
 * case is one more line.
 */
#include <gtest/gtest.h>

#include "tools/packer/sketch/artist.h"
#include "tools/packer/sketch/expression.h"
#include "tools/packer/sketch/palette.h"

namespace heron {
namespace {

// A picture as rows of letters, one for each colour of `key`; anything else is `?`.
std::vector<std::string> Draw(const std::string& steps, int width, int height,
                              const std::vector<std::pair<char, std::string>>& key) {
    ArtScript script;
    // The steps are wrapped into a picture named P, behind a small part that they may call. Line
    // numbers in a fault therefore count from the part and not from the steps.
    script.Read("part Dot2 x y c\n box x y 2 1 c\nend\npicture P\n" + steps + "\nend\n", "test");
    Artist::Wish wish;
    wish.box = {0, 0, width, height};
    // Steps that say $name get this colour.
    wish.texts["name"] = "coral1";
    const std::vector<Layer> layers = Artist(script).Draw("P", wish);
    std::vector<std::string> rows(height, std::string(width, '.'));
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            const Color8 color = layers.at(0).picture.Get(x, y);
            if (color.a == 0) {
                continue;
            }
            // Stays unless a colour of the key matches. Transparent pixels were left as dots
            // above.
            rows[y][x] = '?';
            for (const auto& [letter, name] : key) {
                if (FindColor(name) == color) {
                    rows[y][x] = letter;
                }
            }
        }
    }
    return rows;
}

using Rows = std::vector<std::string>;

TEST(Artist, PaintsFlatThings) {
    const std::vector<std::pair<char, std::string>> key = {
        {'r', "coral1"}, {'w', "paper"}, {'i', "ink"}};
    struct Case {
        const char* steps;
        Rows rows;
    };
    // A few of the cases are worth tracing. Mirroring at 2.5 sends column 0 to column 4. Within
    // paper, the box of 2 by 3 colours just the first row, where paper lies. The repeat includes
    // both ends, 0 and 2, and leaves out 1. At 1, 1 with scale 2 a single dot covers columns and
    // rows 1 and 2.
    const Case cases[] = {
        {"box 1 0 2 2 coral1", {".rr..", ".rr..", "....."}},
        {"disc 2.5 1.5 1.5 $name", {".rrr.", ".rrr.", ".rrr."}},
        {"group\n dot 2 1 coral1\n outline ink\nend", {"..i..", ".iri.", "..i.."}},
        {"mirror 2.5\n dot 0 0 coral1\nend", {"r...r", ".....", "....."}},
        {"box 0 0 5 1 paper\nwithin paper\n box 1 0 2 3 coral1\nend", {"wrrww", ".....", "....."}},
        {"key a coral1\npixels 1 1\n a.a\nend", {".....", ".r.r.", "....."}},
        {"repeat i 0 2\n if i!=1\n  Dot2 i i i==0?coral1:ink\n end\nend",
         {"rr...", ".....", "..ii."}},
        {"at 1 1\n scale 2\n  dot 0 0 coral1\n end\nend", {".....", ".rr..", ".rr.."}},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(Draw(one.steps, 5, 3, key), one.rows) << one.steps;
    }
}

TEST(Artist, LightsSolidThingsFromTheUpperLeft) {
    const std::vector<std::pair<char, std::string>> key = {
        {'l', "wood3"}, {'m', "wood2"}, {'d', "wood1"}, {'o', "wood0"}};
    // The top gets the lightest of the wood colours, the left side the middle one and the right
    // side the darker one, with wood0 around them all.
    EXPECT_EQ(Draw("solid 6 3\n paint wood\n block 0 0 0 4 4 2\nend", 12, 8, key),
              (Rows{".....oo.....", "...oolloo...", "..ollllllo..", ".omlllllldo.", ".ommmlldddo.",
                    "..ommmdddo..", "...oomdoo...", ".....oo....."}));
}

TEST(Artist, NamesFileAndLineOfAFault) {
    const std::pair<const char*, const char*> cases[] = {
        {"picture A\n box 1 1 1 1 purple\nend", "f:2: nothing is called 'purple'"},
        {"picture A\n if 1\n  jump\n end\nend", "f:3: nothing to do is called 'jump'"},
        {"picture A\n box 1 1\nend", "f:2: 'box' needs more values"},
        {"picture A\n box 1+ 1 1 1 ink\nend", "f:2: cannot read the formula '1+'"},
        {"picture A\n", "f: an 'end' is missing at the end of the file"},
        {"part B x\n B x\nend\npicture A\n B 1\nend", "f:2: 'B' calls itself without an end"},
    };
    for (const auto& [text, message] : cases) {
        try {
            ArtScript script;
            script.Read(text, "f");
            Artist::Wish wish;
            wish.box = {0, 0, 4, 4};
            Artist(script).Draw("A", wish);
            ADD_FAILURE() << text;
        } catch (const ArtError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

TEST(Formula, FollowsTheUsualOrder) {
    // The name f is worth 3 and any other name 0. A function gives its first value plus ten times
    // its second, so call(f,1+1) is 3 + 20 = 23 and shows the order of the values.
    const FormulaNames names = {
        [](std::string_view name) { return name == "f" ? 3.0 : 0.0; },
        [](std::string_view, std::span<const double> a) { return a[0] + 10 * a[1]; }};
    // The remainder of -1 by 4 is 3, not -1 as in C++. Remainder and product go from left to
    // right, so 7%4*2 is 3*2. A second condition after the colon belongs to the other branch: with
    // f at 3 the last one gives 5.
    const std::pair<const char*, double> cases[] = {
        {"1+2*3", 7},          {"(1+2)*3", 9},  {"-f+1", -2},      {"7%4*2", 6},
        {"-1%4", 3},           {"f==3?1:2", 1}, {"f<3|f>=3&1", 1}, {"call(f,1+1)", 23},
        {"f!=3?1:f<2?4:5", 5}, {"0.5*f", 1.5}};
    for (const auto& [formula, value] : cases) {
        EXPECT_DOUBLE_EQ(Evaluate(formula, names), value) << formula;
    }
    for (const char* wrong : {"", "1+", "(1", "1 2", "f?1", "a,b"}) {
        EXPECT_THROW(Evaluate(wrong, names), std::invalid_argument) << wrong;
    }
}

}  // namespace
}  // namespace heron
