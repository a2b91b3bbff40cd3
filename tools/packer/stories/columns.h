#pragma once

#include "tools/packer/stories/mistakes.h"
#include "tools/packer/stories/names.h"
#include "tools/packer/text_table.h"

namespace heron {

// Puts numbers in the place of the names and words in the columns of all tables: speakers, times,
// flags, effects ... `names` knows the records of the tables.
void ReadColumns(Tables& tables, Names& names, Mistakes& mistakes);

}  // namespace heron
