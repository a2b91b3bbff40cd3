#pragma once

#include "game/data/record_tables.h"
#include "game/data/table_report.h"

namespace heron {

// Reports what is wrong between rows and tables: dishes that fit nowhere, a game that could not
// begin.
void CheckTables(const RecordTables& tables, TableReport& report);

}  // namespace heron
