#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/packer/sketch/bitmap.h"

namespace heron {

// One animation of the list of all pictures.
struct ArtEntry {
    std::string set;
    int number = 0;           // in its set
    std::string name;         // what code and art call it
    std::vector<Box> frames;  // where each frame lies from the point at which it is drawn
    int layers = 1;

    bool IsEmpty() const { return frames[0].width == 0; }
};

// Reads assets/pictures/index.tsv. std::invalid_argument for numbers or names that come twice.
std::vector<ArtEntry> ReadArtList(const std::filesystem::path& file);

// The header by which code names the pictures: an enumeration for each set.
std::string MakeArtHeader(const std::vector<ArtEntry>& list);

}  // namespace heron
