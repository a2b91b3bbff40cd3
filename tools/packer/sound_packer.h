#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

struct PackedSounds {
    std::vector<std::pair<std::string, Bytes>> files;  // names below the data folder
    std::vector<std::string> missing;                  // sounds without a score yet
};

// Plays every score that sounds.tsv lists, and makes the list by which the game finds the sounds.
PackedSounds PackSounds(const std::filesystem::path& sounds);

}  // namespace heron
