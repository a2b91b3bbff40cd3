#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/data/archive/data_file.h"

namespace heron {

// A line of one of the lists by which an archive tells what its entries are.
struct SetEntry {
    int slot = 0;                      // the number by which the game knows it
    std::string name;                  // of the entry in the archive; may be empty
    std::vector<std::string> options;  // how it is to be made
    bool isForReload = false;          // left out until the set is loaded again
};

// Reads a list; there is none without such an entry. A line is a name, or a slot, a tab and a name;
// options stand behind it, each after a `|`. A name in `@r/` or `@s/` is for reloading. Entries
// without a slot take the free ones in order, and what the list of the player's language lacks
// comes from the general one. DataFormatException for a slot that cannot be.
std::vector<SetEntry> ReadSetList(const DataFile& archive, std::string_view list);
std::vector<SetEntry> MakeSetList(const std::vector<std::string>& lines);  // from such lines

// The options of a picture.
struct ImageOptions {
    int filter = -1;  // as in Image
    int format = -1;
    int width = 0;  // when it is drawn whole; 0 as it is
    int height = 0;
    int drawOrder = 0;
    int atlasPage = -1;
    std::string opacity;   // a second entry, whose light makes it solid; see AddOpacity
    bool isKept = false;   // its pixels are never loaded anew
    bool isLoose = false;  // a file of its own, not an entry of the archive
};
ImageOptions ReadImageOptions(const SetEntry& entry);

}  // namespace heron
