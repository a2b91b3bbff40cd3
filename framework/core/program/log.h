#pragma once

#include <string_view>

namespace heron {

// Writes one line to the program's log, the standard error stream. Control characters are escaped,
// so that no text can end the line early. May be called from any thread.
void Log(std::string_view text);

}  // namespace heron
