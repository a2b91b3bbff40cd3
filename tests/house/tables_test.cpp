/*
 * Walks whole tables row by row with GoogleTest and checks rules that tie cells to a range, to
 * another table or to each other. The tests share only the two constant lists at the top and the
 * tables that the helpers read, so none depends on another having run. They use expectations
 * instead of assertions, so that one run reports as many bad cells as it can and names them. A
 * missing number where `at` or `stoi` wants one throws instead, which ends that test alone.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <vector>

#include "tests/house/game_tables.h"

// Reads the game's tables as a person wrote them and looks for slips that would only show late in a
// game: an id that nobody has, a guest who can never come, a year without anything new.

namespace {

// The column count and the text length are checked for these tables only, so a new table has to be
// entered here to be covered.
const std::vector<std::string> Records = {"characters", "furniture",    "items",
                                          "contests",   "patterns",     "containers",
                                          "growth",     "arrangements", "campaigns"};

// What the first argument of a command that gives something names.
const std::map<int, std::string> Gifts = {
    {9, "items"},         {10, "characters"}, {11, "growth"}, {12, "furniture"}, {13, "containers"},
    {15, "arrangements"}, {16, "campaigns"},  {22, "items"},  {27, "containers"}};

}  // namespace

TEST(Tables, EachRecordHasAllItsColumns) {
    for (const std::string& name : Records) {
        const GameTable& table = ReadGameTable(name);
        // An empty table would pass the loop below without a single check, so this is asked first.
        EXPECT_FALSE(table.rows.empty()) << name;
        for (size_t row = 0; row < table.rows.size(); ++row) {
            EXPECT_EQ(table.rows[row].size(), table.columns.size()) << name << " " << row;
        }
    }
}

TEST(Tables, NumbersStayInTheirRange) {
    struct Range {
        std::string table, column;
        int low, high;
    };
    // Both bounds are allowed values: with -2 to 2, a 2 passes and a 3 fails.
    const std::vector<Range> ranges = {
        {"characters", "Class", 0, 3},
        {"characters", "StartGrade", 0, 12},
        {"characters", "StartLoyalty", 0, 100},
        {"furniture", "Appeal", 0, 20},
        {"furniture", "Rank", 0, 4},
        {"furniture", "ReactionIcon", 0, 57},
        {"growth", "BaseSecondary", 0, 6},
        {"growth", "PairList", -2, 2},
        {"growth", "Popularity", 0, 400},
        {"contests", "Level", 0, 12},
        {"contests", "CategoryCodes", 0, 3},
        {"contests", "EntrantTotals", 0, 30},
        {"containers", "RowSizesA", 1, 6},
        {"containers", "RowSizesB", 1, 6},
        {"campaigns", "MenuGroup", 0, 3},
        {"campaigns", "PriceRule", -1, 4},
    };
    for (const Range& range : ranges) {
        for (size_t row = 0; row < ReadGameTable(range.table).rows.size(); ++row) {
            // A cell may hold a list, and then each number in it has to keep the range. A cell
            // without numbers passes.
            for (const int value : Numbers(Cell(range.table, row, range.column))) {
                EXPECT_TRUE(value >= range.low && value <= range.high)
                    << range.table << " " << row << " " << range.column << ": " << value;
            }
        }
    }
}

TEST(Tables, EachIdNamesSomething) {
    struct Link {
        std::string table, column, target;
    };
    // The ids in the named column of the first table have to be found among the rows of the last.
    // A table may point at itself, as furniture does.
    const std::vector<Link> links = {{"arrangements", "Container", "containers"},
                                     {"arrangements", "Members", "growth"},
                                     {"contests", "NeedContainer", "containers"},
                                     {"contests", "NeedIngredient", "growth"},
                                     {"contests", "Judges", "characters"},
                                     {"contests", "Entrants", "characters"},
                                     {"contests", "EntrantMenus", "growth"},
                                     {"contests", "EntrantContainers", "containers"},
                                     {"contests", "UnlockSpeaker", "characters"},
                                     {"contests", "WinSpeaker", "characters"},
                                     {"campaigns", "Partner", "characters"},
                                     {"campaigns", "StartSpeaker", "characters"},
                                     {"campaigns", "EndSpeaker", "characters"},
                                     {"furniture", "AllowedFloors", "furniture"}};
    for (const Link& link : links) {
        for (size_t row = 0; row < ReadGameTable(link.table).rows.size(); ++row) {
            for (const int id : Numbers(Cell(link.table, row, link.column))) {
                // -1 stands for nobody or nothing. Asking for a count of exactly 1 catches an id
                // that no row has and also one that two rows claim.
                EXPECT_TRUE(id == -1 || std::ranges::count(RowIds(link.target), id) == 1)
                    << link.table << " " << row << " " << link.column << ": " << id;
            }
        }
    }
}

TEST(Tables, ADishFitsItsContainer) {
    for (size_t row = 0; row < ReadGameTable("arrangements").rows.size(); ++row) {
        const std::string name = Cell("arrangements", row, "Name");
        const std::string container = Cell("arrangements", row, "Container");
        const std::vector<int> members = Numbers(Cell("arrangements", row, "Members"));
        // The two rows of places in the container, taken from the first number of each size list.
        // The container's id serves directly as a row index here, and so do the ids of the members
        // below.
        std::vector<int> free = {
            Numbers(Cell("containers", size_t(std::stoi(container)), "RowSizesA")).at(0),
            Numbers(Cell("containers", size_t(std::stoi(container)), "RowSizesB")).at(0)};
        // Each member takes one place in the row that its own Row cell names. With sizes 3 and 2
        // and members in rows 0, 0 and 1, one place is left in each. A Row other than 0 or 1 makes
        // `at` throw.
        for (const int member : members) {
            --free.at(size_t(std::stoi(Cell("growth", size_t(member), "Row"))));
        }
        // Zero is fine, as the container is then exactly full; below zero there are more members
        // than places.
        EXPECT_TRUE(free[0] >= 0 && free[1] >= 0) << name;
        // The semicolon put in front lets the first definition be found like the later ones.
        // Together with the comma it keeps ids whole: container 1 is sought as ";1,", which
        // "11,0;2,5" does not contain. Only the first member has to know the container.
        const std::string variants = ";" + Cell("growth", size_t(members.at(0)), "VariantDefs");
        EXPECT_NE(variants.find(";" + container + ","), std::string::npos) << name;
    }
}

// These lists are read side by side by position, so one entry too few would shift or lose what
// belongs to the entrants after it.
TEST(Tables, ListsThatBelongTogetherAreEquallyLong) {
    for (size_t row = 0; row < ReadGameTable("contests").rows.size(); ++row) {
        const size_t entrants = Numbers(Cell("contests", row, "Entrants")).size();
        EXPECT_EQ(Numbers(Cell("contests", row, "EntrantTotals")).size(), entrants) << row;
        EXPECT_EQ(Split(Cell("contests", row, "EntrantDishes"), ',').size(), entrants) << row;
        EXPECT_EQ(Numbers(Cell("contests", row, "EntrantContainers")).size(), entrants) << row;
        // One entrant's menu is itself a list of numbers, so the entrants are counted by
        // semicolons here and not by numbers.
        EXPECT_EQ(Split(Cell("contests", row, "EntrantMenus"), ';').size(), entrants) << row;
    }
    for (size_t row = 0; row < ReadGameTable("growth").rows.size(); ++row) {
        // PairList forms a square: each row holds one number for each row of the table. Whoever
        // adds a row to growth has to lengthen the list in all the others too.
        EXPECT_EQ(Numbers(Cell("growth", row, "PairList")).size(),
                  ReadGameTable("growth").rows.size())
            << row;
    }
}

// Everything that a player could ever have comes from somewhere.
TEST(Tables, EverythingCanBeReached) {
    // Ids that a script or an item hands out, by the name of their table.
    std::map<std::string, std::set<int>> reached;
    for (const ScriptStep& step : ScriptSteps("Commands")) {
        const std::vector<int> values = Numbers(step.text);
        // The first number says what the command does and the second whom or what it concerns.
        // Commands that are not in Gifts are passed over.
        const auto gift = Gifts.find(values.at(0));
        if (gift != Gifts.end()) {
            reached[gift->second].insert(values.at(1));
        }
    }
    for (size_t row = 0; row < ReadGameTable("items").rows.size(); ++row) {
        const std::vector<int> gift = Numbers(Cell("items", row, "Gives"));
        if (!gift.empty()) {
            // A first number of 1 means growth, and any other counts as furniture.
            reached[gift.at(0) == 1 ? "growth" : "furniture"].insert(gift.at(1));
        }
    }
    // Lists the names of rows that nothing leads to, each followed by a space, so that a failure
    // shows them at once. A row counts as reachable when its lowest flag is set, when something
    // gives it, or when it has unlock conditions. A wanted flag of 0 takes in all rows, and an
    // unwanted flag of 0 shuts none out.
    const auto missing = [&](const std::string& table, int wantedFlag, int unwantedFlag) {
        const std::vector<std::string>& columns = ReadGameTable(table).columns;
        // Not all tables need to have this column, so its cell is asked for only where it exists.
        const bool conditional =
            std::find(columns.begin(), columns.end(), "UnlockConditions") != columns.end();
        std::string names;
        for (size_t row = 0; row < ReadGameTable(table).rows.size(); ++row) {
            const int flags = std::stoi(Cell(table, row, "Flags"));
            // Furniture is given by its Kind, the other tables by the number of the row.
            const int id = table == "furniture" ? std::stoi(Cell(table, row, "Kind")) : int(row);
            const bool wanted = (flags & wantedFlag) == wantedFlag && !(flags & unwantedFlag);
            if (wanted && !(flags & 1) && !reached[table].contains(id) &&
                !(conditional && !Cell(table, row, "UnlockConditions").empty())) {
                names += Cell(table, row, "Name") + " ";
            }
        }
        return names;
    };
    const int movable = 0x800;
    const int guest = 0x8;
    const int rivalsOnly = 0x4;
    EXPECT_EQ(missing("furniture", movable, 0), "Land ");  // opened where it lies, never built
    EXPECT_EQ(missing("characters", guest, 0), "");
    EXPECT_EQ(missing("growth", 0, rivalsOnly), "");
    for (const std::string table : {"containers", "items", "contests", "campaigns"}) {
        EXPECT_EQ(missing(table, 0, 0), "") << table;
    }
}

// Whatever the player does, the calendar alone brings somebody or something new in each of the
// first twenty seasons.
TEST(Tables, EachEarlySeasonBringsSomethingNew) {
    std::set<int> seasons;  // counted from the spring of the first year
    // The whole cell has to match, so a row that asks for anything besides year and month does not
    // count: the calendar alone would not bring it.
    const std::regex date("0,3,([0-9]+);0,4,([0-9]+)");
    for (const std::string table : {"characters", "items", "campaigns"}) {
        for (size_t row = 0; row < ReadGameTable(table).rows.size(); ++row) {
            std::smatch found;
            const std::string conditions = Cell(table, row, "UnlockConditions");
            if (std::regex_match(conditions, found, date)) {
                // Months are counted from March of year 1 and grouped by three. Year 1, month 3
                // gives 12 + 3 - 15 = 0, season 0; year 2, month 2 gives 11 / 3 = 3, the first
                // winter; year 5, month 12 gives 57 / 3 = 19, the last one asked for.
                seasons.insert((std::stoi(found[1]) * 12 + std::stoi(found[2]) - 15) / 3);
            }
        }
    }
    for (int season = 0; season < 20; ++season) {
        EXPECT_TRUE(seasons.contains(season)) << season;
    }
}

// The longest text boxes hold three lines of some thirty letters.
TEST(Tables, TextsAreShort) {
    for (const std::string& table : Records) {
        for (const std::string& column : ReadGameTable(table).columns) {
            const bool text =
                column.ends_with("Text") || column == "Description" || column == "Profile";
            // The flag stands in the loop's condition, so columns without text are left at once.
            for (size_t row = 0; text && row < ReadGameTable(table).rows.size(); ++row) {
                // The size counts bytes, so a letter that takes two bytes in UTF-8 uses up two of
                // the 80.
                EXPECT_LE(Cell(table, row, column).size(), 80u)
                    << table << " " << row << " " << column;
            }
        }
    }
}
