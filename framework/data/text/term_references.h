#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace heron {

// What a translator wrote for each term: mostly one text, one for each field that the term covers.
using TermTexts = std::map<int32_t, std::vector<std::string>>;

// Replaces what translators write to use a text again. `@12` are the texts of term 12. A text that
// begins with `=` is put together from pieces: 'these words', and term(12,1,5) for the five letters
// from the first on of term 12. A negative start counts from the end, a negative length leaves as
// many letters out there, and without one it is the rest. A term can use those with a lower number
// as they are then.
//
// DataFormatException names the term that makes no sense or grows too long.
void ResolveReferences(TermTexts& texts);

}  // namespace heron
