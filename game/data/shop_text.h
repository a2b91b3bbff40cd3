#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "framework/core/text/text_marks.h"

namespace heron {

// Texts that the rules hand on are English, with placeholders {0}, {1} ... and the values for them
// behind. They are translated and filled in only when they are shown, so a save is the same in
// every language.

// Several values as one text, for a text that is known elsewhere.
std::string JoinValues(std::initializer_list<std::string_view> values);

// A text with its values.
std::string PackText(std::string_view text, std::initializer_list<std::string_view> values);

// Letters, three times what any text of the game has. Of a longer one from outside the rest is cut
// off: it would only take time to draw.
constexpr int LongestSavedText = 1000;

// What is shown of such a text. `translate` gets the text and each value; it takes the marks off
// names, as is done without it.
using Translate = std::function<std::string(std::string_view)>;
std::string FillText(std::string_view packed, const Translate& translate = {});

// A name that came from outside, on one line, without what nobody sees and with at most 30 letters.
// What would colour or enlarge the text behind it is shown as it was typed. It keeps its mark.
std::string CleanName(std::string_view name);
// Nothing of it can be seen.
bool IsBlankName(std::string_view name);

// 1234567 as 1,234,567.
std::string GroupedNumber(int64_t value);

}  // namespace heron
