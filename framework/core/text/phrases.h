#pragma once

#include <span>
#include <string_view>

namespace heron {

// Where the line that begins at `start` ends: at a line feed, where the next word or phrase would
// not fit, or at the end of the text. `widths` are those of the letters. With a width of 0 any line
// fits.
size_t FindLineEnd(std::u32string_view text, std::span<const float> widths, size_t start,
                   float width);

// Japanese has no blanks between its words, so a line should end where a reader pauses: before a
// phrase, which is a word with the particles behind it, as in みなとの|すしを|食べる. Whether the
// letter at `index` begins one is judged by the letters around it. A doubtful one doesn't.
//
// Where a text is torn apart in the wrong place, the word belongs into the list of phrases.cpp.
bool BeginsPhrase(std::u32string_view text, size_t index);

}  // namespace heron
