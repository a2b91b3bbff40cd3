#include <gtest/gtest.h>

#include <fstream>

#include "framework/core/text/text_util.h"
#include "game/data/game_event.h"
#include "tests/folders.h"
#include "tests/support/temp_folder.h"
#include "tools/packer/source_check.h"
#include "tools/packer/stories/columns.h"
#include "tools/packer/stories/story_tables.h"
#include "tools/packer/stories/vocabulary.h"
#include "tools/packer/table_packer.h"

// Scenes are written in words; the game gets rows of numbers.

namespace heron {
namespace {

class Stories : public testing::Test {
  protected:
    Stories() {
        AddFixedNames(names);
        int32_t id = 0;
        for (const char* person : {"Juno", "Toto", "Petra", "Lu"}) {
            names.Add("person", person, {id++});
        }
        names.Add("thing", "Test kitchen", {17});
        names.Add("thing", "Tree", {40});
        names.Add("container", "Tray", {2});
    }

    void Write(const std::string& text, const std::string& file = "year-01.story") const {
        std::ofstream(folder.path / file) << text;
    }

    // What the writer is told.
    std::string ReadStories() {
        Mistakes mistakes;
        AddStories(ReadScenes(folder.path, mistakes), names, mistakes, tables);
        try {
            mistakes.Throw();
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
        return "";
    }

    std::string Rows(const std::string& table) const {
        std::string text;
        for (const std::vector<std::string>& row : tables.at(table).rows) {
            text += TextUtil::Join(row, "|") + "\n";
        }
        return text;
    }

    std::string Condition(const std::string& phrase) const {
        std::string text;
        for (const auto& condition : ReadCondition(phrase, names)) {
            text += text.empty() ? "" : ";";
            for (size_t i = 0; i < condition.size(); i++) {
                text += (i > 0 ? "," : "") + std::to_string(condition[i]);
            }
        }
        return text;
    }

    template <class Read>
    static std::string Refusal(Read read) {
        try {
            read();
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
        return "";
    }

    const TempFolder folder;
    Names names;
    Tables tables;
};

TEST_F(Stories, BecomeTheTablesOfTheGame) {
    Write(
        "# Remarks say nothing\n"
        "Half a boat #1\n"
        "when year 5+, September-November, visits of Petra 5+\n"
        "Juno: She ran out of nails.\n"
        "  They were very good nails.\n"
        "Juno: I paid.\n"
        "Petra: A place for everybody!\n"
        "then money -50,000, mark boat\n"
        "\n"
        "\n"
        "A letter\n"
        "when January, again each month, at once\n"
        "Letter: Dear all, /\n"
        "  it rains.\n"
        "Letter: Mo\n"
        "then tell Hot news\n"
        "{0}: Rain\n"
        "Picture egg: An egg!\n"
        "Toto: An egg!\n"
        "then\n"
        "Toto: First I look,\n"
        "  then I look again.\n");
    Write(
        "Hot news\n"
        "when told\n"
        "Somebody: {0}!\n"
        "\n"
        "The tip\n"
        "when game: no seat, lesson\n"
        "Toto: Money!\n"
        "then money $0\n",
        "called.story");
    EXPECT_EQ(ReadStories(), "");
    EXPECT_EQ(Rows("conversations"),
              "-1|-1|{0}!\n"
              "1|-1|Money!\n"
              "0|3|She ran out of nails. They were very good nails.|I paid.\n"
              "2|-1|A place for everybody!\n"
              "1|-1|An egg!\n"
              "1|-1|First I look, then I look again.\n");
    EXPECT_EQ(Rows("words"), "Rain\n");
    EXPECT_EQ(Rows("messages"), "Dear all,\\nit rains.\\n\\nMo\n");
    EXPECT_EQ(Rows("pages"), "5^An egg!\n");
    const auto& events = tables.at("events").rows;
    ASSERT_EQ(events.size(), 47u) << "44 is what the game calls, and the new scenes come behind";
    const auto event = [&](size_t id) { return TextUtil::Join(events[id], "|"); };
    EXPECT_EQ(event(0), "0||0|0||");
    EXPECT_EQ(event(1),
              "1|Half a boat|0|1|0,3,5;0,4,9,11;0,9,2,5;1,2,128|2,2;0,-50000,6;7,134217728;1,163");
    EXPECT_EQ(event(44), "44|The tip|0|0||36,1;0,-2147483648,6");
    EXPECT_EQ(event(45), "45|A letter|1|3|0,4,1,1|4,0;2,0,0;6,0;2,4;2,5");
    EXPECT_EQ(event(46), "46|Hot news|0|0||2,0") << "for whoever wants to see it alone";
}

TEST_F(Stories, ConditionsAreSaidInWords) {
    for (const auto& [phrase, condition] :
         std::initializer_list<std::pair<const char*, const char*>>{
             {"year 5", "0,3,5,5"},
             {"week 3-4", "0,5,3,4"},
             {"June+", "0,4,6"},
             {"not August", "1,4,8,8"},
             {"February or August", "0,4,2,8;1,4,3,7"},
             {"summer-winter", "0,13,1,3"},
             {"19:00+", "0,6,20"},
             {"3:00-6:00", "0,6,4,6"},
             {"money 1,000,000+", "0,1,1000000"},
             {"not can build Test kitchen", "1,11,17"},
             {"built Test kitchen 2+", "0,11,17,2"},
             {"visits of Lu 1-3", "0,9,3,1,3"},
             {"visits 100+", "0,16,100"},
             {"quiet", "0,2,128"},
             {"second shop", "0,2,16"},
         }) {
        EXPECT_EQ(Condition(phrase), condition) << phrase;
    }
}

TEST_F(Stories, CommandsAreSaidInWords) {
    for (const auto& [phrase, command] :
         std::initializer_list<std::pair<const char*, std::vector<int32_t>>>{
             {"money $1 account $0", {0, -2147483647, -2147483648}},
             {"can build Tree", {12, 40, 0}},
             {"can build Test kitchen 2", {12, 17, 2}},
             {"open points and messages", {7, 6}},
             {"applicants 3 of grade 1", {18, 1, 3}},
             {"room for extras on Tray", {27, 2, 1}},
             {"back from course", {17}},
         }) {
        EXPECT_EQ(ReadCommand(phrase, names), command) << phrase;
    }
}

TEST_F(Stories, AMistakeIsToldWithWhatWasMeant) {
    const auto condition = [this](const char* phrase) {
        return Refusal([&] { ReadCondition(phrase, names); });
    };
    const auto command = [this](const char* phrase) {
        return Refusal([&] { ReadCommand(phrase, names); });
    };
    EXPECT_EQ(condition("yaer 5+"), "nobody knows the condition 'yaer 5+'; is it 'year 5+'?");
    EXPECT_EQ(condition("Febuary"), "nobody knows the condition 'Febuary'; is it 'February'?");
    EXPECT_EQ(condition("visits of Petar 5+"), "there is no person 'Petar'; is it 'Petra'?");
    EXPECT_EQ(condition("visits of Petra"),
              "nobody knows the condition 'visits of Petra'; is it 'visits of <person> 5+' or "
              "'visits 100+'?");
    EXPECT_EQ(condition("week 4-2"), "'4-2' ends before it begins");
    EXPECT_EQ(condition("the moon is full"), "nobody knows the condition 'the moon is full'");
    EXPECT_EQ(command("can build Test kitchn"),
              "there is no thing 'Test kitchn'; is it 'Test kitchen'?");
    EXPECT_EQ(command("money lots"),
              "nobody knows the command 'money lots'; is it 'money 5,000' or 'money 5,000 account "
              "2'?");
}

TEST_F(Stories, AllMistakesAreToldWithTheirPlaces) {
    Write(
        "Rain #3\n"
        "when year 2+, yeer 3\n"
        "# A remark\n"
        "Tito: Hello!\n"
        "  Goodbye!\n"
        "Toto says hello\n"
        "then money 20, tell Sun\n"
        "\n"
        "Rain\n"
        "Toto: When?\n"
        "\n"
        "Snow #3\n"
        "when game: no saet\n"
        "{0}: Snow\n"
        "Picture eg: An egg\n"
        "\n"
        "Rain\n"
        "when told\n"
        "Toto: Again!\n"
        "\n"
        "Hail #3\n"
        "when June\n"
        "Toto: Ouch!\n"
        "\n"
        "Sleet\n"
        "when told\n"
        "\n"
        "Mist\n"
        "when June\n"
        "Toto: {1}!\n"
        "  Juno: No!\n"
        "  then points 1\n");
    EXPECT_EQ(ReadStories(),
              "year-01.story:2: nobody knows the condition 'yeer 3'; is it 'year 5+'?\n"
              "year-01.story:4: there is no person 'Tito'; is it 'Toto'?\n"
              "year-01.story:6: a name and a colon are missing before 'Toto says hello'\n"
              "year-01.story:7: there is no scene 'Sun'\n"
              "year-01.story:9: the line below the title 'Rain' must begin with 'when'\n"
              "year-01.story:9: there is a second scene 'Rain'\n"
              "year-01.story:12: there is no call of the game 'no saet'; is it 'no seat'?\n"
              "year-01.story:14: nobody has just spoken of {0}\n"
              "year-01.story:15: there is no picture 'eg'; is it 'egg'?\n"
              "year-01.story:17: there is a second scene 'Rain'\n"
              "year-01.story:21: 'Hail' has the number of 'Rain'\n"
              "year-01.story:25: nothing is said or done in 'Sleet'\n"
              "year-01.story:30: only {0} stands for something here\n"
              "year-01.story:31: 'Juno:' begins a new line: no blanks before it, please\n"
              "year-01.story:32: 'then' begins a new line: no blanks before it, please");
}

TEST_F(Stories, AnOldSceneKeepsItsNumber) {
    tables["terms"] = {"terms", {"Table", "Text"}, {{"conversations", "Rain!"}}};
    Write("Rain\nwhen June\nToto: Rain!\n\nSun #2\nwhen July\nToto: Sun!\n");
    EXPECT_EQ(ReadStories(),
              "year-01.story:1: 'Rain' has lost its number, #1; without it saved games tell it "
              "again");
}

TEST_F(Stories, ColumnsHoldNamesAndWords) {
    names.Add("ingredient", "Rice", {0});
    names.Add("ingredient", "Salmon", {1});
    names.Add("ingredient", "Soy sauce", {2});
    const auto addTable = [this](const std::string& name, std::vector<std::string> columns,
                                 std::vector<std::vector<std::string>> rows) {
        std::vector<SourcePlace> places;
        for (size_t i = 0; i < rows.size(); i++) {
            places.push_back({name + ".tsv", static_cast<int>(i) + 2});
        }
        tables[name] = {name + ".tsv", std::move(columns), std::move(rows), places};
    };
    addTable("growth", {"Name", "Row", "PairList", "Flags"},
             {{"Rice", "0", "", "from start"},
              {"Salmon", "0", "2: Rice", ""},
              {"Soy sauce", "1", "1: Rice; -1: Salmon", "takes no goods"}});
    addTable("furniture", {"Kind", "Name", "Flags"},
             {{"17", "Test kitchen", "facility"},
              {"40", "Tree", "takes goods, for guests"},
              {"41", "Bush", "takes gods"}});
    addTable("items", {"Gives", "Effects", "ThingEffects", "CheckTime"},
             {{"Tree", "taste 4, boys 1: Salmon; looks 2", "fun 3", ""},
              {"Salmon", "", "", "each month"},
              {"Salmno", "smell 1: Soy sauce", "", "each moth"}});
    addTable("contests", {"Judges", "WinSpeaker", "Rewards", "NeedContainer"},
             {{"Lu, Toto", "Petra", "points,40; money,5000", "Tray"}, {"Juno", "", "", ""}});
    Mistakes mistakes;
    ReadColumns(tables, names, mistakes);
    EXPECT_EQ(Rows("growth"), "Rice|0|0,2,1|1\nSalmon|0|2,0,-1|0\nSoy sauce|1|1,-1,0|2\n");
    EXPECT_EQ(Rows("items"),
              "2,40|4,2|3,4;8,1;4,2|" + std::string(40, '|') + "0,3|0\n1,1|||3\n|||0\n");
    EXPECT_EQ(Rows("contests"), "3,1|2|-2,40;-1,5000|2\n0|-1||-1\n");
    EXPECT_EQ(Refusal([&] { mistakes.Throw(); }),
              "furniture.tsv:4: there is no flag of things 'takes gods'; is it 'takes goods'?\n"
              "items.tsv:4: there is no time 'each moth'; is it 'each month'?\n"
              "items.tsv:4: there is no gift 'Salmno'; is it 'Salmon'?\n"
              "items.tsv:4: there is no main ingredient 'Soy sauce'");
}

TEST(SourceCheck, TellsWhereAMistakeStands) {
    Tables all = ReadTables(SOURCE_DIR "/assets");
    const auto refusal = [&](auto check) -> std::string {
        try {
            check(all);
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(refusal(CheckRecords), "");
    EXPECT_EQ(refusal(CheckJapanese), "");
    TextTable& talks = all.at("conversations");
    talks.rows[7][2] = "Nobody has heard this before.";
    const SourcePlace& place = talks.places[7];
    EXPECT_TRUE(place.file.ends_with(".story"));
    EXPECT_EQ(refusal(CheckJapanese),
              place.ToString() + ": no Japanese for: Nobody has heard this before.");
    TextTable& events = all.at("events");
    events.rows[1][3] = "9";
    EXPECT_EQ(refusal(CheckRecords), "year-01.story:" + std::to_string(events.places[1].line) +
                                         ": CheckTime 9 is not between 0 and 5");
    events.rows[1][3] = "0";
    events.rows[StoryEvent::SnackBar][1].clear();
    EXPECT_EQ(refusal(CheckRecords), "stories: there is no scene #125, and the game waits for it");
}

TEST_F(Stories, NewScenesGetTheirNumbersOnce) {
    Write("Rain\nwhen June\nToto: Rain!\n\nSun #4\nwhen July\nToto: Sun!\n");
    Write(
        "A talk\nwhen told\nToto: Ah!\n\nSnow\nwhen told\nthen points 1\n\nA seat\nwhen game: no "
        "seat\n",
        "called.story");
    EXPECT_EQ(RecordScenes(folder.path), 2);
    const auto read = [&](const char* file) {
        std::ifstream in(folder.path / file);
        return std::string(std::istreambuf_iterator<char>(in), {});
    };
    EXPECT_EQ(read("year-01.story"),
              "Rain #46\nwhen June\nToto: Rain!\n\nSun #4\nwhen July\nToto: Sun!\n");
    EXPECT_EQ(read("called.story"),
              "A talk\nwhen told\nToto: Ah!\n\nSnow #45\nwhen told\nthen points 1\n\nA seat\nwhen "
              "game: no seat\n");
    EXPECT_EQ(RecordScenes(folder.path), 0);
}

}  // namespace
}  // namespace heron
