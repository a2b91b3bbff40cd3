#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace heron {

// Languages are known by tags: a language, mostly followed by a region or a script, as in "de" and
// "zh-TW". Some tags come from outside.

// Only letters, digits and hyphens, in lower case with the region in capitals.
std::string CleanTag(std::string_view tag);

// The language's own name for itself; empty when the program does not know it.
std::string_view TitleOfTag(std::string_view tag);

// The folders that may hold files for a language, the most exact one first.
std::vector<std::string> FoldersOfTag(std::string_view tag);

}  // namespace heron
