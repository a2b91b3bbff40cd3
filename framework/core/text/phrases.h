#pragma once

#include <string_view>

namespace heron {

// A text with such letters is Japanese.
constexpr bool IsKana(char32_t letter) {
    return letter >= U'ぁ' && letter <= U'ヺ';
}

// Japanese has no blanks between its words, so a line should end where a reader pauses: before a
// phrase, which is a word with the particles behind it, as in みなとの|すしを|食べる. Whether the
// letter at `index` begins one is judged by the letters around it. A doubtful one doesn't.
//
// Where a text is torn apart in the wrong place, the word belongs into the list of phrases.cpp.
bool BeginsPhrase(std::u32string_view text, size_t index);

}  // namespace heron
