#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "tests/game/data/source_tables.h"

// Reading the game's tables finds whatever would break the play, and says where it stands.

using namespace heron;

namespace {

// Reads the game's tables with one field changed. What is wrong with them then.
std::vector<std::string> FaultsWith(const std::string& table, size_t row, const std::string& column,
                                    const std::string& value) {
    const std::vector<std::string>& columns = AllSources().at(table).columns;
    const auto place = static_cast<size_t>(std::ranges::find(columns, column) - columns.begin());
    const auto source = [&](std::string_view name) {
        std::vector<std::string> lines = ReadSourceTable(name);
        if (name == table) {
            std::vector<std::string> fields = TextUtil::SplitPlain(lines.at(row), "\t");
            fields.at(place) = value;
            lines[row] = TextUtil::Join(fields, "\t");
        }
        return lines;
    };
    std::vector<std::string> found;
    try {
        RecordTables::Load(source);
    } catch (const TableException& e) {
        for (const TableFault& fault : e.faults) {
            found.push_back(fault.ToString());
        }
    }
    return found;
}

template <class Record>
std::vector<std::string> ColumnsOf() {
    TableReport report;
    RowReader row(report, TableId::Events, 0, "");
    Record().ParseRow(row);
    std::vector<std::string> columns;
    for (const TableFault& fault : report.Faults()) {
        if (columns.empty() || fault.reason == "is missing") {
            columns.push_back(fault.column);
        }
    }
    return columns;
}

}  // namespace

TEST(RecordTables, HoldNoMistakes) {
    try {
        SourceTables();
    } catch (const TableException& e) {
        ADD_FAILURE() << e.what();
    }
}

TEST(RecordTables, EachKindOfMistakeIsFoundWhereItStands) {
    struct Mistake {
        std::string table;
        size_t row;
        std::string column;
        std::string value;
        std::string reason;
    };
    const std::vector<Mistake> mistakes = {
        {"items", 4, "ValueDefs", "3000,x,1", "'x' is no number"},
        {"items", 4, "ValueDefs", "3000,,1", "'' is no number"},
        {"items", 4, "Picture", "99999999999", "'99999999999' is no number"},
        {"items", 4, "Picture", "-2", "-2 is not between 0 and 2147483647"},
        {"growth", 2, "BaseSecondary", "4,4,4,4,4,4,4", "needs eight values"},
        {"growth", 2, "PairList", "1,1", "needs a value for each ingredient"},
        {"growth", 2, "UnlockText", "", "needs a text"},
        {"characters", 5, "Clothes", "", "needs at least one part"},
        {"furniture", 8, "SideCosts", "0,0,0,0", "needs a block a frame group"},
        {"furniture", 3, "Kind", "2", "exists already"},
        {"furniture", 31, "Flags", "3088",
         "\"for guests\" and an amusement in furniture_use.cpp go together"},
        {"furniture", 9, "Group", "0",
         "a station and a workbench in furniture_use.cpp go together"},
        {"contests", 1, "Judges", "7,300", "characters has no 300"},
        {"contests", 1, "Rewards", "500,1", "items has no 500"},
        {"contests", 1, "EntrantTotals", "90,1", "has more than ten points from a judge"},
        {"campaigns", 2, "PriceDefs", "20,500", "needs points and money, one of them 0"},
        {"arrangements", 3, "Members", "2,5,6,7,8,9,1,2,3", "do not fit into the container"},
        {"arrangements", 3, "Members", "31",
         "needs a main ingredient that goes into the container"},
        {"events", 50, "Id", "51", "is out of order"},
        {"events", 50, "Commands", "99,1", "nothing is known as 99"},
        {"events", 50, "Commands", "10", "10 cannot have 0 arguments"},
        {"events", 50, "Commands", "2,5000", "conversations has no 5000"},
        {"events", 50, "Commands", "2,5,9000", "words has no 9000"},
        {"events", 50, "Commands", "25,10;;25,10", "holds an empty command"},
        {"events", 50, "Conditions", "0,40,1", "nothing is known as 40"},
        {"events", 50, "Conditions", "3,3,1",
         "holds a condition that does not begin with 0 or 1 and its kind"},
        {"events", 50, "Conditions", "0,11,1", "furniture has no 1"},
        {"conversations", 9, "Speaker", "400", "characters has no 400"},
        {"conversations", 9, "Lines", "", "has an empty line"},
        {"pages", 0, "Pages", "3^Far away", "needs a picture 0 to 2 or 5 to 8, ^ and a text"},
    };
    for (const Mistake& mistake : mistakes) {
        const std::string expected = mistake.table + " " + std::to_string(mistake.row) + ", " +
                                     mistake.column + ": " + mistake.reason;
        const std::vector<std::string> found =
            FaultsWith(mistake.table, mistake.row, mistake.column, mistake.value);
        EXPECT_TRUE(std::ranges::count(found, expected) == 1)
            << expected << "\nfound: " << TextUtil::Join(found, "\n");
    }
    EXPECT_TRUE(FaultsWith("events", 50, "Commands", " 25 , 10 ").empty());
    EXPECT_TRUE(FaultsWith("characters", 5, "Class", "7").empty());  // of no age
}

TEST(RecordTables, ColumnsStandInTheOrderInWhichTheyAreRead) {
    const std::map<std::string, std::vector<std::string>> columns = {
        {"events", ColumnsOf<EventRecord>()},
        {"characters", ColumnsOf<CharacterRecord>()},
        {"furniture", ColumnsOf<FurnitureType>()},
        {"items", ColumnsOf<ItemRecord>()},
        {"contests", ColumnsOf<ContestRecord>()},
        {"patterns", ColumnsOf<PatternRecord>()},
        {"containers", ColumnsOf<ContainerRecord>()},
        {"arrangements", ColumnsOf<ArrangementRecord>()},
        {"growth", ColumnsOf<GrowthRecord>()},
        {"campaigns", ColumnsOf<CampaignRecord>()}};
    for (const auto& [name, read] : columns) {
        const TextTable& written = AllSources().at(name);
        EXPECT_EQ(written.columns, read) << name;
        for (size_t row = 0; row < written.rows.size(); row++) {
            EXPECT_EQ(written.rows[row].size(), read.size()) << name << " " << row;
        }
    }
}
