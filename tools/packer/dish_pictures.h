#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/packer/art_list.h"
#include "tools/packer/contact_sheet.h"
#include "tools/packer/set_writer.h"

namespace heron {

// Whether an entry shows ingredients on one kind of plate; PackDishes draws these.
bool IsServed(const ArtEntry& entry);

// Adds what the sets `dishes` and `platters` show of each ingredient of growth.tsv on each kind of
// plate: small, 16 x 16 pixels, or large, 48 x 48. The pictures of both lie in
// assets/pictures/dishes and have the ingredient's name. Returns what has no picture yet.
std::vector<std::string> PackDishes(const std::string& name, const std::filesystem::path& assets,
                                    SetWriter& set, ContactSheet& sheet);

}  // namespace heron
