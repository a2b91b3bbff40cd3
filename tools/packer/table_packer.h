#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes.h"

namespace heron {

// Turns the game's text tables into the files in which it reads them: names below the data folder,
// with their bytes. Remarks, empty lines and the names of columns are left out, and `$0`, `$1` ...
// in scripts become the numbers that stand for them.
std::vector<std::pair<std::string, Bytes>> PackTables(const std::filesystem::path& tables);

}  // namespace heron
