#pragma once

#include <string>
#include <string_view>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Every text in memory is UTF-8. These are the steps from bytes to characters and back; operations
// on whole texts are in string_util.h and text_util.h.
class Utf8 {
  public:
    static constexpr char32_t Replacement = 0xFFFD;  // stands for each byte that is no valid UTF-8

    // The bytes as text that is valid for sure.
    static std::string Decode(ByteView bytes);

    static bool IsValid(ByteView bytes);

    // Takes the first character off `text`, which must not be empty. Of a broken or cut sequence
    // only one byte is taken, as `Replacement`.
    static char32_t Take(std::string_view& text);

    static void Append(std::string& text, char32_t character);
};

}  // namespace heron
