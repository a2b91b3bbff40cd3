#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "tools/play/strategy.h"
#include "tools/play/year_report.h"
#include "tools/stranger/visit.h"

namespace heron {

// Somebody who has never seen the game plays it from the title on, by touches and keys alone: he
// names his shop, reads what he is told, runs the shop by one of the strategies, saves and quits.
// Then he starts the program once more and finds his shop again.
struct Stranger {
    std::string data;  // the folder of the game's files
    std::string home;  // for all that is written, with pictures of what was wrong
    const Strategy& strategy;
    bool isJapanese = false;
    int64_t seed = 1;
    int32_t months = 15 * 12;
    IntPoint window = Visit::Upright;
};

struct TouchedGame {
    std::vector<YearReport> years;
    int64_t score = 0;
    int64_t frames = 0;
    std::set<std::string> faults;  // that he found: texts that do not fit, things that do not work
};

// Throws std::runtime_error when there is no way on.
TouchedGame PlayByTouch(const Stranger& stranger);

// Opens the first shop of a home and has one scene told there. Puts a picture of each window that
// comes into the folder `pictures`: 1.png, 2.png ... Answers which texts do not fit.
std::set<std::string> SeeScene(const Stranger& stranger, int32_t event,
                               const std::filesystem::path& pictures);

}  // namespace heron
