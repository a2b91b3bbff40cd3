#include "tools/packer/table_packer.h"

#include <array>
#include <limits>

#include "tools/packer/archive_file.h"
#include "tools/packer/text_table.h"

namespace heron {

namespace {

constexpr std::array MasterTables = {"conversations", "messages", "values",     "words",
                                     "pages",         "events",   "characters", "furniture",
                                     "items",         "contests", "patterns",   "containers",
                                     "arrangements",  "growth",   "campaigns"};

bool IsScript(const std::string& column) {
    return column.ends_with("Commands") || column.ends_with("Conditions");
}

// In a script `$k` is the k-th value that the game hands over; stored as the k-th lowest number.
std::string WithParameters(const std::string& script) {
    std::string stored;
    for (size_t i = 0; i < script.size(); i++) {
        if (script[i] == '$' && i + 1 < script.size()) {
            i++;
            stored += std::to_string(std::numeric_limits<int32_t>::min() + (script[i] - '0'));
        } else {
            stored += script[i];
        }
    }
    return stored;
}

}  // namespace

Bytes StoreRecords(const std::filesystem::path& file) {
    const TextTable table = TextTable::Read(file);
    std::string text;
    for (const std::vector<std::string>& row : table.rows) {
        for (size_t i = 0; i < row.size(); i++) {
            const bool isScript = i < table.columns.size() && IsScript(table.columns[i]);
            text += (i > 0 ? "\t" : "") + (isScript ? WithParameters(row[i]) : row[i]);
        }
        text += '\n';
    }
    const ByteView stored = AsBytes(text);
    return {stored.begin(), stored.end()};
}

std::vector<std::pair<std::string, Bytes>> PackTables(const std::filesystem::path& tables) {
    ArchiveEntries master;
    for (const std::string name : MasterTables) {
        master.emplace_back(name + ".tsv", StoreRecords(tables / (name + ".tsv")));
    }
    return {
        {"slot00.dat", WriteArchive(master)},
        {"slot08.dat", WriteArchive({{"map", StoreRecords(tables / "map.tsv")}})},
        {"ja/texts.dat", WriteArchive({{"main.tsv", StoreRecords(tables / "ja" / "main.tsv")}})},
        {"packs.dat", WriteArchive({})},
    };
}

}  // namespace heron
