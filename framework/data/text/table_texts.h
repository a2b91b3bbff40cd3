#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/data/text/term_references.h"
#include "framework/data/text/terms.h"

namespace heron {

// How a game table is cut into records and their fields.
struct TableSeparators {
    std::string record = "\n";
    std::string field = "\t";
};

// By table, without folder and ending. A line each: name and the codes of both separators, as in
// `events,10,9`. DataFormatException for anything else.
using SeparatorList = std::map<std::string, TableSeparators, std::less<>>;
SeparatorList ReadSeparators(std::string_view text);

// Puts a language pack's texts into the game's tables before anybody reads them. Only the texts
// change: records and fields stay where they are, whatever the pack holds.
class TableTexts {
  public:
    TableTexts(const Terms& terms, const TermTexts& texts, SeparatorList tables);

    // `name` is the table's file, `events.tsv` for example. Unknown files come back as they are.
    Bytes Translate(std::string_view name, Bytes table) const;

  private:
    struct Cell {
        size_t column;
        std::string text;
    };
    using Rows = std::map<size_t, std::vector<Cell>>;

    SeparatorList separators;
    std::map<std::string, Rows, std::less<>> cells;  // by table
};

}  // namespace heron
