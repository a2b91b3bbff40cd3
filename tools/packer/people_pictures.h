#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/packer/contact_sheet.h"
#include "tools/packer/set_writer.h"
#include "tools/packer/sketch/art_script.h"

namespace heron {

// Adds the sheets of a set of people: for `heads` one for each head of heads.tsv, for `poses` one
// for each piece of clothes.tsv, and all poses of poses.tsv. Each row of the first two names what
// its picture `Head` or `Clothes` may use as `$name`. Returns what has no picture yet.
std::vector<std::string> PackPeople(const std::string& name, const std::filesystem::path& assets,
                                    const ArtScript& script, SetWriter& set, ContactSheet& sheet);

}  // namespace heron
