#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace heron {

// The text with empty lines put in, so that each page of so many lines ends with a paragraph; where
// a paragraph is longer than a page, with a line or at least a sentence of it. `countLines` tells
// how many lines a text takes.
std::string EndPagesWell(std::string_view text, int linesPerPage,
                         const std::function<int(std::string_view)>& countLines);

}  // namespace heron
