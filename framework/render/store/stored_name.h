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

    // The normalised name. std::invalid_argument for one that is empty or could leave the folder:
    // with a colon, a control character, a part `.` or `..`, or a slash in front.
    static std::string Check(std::string_view name);
};

}  // namespace heron
