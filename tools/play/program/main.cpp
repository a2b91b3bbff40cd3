#include <exception>
#include <filesystem>
#include <iostream>
#include <string>

#include "framework/core/bytes/whole_file.h"
#include "tools/play/balance_check.h"

namespace {

constexpr const char* Usage =
    "usage: balance DATA [STRATEGY] [--seed N] [--names] [--story]\n"
    "       balance DATA --check\n"
    "  Plays fifteen years of the shop and prints a line for each; --names tells what was new,\n"
    "  --story all that the player reads.\n"
    "  --check plays many games and tells what is wrong with the tables. Strategies:\n";

int Run(int count, char** words) {
    std::string folder;
    std::string wanted;
    int64_t seed = 1;
    bool withNames = false;
    bool withStory = false;
    bool isCheck = false;
    for (int i = 1; i < count; i++) {
        const std::string word = words[i];
        if (word == "--names") {
            withNames = true;
        } else if (word == "--story") {
            withStory = true;
        } else if (word == "--check") {
            isCheck = true;
        } else if (word == "--seed" && i + 1 < count) {
            seed = std::stoll(words[++i]);
        } else {
            (folder.empty() ? folder : wanted) = word;
        }
    }
    if (folder.empty() || (!wanted.empty() && heron::FindStrategy(wanted) == nullptr)) {
        std::cerr << Usage;
        for (const heron::Strategy& strategy : heron::Strategies()) {
            std::cerr << "    " << strategy.name << ": " << strategy.plan << '\n';
        }
        return 2;
    }
    const heron::GameFiles files = heron::GameFiles::LoadFrom([&](const std::string& archive) {
        return heron::WholeFile::Read(std::filesystem::path(folder) / archive);
    });
    if (isCheck) {
        const std::vector<std::string> faults = heron::CheckBalance(files);
        for (const std::string& fault : faults) {
            std::cout << fault << '\n';
        }
        return faults.empty() ? 0 : 1;
    }
    for (const heron::Strategy& strategy : heron::Strategies()) {
        if (!wanted.empty() && wanted != strategy.name) {
            continue;
        }
        const heron::LongGame game =
            heron::PlayGame(files, strategy, seed, withStory ? &std::cout : nullptr);
        std::cout << strategy.name << ": " << strategy.plan << ", seed " << seed << '\n';
        heron::PrintTable(std::cout, game.years, withNames);
        heron::PrintBooks(std::cout, game.years);
        std::cout << "final score " << game.score << ", " << game.ticks << " ticks\n"
                  << game.log << '\n';
    }
    return 0;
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
