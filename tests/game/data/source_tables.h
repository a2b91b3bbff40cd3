#pragma once

#include <algorithm>
#include <memory>

#include "framework/core/text/text_util.h"
#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/furniture_type.h"
#include "game/data/growth_record.h"
#include "game/data/item_record.h"
#include "game/data/record_tables.h"
#include "game/data/small_records.h"
#include "tests/folders.h"
#include "tools/packer/table_packer.h"

// The game's own tables and stories as they stand in assets, for every test that needs a shop.

inline const heron::Tables& AllSources() {
    static const heron::Tables tables = heron::ReadTables(SOURCE_DIR "/assets");
    return tables;
}

inline std::vector<std::string> ReadSourceTable(std::string_view name) {
    const heron::Bytes records = heron::StoreRecords(AllSources().find(name)->second);
    return heron::TextUtil::SplitLines(heron::AsText(records));
}

// A record as whoever wrote it finds it: `year-12.story:45: 'A quiet table'`.
inline std::string PlaceOf(heron::TableId id, int32_t record) {
    const heron::TextTable& table = AllSources().find(heron::TableName(id))->second;
    size_t row = id == heron::TableId::Furniture ? 0 : static_cast<size_t>(record);
    while (id == heron::TableId::Furniture && table.Number(row, "Kind") != record) {
        row++;  // its table leaves numbers out
    }
    const bool hasName = std::ranges::count(table.columns, "Name") > 0;
    return table.places.at(row).ToString() +
           (hasName ? ": '" + table.Text(row, "Name") + "'" : ": this");
}

// Read once.
inline std::shared_ptr<const heron::RecordTables> SourceTables() {
    static const auto tables =
        std::make_shared<const heron::RecordTables>(heron::RecordTables::Load(ReadSourceTable));
    return tables;
}
