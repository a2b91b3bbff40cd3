#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/uikit/device_profile.h"

namespace heron {

// What the command line says. An option that is not given keeps the value that stands here.
struct Options {
    std::string data;                   // --data DIR: the game's own data, when it lies elsewhere
    std::string home;                   // --home DIR: everything that is written
    int width = 720, height = 840;      // --size WxH: the picture, pixels
    bool hasSize = false;               // it was given; else the window opens as it was last
    bool headless = false;              // --headless: no window, no sound
    int64_t frames = 0;                 // --frames N: ends by itself after so many; 0: never
    int64_t seed = 0;                   // --seed N: of all chance; the time when it is not given
    std::string input;                  // --input FILE: a script of touches and keys
    std::string answers;                // --answers FILE: prepared answers for the device's dialogs
    std::string shots;                  // --shots DIR: the script's pictures
    bool log = false;                   // --log: errors that the game gets over are written down
    std::vector<std::string> settings;  // --set NAME=VALUE

    bool help = false;  // --help

    // Every option with what it does, a line each.
    static std::string Describe();

    // Throws std::invalid_argument with a line for the person on anything that it does not know.
    static Options Parse(const std::vector<std::string_view>& words);
};

// Gives the settings file and then the command line's settings to those who know them: `device.`
// and a field's name to the profile, the others to FrameworkConfig. Throws std::invalid_argument
// for a wrong one of the command line; the file's wrong ones are logged.
void ApplySettings(const Options& options, const std::string& settingsFile,
                   uikit::DeviceProfile& profile);

}  // namespace heron
