/*
 * Tests the tables of the sources against what the game needs. CheckRecords lets the game's own
 * loader judge the stored records, and CheckJapanese looks up each text among those that have
 * Japanese. Both gather mistakes with their places and throw at the end, so that one run names
 * many.
 */
#include "tools/packer/source_check.h"

#include <algorithm>
#include <set>

#include "framework/core/text/text_util.h"
#include "game/data/game_event.h"
#include "game/data/record_tables.h"
#include "game/data/table_report.h"
#include "tools/packer/stories/mistakes.h"
#include "tools/packer/table_packer.h"
#include "tools/packer/term_packer.h"

namespace heron {

void CheckRecords(const Tables& tables) {
    Mistakes mistakes;
    try {
        RecordTables::Load([&](std::string_view name) {
            return TextUtil::SplitLines(AsText(StoreRecords(tables.find(name)->second)));
        });
    } catch (const TableException& error) {
        for (const TableFault& fault : error.faults) {
            const std::vector<SourcePlace>& places = tables.at(TableName(fault.table)).places;
            // A row below 0 turns into a huge number here, so it names just the table, as does a
            // row past the end.
            const auto row = static_cast<size_t>(fault.row);
            mistakes.Add(row < places.size() ? places[row] : SourcePlace{TableName(fault.table)},
                         fault.column + " " + fault.reason);
        }
    }
    const TextTable& events = tables.at("events");
    // The id of an event is its row, so a row without a Name counts as missing, just like one
    // behind the end.
    for (const StoryEvent::Id id : StoryEvent::All) {
        if (static_cast<size_t>(id) >= events.rows.size() || events.Text(id, "Name").empty()) {
            mistakes.Add({"stories"}, "there is no scene #" + std::to_string(id) +
                                          ", and the game waits for it");
        }
    }
    mistakes.Throw();
}

void CheckJapanese(const Tables& tables) {
    std::set<std::string> known;
    for (const std::vector<std::string>& row : tables.at("ja/main").rows) {
        known.insert(row[0]);
    }
    // A text without Latin letters, such as 120 or an empty one, needs no Japanese.
    const auto isWord = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    const auto isKnown = [&](const std::string& text) {
        return known.contains(text) || std::ranges::none_of(text, isWord);
    };
    Mistakes mistakes;
    ForEachText(tables, [&](const std::string& table, size_t row, size_t, const std::string& text) {
        // Each part between the signs ^ is looked up by itself, first as a whole. Failing that,
        // `Rice,Salmon` passes if Rice and Salmon are both known.
        for (const std::string& part : TextUtil::SplitPlain(text, "^")) {
            // The dishes of rivals stand in one field.
            if (!isKnown(part) && !std::ranges::all_of(TextUtil::SplitPlain(part, ","), isKnown)) {
                mistakes.Add(tables.at(table).places.at(row), "no Japanese for: " + part);
            }
        }
    });
    mistakes.Throw();
}

}  // namespace heron
