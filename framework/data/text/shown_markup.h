#pragma once

#include <string>
#include <string_view>

namespace heron {

// The tags <co=…> <sz=…> <ed=…> and </co> </sz> </ed> as far as translating needs to know them.
// What they look like when drawn is the text layout's business.

// How many bytes of opening tags stand at the front, and of closing tags at the end.
size_t OpeningTagsLength(std::string_view text);
size_t ClosingTagsLength(std::string_view text);

// Closes at the end of the text what it leaves open.
std::string CloseTags(std::string_view text);

// Texts that mean the same as one text: tags closed, colours as decimal numbers, names of
// placeholders in lower case.
std::string NormalForm(std::string_view text);

}  // namespace heron
