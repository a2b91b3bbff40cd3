#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// The records of one table as the game reads them: without remarks, empty lines and the names of
// columns, and with the numbers that stand for `$0`, `$1` ... in scripts.
Bytes StoreRecords(const std::filesystem::path& file);

// Turns the game's text tables into the files in which it reads them: names below the data folder,
// with their bytes.
std::vector<std::pair<std::string, Bytes>> PackTables(const std::filesystem::path& tables);

}  // namespace heron
