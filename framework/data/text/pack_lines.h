#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace heron {

struct PackLine {
    std::string key;
    std::string value;
};

// The lines of a language pack, as people write them by hand and as spreadsheets store them: with
// commas, semicolons or tabs, in quotes or without, and with further columns for remarks. Between
// quotes a text can go over several lines; it gets a \n for each end of one.
std::vector<PackLine> ReadPackLines(std::string_view file);

}  // namespace heron
