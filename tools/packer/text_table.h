#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// Where a writer finds something.
struct SourcePlace {
    std::string file;
    int line = 0;

    std::string ToString() const { return file + (line > 0 ? ":" + std::to_string(line) : ""); }
    auto operator<=>(const SourcePlace&) const = default;
};

// A table as it is kept in `assets`: one record a line, columns divided by TAB. Lines that begin
// with `#` and empty lines are left out; the first other line names the columns. A last one whose
// name ends in dots repeats.
struct TextTable {
    std::string name;  // of the file, for messages
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;  // at least as long as `columns`
    std::vector<SourcePlace> places{};           // of the rows

    // Throws std::invalid_argument, with the place, when there is no such file, or when a row has
    // other columns.
    static TextTable Read(const std::filesystem::path& file);

    // A field by the name of its column; std::invalid_argument when there is none.
    const std::string& Text(size_t row, std::string_view column) const;
    int Number(size_t row, std::string_view column) const;  // an empty field is 0
};

// All tables by the names of their files: "items", "ja/main".
using Tables = std::map<std::string, TextTable, std::less<>>;

}  // namespace heron
