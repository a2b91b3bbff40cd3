#pragma once

#include <string>
#include <string_view>

namespace heron {

// Names of stored and shipped files: relative paths with `/` between their parts. Some come from
// servers and packs, so that whoever opens a file checks its name first.
class StoredName {
  public:
    // Trims the name and writes it with single `/`, whatever slashes it had.
    static std::string Normalize(std::string_view name);

    // Whether a normalised name stays in its folder: not empty, without colon, control character,
    // part `.` or `..`, or slash in front.
    static bool IsSafe(std::string_view name);

    // The normalised name; std::invalid_argument when it is not safe.
    static std::string Check(std::string_view name);

    // Up to 8 bytes, and after a dot up to 3 more: what the oldest systems can store.
    static bool IsShort(std::string_view name);
};

}  // namespace heron
