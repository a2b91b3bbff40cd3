#pragma once

#include <string>
#include <string_view>

namespace heron {

// Makes any text fit to stand inside a web address.
class UrlEncoder {
  public:
    // All but letters, digits and `-_.~` becomes %XX, byte by byte of the UTF-8 text.
    static std::string Encode(std::string_view text);

    // The way back. A plus sign stays one. std::invalid_argument when a % has no two hexadecimal
    // digits behind it.
    static std::string Decode(std::string_view text);
};

}  // namespace heron
