#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace heron {

// A table of assets/tables as people write it: lines that begin with # are remarks, the first other
// line names the columns, each further line is a record, divided by tabs. The packer hands the
// records to the game without remarks and names; tests hand them over just so.
struct SourceTable {
    std::vector<std::string> columns;
    std::vector<std::string> records;  // each a line, as the game reads it

    static SourceTable Parse(std::string_view text);
    static SourceTable ReadFile(const std::string& path);  // std::runtime_error when there is none

    // A parameter `$k` of a script stands in the game's tables as this number plus k.
    static constexpr int FirstParameter = -2147483647 - 1;
};

}  // namespace heron
