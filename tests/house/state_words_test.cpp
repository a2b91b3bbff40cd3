#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <string>
#include <vector>

#include "tests/folders.h"

// Holds the game to the names that stand over the groups of StateWord: who may write which word.

namespace fs = std::filesystem;

namespace {

using Owners = std::map<std::string, std::string>;  // word -> who writes it

std::string ReadFile(const fs::path& path) {
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

Owners ReadOwners(std::istream& in) {
    static const std::regex remark("^    // (\\w+).*");
    static const std::regex word("^    (\\w+) = \\d+,.*");
    Owners owners;
    std::smatch match;
    std::string owner;
    for (std::string line; std::getline(in, line);) {
        if (std::regex_match(line, match, remark)) {
            owner = match[1];
        } else if (std::regex_match(line, match, word)) {
            owners[match[1]] = owner;
        }
    }
    return owners;
}

// A file is an owner's when it holds his class, his operations or functions on him.
bool Belongs(const std::string& text, const std::string& owner) {
    return std::regex_search(
        text, std::regex("(^|\n)(class |struct |\\w[^\n]*\\b)" + owner + "( \\{|::\\w+\\(|& )"));
}

std::vector<std::string> FindWords(const std::string& text) {
    // Assigned, counted, exchanged, or held by a reference that may change it.
    static const std::regex write(
        "\\[StateWord::(\\w+)\\]\\s*(?:[-+*/]?=[^=]|\\+\\+|--)|"
        "(?:\\+\\+|--|exchange\\(|int32_t& \\w+ = )[\\w.]*words\\[StateWord::(\\w+)\\]|"
        "words\\.Add\\(StateWord::(\\w+)");
    std::vector<std::string> words;
    for (std::sregex_iterator found(text.begin(), text.end(), write), end; found != end; ++found) {
        for (size_t group = 1; group < found->size(); ++group) {
            if ((*found)[group].matched) {
                words.push_back((*found)[group]);
            }
        }
    }
    return words;
}

TEST(StateWords, AreWrittenByTheirOwners) {
    const fs::path root = SOURCE_DIR;
    std::ifstream header(root / "game/data/state_words.h");
    const Owners owners = ReadOwners(header);
    ASSERT_FALSE(owners.empty());
    size_t writes = 0;
    for (const auto& entry : fs::recursive_directory_iterator(root / "game")) {
        const std::string name = entry.path().filename().string();
        // Developers change what they like, and a new game begins with values for all.
        if (!entry.is_regular_file() || name.starts_with("debug_screen") ||
            name.starts_with("state_words")) {
            continue;
        }
        const std::string text = ReadFile(entry.path());
        if (text.find("StateWord::") == std::string::npos) {
            continue;
        }
        for (const std::string& word : FindWords(text)) {
            ++writes;
            EXPECT_TRUE(Belongs(text, owners.at(word)))
                << name << " writes " << word << ", which is " << owners.at(word) << "'s";
        }
    }
    EXPECT_GT(writes, owners.size() / 2);
}

TEST(StateWords, WritingIsToldFromReading) {
    EXPECT_EQ(FindWords("if (words[StateWord::A] == 1 || words[StateWord::A] <= 2) {"),
              std::vector<std::string>{});
    EXPECT_EQ(FindWords("words[StateWord::A] = 1; ++shop.words[StateWord::B];\n"
                        "int32_t& c = shop.words[StateWord::C]; words.Add(StateWord::D, 1);"),
              (std::vector<std::string>{"A", "B", "C", "D"}));
    EXPECT_TRUE(Belongs("\nvoid Clock::Tick() {", "Clock"));
    EXPECT_FALSE(Belongs("\n    shop.clock.Tick(Clock::Step());", "Clock"));
}

}  // namespace
