#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "tools/packer/text_table.h"

namespace heron {

// All tables and stories below the folder `assets`, with numbers in the place of all that writers
// say in words. std::invalid_argument names every word that nobody knows, with file and line.
Tables ReadTables(const std::filesystem::path& assets);

// The records of one table as the game reads them: without remarks, empty lines and the names of
// columns.
Bytes StoreRecords(const TextTable& table);

// Turns the game's tables into the files in which it reads them: names below the data folder, with
// their bytes.
std::vector<std::pair<std::string, Bytes>> PackTables(const Tables& tables);

}  // namespace heron
