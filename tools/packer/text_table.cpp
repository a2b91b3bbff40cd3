/*
 * Reads a file of fields divided by tabs and finds fields by the name of their column. The first
 * line that is neither empty nor a remark names the columns, and each later one becomes a row.
 * `rows` and `places` grow together, so the same index gives a record and the line it came from.
 */
#include "tools/packer/text_table.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"

namespace heron {

TextTable TextTable::Read(const std::filesystem::path& file) {
    TextTable table;
    table.name = file.filename().string();
    const auto bytes = WholeFile::Read(file);
    if (!bytes) {
        throw std::invalid_argument("there is no file " + file.string());
    }
    int number = 0;
    for (const std::string& line : TextUtil::SplitLines(AsText(*bytes))) {
        // Skipped lines count too, so that a place names the line as an editor shows it.
        number++;
        if (line.empty() || line[0] == '#') {
            continue;
        }
        std::vector<std::string> fields = TextUtil::SplitPlain(line, "\t");
        if (table.columns.empty()) {
            table.columns = std::move(fields);
            continue;
        }
        const size_t named = table.columns.size();
        const SourcePlace place{table.name, number};
        // If the last column's name ends with `...`, a row may have more fields than there are
        // names, but not fewer.
        const size_t most = table.columns.back().ends_with("...") ? fields.size() : named;
        if (fields.size() < named || fields.size() > most) {
            throw std::invalid_argument(place.ToString() + ": " + std::to_string(fields.size()) +
                                        " columns instead of " + std::to_string(named));
        }
        table.rows.push_back(std::move(fields));
        table.places.push_back(place);
    }
    return table;
}

const std::string& TextTable::Text(size_t row, std::string_view column) const {
    const auto found = std::find(columns.begin(), columns.end(), column);
    if (found == columns.end()) {
        throw std::invalid_argument(name + " has no column " + std::string(column));
    }
    // Read lets no row through with fewer fields than columns, so only the row needs the check of
    // at().
    return rows.at(row)[static_cast<size_t>(found - columns.begin())];
}

int TextTable::Number(size_t row, std::string_view column) const {
    const std::string& text = Text(row, column);
    return text.empty() ? 0 : IntValue::Parse(text);
}

}  // namespace heron
