#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "framework/data/text/text_hash.h"

namespace heron {

// What one language makes of the program's texts. The English text itself is the key.
//
// A text need not be in the table letter by letter: the tags around it, numbers and punctuation at
// its end and the kind of its blanks may differ. So "Level" serves "<co=255,0,0>Level 12:</co>".
class Translations {
  public:
    // In both texts `\n` stands for a line feed. Of equal texts the first counts.
    void Add(std::string_view text, std::string_view translation);

    bool Contains(std::string_view text) const { return texts.contains(text); }

    // The text itself when nothing is known of it. With `byLine` a text of several lines is
    // translated line by line, if it isn't known as a whole.
    std::string Translate(std::string_view text, bool byLine) const;

  private:
    std::optional<std::string> Find(std::string_view text) const;
    const std::string* FindKey(std::string_view text) const;

    TextMap<std::string> texts;
};

// A text and what follows it, cut before the numbers, signs and blanks at its end.
struct StemSplit {
    StemSplit(std::string itsValue, std::string_view text);
    std::string ToString() const { return stem + tail; }

    std::string value;  // for whoever keeps both: what the text stands for
    std::string stem;
    std::string tail;
};

// A text as tables write it, with `\n` for a line feed, and as it is shown.
std::string ShownLines(std::string_view written);

}  // namespace heron
