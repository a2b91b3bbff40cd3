#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// The named entries of an archive, in the order in which they are stored. Names are in lower case.
using ArchiveEntries = std::vector<std::pair<std::string, Bytes>>;

Bytes WriteArchive(const ArchiveEntries& entries);

}  // namespace heron
