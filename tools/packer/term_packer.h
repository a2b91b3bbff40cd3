#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "tools/packer/text_table.h"

namespace heron {

// The texts that a translator can replace, each with a number that language packs name. A number
// stays with its text for ever: `terms.tsv` among the tables keeps them, a line a number. Texts
// that are not there yet take the next ones, until RecordTerms writes them down.

// The files by which the game finds the texts: names below the data folder, with their bytes. The
// tables are cut at the separators that one of them names.
std::vector<std::pair<std::string, Bytes>> PackTerms(const Tables& tables);

// Adds the texts without a number to a file, `terms.tsv`; answers how many there were. Do this
// before a version goes out to players.
int RecordTerms(const Tables& tables, const std::filesystem::path& file);

}  // namespace heron
