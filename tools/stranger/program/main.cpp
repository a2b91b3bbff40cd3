#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>
#include <set>
#include <string>
#include <system_error>

#include "framework/core/bytes/whole_file.h"
#include "game/data/small_records.h"
#include "tools/stranger/agreement.h"
#include "tools/stranger/stranger.h"

namespace {

constexpr const char* Usage =
    "usage: stranger DATA HOME [STRATEGY] [--japanese] [--wide] [--seed N] [--years N]\n"
    "       stranger DATA HOME --scene TITLE\n"
    "  Plays the game by touches and keys alone, from the title to the final score. Prints a line\n"
    "  for each year, what was wrong on the way, and where the years do not agree with those of "
    "the\n"
    "  same strategy when it calls the rules (see balance). HOME gets the saved game, and a "
    "picture\n"
    "  of each text that does not fit.\n"
    "  --scene has one scene of the stories told. HOME gets pictures of it in both languages.\n";

heron::GameFiles LoadFiles(const std::string& data) {
    return heron::GameFiles::LoadFrom([&](const std::string& archive) {
        return heron::WholeFile::Read(std::filesystem::path(data) / archive);
    });
}

// For a shop that nobody keeps.
struct NewHome {
    NewHome() {
        path = (std::filesystem::temp_directory_path() / "stranger-XXXXXX").string();
        if (mkdtemp(path.data()) == nullptr) {
            throw std::system_error(errno, std::generic_category(), path);
        }
    }
    ~NewHome() { std::filesystem::remove_all(path); }
    NewHome(const NewHome&) = delete;
    NewHome& operator=(const NewHome&) = delete;

    std::string path;
};

int SeeScene(const std::string& data, const std::string& home, const std::string& title) {
    const heron::GameFiles files = LoadFiles(data);
    const std::vector<heron::EventRecord>& events = files.tables->events;
    const auto scene = std::ranges::find(events, title, &heron::EventRecord::name);
    if (scene == events.end()) {
        throw std::invalid_argument("No scene of this game is called \"" + title + "\".");
    }
    std::set<std::string> faults;
    for (const bool isJapanese : {false, true}) {
        const std::string pictures = home + (isJapanese ? "/japanese" : "/english");
        const NewHome shop;
        faults.merge(heron::SeeScene({data, shop.path, *heron::FindStrategy("good"), isJapanese},
                                     scene->id, pictures));
        std::cout << "The pictures lie in " << pictures << ".\n";
    }
    for (const std::string& fault : faults) {
        std::cout << fault << '\n';
    }
    return faults.empty() ? 0 : 1;
}

int Run(int count, char** words) {
    std::string data;
    std::string home;
    std::string strategy = "good";
    std::string scene;
    bool isJapanese = false;
    int64_t seed = 1;
    int32_t years = 15;
    heron::IntPoint window = heron::Visit::Upright;
    for (int i = 1; i < count; i++) {
        const std::string word = words[i];
        if (word == "--japanese") {
            isJapanese = true;
        } else if (word == "--scene" && i + 1 < count) {
            scene = words[++i];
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
    if (!scene.empty()) {
        return SeeScene(data, home, scene);
    }
    const heron::TouchedGame game =
        heron::PlayByTouch({data, home, *chosen, isJapanese, seed, years * 12, window});
    heron::PrintTable(std::cout, game.years, false);
    std::cout << "final score " << game.score << ", " << game.frames << " frames\n";
    for (const std::string& fault : game.faults) {
        std::cout << fault << '\n';
    }
    const std::vector<std::string> differences =
        heron::CompareYears(game.years, LoadFiles(data), *chosen);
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
