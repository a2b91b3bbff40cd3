#pragma once

#include <string_view>
#include <vector>

#include "platform/uikit/font.h"

namespace uikit {

// Cuts a text into lines that fit the width: at line feeds, at blanks, and between the phrases of a
// Japanese text, but never before a closing mark. A word that is too long is cut where it has to
// be. The lines are parts of `text`.
std::vector<std::string_view> BreakLines(std::string_view text, const Font& font, float width);

}  // namespace uikit
