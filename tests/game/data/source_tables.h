#pragma once

#include <memory>

#include "framework/data/codec/source_table.h"
#include "game/data/record_tables.h"

// The game's own tables as they stand in assets/tables, for every test that needs a shop.

inline std::vector<std::string> ReadSourceTable(std::string_view name) {
    return heron::SourceTable::ReadFile(SOURCE_DIR "/assets/tables/" + std::string(name) + ".tsv")
        .records;
}

// Read once.
inline std::shared_ptr<const heron::RecordTables> SourceTables() {
    static const auto tables =
        std::make_shared<const heron::RecordTables>(heron::RecordTables::Load(ReadSourceTable));
    return tables;
}
