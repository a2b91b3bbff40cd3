#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <vector>

#include "platform/engine/font_face.h"
#include "tests/house/game_tables.h"

// Every command and condition of the tables is one that the game knows and names rows that exist.
// Every conversation has a speaker, fits its box, is heard somewhere and comes to an end.

namespace {

using Texts = std::vector<std::string>;

// What may follow the code of a command or the kind of a condition. `first` names the table whose
// row the first argument is, `rest` that of the others; empty = plain numbers.
struct Form {
    size_t least;
    size_t most;
    std::string first = {};
    std::string rest = {};
};

const std::map<std::string, Form> CommandForms = {
    {"0", {1, 2}},
    {"1", {1, 1, "events"}},
    {"2", {1, 9, "conversations", "words"}},
    {"3", {1, 1, "messages"}},
    {"4", {1, 9, "messages", "words"}},
    {"5", {1, 2}},
    {"6", {1, 1, "pages"}},
    {"7", {1, 1}},
    {"8", {1, 1}},
    {"9", {1, 3, "items"}},
    {"10", {1, 1, "characters"}},
    {"11", {1, 1, "growth"}},
    {"12", {1, 3, "furniture"}},
    {"13", {1, 1, "containers"}},
    {"14", {1, 1}},
    {"15", {1, 2, "arrangements"}},
    {"16", {1, 2, "campaigns"}},
    {"17", {0, 0}},
    {"18", {2, 2}},
    {"19", {1, 1}},
    {"20", {1, 1}},
    {"21", {1, 1}},
    {"22", {1, 2, "items"}},
    {"23", {1, 1}},
    {"24", {1, 1}},
    {"25", {1, 1}},
    {"26", {1, 1}},
    {"27", {2, 2, "containers"}},
    {"28", {1, 1}},
    {"29", {1, 1}},
    {"30", {0, 9, "words", "words"}},
    {"31", {1, 1}},
    {"32", {1, 1, "campaigns"}},
    {"33", {0, 0}},
    {"34", {1, 1}},
    {"35", {2, 8}},
};

// The last two arguments are a lower and an upper bound; either may be missing.
const std::map<std::string, Form> ConditionForms = {
    {"0", {0, 0}},
    {"1", {1, 2}},
    {"2", {1, 1}},
    {"3", {1, 2}},
    {"4", {1, 2}},
    {"5", {1, 2}},
    {"6", {1, 2}},
    {"7", {1, 2}},
    {"8", {1, 1, "characters"}},
    {"9", {2, 3, "characters"}},
    {"10", {1, 2}},
    {"11", {1, 3, "furniture"}},
    {"12", {1, 2}},
    {"13", {1, 2}},
    {"14", {1, 1, "campaigns"}},
    {"15", {1, 2}},
    {"16", {1, 2}},
    {"17", {2, 3, "campaigns"}},
    {"18", {1, 2}},
    {"19", {1, 1, "contests"}},
    {"20", {1, 2}},
    {"21", {1, 2}},
    {"22", {1, 2}},
};

bool IsRow(const std::string& table, const std::string& id) {
    const std::vector<int> ids = RowIds(table);
    return std::any_of(ids.begin(), ids.end(), [&](int row) { return std::to_string(row) == id; });
}

// True when `parts`, from the one at `code` on, have one of the forms.
bool HasForm(const std::map<std::string, Form>& forms, const Texts& parts, size_t code) {
    static const std::regex number("-?[0-9]+");
    static const std::regex parameter("\\$[0-9]");
    const auto form = code < parts.size() ? forms.find(parts[code]) : forms.end();
    const size_t first = code + 1;
    if (form == forms.end() || parts.size() < first + form->second.least ||
        parts.size() > first + form->second.most) {
        return false;
    }
    for (size_t i = first; i < parts.size(); ++i) {
        const std::string& table = i == first ? form->second.first : form->second.rest;
        if (!std::regex_match(parts[i], parameter) &&
            !(table.empty() ? std::regex_match(parts[i], number) : IsRow(table, parts[i]))) {
            return false;
        }
    }
    return true;
}

// Lines that a text fills when it wraps at `width` pixels, in the letters of the game's windows.
int CountLines(const std::string& text, double width) {
    static const auto face =
        engine::FontFace::Open("/usr/share/fonts/truetype/dejavu/DejaVuSansCondensed.ttf");
    const auto measure = [&](const std::string& word) {
        int units = 0;
        for (const char letter : word) {
            units += face->Advance(letter == ' ' ? U'.' : static_cast<unsigned char>(letter));
        }
        return 10.0 * units / face->UnitsPerEm();
    };
    int lines = 1;
    double x = 0;
    for (const std::string& word : Split(text, ' ')) {
        if (x > 0 && x + measure(word) > width) {
            ++lines;
            x = 0;
        }
        x += measure(word + " ");
    }
    return lines;
}

}  // namespace

TEST(Scripts, EachStepIsKnownAndNamesRowsThatExist) {
    for (const ScriptStep& step : ScriptSteps("Commands")) {
        EXPECT_TRUE(HasForm(CommandForms, Split(step.text, ','), 0)) << step.place;
    }
    for (const ScriptStep& step : ScriptSteps("Conditions")) {
        EXPECT_TRUE(HasForm(ConditionForms, Split(step.text, ','), 1)) << step.place;
        EXPECT_TRUE(step.text.starts_with("0,") || step.text.starts_with("1,")) << step.place;
    }
}

TEST(Scripts, EventsAreCompleteAndInOrder) {
    const std::vector<Texts>& events = ReadGameTable("events").rows;
    ASSERT_EQ(events.size(), 324u);
    for (size_t id = 0; id < events.size(); ++id) {
        ASSERT_EQ(events[id].size(), 6u) << id;
        EXPECT_EQ(events[id][0], std::to_string(id));
        EXPECT_TRUE(std::regex_match(events[id][2] + events[id][3], std::regex("[01][0-5]"))) << id;
    }
}

TEST(Scripts, ConversationsAreHeardReadableAndEnd) {
    std::set<std::string> heard;
    for (const ScriptStep& step : ScriptSteps("Commands")) {
        const Texts parts = Split(step.text, ',');
        if (parts[0] == "2") {
            heard.insert(parts.at(1));
        }
    }
    const std::vector<Texts>& conversations = ReadGameTable("conversations").rows;
    for (size_t number = 0; number < conversations.size(); ++number) {
        const Texts& record = conversations[number];
        ASSERT_GE(record.size(), 3u) << number;
        EXPECT_TRUE(record[0] == "-1" || IsRow("characters", record[0])) << number;
        // What follows stands further down, so no chain leads back to its beginning.
        ASSERT_TRUE(record[1] == "-1" ||
                    (IsRow("conversations", record[1]) && std::stoul(record[1]) > number))
            << number;
        for (size_t line = 2; line < record.size(); ++line) {
            EXPECT_FALSE(record[line].empty()) << number;
            EXPECT_LE(CountLines(record[line], 172), 4) << number << ": " << record[line];
        }
        EXPECT_TRUE(heard.contains(std::to_string(number))) << "nobody ever hears " << number;
        heard.insert(record[1]);
    }
    for (const Texts& word : ReadGameTable("words").rows) {
        EXPECT_LE(CountLines(word[0], 172), 4) << word[0];
    }
}

TEST(Scripts, PicturePagesHavePictureAndText) {
    for (const Texts& pages : ReadGameTable("pages").rows) {
        for (const std::string& page : pages) {
            EXPECT_TRUE(std::regex_match(page, std::regex("[0-2]\\^.+"))) << page;
            EXPECT_LE(CountLines(page.substr(2), 182), 3) << page;
        }
    }
}

TEST(Japanese, KeepsThePlaceholdersOfEachText) {
    const auto placeholders = [](const std::string& text) {
        static const std::regex pattern("\\{[0-9]\\}");
        return std::multiset<std::string>(
            std::sregex_token_iterator(text.begin(), text.end(), pattern), {});
    };
    std::set<std::string> sources;
    for (const Texts& row : ReadGameTable("ja/main").rows) {
        ASSERT_EQ(row.size(), 2u) << row[0];
        EXPECT_FALSE(row[1].empty()) << row[0];
        EXPECT_EQ(placeholders(row[0]), placeholders(row[1])) << row[0];
        EXPECT_TRUE(sources.insert(row[0]).second) << "twice: " << row[0];
    }
    EXPECT_FALSE(sources.empty());
}
