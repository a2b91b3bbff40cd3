#pragma once

#include <string_view>
#include <vector>

#include "framework/graphics/text_layout.h"

namespace heron {

// One character of a text, with the look that the tags around it give.
struct MarkedLetter {
    char32_t character;
    std::string_view bytes;
    int style;  // into MarkedText::styles
};

struct MarkedText {
    std::vector<MarkedLetter> letters;  // line feeds included
    std::vector<DrawCommand> styles;    // without text
};

// Takes the tags out of a text. The letters point into it. Without `markup` all of it is letters.
MarkedText ReadMarkup(std::string_view text, bool markup);

}  // namespace heron
