/*
 * Lays out the saved part of the game records as numbered sections, each with a function that
 * works on a FieldStream. One function serves both directions: on saving it hands out the values,
 * on loading it takes them in. Saved records are paired with table rows by order alone, so new
 * rows belong at the end. Row counts met on the way go into savedCounts.
 */
#include "framework/data/codec/data_format_exception.h"
#include "game/data/campaign_record.h"
#include "game/data/character_record.h"
#include "game/data/contest_record.h"
#include "game/data/furniture_type.h"
#include "game/data/item_record.h"
#include "game/data/record_keeper.h"

namespace heron {

namespace {

// Rows that tables have got since the save was made stay as they are; the save cannot have more
// than the tables. What `Count` writes is the number of rows.
template <class Record, class Count>
SavedSection ListSection(int number, std::vector<Record>& records, size_t* savedCount,
                         Count count) {
    return {number, [&records, savedCount, count](FieldStream& fields) {
                auto rows = static_cast<int64_t>(records.size());
                // The range is made from the table's size before the stream can change `rows`:
                // with 10 rows and a save of 8, rows 0 to 7 are read, and 8 and 9 stay.
                count(fields, rows, FieldStream::Range{0, rows});
                for (int64_t row = 0; row < rows; row++) {
                    records.at(row).Fields(fields);
                }
                if (savedCount != nullptr) {
                    *savedCount = static_cast<size_t>(rows);
                }
            }};
}

using Range = FieldStream::Range;

// A byte is enough because RecordTables::Load admits at most 127 items and 127 contests.
void ByteCount(FieldStream& fields, int64_t& rows, Range range) {
    fields.UInt8(rows, range);
}
void ShortCount(FieldStream& fields, int64_t& rows, Range range) {
    fields.Int16(rows, range);
}
void IntCount(FieldStream& fields, int64_t& rows, Range range) {
    fields.Int32(rows, range);
}

}  // namespace

// Neither people nor furniture types store how many they are: a section ends with its last record.
void RecordKeeper::CharacterFields(FieldStream& fields) {
    for (CharacterRecord& record : records.characters) {
        if (fields.AtEnd()) {
            return;
        }
        record.Fields(fields);
    }
}

void RecordKeeper::FurnitureFields(FieldStream& fields) {
    const size_t knownItems = fields.IsLoading() ? savedCounts.items : records.items.size();
    for (std::optional<FurnitureType>& type : records.furniture) {
        if (fields.AtEnd()) {
            return;
        }
        // Numbers without a type take no room in the save.
        if (type) {
            type->Fields(fields, knownItems);
            // Ids rise with the index, so the highest one comes last: types 0, 1 and 4 give 5.
            savedCounts.furniture = static_cast<size_t>(type->id) + 1;
        }
    }
}

void RecordKeeper::GrowthFields(FieldStream& fields) {
    auto rows = static_cast<int64_t>(records.growth.size());
    fields.Int32(rows, {0, rows});
    savedCounts.growth = static_cast<size_t>(rows);
    std::vector<size_t> additions;
    // Each record gets the whole list, later rows included, so it must be complete before the
    // first one runs.
    for (size_t row = 0; row < savedCounts.growth; row++) {
        if (records.growth.at(row).row == 1) {
            additions.push_back(row);
        }
    }
    for (size_t row = 0; row < savedCounts.growth; row++) {
        records.growth.at(row).Fields(fields, additions);
    }
}

// The functions hold `this` and references to the tables, so they must not outlive the keeper or
// its tables.
std::vector<SavedSection> RecordKeeper::Sections() {
    return {{2, [this](FieldStream& fields) { CharacterFields(fields); }},
            {5, [this](FieldStream& fields) { FurnitureFields(fields); }},
            ListSection(7, records.items, &savedCounts.items, ByteCount),
            ListSection(11, records.containers, nullptr, IntCount),
            {12, [this](FieldStream& fields) { GrowthFields(fields); }},
            ListSection(13, records.arrangements, nullptr, IntCount),
            ListSection(20, records.contests, nullptr, ByteCount),
            {24, [this](FieldStream& fields) {
                 ListSection(24, records.campaigns, nullptr, ShortCount).fields(fields);
                 // Covers rows that the save lacks as well. An id of -1 does not pass, since
                 // HasRow refuses negative ones.
                 for (const CampaignRecord& record : records.campaigns) {
                     if (!records.HasRow(TableId::Characters, record.lentCharacter)) {
                         throw DataFormatException("a campaign has somebody who does not exist");
                     }
                 }
             }}};
}

}  // namespace heron
