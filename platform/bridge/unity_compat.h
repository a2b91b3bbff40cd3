#pragma once

#include <string_view>

namespace heron {

// What the program may expect of the engine below it.
class UnityCompat {
  public:
    // Compares the numbers at the front of both versions, part by part. A version without the last
    // parts counts as the same: 2018.1 is at least 2018.1.3.
    static bool IsVersionAtLeast(std::string_view version);
};

}  // namespace heron
