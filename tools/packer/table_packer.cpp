/*
 * Reads the game's tables from a folder, puts numbers in the place of the words that writers use,
 * and packs the result into archives. ReadTables first gathers the names from all tables and only
 * then reads the phrases, since a phrase in one table can name a record of another. Mistakes in
 * the contents are collected on the way and thrown together at the end. PackTables expects the
 * tables that come out of this, with the words already replaced.
 */
#include "tools/packer/table_packer.h"

#include <array>

#include "framework/core/text/text_util.h"
#include "tools/packer/archive_file.h"
#include "tools/packer/stories/columns.h"
#include "tools/packer/stories/story_tables.h"
#include "tools/packer/stories/vocabulary.h"

namespace heron {

namespace {

constexpr std::array MasterTables = {"conversations", "messages", "values",     "words",
                                     "pages",         "events",   "characters", "furniture",
                                     "items",         "contests", "patterns",   "containers",
                                     "arrangements",  "growth",   "campaigns"};

// The tables whose records writers name, and what they call one of them.
constexpr std::array<std::pair<const char*, const char*>, 8> NamedTables = {
    {{"characters", "person"},
     {"furniture", "thing"},
     {"items", "item"},
     {"contests", "contest"},
     {"containers", "container"},
     {"arrangements", "dish"},
     {"growth", "ingredient"},
     {"campaigns", "campaign"}}};

void AddNames(const TextTable& table, const char* kind, Names& names, Mistakes& mistakes) {
    // Rows count from 0 without remarks and empty lines, so a record put in the middle moves the
    // ids of those behind it. Things are spared that, as their number stands in the column `Kind`.
    const bool hasIds = kind == std::string("thing");  // else a record's row is its id
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& name = table.Text(row, "Name");
        const int32_t id = hasIds ? table.Number(row, "Kind") : static_cast<int32_t>(row);
        // Who is called by what he does is nobody whom writers could name.
        const bool isNamed = kind != std::string("person") || name != table.Text(row, "Title");
        if (isNamed && !names.Add(kind, name, {id})) {
            mistakes.Add(table.places[row], "there is a second '" + name + "'");
        }
    }
}

}  // namespace

Tables ReadTables(const std::filesystem::path& assets) {
    const std::filesystem::path folder = assets / "tables";
    Tables tables;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".tsv") {
            // The key is the path below the folder without its ending, with forward slashes on
            // every platform: `ja/main.tsv` becomes `ja/main`.
            const auto name = entry.path().lexically_relative(folder).replace_extension();
            tables.emplace(name.generic_string(), TextTable::Read(entry.path()));
        }
    }
    Mistakes mistakes;
    Names names;
    AddFixedNames(names);
    for (const auto& [table, kind] : NamedTables) {
        AddNames(tables.at(table), kind, names, mistakes);
    }
    // This table only lends its names and numbers; it is not added to `tables`, so it is not
    // packed.
    const TextTable clothes = TextTable::Read(assets / "pictures/poses/clothes.tsv");
    for (size_t row = 0; row < clothes.rows.size(); row++) {
        names.Add("clothes", clothes.Text(row, "Name"), {clothes.Number(row, "Number")});
    }
    // Has to come after the names above, which scenes may use, and before ReadScripts below,
    // because a `tell` there finds a scene only once its title is in `names`.
    AddStories(ReadScenes(assets / "stories", mistakes), names, mistakes, tables);
    for (const auto& [table, kind] : NamedTables) {
        ReadScripts(tables.at(table), names, mistakes);
    }
    ReadColumns(tables, names, mistakes);
    mistakes.Throw();
    return tables;
}

Bytes StoreRecords(const TextTable& table) {
    std::string text;
    for (const std::vector<std::string>& row : table.rows) {
        text += TextUtil::Join(row, "\t") + "\n";
    }
    // The view points into `text`, which ends with this function, so the bytes are copied out.
    const ByteView stored = AsBytes(text);
    return {stored.begin(), stored.end()};
}

std::vector<std::pair<std::string, Bytes>> PackTables(const Tables& tables) {
    ArchiveEntries master;
    // The entries keep the order of MasterTables. A table that is missing from `tables` makes at()
    // throw.
    for (const std::string name : MasterTables) {
        master.emplace_back(name + ".tsv", StoreRecords(tables.at(name)));
    }
    return {
        {"slot00.dat", WriteArchive(master)},
        {"slot08.dat", WriteArchive({{"map", StoreRecords(tables.at("map"))}})},
        {"ja/texts.dat", WriteArchive({{"main.tsv", StoreRecords(tables.at("ja/main"))}})},
        {"packs.dat", WriteArchive({})},
    };
}

}  // namespace heron
