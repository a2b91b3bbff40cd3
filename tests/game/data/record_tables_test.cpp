#include <gtest/gtest.h>

#include "tests/game/data/source_tables.h"

using namespace heron;

TEST(RecordTables, HoldNoMistakes) {
    try {
        SourceTables();
    } catch (const TableException& e) {
        ADD_FAILURE() << e.what();
    }
}
