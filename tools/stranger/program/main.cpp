#include <exception>
#include <filesystem>
#include <iostream>
#include <string>

#include "framework/core/bytes/whole_file.h"
#include "tools/stranger/agreement.h"
#include "tools/stranger/stranger.h"

namespace {

constexpr const char* Usage =
    "usage: stranger DATA HOME [STRATEGY] [--japanese] [--wide] [--seed N] [--years N]\n"
    "  Plays the game by touches and keys alone, from the title to the final score. Prints a line\n"
    "  for each year, what was wrong on the way, and where the years do not agree with those of "
    "the\n"
    "  same strategy when it calls the rules (see balance). HOME gets the saved game, and a "
    "picture\n"
    "  of each text that does not fit.\n";

int Run(int count, char** words) {
    std::string data;
    std::string home;
    std::string strategy = "good";
    bool isJapanese = false;
    int64_t seed = 1;
    int32_t years = 15;
    heron::IntPoint window = heron::Visit::Upright;
    for (int i = 1; i < count; i++) {
        const std::string word = words[i];
        if (word == "--japanese") {
            isJapanese = true;
        } else if (word == "--wide") {
            window = heron::Visit::Wide;
        } else if (word == "--seed" && i + 1 < count) {
            seed = std::stoll(words[++i]);
        } else if (word == "--years" && i + 1 < count) {
            years = std::stoi(words[++i]);
        } else {
            (data.empty() ? data : home.empty() ? home : strategy) = word;
        }
    }
    const heron::Strategy* const chosen = heron::FindStrategy(strategy);
    if (home.empty() || chosen == nullptr) {
        std::cerr << Usage;
        return 2;
    }
    const heron::TouchedGame game =
        heron::PlayByTouch({data, home, *chosen, isJapanese, seed, years * 12, window});
    heron::PrintTable(std::cout, game.years, false);
    std::cout << "final score " << game.score << ", " << game.frames << " frames\n";
    for (const std::string& fault : game.faults) {
        std::cout << fault << '\n';
    }
    const heron::GameFiles files = heron::GameFiles::LoadFrom([&](const std::string& archive) {
        return heron::WholeFile::Read(std::filesystem::path(data) / archive);
    });
    const std::vector<std::string> differences = heron::CompareYears(game.years, files, *chosen);
    for (const std::string& difference : differences) {
        std::cout << difference << '\n';
    }
    return game.faults.empty() && differences.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
    try {
        return Run(count, words);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
