#pragma once

#include <string>
#include <string_view>

// Characters that no player can type, with a meaning inside texts.
namespace heron {

// At the end of a text that is shown as it is, and never translated: all names that players gave.
inline constexpr char NameMark = '\b';

// The letters alone, as they are typed, compared and sent.
inline std::string WithoutMark(std::string_view text) {
    std::string letters(text);
    std::erase(letters, NameMark);
    return letters;
}

// Between a text and each of the values for its places {0}, {1} ...
inline constexpr std::string_view ValueSeparator = "\x1F";

}  // namespace heron
