#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace heron {

struct PackOptions {
    std::filesystem::path assets;  // the source folder
    std::filesystem::path
        output;  // gets the game's data; files that would stay the same stay alone
    std::filesystem::path sheets;  // when not empty, gets contact sheets of all pictures
    std::string onlySet;           // when not empty, nothing but this set of pictures is made
};

// Makes the whole data folder of the game from its sources. The same sources give the same bytes.
// Returns the names of what has no art or sound yet, for which placeholders were packed. Throws
// ArtError, std::invalid_argument or StreamException for faults in the sources.
std::vector<std::string> PackGameData(const PackOptions& options);

}  // namespace heron
