#pragma once

#include "tools/packer/text_table.h"

namespace heron {

// What nobody could play with: wrong numbers, ids that nobody has, a first day without a dish.
// Throws std::invalid_argument with a line for each mistake and its place in the sources.
void CheckRecords(const Tables& tables);

// The same for texts that have no Japanese.
void CheckJapanese(const Tables& tables);

}  // namespace heron
