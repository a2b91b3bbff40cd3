#include <gtest/gtest.h>

#include <charconv>
#include <filesystem>
#include <map>
#include <sstream>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/text_util.h"
#include "tests/folders.h"
#include "tools/play/long_game.h"

namespace heron {
namespace {

// All that somebody reads who plays well, from the first evening to the last.
const std::string& ReadWholeGame() {
    static const std::string texts = [] {
        const GameFiles files = GameFiles::LoadFrom([](const std::string& archive) {
            return WholeFile::Read(std::filesystem::path(BUILD_DIR "/data") / archive);
        });
        std::ostringstream out;
        Story story(out);
        PlayGame(files, *FindStrategy("good"), 1, &story);
        return out.str();
    }();
    return texts;
}

// The month of the game in which it was said; the date stands above it.
int32_t MonthOf(const std::string& texts, size_t place) {
    const auto numberBehind = [&](const std::string& word) {
        int32_t number = 0;
        const char* const start = texts.data() + texts.rfind(word, place) + word.size();
        std::from_chars(start, texts.data() + texts.size(), number);
        return number;
    };
    return numberBehind("\nYear ") * 12 + numberBehind(", month ");
}

TEST(WholeGame, AnswersWhatWasSaidOrDoneAndBeforeItIsForgotten) {
    struct Answer {
        const char* said;
        const char* answer;
        int32_t months;  // at most, between them
    };
    const std::string& texts = ReadWholeGame();
    for (const Answer& each : std::initializer_list<Answer>{
             {"We won! Quay picnic cup!", "You won against my soup!", 6},
             {"We won! Fish market prize!", "I lost against something", 6},
             {"We won! School fair!", "I have hung up your nine stars!", 6},
             {"We won! Captain's table!", "Took me a week.", 6},
             {"(Campaign over: Sandwich board)", "I was a sandwich for two weeks.", 6},
             {"Critics never write down \"Hm\".", "Three words! Toto,", 36},
             {"There is an old lady with a suitcase.", "I asked Mo who makes the bowls.", 6}}) {
        const size_t said = texts.find(each.said);
        const size_t answer = texts.find(each.answer);
        ASSERT_NE(said, std::string::npos) << each.said;
        ASSERT_NE(answer, std::string::npos) << each.answer;
        EXPECT_LT(said, answer) << each.answer;
        EXPECT_LE(MonthOf(texts, answer) - MonthOf(texts, said), each.months) << each.answer;
    }
}

// The calendar brings people, contests and cards on the first of a month, and the player answers.
TEST(WholeGame, BeginsNoMonthWithMoreThanFiveWindows) {
    std::map<std::string, int> windows;  // by the date
    std::string date;
    for (const std::string& line : TextUtil::SplitLines(ReadWholeGame())) {
        if (line.starts_with("Year ")) {
            date = line.substr(0, line.find(":00"));
        } else if (date.ends_with(", week 1, 0")) {
            windows[date] += line.starts_with("    (") ? 0 : 1;  // notices open none
            date.clear();
        }
    }
    for (const auto& [month, count] : windows) {
        EXPECT_LE(count, 5) << month;
    }
    EXPECT_GT(windows.size(), 100U);
}

}  // namespace
}  // namespace heron
