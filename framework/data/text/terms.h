#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// A text that translators can replace.
struct Term {
    struct Cell {
        size_t row;  // record and field, both counted from 0
        size_t column;
    };

    std::string category;              // the game table that holds it, or "builtin": the program
    std::vector<Cell> cells;           // where it stands in that table
    std::vector<std::string> sources;  // the text; further ones are those of the fields behind it
};

// By number. A number stays with its text for ever, so that language packs of older versions fit.
using Terms = std::map<int32_t, Term>;

// A line each: number, category, cells as row-column joined by `&`, text. A line without a number
// gives the text of the next field. DataFormatException names a line that makes no sense.
Terms ReadTerms(std::string_view text);

}  // namespace heron
